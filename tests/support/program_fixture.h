#pragma once

#include "base/async/workers.h"
#include "base/log/log_capture.h"
#include "base/time/device_clock.h"
#include "framework/context.h"
#include "server/game_server.h"
#include "startup/engine.h"
#include "startup/program.h"
#include "tests/support/direct_transport.h"
#include "tests/support/temporary_folder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor {

class TestModule;

/// The whole client and the local server on a virtual clock, for the tests of any module:
///
///   StartProgram();
///   ASSERT_TRUE(ArriveHome());
///   ASSERT_TRUE(Tap("LanternMoor"));
///   ASSERT_TRUE(RunUntil([&] { return FindActive("SpinButton"); }));
///
/// The simulated player reads each message dialog and taps its "Ok", unless `dismissesMessages` is off.
struct ProgramTest : testing::Test {
  /// `content` is the folder from which the server takes its documents and rules.
  explicit ProgramTest(std::filesystem::path content = "content")
      : server({.content = std::move(content), .seed = 1}, clock) {}
  ~ProgramTest() override;

  void StartProgram();
  /// As if the player had closed it. The profile and the server stay.
  void StopProgram();

  template <class T>
  T& Get() {
    return program->Root().Get<T>();
  }

  void RunFrame();
  void RunFor(double seconds);
  /// False when the condition still doesn't hold after that much virtual time.
  bool RunUntil(const std::function<bool()>& condition, double seconds = 60);
  /// A screen is loaded and nothing locks it.
  bool IsHome();
  bool ArriveHome();

  /// The first active object of that name; "Settings/Ok" is an "Ok" anywhere below a "Settings". Null if there is none.
  GameObject* FindActive(std::string_view names);
  /// Waits until that object is on the screen and not covered, then taps it through the engine's input. Fails with the
  /// reason after `seconds`.
  testing::AssertionResult Tap(std::string_view names, double seconds = 10);

  LogCapture log;
  ManualClock clock{DateTime(2024, 3, 5, 12, 0, 0, DateTimeKind::Utc)};
  server::GameServer server;
  TemporaryFolder profile;
  std::filesystem::path profileFolder = profile.Path();
  Workers workers{0};
  std::function<void(AppConfig&)> configure;
  std::function<void(TestModule&)> bind;  // further bindings of the root context
  std::chrono::milliseconds frameTime{50};
  bool dismissesMessages = true;
  std::function<void(const std::string& title)> onMessage;
  std::vector<std::string> messages;  // titles that the player has read
  int frames = 0;

  std::optional<startup::Engine> engine;
  std::optional<DirectTransport> transport;
  std::optional<startup::Program> program;

 private:
  void Advance();
  void TapAt(Vector2 screenPoint);
  void DismissMessage();

  Ref<GameObject> lastMessage_;
};

}  // namespace velkor
