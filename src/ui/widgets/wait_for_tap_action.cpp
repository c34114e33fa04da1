/*
 * Holds a sequence until a press is tracked on one of the target objects or the time is up.
 * CoExecute collects one widget per target and polls them all. CoInterrupt and the destructor
 * share its cleanup, so components added for the wait go away however it ends.
 */
#include "ui/widgets/wait_for_tap_action.h"

#include "base/async/task_loop.h"
#include "engine/input/box_collider.h"
#include "sequencer/params/param_values.h"
#include "sequencer/playback/action_map.h"
#include "ui/widgets/gui_widget_base.h"

namespace velkor::ui {
namespace {

using namespace sequencer;

struct WaitForTapParams : TargetsParams {
  float duration = 0;  // in milliseconds; negative: as long as there is something to touch
};
void Describe(Fields& f, WaitForTapParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("Duration", p.duration);
}

/// Waits until the player touches one of its targets.
class WaitForTapAction final : public SequenceAction {
 public:
  INJECT(WaitForTapAction(WaitForTapParams params, CoroutineRunner& runner))
      : params_(std::move(params)), runner_(runner) {}
  ~WaitForTapAction() override { RemoveAdded(); }

  Task<> CoExecute() override {
    if (params_.duration == 0) co_return;
    for (const TargetGameObject& target : params_.targets) AddWidget(target.Get());
    // Milliseconds to seconds: 1500 ends 1.5 after the current Time(). A negative duration gives
    // an end in the past, which the condition then ignores.
    const double end = runner_.Time() + params_.duration / 1000;
    co_await Until([this, end] {
      // Targets may vanish during the wait, so dead references must go before any_of dereferences
      // the rest.
      std::erase_if(widgets_, [](const Ref<GuiWidgetBase>& widget) { return !widget; });
      const bool isOver = params_.duration < 0 ? widgets_.empty() : runner_.Time() >= end;
      return isOver || std::ranges::any_of(widgets_, [](const auto& widget) { return widget->IsTrackingPress(); });
    });
    RemoveAdded();
  }
  Task<> CoInterrupt(TaskHandle) override {
    RemoveAdded();
    co_return;
  }
  bool CanFastForwardInstant() const override { return true; }
  // Nothing to undo or apply, since components are added in CoExecute alone.
  void FastForwardInstant() override {}

 private:
  /// Buttons and the like can tell as they are.
  void AddWidget(GameObject& object) {
    auto* widget = object.GetComponent<GuiWidgetBase>();
    if (!widget) {
      const bool hasCollider = object.GetComponent<BoxCollider>();
      widget = &object.AddComponent<GuiWidgetBase>();
      added_.emplace_back(widget);
      // A collider that was there before the widget belongs to the object and stays.
      if (!hasCollider) added_.emplace_back(object.GetComponent<BoxCollider>());
    }
    widgets_.emplace_back(widget);
  }
  void RemoveAdded() {
    // The exchange empties the list first, so a second call finds nothing to remove.
    for (const Ref<Component>& component : std::exchange(added_, {})) {
      if (component) component->Remove();
    }
  }

  const WaitForTapParams params_;
  CoroutineRunner& runner_;
  std::vector<Ref<GuiWidgetBase>> widgets_;
  std::vector<Ref<Component>> added_;
};

}  // namespace

void AddWaitForTapAction(EventSequencerActionMap& actions) { actions.Add<WaitForTapAction>("WaitForTap"); }

}  // namespace velkor::ui
