#pragma once

#include "base/async/workers.h"
#include "base/log/log_capture.h"
#include "engine/input/input.h"
#include "framework/context.h"
#include "startup/engine.h"
#include "tests/support/temporary_folder.h"

#include <gmock/gmock.h>

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::ui {

/// The engine with the sample edition's content, and a finger.
struct WidgetFixture : testing::Test {
  WidgetFixture();

  /// An object from a template's text.
  GameObject& Make(std::string_view json, Services* services = nullptr);
  template <class T>
  T& Make(std::string_view json) {
    return *Make(json).GetComponent<T>();
  }
  template <class T>
  T& Get() {
    return context.Get<T>();
  }

  void Run(double seconds);
  // In world units. Each runs one frame.
  void Press(Vector2 world, int finger = 0);
  void Move(Vector2 world, int finger = 0);
  void Lift(int finger = 0);
  void Cancel();
  /// Also runs the frame after the press, in which a button goes down.
  void Hold(Vector2 world = {});
  void Tap(Vector2 world = {});
  /// At an even speed; the finger stays down.
  void Drag(Vector2 from, Vector2 to, double seconds = 0.5);

  /// A listener that notes the word.
  auto Note(std::string word) {
    return [this, word](const auto&...) { notes.push_back(word); };
  }
  std::vector<std::string> TakeNotes() { return std::exchange(notes, {}); }

  LogCapture log;
  TemporaryFolder folder;
  Workers workers{0};
  std::vector<std::string> notes;
  startup::Engine engine{workers, nullptr};
  Context& context;
  Input& input = engine.scene.System<Input>();
  double frameTime = 1.0 / 60;
  Subscriptions listeners;

 private:
  Vector2 ToScreen(Vector2 world);
  int templates_ = 0;
};

}  // namespace velkor::ui
