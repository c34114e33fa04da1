#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "base/text/format.h"
#include "engine/scene/ref.h"
#include "games/forward.h"
#include "games/slots/model/machine_interfaces.h"

#include <string>

namespace velkor::slots {

/// The line of the bet bar that slides out for a few seconds to say what a payline pays. A new spin closes it.
class NewPopsicleMessage final : public IPopsicleMessage {
 public:
  INJECT(NewPopsicleMessage(const config::Localizer& texts, SharedSlotSignals& signals, CoroutineRunner& runner));

  /// The animator slides it by the triggers "Open" and "Close".
  void Init(const PopsicleConfig& config, Text* text, Animator* animator);

  void ShowLinePaysMessage(const Decimal& totalWin, const std::string& paylineName, const Decimal& win) override;
  void ShowMultipliedLinePaysMessage(const Decimal& totalWin, const std::string& paylineName, const Decimal& win,
                                     int multiplier) override;

 private:
  void UpdateMessageKey(const std::string& key, FormatArguments arguments);
  Task<> CoShow();
  void Slide(bool isOpen) const;

  const config::Localizer& texts_;
  std::string linePaysKey_, multipliedLinePaysKey_;
  Ref<Text> text_;
  Ref<Animator> animator_;
  TaskScope tasks_;
  Subscription spinStarted_;
};

}  // namespace velkor::slots
