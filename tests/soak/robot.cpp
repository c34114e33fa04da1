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

bool TakesTouches(const GameObject& object) {
  if (const auto* button = object.GetComponent<ui::BaseButton>(); button && !button->IsButtonEnabled()) return false;
  if (const auto* widget = object.GetComponent<ui::GuiWidgetBase>()) return widget->IsAcceptingInput();
  return object.GetComponentInParent<PressTarget>() || object.GetComponentInParent<DragTarget>();
}

/// "Settings/Body/Ok", short enough for the journal.
std::string_view ShortPath(std::string_view path) {
  constexpr size_t kLongest = 70;
  return path.size() <= kLongest ? path : path.substr(path.find('/', path.size() - kLongest) + 1);
}

}  // namespace

std::vector<Robot::Control> Robot::FindControls(Scene& scene) {
  std::vector<Control> controls;
  const InputGate& gate = scene.System<InputGate>();
  if (!gate.IsOpen()) return controls;
  for (const GameObject* root : scene.Roots()) {
    for (const BoxCollider* collider : root->GetComponentsInChildren<BoxCollider>()) {
      const GameObject& object = collider->Object();
      if (!collider->IsEnabled() || !TakesTouches(object) || !gate.MayBegin(object, object.Position().z)) continue;
      try {
        controls.push_back({object.Path(), devtools::FindTouchPoint(scene, object)});
      } catch (const std::runtime_error&) {  // covered or off the screen
      }
    }
  }
  return controls;
}

void Robot::Update(Input& input) {
  for (; !steps_.empty() && steps_.begin()->first <= frame_; steps_.erase(steps_.begin()))
    steps_.begin()->second(input);
  ++frame_;
}

void Robot::Act(const std::vector<Control>& controls) {
  const int roll = random_.Between(0, 99);
  if (roll < 3) {
    PressBack();
  } else if (roll < 10 || controls.empty()) {
    // only waits
  } else if (roll < 14) {
    Touch(0, Choose(controls), random_.Between(20, 70));
  } else if (roll < 20) {
    Touch(0, Choose(controls), random_.Between(3, 15),
          {random_.Between(-500.f, 500.f), random_.Between(-200.f, 200.f)});
  } else if (roll < 23) {
    Touch(0, Choose(controls), 1);
    Touch(1, Choose(controls), 1);
  } else if (roll < 25) {
    Tap(Choose(controls));
    PressBack();
  } else if (roll < 27) {
    After(0, [text = std::to_string(random_.Between(0, 99))](Input& input) { input.Type(text); });
  } else {
    Tap(Choose(controls));
  }
  // Impatient half of the time, so that it also acts in the middle of animations.
  Rest(random_.Between(0, 1) ? random_.Between(2, 12) : random_.Between(20, 120));
}

void Robot::Tap(const Control& control) {
  Touch(0, control, random_.Between(1, 3));
  Rest(30);
}

void Robot::PressBack() {
  journal_.Add("back key");
  After(0, [](Input& input) { input.PressKey(Key::Back); });
  After(2, [](Input& input) { input.ReleaseKey(Key::Back); });
  Rest(30);
}

const Robot::Control& Robot::Choose(const std::vector<Control>& controls) {
  // Games put their main control at the bottom and navigation at the top. Without a bias the robot would leave every
  // game after a few taps.
  const auto highest = std::ranges::max(controls, {}, [](const Control& control) { return control.point.y; }).point.y;
  const auto weigh = [&](const Control& control) {
    const float tries = 1 + static_cast<float>(tries_[control.path]);
    const float novelty = 100 / (tries * tries);
    return novelty + (control.point.y < highest / 2 ? 6 : 1) / std::pow(tries, 0.25f);
  };
  float left = 0;
  for (const Control& control : controls) left += weigh(control);
  left = random_.Between(0.f, left);
  const auto chosen =
      std::find_if(controls.begin(), controls.end() - 1, [&](auto& one) { return (left -= weigh(one)) <= 0; });
  ++tries_[chosen->path];
  return *chosen;
}

void Robot::Touch(int finger, const Control& control, int frames, Vector2 drag) {
  const bool isDrag = drag != Vector2();
  journal_.Add(fmt::format("{} {}", isDrag ? "drag" : frames > 3 ? "hold" : "tap", ShortPath(control.path)));
  After(0, [=, point = control.point](Input& input) { input.PressFinger(finger, point); });
  for (int frame = 1; isDrag && frame < frames; ++frame) {
    const Vector2 point = control.point + drag * (static_cast<float>(frame) / static_cast<float>(frames));
    After(frame, [=](Input& input) { input.MoveFinger(finger, point); });
  }
  After(frames, [=](Input& input) { input.LiftFinger(finger); });
}

}  // namespace velkor::soak
