#include "base/device_clock.h"
#include "base/random.h"
#include "base/task_loop.h"
#include "engine/input/box_collider.h"
#include "engine/text/text.h"
#include "sequencer/action_map.h"
#include "sequencer/actions/action_groups.h"
#include "sequencer/actions/actions.h"
#include "sequencer/actions/count_down_util.h"
#include "sequencer/param_values.h"
#include "ui/widgets/gui_widget_base.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace velkor::sequencer {

namespace {

struct WaitParams {
  // All in milliseconds. With a range, chance decides.
  float durationRangeMin = 0, durationRangeMax = 0, duration = 0;
};
void Describe(Fields& f, WaitParams& p) {
  f("DurationRangeMin", p.durationRangeMin)("DurationRangeMax", p.durationRangeMax)("Duration", p.duration);
}

class WaitAction final : public SequenceAction {
 public:
  INJECT(WaitAction(const WaitParams& params, CoroutineRunner& runner, Random& random))
      : seconds_((params.durationRangeMax > 0 ? random.Between(params.durationRangeMin, params.durationRangeMax)
                                              : params.duration) /
                 1000),
        runner_(runner) {}

  Task<> CoExecute() override {
    ends_ = runner_.Time() + seconds_;
    if (seconds_ > 0) co_await Seconds(seconds_);
  }
  int GetDurationRemainingMS() const override { return static_cast<int>(std::lrint((ends_ - runner_.Time()) * 1000)); }
  Task<> CoInterrupt(TaskHandle) override { co_return; }
  bool CanFastForwardInstant() const override { return true; }
  void FastForwardInstant() override {}

 private:
  const double seconds_;
  double ends_ = 0;
  CoroutineRunner& runner_;
};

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
    const double end = runner_.Time() + params_.duration / 1000;
    co_await Until([this, end] {
      std::erase_if(widgets_, [](const Ref<ui::GuiWidgetBase>& widget) { return !widget; });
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
  void FastForwardInstant() override {}

 private:
  /// Buttons and the like can tell as they are.
  void AddWidget(GameObject& object) {
    auto* widget = object.GetComponent<ui::GuiWidgetBase>();
    if (!widget) {
      const bool hasCollider = object.GetComponent<BoxCollider>();
      widget = &object.AddComponent<ui::GuiWidgetBase>();
      added_.emplace_back(widget);
      if (!hasCollider) added_.emplace_back(object.GetComponent<BoxCollider>());
    }
    widgets_.emplace_back(widget);
  }
  void RemoveAdded() {
    for (const Ref<Component>& component : std::exchange(added_, {})) {
      if (component) component->Remove();
    }
  }

  const WaitForTapParams params_;
  CoroutineRunner& runner_;
  std::vector<Ref<ui::GuiWidgetBase>> widgets_;
  std::vector<Ref<Component>> added_;
};

/// Until the next day begins, in the player's time.
void CountDown(const TargetsParams& p, CountDownUtil& countDowns, const DeviceClock& clock) {
  for (const TargetGameObject& target : p.targets) {
    auto* text = target.Get().GetComponent<Text>();
    if (!text) throw InvalidMethodParamsException(fmt::format("'{}' has no text.", target.Path()));
    countDowns.CountDownToZero(*text, std::chrono::days(1) - clock.UtcNow().ToLocal().TimeOfDay());
  }
}

}  // namespace

void AddCountDownAction(EventSequencerActionMap& actions) { actions.AddInstant("CountDown", &CountDown); }

void AddWaitActions(EventSequencerActionMap& actions) {
  actions.Add<WaitAction>("Wait");
  actions.Add<WaitForTapAction>("WaitForTap");
}

}  // namespace velkor::sequencer
