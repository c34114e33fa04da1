/*
 * Shows a payline message for a limited time by filling the text and sliding the line open and
 * closed. At most one timed task is meant to run: a new message or a new spin stops the earlier
 * one first.
 */
#include "games/slots/machine/bet_bar/new_popsicle_message.h"

#include "config/localizer.h"
#include "engine/animation/animator.h"
#include "engine/text/text.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/config/controls_config.h"

namespace velkor::slots {

namespace {
constexpr double kShowSeconds = 3.5;
}

// The subscription is the last member, so it is destroyed before the tasks that its listener uses.
NewPopsicleMessage::NewPopsicleMessage(const config::Localizer& texts, SharedSlotSignals& signals,
                                       CoroutineRunner& runner)
    : texts_(texts), tasks_(runner), spinStarted_(signals.spinStartedSignal.AddListener([this] {
        tasks_.StopAll();
        Slide(false);
      })) {}

void NewPopsicleMessage::Init(const PopsicleConfig& config, Text* text, Animator* animator) {
  linePaysKey_ = config.linePaysMessageKey;
  multipliedLinePaysKey_ = config.multipliedLinePaysMessageKey;
  text_ = text;
  animator_ = animator;
}

void NewPopsicleMessage::ShowLinePaysMessage(const Decimal& totalWin, const std::string& paylineName,
                                             const Decimal& win) {
  UpdateMessageKey(linePaysKey_, {totalWin, paylineName, win});
}

void NewPopsicleMessage::ShowMultipliedLinePaysMessage(const Decimal& totalWin, const std::string& paylineName,
                                                       const Decimal& win, int multiplier) {
  // Zero counts as one, which avoids a division by zero. A win of 60 with multiplier 3 is shown as
  // 20, 3 and 60.
  if (multiplier == 0) multiplier = 1;
  UpdateMessageKey(multipliedLinePaysKey_, {totalWin, paylineName, win / multiplier, multiplier, win});
}

void NewPopsicleMessage::UpdateMessageKey(const std::string& key, FormatArguments arguments) {
  if (!text_) return;
  // An empty key blanks the text without opening the line.
  if (key.empty()) return text_->SetText("");
  // Otherwise the earlier message's timer would close this one too soon.
  tasks_.StopAll();
  tasks_.Start(CoShow());
  texts_.SetLocalizeComponentAndKey(text_->Object(), key, arguments);
}

Task<> NewPopsicleMessage::CoShow() {
  Slide(true);
  co_await Seconds(kShowSeconds);
  Slide(false);
}

void NewPopsicleMessage::Slide(bool isOpen) const {
  if (!animator_) return;
  // Clears the opposite trigger, so that one still pending can't reverse this slide.
  animator_->ResetTrigger(isOpen ? "Close" : "Open");
  animator_->SetTrigger(isOpen ? "Open" : "Close");
}

}  // namespace velkor::slots
