/*
 * Links animators with the rest of a scene in both directions. Some components push values into an
 * animator, either by polling a field in each update or by taking messages that carry a
 * parameter's name. Others listen to the animator on their own object and play sounds or spawn
 * templates when it enters or leaves a state; they share `StateBehaviour`, which maps state names
 * to settings. The `Describe` functions bind the fields and messages to the names used in
 * templates, and `AddAnimatorBehaviours` registers the component types.
 */
#include "base/log/static_logger.h"
#include "engine/animation/animator.h"
#include "engine/templates/fields.h"
#include "engine/templates/templates.h"
#include "ui/author_components/behaviours/behaviours.h"
#include "ui/sound/sound_manager.h"

namespace velkor::ui {

namespace {

/// Copies its "Value" to a parameter of another object's animator in every frame, so that a clip can drive it.
template <class T, void (Animator::*kSet)(std::string_view, T)>
struct AnimatorSet final : Component {
  // The setter is a template argument, so one body serves bool, float and int parameters. The
  // value is written again in each update, so it overrides what other code set in between.
  void OnUpdate() override {
    if (target) ((*target).*kSet)(name, value);
  }
  friend void Describe(Fields& f, AnimatorSet& c) { f("Target", c.target)("Name", c.name)("Value", c.value); }

  Ref<Animator> target;
  std::string name;
  T value{};
};

/// Fires a trigger whenever its "Value" turns true.
struct AnimatorSetTrigger final : Component {
  // Takes the starting value as already seen, so a component that begins with true does not fire
  // at once.
  void OnFirstFrame() override { lastValue = value; }
  void OnUpdate() override {
    // The exchange comes first so that `lastValue` follows the value even when nothing fires. The
    // values false, true, true, false, true fire at the second and the fifth. A rise without a
    // target is used up and does not fire later.
    if (!std::exchange(lastValue, value) && value && target) target->SetTrigger(name);
  }
  friend void Describe(Fields& f, AnimatorSetTrigger& c) { f("Target", c.target)("Name", c.name)("Value", c.value); }

  Ref<Animator> target;
  std::string name;
  bool value = false, lastValue = false;
};

/// Takes the message "Animate", which fires the trigger that its argument names.
struct AnimationBehaviour final : Component {
  // Only reports the problem. `Animate` looks for the animator again at each message, so one that
  // is added later still works.
  void OnCreated() override {
    if (GetComponent<Animator>()) return;
    QvLog::LogError("Animation behaviour requires the object to have a Animator component");
  }
  void Animate(const std::string& name) {
    if (auto* animator = GetComponent<Animator>()) animator->SetTrigger(name);
  }
  friend void Describe(Fields& f, AnimationBehaviour&) { f.Message("Animate", &AnimationBehaviour::Animate); }
};

/// The argument of an animation event that sets a parameter.
struct ParameterEvent {
  // One record serves all four parameter messages; each handler reads the name and at most one of
  // the numbers.
  std::string name;
  float number = 0;
  int integer = 0;
};
void Describe(Fields& f, ParameterEvent& e) { f("Name", e.name)("Float", e.number)("Int", e.integer); }

/// Lets the events of a clip set parameters of the animator on the same object.
struct AnimationEventHandler final : Component {
  void Trigger(const ParameterEvent& event) {
    if (auto* animator = GetComponent<Animator>()) animator->SetTrigger(event.name);
  }
  void Float(const ParameterEvent& event) {
    if (auto* animator = GetComponent<Animator>()) animator->SetFloat(event.name, event.number);
  }
  void Integer(const ParameterEvent& event) {
    if (auto* animator = GetComponent<Animator>()) animator->SetInteger(event.name, event.integer);
  }
  // There is no bool field in the event, so "Int" carries it: 0 is false, and any other number,
  // also a negative one, is true.
  void Bool(const ParameterEvent& event) {
    if (auto* animator = GetComponent<Animator>()) animator->SetBool(event.name, event.integer != 0);
  }
  void EventDebugger() { QvLog::Log("Event Fired by: <color=#ffa500ff>{}</color>", Object().Path()); }

  friend void Describe(Fields& f, AnimationEventHandler&) {
    using Self = AnimationEventHandler;
    f.Message("AnimationEventTrigger", &Self::Trigger).Message("AnimationEventFloat", &Self::Float);
    f.Message("AnimationEventInteger", &Self::Integer).Message("AnimationEventBool", &Self::Bool);
    f.Message("EventDebugger", &Self::EventDebugger);
  }
};

/// Base of components that do something in some states of their object's animator. "States" has a record for each.
template <class Settings>
class StateBehaviour : public Component {
 public:
  // Subscribes once, at creation. Without an animator at that moment the component stays idle,
  // even if one is added later. States without a record in `states_` are ignored.
  void OnCreated() override {
    auto* animator = GetComponent<Animator>();
    if (!animator) return;
    Keep(animator->StateEntered().AddListener([this](const std::string& state) {
      if (const Settings* settings = states_.Find(state)) OnStateEnter(*settings);
    }));
    Keep(animator->StateLeft().AddListener([this](const std::string& state) {
      if (const Settings* settings = states_.Find(state)) OnStateExit(*settings);
    }));
  }

 protected:
  virtual void OnStateEnter(const Settings& settings) = 0;
  virtual void OnStateExit(const Settings& settings) = 0;

