/*
 * Starts the whole client in the test's own process, joined to a local game server by a direct
 * transport, and moves it one frame at a time. RunFrame() advances the clock and the frames
 * together, then notes and confirms a message if one is open; ArriveHome() repeats this until the
 * lobby is ready. StartProgram() can be called again for a restart, as server, clock and profile
 * folder outlive the program. What a test sets in configure must be set before that call.
 */
#pragma once

#include "base/device_clock.h"
#include "base/log_capture.h"
#include "base/workers.h"
#include "engine/draw/drawing.h"
#include "framework/context.h"
#include "framework/event_manager.h"
#include "server/game_server.h"
#include "startup/engine.h"
#include "startup/program.h"
#include "tests/direct_transport.h"
#include "tests/temporary_folder.h"
#include "tests/test_context.h"
#include "ui/dialogs/dialog.h"
#include "ui/i_main_controller.h"
#include "ui/view_locker_manager.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace velkor::startup {

/// The whole client and the game server, in time that only the test moves. A player reads each message and presses its
/// button.
struct ProgramTest : testing::Test {
  ~ProgramTest() override {
    // Stopped here because the program uses members of this class, which are destroyed after this
    // body. What it logs while stopping is then part of the output.
    StopProgram();
    if (!HasFailure()) return;
    for (const LogCapture::Line& line : log.Take()) {
      if (line.level >= LogLevel::Error) fmt::print("{}: {}\n", line.logger, line.text);
    }
  }

  void StartProgram() {
    StopProgram();
    // Each of the three is given the one before it: the transport uses the engine's frames, and
    // the program runs on the engine.
    engine.emplace(workers, nullptr);
    transport.emplace(engine->frames, server);
    program.emplace(*engine, workers, ProgramOptions{.profile = profileFolder, .configure = [this](AppConfig& config) {
                                                       config.networkEndpoint = server.Url();
                                                       config.masterAnimationTuningFactor = 0;
                                                       // Called last, so a test can override the endpoint
                                                       // and the tuning factor set above.
                                                       if (configure) configure(config);
                                                     }});
    // Added before Start(), so that the program already finds the test's transport and clock when
    // it begins.
    program->Root().AddModule<TestModule>([this](TestModule& module) {
      module.Rebind<network::HttpTransport>().To(*transport).CrossContext();
      module.Rebind<DeviceClock>().To(static_cast<DeviceClock&>(clock)).CrossContext();
    });
    program->Start();
  }
  /// As if the player had closed it.
  void StopProgram() {
    // The reverse of the order in which they are made, so that nothing outlives what it refers to.
    // Without a running program this does nothing.
    program.reset();
    transport.reset();
    engine.reset();
  }

  template <class T>
  T& Get() {
    // Only valid between StartProgram() and StopProgram(), as the program is empty otherwise.
    return program->Root().Get<T>();
  }

  void RunFrame() {
    // The same 50 ms as the frame below, so that the server's time and the client's don't drift
    // apart.
    clock.Advance(std::chrono::milliseconds(50));
    // Nobody watches: a few frames show whether all can be drawn.
    engine->scene.System<Drawing>().SetGraphics(++frames % 10 == 0 ? &engine->graphics : nullptr);
    engine->frames.Run(0.05);
    ui::Dialog* message = engine->scene.Roots().empty() ? nullptr : FindMessage();
    if (!message) return;
    // The title is noted and the test's callback runs while the dialog is still open, since
    // pressing its button may close it. At most one message is answered in a frame.
    messages.push_back(message->Content().title);
    if (onMessage) onMessage(messages.back());
    message->PressOk();
  }
  ui::Dialog* FindMessage() {
    GameObject* object = engine->scene.FindDeep("Message");
    return object ? object->GetComponent<ui::Dialog>() : nullptr;
  }
  bool IsHome() {
    return !Get<ui::IMainController>().IsTransitioning() && Get<ui::IMainController>().GetSubview() &&
           !Get<ui::ViewLockerManager>().IsLocked();
  }
  /// False when the player isn't there after ten minutes.
  bool ArriveHome() {
    // 12,000 frames of 0.05 s are 600 s of simulated time.
    for (int frame = 0; frame < 12'000; ++frame) {
      RunFrame();
      if (IsHome()) return true;
    }
    return false;
  }

  LogCapture log;
  ManualClock clock{DateTime(2024, 3, 5, 12, 0, 0, DateTimeKind::Utc)};
  server::GameServer server{{.seed = 1}, clock};
  TemporaryFolder profile;
  // Begins as the temporary folder, but a test may name another one before it starts the program.
  std::filesystem::path profileFolder = profile.Path();
  Workers workers{0};
  std::function<void(AppConfig&)> configure;
  std::function<void(const std::string& title)> onMessage;
  std::vector<std::string> messages;  // that the player has read
  int frames = 0;
  std::optional<Engine> engine;
  std::optional<DirectTransport> transport;
  std::optional<Program> program;
};

}  // namespace velkor::startup
