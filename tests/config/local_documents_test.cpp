/*
 * Reads script documents from a developer's folder with the loader that needs no server. The
 * folder is looked up relative to the working directory, so the fixture moves the whole process
 * into a temporary folder and back again. ScriptOf starts a coroutine and returns its result at
 * once, with "none" for a document that can't be had.
 */
#include "base/files.h"
#include "base/log/log_capture.h"
#include "config/documents/yendra_local.h"
#include "config/yendra_config.h"
#include "config/yendra_settings.h"
#include "engine/scene/frame_loop.h"
#include "framework/config_manager.h"
#include "framework/prefs/player_prefs.h"
#include "tests/support/temporary_folder.h"

#include <gtest/gtest.h>

namespace velkor::config {

/// A developer's documents beside the program.
struct LocalDocumentsTest : testing::Test {
  LocalDocumentsTest() { std::filesystem::current_path(folder.Path()); }
  // The body of the destructor runs before the members go, so the process has left the folder by
  // the time it is removed.
  ~LocalDocumentsTest() override { std::filesystem::current_path(before); }

  std::string ScriptOf(std::string id) {
    std::string script;
    runner.Start(CoAsk(std::move(id), script));
    return script;
  }
  Task<> CoAsk(std::string id, std::string& script) {
    const auto document = co_await loader.GetYendraConfig<YendraLuaConfig>(std::move(id));
    script = document ? document->lua : "none";
  }

  const std::filesystem::path before = std::filesystem::current_path();
  LogCapture log;
  TemporaryFolder folder;
  FrameLoop frames;
  CoroutineRunner runner{frames.Tasks(), nullptr};
  PlayerPrefs prefs{frames.Tasks()};
  ConfigManager app{folder.Path(), prefs};
  // Filled in by a lambda so that local mode and its directory are already set when the members
  // below receive the settings.
  YendraSettings settings = [this] {
    YendraSettings local(app);
    local.yendraLocalModeEnabled = true;
    local.yendraLocalDirectory = "qa";
    return local;
  }();
  YendraLocal local{settings};
  LocalOnlyYendraConfigLoader loader{local, Logger::Get("YENDRA")};
};

TEST_F(LocalDocumentsTest, ComeFromTheirFolderWithoutAServer) {
  const std::filesystem::path documents = "Assets/Config/YendraLocal/qa";
  // A .lua file is the script itself, while a .json file carries it in the field "Lua".
  WriteFile(documents / "Intro.lua", "say('hello')");
  WriteFile(documents / "Outro.json", R"({"Lua": "return"})");
  WriteFile(documents / "Broken.json", "{");
  // This file is valid and lies exactly where four steps up from the documents' folder lead, so
  // only its place can be the reason for refusing it.
  WriteFile("Outside.json", R"({"Lua": "return"})");
  EXPECT_EQ(ScriptOf("Intro"), "say('hello')");
  EXPECT_EQ(ScriptOf("Outro"), "return");
  // Drops earlier lines, so that each id below answers for exactly one.
  log.Take();
  for (const char* id : {"Broken", "Missing", "../../../../Outside"}) {
    EXPECT_EQ(ScriptOf(id), "none");
    EXPECT_EQ(log.Take().size(), 1) << id;
  }
}

}  // namespace velkor::config
