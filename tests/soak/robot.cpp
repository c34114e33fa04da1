/*
 * Turns a list of touchable controls into random gestures and learns from what follows them. `Act`
 * picks a gesture and plans its presses, moves and lifts in `steps_` by frame number; `Update`,
 * called once a frame, carries out those that are due. `Choose` remembers the control it picked,
 * and a `Note` call within a few frames adds to that control's experience, which weighs on later
 * choices. The next `Act` should wait for `IsIdle`, or its steps mix with those still planned.
 */
#include "tests/soak/robot.h"

#include "devtools/automation/touch_point.h"
#include "engine/input/box_collider.h"
#include "engine/input/input.h"
#include "engine/input/input_gate.h"
#include "engine/input/pointers.h"
#include "engine/scene/scene.h"
#include "tests/soak/journal.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::soak {
namespace {

constexpr int kFramesForAnEffect = 10;
constexpr int kFramesUntilBored = 600;

/// "Settings/Body/Ok", short enough for the journal.
std::string_view ShortPath(std::string_view path) {
  constexpr size_t kLongest = 70;
  // Cuts after the first slash within the last 70 characters. Without one there, `find` gives
  // `npos`, adding 1 wraps to 0, and the whole path stays.
  return path.size() <= kLongest ? path : path.substr(path.find('/', path.size() - kLongest) + 1);
}

}  // namespace

bool Robot::TakesTouches(const GameObject& object) {
  if (const auto* button = object.GetComponent<ui::BaseButton>(); button && !button->IsButtonEnabled()) return false;
  if (const auto* widget = object.GetComponent<ui::GuiWidgetBase>())
    return widget->IsEnabled() && widget->IsAcceptingInput();
  return object.GetComponentInParent<PressTarget>() || object.GetComponentInParent<DragTarget>();
}

std::vector<Robot::Control> Robot::FindControls(Scene& scene) {
  std::vector<Control> controls;
  const InputGate& gate = scene.System<InputGate>();
  if (!gate.IsOpen()) return controls;
  for (const GameObject* root : scene.Roots()) {
    for (const BoxCollider* collider : root->GetComponentsInChildren<BoxCollider>()) {
      const GameObject& object = collider->Object();
      if (!collider->IsEnabled() || !TakesTouches(object) || !gate.MayBegin(object, object.Position().z)) continue;
      try {
        controls.push_back({object.Path(), devtools::FindTouchPoint(scene, object), object});
      } catch (const std::runtime_error&) {  // covered or off the screen
      }
    }
  }
  return controls;
}

void Robot::Update(Input& input) {
  // Steps of the same frame run in the order in which they were planned. A step planned after this
  // call with a delay of 0 runs in the next one, as `frame_` has moved on by then.
  for (; !steps_.empty() && steps_.begin()->first <= frame_; steps_.erase(steps_.begin()))
    steps_.begin()->second(input);
  ++frame_;
}

Robot::Experience* Robot::LastTouched() { return frame_ <= touchEnds_ + kFramesForAnEffect ? lastTouched_ : nullptr; }

void Robot::NotePlay() {
  boredAt_ = frame_ + kFramesUntilBored;
  // Plays can't exceed tries, so a tap that sets off several plays counts no more than one that
  // sets off a single play each time.
  if (Experience* control = LastTouched()) control->plays = std::min(control->plays + 1, control->tries);
}

void Robot::NoteChangeOfScreen() {
  boredAt_ = frame_ + kFramesUntilBored;
  if (Experience* control = LastTouched()) ++control->exits;
}

void Robot::NoteDialog() {
  if (Experience* control = LastTouched()) ++control->dialogs;
}

void Robot::Act(const std::vector<Control>& controls, Aim aim) {
  const bool isBored = aim == Aim::Play && frame_ >= boredAt_;
  const bool stays = aim == Aim::Play && !isBored;
  const auto choose = [&]() -> const Control& { return Choose(controls, isBored ? Aim::Explore : aim); };
  // While it stays in a game the roll starts at 5, which rules out both branches with the back
  // key. When bored it also presses that key on 76 to 99, and chooses like an explorer.
  const int roll = random_.Between(stays ? 5 : 0, 99);
  if (swipesLeft_ > 0 && !controls.empty()) {
    --swipesLeft_;
    Touch(0, random_.Pick(controls), random_.Between(3, 15), swipe_);
    return Rest(20);
  } else if (roll < 3 || (isBored && roll > 75)) {
    PressBack();
  } else if (controls.empty() || (roll >= 5 && roll < 10)) {
    // only waits
  } else if (roll < 5) {
    // `PressBack` forgets the touched control, so what follows isn't credited to this tap.
    Tap(choose());
    PressBack();
  } else if (roll < 14) {
    Touch(0, choose(), random_.Between(20, 70));
  } else if (roll < 17) {
    Touch(0, choose(), 1);
    Touch(1, choose(), 1);
  } else if (roll < 22) {
    const std::string text = random_.Between(0, 3) ? random_.Pick(words_) : std::to_string(random_.Between(0, 99));
    After(0, [text](Input& input) { input.Type(text); });
  } else if (roll < (stays ? 23 : 32)) {
    PlanSwipes(stays ? 1 : 6);
  } else {
    const Control& control = choose();
    Tap(control);
    tapped_ = control.object;
  }
  // Impatient half of the time, so that it also acts in the middle of animations.
  Rest(random_.Between(0, 1) ? random_.Between(2, 12) : random_.Between(20, 120));
}

