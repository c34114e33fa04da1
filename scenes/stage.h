#pragma once

#include "base/async/task_loop.h"
#include "engine/draw/camera.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/input/input.h"
#include "engine/text/text.h"
#include "framework/forward.h"
#include "startup/engine.h"

#include <gtest/gtest.h>

#include <string>
#include <string_view>
#include <utility>

namespace velkor::scenes {

/// Where one scene plays: an engine of its own with the project's content, a camera on the design's plane, and the
/// steps that lead through it.
///
/// scenes/engine/tweens.cpp is the scene "engine/tweens"; it defines
///
///   Task<> CoEngineTweens(Stage& stage) {
///     GameObject& lantern = stage.AddSprite("Fair/LanternGold", {-400, 0});
///     co_await stage.Step("The lantern moves to the right");
///     co_await Tween(lantern, 0.5).MoveTo({400, 0});
///     EXPECT_EQ(lantern.LocalPosition(), Vector3(400, 0));
///   }
///
/// A window waits before each step until it is asked to go on. Tests go on at once, with a clock that only moves when
/// told; what the expectations find, and every error in the log, fails them.
class Stage {
 public:
  /// Without a window, the screen has the given size.
  Stage(Workers& workers, Graphics* window, Screen screen = {});
  ~Stage();
  Stage(const Stage&) = delete;
  Stage& operator=(const Stage&) = delete;

  FrameLoop& Frames() { return engine_.frames; }
  Scene& GetScene() { return engine_.scene; }
  /// Shows everything, in the design's units.
  Camera& GetCamera() { return *camera_; }
  Input& GetInput() { return engine_.scene.System<Input>(); }
  Audio& GetAudio() { return engine_.audio; }
  Resources& GetResources() { return engine_.resources; }
  startup::Engine& GetEngine() { return engine_; }

  /// The services of the framework and the user interface. The viewport's camera takes the place of the stage's.
  Context& StartRootContext();

  /// A copy of the template of that name.
  GameObject& Add(std::string_view path, GameObject* parent = nullptr, Services* services = nullptr);
  GameObject& AddSprite(std::string_view path, Vector3 place, GameObject* parent = nullptr);
  Text& AddText(std::string text, Vector3 place, float size = 40, std::string_view font = "Sentences");
  /// An object with one component.
  template <class T>
  T& Add(std::string name, Vector3 place = {}, GameObject* parent = nullptr) {
    GameObject& object = GetScene().Create(std::move(name), parent);
    object.SetLocalPosition(place);
    return object.AddComponent<T>();
  }

  /// Says what happens next, and waits until it may.
  auto Step(std::string next) {
    next_ = std::move(next);
    isWaiting_ = true;
    return Until([this] { return !isWaiting_; });
  }

  // What a player does, in the world's units.
  void Press(Vector2 world, int finger = 0) { GetInput().PressFinger(finger, ToScreen(world)); }
  void Move(Vector2 world, int finger = 0) { GetInput().MoveFinger(finger, ToScreen(world)); }
  void Lift(int finger = 0) { GetInput().LiftFinger(finger); }
  Task<> CoTap(Vector2 world);
  Task<> CoTap(const GameObject& object);

  /// What can be seen now, also where there is no window.
  Image TakeScreenshot() { return engine_.TakeScreenshot(); }
  /// Its colour at a point of the world.
  Color ColorAt(const Image& image, Vector2 world) const;

  // For whoever shows the scene.
  void Play(Task<> (*scene)(Stage&));
  bool IsPlaying() const { return play_.Outcome() == TaskOutcome::Running; }
  bool IsWaiting() const { return isWaiting_; }
  /// The step that it waits for or that has begun last.
  const std::string& NextStep() const { return next_; }
  void GoOn() { isWaiting_ = false; }

 private:
  Vector2 ToScreen(Vector2 world) const { return camera_->WorldToScreen(world).XY(); }

  startup::Engine engine_;
  Ref<Camera> camera_;
  std::string next_;
  bool isWaiting_ = false;
  CoroutineRunner tasks_;
  TaskHandle play_;
};

}  // namespace velkor::scenes
