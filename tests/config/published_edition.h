#pragma once

#include "base/time/device_clock.h"
#include "config/documents/yendra_manifest_loader.h"
#include "network/account/anonymous_account_creater.h"
#include "server/game_server.h"
#include "tests/config/config_program.h"
#include "tests/network/network_fixture.h"
#include "tests/support/direct_transport.h"

#include <chrono>
#include <filesystem>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::config {

/// The whole way of what is published: from a file in a content folder over the game server to whoever asks for it.
struct PublishedEditionTest : network::ClientTest {
  PublishedEditionTest() {
    StartAgain();
    Wait(Get<network::AnonymousAccountCreater>().CreateAnonymousAccount());
  }
  ~PublishedEditionTest() override { Quit(); }

  void AddModules(Context& root) override { program.AddTo(root); }
  void StartAgain() {
    Quit();
    StartContext(transport, gameServer.Url());
    log.Take();
  }
  void Wait(const TaskHandle& task) {
    for (int frame = 0; frame < 600 && task.IsRunning(); ++frame) {
      clock.Advance(std::chrono::milliseconds(100));
      frames.Run(0.1);
    }
    EXPECT_EQ(task.Outcome(), TaskOutcome::Finished);
  }
  void Run(Task<> task) { Wait(context->Runner().Start(std::move(task))); }
  void Refresh() { Wait(Get<YendraManifestLoader>().LoadManifest(nullptr)); }

  /// How often the server was asked for a path that begins so, since the last look.
  int CountServed(std::string_view path) {
    const std::vector<LogCapture::Line> lines = log.Take();
    return static_cast<int>(std::ranges::count_if(lines, [path](const LogCapture::Line& line) {
      return line.logger == "SERVER" && line.text.starts_with(fmt::format("GET {}", path));
    }));
  }

  ManualClock clock;
  std::filesystem::path content = folder / "content";
  server::GameServer gameServer{{.content = content, .bundles = folder / "bundles"}, clock};
  DirectTransport transport{frames, gameServer};
  ConfigProgram program;
};

}  // namespace velkor::config