void Robot::Tap(const Control& control) {
  Touch(0, control, random_.Between(1, 3));
  Rest(30);
}

void Robot::TapQuickly(const Control& control) {
  Touch(0, control, 1);
  Rest(random_.Between(2, 6));
}

void Robot::PlanSwipes(int most) {
  swipe_ = {random_.Between(0, 2) ? random_.Between(-900.f, -200.f) : random_.Between(0.f, 900.f),
            random_.Between(-200.f, 200.f)};
  swipesLeft_ = random_.Between(1, most);
}

void Robot::PressBack() {
  journal_.Add("back key");
  ++actions_;
  lastTouched_ = nullptr;
  After(0, [](Input& input) { input.PressKey(Key::Back); });
  After(2, [](Input& input) { input.ReleaseKey(Key::Back); });
  Rest(30);
}

// Needs at least one control. The result refers into `controls`, so it lives no longer than they
// do.
const Robot::Control& Robot::Choose(const std::vector<Control>& controls, Aim aim) {
  const auto highest = std::ranges::max(controls, {}, [](const Control& control) { return control.point.y; }).point.y;
  const auto weigh = [&](const Control& control) {
    const Experience& known = experience_[control.path];
    const float tries = 1 + static_cast<float>(known.tries);
    const float novelty = 100 / (tries * tries);
    // An untried control weighs 100 + 3 here, one tried 9 times about 1 + 0.95.
    if (aim == Aim::Explore) return novelty + 3 / std::sqrt(tries);
    if (aim == Aim::FindGame) return known.tries == 0 || known.exits > 0 ? novelty : known.dialogs > 0 ? 0.1f : 1;
    if (known.exits > known.plays) return 0.01f;
    if (known.dialogs > known.plays) return 0.1f;
    // Games put their main control at the bottom and navigation at the top.
    const float place = control.point.y < highest / 2 ? 3 : 0.3f;
    // A control in the lower half that was tried 9 times and played each time weighs 3 * 1.1 + 90
    // = 93.3, an untried one there 3 * 11 = 33.
    return place * (1 + novelty / 10) + 100 * static_cast<float>(known.plays) / tries;
  };
  float left = 0;
  for (const Control& control : controls) left += weigh(control);
  // Picks in proportion to weight: with weights of 103 and 2, a draw of 104 passes the first and
  // lands on the second. The last control is left out of the search as the fallback, so rounding
  // can't leave it without a result.
  left = random_.Between(0.f, left);
  const auto chosen =
      std::find_if(controls.begin(), controls.end() - 1, [&](auto& one) { return (left -= weigh(one)) <= 0; });
  lastTouched_ = &experience_[chosen->path];
  ++lastTouched_->tries;
  return *chosen;
}

void Robot::Touch(int finger, const Control& control, int frames, Vector2 drag) {
  const bool isDrag = drag != Vector2();
  touchEnds_ = frame_ + frames;
  ++actions_;
  if (isDrag) lastTouched_ = nullptr;
  journal_.Add(fmt::format("{} {}", isDrag ? "drag" : frames > 3 ? "hold" : "tap", ShortPath(control.path)));
  // The point is copied because the step runs later, when the list of controls may be gone.
  After(0, [=, point = control.point](Input& input) { input.PressFinger(finger, point); });
  for (int frame = 1; isDrag && frame < frames; ++frame) {
    // A drag of 300 over 3 frames moves to 100, then to 200, and then lifts.
    const Vector2 point = control.point + drag * (static_cast<float>(frame) / static_cast<float>(frames));
    After(frame, [=](Input& input) { input.MoveFinger(finger, point); });
  }
  After(frames, [=](Input& input) { input.LiftFinger(finger); });
}

}  // namespace velkor::soak