  // Protected so that each derived class can expose it as "States" in its own `Describe`. The keys
  // must equal the state names that the animator reports.
  OrderedMap<std::string, Settings> states_;
};

struct StateSound {
  Shared<AudioClip> clip;
  float volume = 1, delay = 0;
};
struct StateSounds {
  // The looping and the repeated sound wait one second by default, the other two start without
  // delay. The volume stays 1 for all four.
  StateSound enter, loop{.clip = {}, .delay = 1}, repeat{.clip = {}, .delay = 1}, exit;
};
void Describe(Fields& f, StateSounds& s) {
  f("EnterAudio", s.enter.clip)("EnterAudioVolume", s.enter.volume)("EnterAudioDelay", s.enter.delay);
  f("LoopAudio", s.loop.clip)("LoopAudioVolume", s.loop.volume)("LoopAudioDelay", s.loop.delay);
  f("RepeatAudio", s.repeat.clip)("RepeatAudioVolume", s.repeat.volume)("RepeatAudioDelay", s.repeat.delay);
  f("ExitAudio", s.exit.clip)("ExitAudioVolume", s.exit.volume)("ExitAudioDelay", s.exit.delay);
}

/// Plays sounds on entering a state, during it, once for each run of its clip, and on leaving it.
class StateMachineAudio final : public StateBehaviour<StateSounds> {
 public:
  void Inject(SoundManager& sounds) { sounds_ = &sounds; }
  void OnDisabled() override { EndSounds(); }
  friend void Describe(Fields& f, StateMachineAudio& c) { f("States", c.states_); }

 private:
  void OnStateEnter(const StateSounds& state) override {
    Play(state.enter);
    Play(state.loop, true);
    // Remembered here because `OnDisabled` has no state record from which to learn which loop to
    // stop.
    loop_ = state.loop.clip;
    if (state.repeat.clip) StartTask(CoRepeat(state.repeat));
  }
  void OnStateExit(const StateSounds& state) override {
    // The exit sound is started apart from the tasks, so the `EndSounds` that follows ends only
    // the repeats and the loop.
    Play(state.exit);
    EndSounds();
  }
  void EndSounds() {
    StopTasks();
    // The exchange empties `loop_`, so disabling the object after the state was left does not stop
    // the same loop twice. The loop is stopped by its clip's name, not by a handle.
    if (const Shared<AudioClip> loop = std::exchange(loop_, {})) sounds_->StopLoopingSoundEffect(loop->Name());
  }
  // Takes the sound by value, so the coroutine has its own copy while it waits. It plays at once
  // and then after each state length: with a length of 2 seconds it plays at 0, 2, 4 and so on,
  // each time plus the sound's own delay.
  Task<> CoRepeat(StateSound sound) {
    while (const auto* animator = GetComponent<Animator>()) {
      Play(sound);
      // Without this exit, a length of zero would give a wait of no time and an endless run of
      // sounds. Such a state gets the sound once.
      if (animator->StateLength() <= 0) break;
      // The wait uses the same clock as the animator, so the sounds keep step with the clip when
      // game time is slowed or stopped.
      co_await (animator->IsUnscaled() ? RealSeconds(animator->StateLength()) : Seconds(animator->StateLength()));
    }
  }
  void Play(const StateSound& sound, bool isLoop = false) {
    // An empty clip means that the author wants no sound at this point.
    if (sound.clip)
      sounds_->PlaySoundEffect(sound.clip, {.volume = sound.volume, .delay = sound.delay, .loop = isLoop});
  }

  SoundManager* sounds_ = nullptr;
  Shared<AudioClip> loop_;
};

struct StateEffects {
  Shared<Template> enter, exit;
};
void Describe(Fields& f, StateEffects& s) { f("EnterEffect", s.enter)("ExitEffect", s.exit); }

/// Adds a copy of a template below its object on entering or leaving a state.
class StateMachineEffect final : public StateBehaviour<StateEffects> {
  friend void Describe(Fields& f, StateMachineEffect& c) { f("States", c.states_); }
  void OnStateEnter(const StateEffects& state) override { Spawn(state.enter); }
  void OnStateExit(const StateEffects& state) override { Spawn(state.exit); }
  void Spawn(const Shared<Template>& effect) {
    // The zero position replaces the one stored in the template, so the copy sits at its parent's
    // origin. The component keeps no hold on the copy, so leaving the state does not remove it.
    if (effect && Object().IsActiveInHierarchy()) GetScene().Instantiate(*effect, &Object()).SetLocalPosition({});
  }
};

/// Takes the message "FootStep" with "Left" or "Right".
struct FootStepEffect final : Component {
  void Inject(SoundManager& manager) { sounds = &manager; }
  void FootStep(const std::string& foot) {
    // Other arguments are ignored, and the comparison is case-sensitive.
    if (foot == "Left" || foot == "Right") sounds->PlaySoundEffect(foot == "Left" ? left : right);
  }
  friend void Describe(Fields& f, FootStepEffect& c) {
    f("LeftAudioClip", c.left)("RightAudioClip", c.right).Message("FootStep", &FootStepEffect::FootStep);
  }

  SoundManager* sounds = nullptr;
  Shared<AudioClip> left, right;
};

}  // namespace

// `AnimatorSet` appears three times, once for each parameter type, because a template can only
// name a concrete type. The value type and the setter must match.
void AddAnimatorBehaviours(Components& components) {
  components.Add<AnimationBehaviour>("AnimationBehaviour");
  components.Add<AnimationEventHandler>("AnimationEventHandler");
  components.Add<AnimatorSet<bool, &Animator::SetBool>>("AnimatorSetBool");
  components.Add<AnimatorSet<float, &Animator::SetFloat>>("AnimatorSetFloat");
  components.Add<AnimatorSet<int, &Animator::SetInteger>>("AnimatorSetInteger");
  components.Add<AnimatorSetTrigger>("AnimatorSetTrigger");
  components.Add<FootStepEffect>("FootStepEffect");
  components.Add<StateMachineAudio>("StateMachineAudio");
  components.Add<StateMachineEffect>("StateMachineEffect");
}

}  // namespace velkor::ui
