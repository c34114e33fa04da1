#include "base/device_clock.h"
#include "config/configs_map.h"
#include "config/documents/yendra_manifest_loader.h"
#include "config/yendra_config.h"
#include "network/account/anonymous_account_creater.h"
#include "network/transport/curl_transport.h"
#include "server/game_server.h"
#include "tests/config/config_program.h"
#include "tests/network/network_fixture.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor::config {

/// The whole way of a document: from a file in the content folder over the game server to whoever asks for it.
struct PublishedDocumentsTest : network::ClientTest {
  PublishedDocumentsTest() {
    StartAgain();
    Wait(Get<network::AnonymousAccountCreater>().CreateAnonymousAccount());
  }
  ~PublishedDocumentsTest() override { Quit(); }

  void AddModules(Context& root) override { program.AddTo(root); }
  void Quit() {
    context.reset();
    frames.Run(0);
  }
  void StartAgain() {
    Quit();
    StartContext(transport, gameServer.Url());
    log.Take();
  }
  void Wait(const TaskHandle& task) {
    for (int frame = 0; frame < 600 && task.IsRunning(); ++frame) {
      gameServer.Poll();
      clock.Advance(std::chrono::milliseconds(100));
      frames.Run(0.1);
    }
    EXPECT_EQ(task.Outcome(), TaskOutcome::Finished);
  }

  void Refresh() { Wait(Get<YendraManifestLoader>().LoadManifest(nullptr)); }
  std::string ScriptOf(ConfigKey key) {
    std::string script;
    Wait(context->Runner().Start(CoAsk(key, script)));
    return script;
  }
  Task<> CoAsk(ConfigKey key, std::string& script) {
    const auto document = co_await Get<ConfigsMap>().GetYendraConfig<YendraLuaConfig>(key);
    script = document ? document->lua : "none";
  }
  /// What the server's log says since the last look.
  int DocumentsServed() {
    const std::vector<LogCapture::Line> lines = log.Take();
    return static_cast<int>(std::ranges::count_if(lines, [](const LogCapture::Line& line) {
      return line.logger == "SERVER" && line.text.find("yendraconfig") != std::string::npos;
    }));
  }

  ManualClock clock;
  std::filesystem::path documents = folder / "content/documents";
  server::GameServer gameServer{{.content = folder / "content"}, clock};
  network::CurlTransport transport{frames};
  ConfigProgram program;
};

TEST_F(PublishedDocumentsTest, ReachARunningClientWhenTheirFilesChange) {
  WriteFile(documents / "HudMeta.json", R"({"Lua": "return 1"})");
  WriteFile(documents / "DialogMeta.lua", "say('hello')");
  Refresh();
  EXPECT_EQ(ScriptOf(ConfigKeys::HudMeta), "return 1");
  EXPECT_EQ(ScriptOf(ConfigKeys::DialogMeta), "say('hello')");
  EXPECT_EQ(DocumentsServed(), 3) << "with the map of keys";

  StartAgain();
  Refresh();
  EXPECT_EQ(ScriptOf(ConfigKeys::HudMeta), "return 1");
  EXPECT_EQ(ScriptOf(ConfigKeys::DialogMeta), "say('hello')");
  EXPECT_EQ(DocumentsServed(), 0);

  WriteFile(documents / "HudMeta.json", R"({"Lua": "return 2"
  })");
  std::filesystem::last_write_time(documents / "HudMeta.json", std::filesystem::file_time_type::clock::now());
  Refresh();
  EXPECT_EQ(ScriptOf(ConfigKeys::HudMeta), "return 2");
  EXPECT_EQ(DocumentsServed(), 1);
}

}  // namespace velkor::config
