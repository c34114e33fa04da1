/*
 * Registers an action that finds a button on its target, waits out a delay and then clicks the
 * button without its sound. A listener that lives as long as the wait records a press, which makes
 * the click unnecessary.
 */
#include "ui/widgets/buttons/button_actions.h"

#include "sequencer/params/param_values.h"
#include "sequencer/playback/action_map.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::ui {

namespace {

struct AutoButtonParams {
  sequencer::TargetGameObject target;
  float duration = 0;  // in milliseconds
};
void Describe(Fields& f, AutoButtonParams& p) { f("Target", p.target)("Duration", p.duration); }

/// Presses a button for the player, unless they do so in time. A fast-forward cancels one that is waiting.
class AutoButtonPressAction final : public sequencer::SequenceAction {
 public:
  INJECT(AutoButtonPressAction(AutoButtonParams params)) : params_(std::move(params)) {}

  Task<> CoExecute() override {
    const Ref<BaseButton> button = params_.target.Get().GetComponent<BaseButton>();
    if (!button) throw sequencer::InvalidMethodParamsException("no button component found");
    const Subscription listener = button->ButtonPressedEvent().AddListener([this] { isClicked_ = true; });
    // A duration of 1500 waits 1.5 seconds.
    co_await Seconds(params_.duration / 1000);
    // The reference is tested again because the button may have been destroyed during the wait.
    if (button && !isClicked_) button->Click(false);
  }
  Task<> CoInterrupt(TaskHandle) override { co_return; }

 private:
  const AutoButtonParams params_;
  bool isClicked_ = false;
};

}  // namespace

void AddButtonActions(sequencer::EventSequencerActionMap& actions) {
  actions.Add<AutoButtonPressAction>("AutoButtonPress");
}

}  // namespace velkor::ui
