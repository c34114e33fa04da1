#pragma once

#include "base/async/task.h"
#include "base/containers/ordered_map.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"
#include "games/slots/wins/paylines/i_payline_view.h"

#include <memory>
#include <string>
#include <string_view>

namespace velkor::slots {

class CachedPaylinesModel;
struct PaylineAssets;

/// The views of all paylines. They are built once, and stay hidden until their line wins.
class PaylinesView {
 public:
  INJECT(PaylinesView(CoroutineRunner& runner, const Source<BasicSlotsConfig>& config,
                      const CachedPaylinesModel& paylines, ReelsView& reels, PaylinesEventsController& events,
                      WinViews& winViews));

  Task<> CoInit();
  /// By the id of a winning combination. Throws a `ConfigException` when there is no such line.
  IPaylineView& GetPayline(std::string_view paylineId) const;
  /// Hides every line, after its "PaylineHide" event unless `clearInstant`.
  void ClearAll(bool clearInstant = false);

 private:
  Task<PaylineAssets> CoLoadAssets(PaylinesConfig config);
  std::unique_ptr<IPaylineView> BuildPayline(const PaylineConfig& line, const PaylinesConfig& config,
                                             const PaylineAssets& assets);

  CoroutineRunner& runner_;
  const Source<BasicSlotsConfig>& config_;
  const CachedPaylinesModel& paylines_;
  ReelsView& reels_;
  PaylinesEventsController& events_;
  WinViews& winViews_;
  OrderedMap<std::string, std::unique_ptr<IPaylineView>> lines_;
};

}  // namespace velkor::slots
