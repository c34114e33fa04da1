#pragma once

#include "base/async/workers.h"
#include "base/log/log_capture.h"
#include "base/time/device_clock.h"
#include "engine/draw/graphics.h"
#include "framework/context.h"
#include "server/game_server.h"
#include "startup/engine.h"
#include "startup/program.h"
#include "tests/support/device_settings.h"
#include "tests/support/direct_transport.h"
#include "tests/support/temporary_folder.h"

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

class TestModule;

/// The whole client and the local server in one process, on a virtual clock. Tests use it through `ProgramTest`.
struct SimulatedProgram {
  explicit SimulatedProgram(const server::GameServer::Options& serverOptions) : server(serverOptions, clock) {
    SetLanguageAndTimeZone();
    server.GetWorld().questRules = {};
  }
  ~SimulatedProgram() { StopProgram(); }

  /// The server has no quest campaign until this is called.
  void OfferQuestCampaign() {
    server.GetWorld().questRules = server.GetWorld().Rules<server::CampaignQuest::Rules>("Quests");
  }
  void StartProgram();
  /// As if it had been killed. The profile and the server stay.
  void StopProgram();
  /// For the next start: the server does what the first such request asks, but a gateway answers in its place.
  void LoseReplyOnce(std::string_view pathEnding);
  /// Runs one frame of that length.
  void Advance(std::chrono::milliseconds length);

  template <class T>
  T& Get() {
    return program->Root().Get<T>();
  }

  LogCapture log;
  ManualClock clock{DateTime(2024, 3, 5, 12, 0, 0, DateTimeKind::Utc)};
  server::GameServer server;
  TemporaryFolder profile;
  Workers workers{0};
  int frames = 0;
  std::vector<std::string> openedAddresses;  // in place of a browser
  bool hasBrowser = true;
  bool isUpright = false;  // what the game has asked of the device

  // For the next start.
  std::filesystem::path profileFolder = profile.Path();
  std::string edition{kDefaultEdition};
  std::string language;          // the device's
  std::optional<Screen> window;  // of this size, which upright games turn; otherwise the screen is the design's
  bool isMaximized = false;      // then upright games can't turn the window
  bool skipsAnimations = true;
  bool showsLobbyPrompts = false;  // punch cards, unread letters and campaigns
  bool showsOnboarding = false;    // the age gate, the terms and the tutorials
  std::function<void(AppConfig&)> configure;
  std::function<void(TestModule&)> bind;         // further bindings of the root context
  std::function<void(startup::Program&)> start;  // in place of its boot
  DirectTransport::Interceptor interceptor;

  std::optional<startup::Engine> engine;
  std::unique_ptr<Graphics> uprightScreen;
  std::optional<DirectTransport> transport;
  std::optional<startup::Program> program;
};

}  // namespace velkor
