/*
 * Registers the actions that drive animators. The four parameter setters share one class template,
 * which takes the setting function as a template argument; the others are plain functions that
 * finish at once. All of them look up their animators through FindAnimators. Only the setters can
 * take time: with a completeState, they poll their animators until each has reached that state, is
 * gone or hidden, or turns out to be unable to get there.
 */
#include "engine/animation/animator.h"
#include "engine/scene/game_object.h"
#include "sequencer/actions/action_groups.h"
#include "sequencer/params/action_records.h"
#include "sequencer/params/param_values.h"
#include "sequencer/playback/action_map.h"

#include <fmt/format.h>

namespace velkor::sequencer {

namespace {

struct MecanimSetParams : TargetsParams {
  bool isRecursive = false;
  MecanimProperties parameter;
  // Read only by MecanimSetSpeed, where a missing value means 1.
  std::optional<float> speed;
};
void Describe(Fields& f, MecanimSetParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("IsRecursive", p.isRecursive)("Mecanim", p.parameter)("Speed", p.speed);
}

/// `alsoBelow` takes the first animator below an object that has none.
std::vector<Animator*> FindAnimators(const TargetGameObject& target, bool isRecursive, bool alsoBelow = false) {
  const GameObject& object = target.Get();
  // A recursive search may come back empty without an error. Only the search for a single animator
  // throws when it finds none.
  if (isRecursive) return object.GetComponentsInChildren<Animator>();
  auto* animator = object.GetComponent<Animator>();
  if (!animator && alsoBelow) animator = object.GetComponentInChildren<Animator>();
  if (animator) return {animator};
  throw InvalidMethodParamsException(alsoBelow ? "Could not find Animator on GameObject or its children."
                                               : fmt::format("'{}' has no animator.", target.Path()));
}

/// An animator that lacks the parameter only goes on by itself, at the end of its clip. An action without a parameter
/// waits for what others do.
bool IsStuckWithout(std::string_view parameter, const Animator& animator) {
  // A normalized time of 1 is the end of the clip. At 0.8 the animator may still move on by
  // itself, so the wait continues; at 1 without the parameter, nothing is left to move it. The
  // controller is asked only once the animator is initialized.
  return !parameter.empty() && animator.IsInitialized() && !animator.Controller()->FindParameter(parameter) &&
         animator.NormalizedTime() >= 1;
}

using SetParameter = void (*)(Animator& animator, const MecanimProperties& parameter);

/// Sets a parameter. Where a state is to complete the action, waits until all animators have reached it.
template <SetParameter kSet, bool kAlsoBelow = false>
class SetParameterAction final : public SequenceAction {
 public:
  INJECT(SetParameterAction(MecanimSetParams params)) : params_(std::move(params)) {}

  // CoExecute dereferences completeState without a test, so it relies on this answer being false
  // whenever it runs.
  bool IsInstant() const override { return !params_.parameter.completeState; }
  void ExecuteInstant() override { SetAll(); }
  Task<> CoExecute() override {
    const std::string& state = *params_.parameter.completeState;
    std::vector<std::pair<Ref<Animator>, bool>> waiting;
    // The flag records whether the animator was initialized when its parameter was set. One that
    // wasn't is still waited for, while one that was and no longer is gets dropped.
    for (const Ref<Animator>& animator : SetAll()) waiting.emplace_back(animator, animator->IsInitialized());
    // Thrown only after the wait, so that one hopeless animator doesn't cut it short for the
    // others. If several fail, the last message wins.
    std::string mistake;
    // Checked separately, because one may leave the state before another has reached it.
    co_await Until([&] {
      std::erase_if(waiting, [&](const auto& entry) {
        const auto& [animator, wasShown] = entry;
        // The test for a destroyed animator has to come first, because all later ones dereference
        // it.
        if (!animator || animator->IsInState(state)) return true;
        if (wasShown && !animator->IsInitialized()) return true;  // hidden since, it has forgotten the parameter
        const std::string& name = animator->Object().Name();
        if (!animator->HasState(state)) {
          mistake = fmt::format("'{}' has no state '{}'.", name, state);
        } else if (IsStuckWithout(params_.parameter.id, *animator)) {
          mistake = fmt::format("'{}' has no parameter '{}' that leads to '{}'.", name, params_.parameter.id, state);
        } else {
          // Still on its way, so it stays in the list for the next poll.
          return false;
        }
        return true;
      });
      return waiting.empty();
    });
    if (!mistake.empty()) throw InvalidMethodParamsException(mistake);
  }
  // The animators continue without the action.
  Task<> CoInterrupt(TaskHandle) override { co_return; }
  bool CanFastForwardInstant() const override { return true; }

 private:
  // Returns the animators that were set, for CoExecute to wait on. When the action waits for a
  // state, uninitialized animators are set and returned as well.
  std::vector<Ref<Animator>> SetAll() const {
    std::vector<Ref<Animator>> all;
    for (const TargetGameObject& target : params_.targets) {
      for (Animator* animator : FindAnimators(target, params_.isRecursive, kAlsoBelow)) {
        if (IsInstant() && !animator->IsInitialized()) continue;  // an inactive one starts from its default state
        kSet(*animator, params_.parameter);
        all.emplace_back(animator);
      }
    }
    return all;
  }

  const MecanimSetParams params_;
};

struct SetEnabledParams : TargetsParams {
  bool enabled = false, isRecursive = false;
};
void Describe(Fields& f, SetEnabledParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("Enabled", p.enabled)("IsRecursive", p.isRecursive);
}

}  // namespace

void AddAnimatorActions(EventSequencerActionMap& actions) {
  using Parameter = MecanimProperties;
  actions.Add<SetParameterAction<[](Animator& a, const Parameter& p) { a.SetBool(p.id, p.GetBoolValue()); }>>(
      "MecanimSetBool");
  actions.Add<SetParameterAction<[](Animator& a, const Parameter& p) { a.SetFloat(p.id, p.GetFloatValue()); }>>(
      "MecanimSetFloat");
  actions.Add<SetParameterAction<[](Animator& a, const Parameter& p) { a.SetInteger(p.id, p.GetIntValue()); }>>(
      "MecanimSetInteger");
  // The `true` lets a trigger reach an animator below a target that has none itself. The other
  // three setters throw there unless the search is recursive.
  actions.Add<SetParameterAction<[](Animator& a, const Parameter& p) { a.SetTrigger(p.id); }, true>>(
      "MecanimSetTrigger");
  actions.AddInstant("MecanimSetSpeed", [](const MecanimSetParams& p) {
    for (const TargetGameObject& target : p.targets) {
      for (Animator* animator : FindAnimators(target, p.isRecursive)) animator->SetSpeed(p.speed.value_or(1));
    }
  });
  actions.AddInstant("MecanimSetEnabled", [](const SetEnabledParams& p) {
    for (const TargetGameObject& target : p.targets) {
      for (Animator* animator : FindAnimators(target, p.isRecursive, true)) animator->SetEnabled(p.enabled);
    }
  });
  actions.AddInstant("MecanimRebind", [](const TargetsParams& p) {
    // A search that isn't recursive returns exactly one animator or throws, so there is an element
    // 0 here.
    for (const TargetGameObject& target : p.targets) FindAnimators(target, false)[0]->Rebind();
  });
}

}  // namespace velkor::sequencer
