#pragma once

#include "analytics/backends/i_ubbo_logger.h"
#include "analytics/bi_event.h"
#include "analytics/forward.h"
#include "base/reflect/inject.h"

#include <map>
#include <memory>

namespace velkor::analytics {

struct AdjustSettings;

/// Tells the attribution service what its settings have a token for. First times count once per installation; one that
/// never arrived is sent again the next time.
class AdjustLogger final : public IUbboLogger {
 public:
  INJECT(AdjustLogger(IAttributionService& service, const AdjustSettings& settings, PlayerPrefs& prefs));

  bool HandleEvent(const BIEvent& event, const AWSBIEventDetails* details, const Pending& pending) override;
  void Track(AdjustToken event, const Revenue* revenue = nullptr, const Pending& pending = {});

 private:
  IAttributionService& service_;
  const AdjustSettings& settings_;
  PlayerPrefs& prefs_;
  std::map<AdjustToken, std::weak_ptr<void>> queued_;  // first times; an entry expires when its record leaves the queue
};

}  // namespace velkor::analytics
