/*
 * Writes script documents into the content folder and checks that a running client gets their text
 * after a refresh, and how many requests this took. Scripts may be a JSON file with a Lua field or
 * a plain .lua file, and both are read through the same call. The counts show that unchanged
 * documents are not fetched again, even after a restart.
 */
#include "config/configs_map.h"
#include "config/yendra_config.h"
#include "tests/config/published_edition.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor::config {

struct PublishedDocumentsTest : PublishedEditionTest {
  std::string ScriptOf(ConfigKey key) {
    std::string script;
    Run(CoAsk(key, script));
    return script;
  }
  Task<> CoAsk(ConfigKey key, std::string& script) {
    const auto document = co_await Get<ConfigsMap>().GetYendraConfig<YendraLuaConfig>(key);
    script = document ? document->lua : "none";
  }

  std::filesystem::path documents = content / "documents";
};

TEST_F(PublishedDocumentsTest, ReachARunningClientWhenTheirFilesChange) {
  WriteFile(documents / "HudMeta.json", R"({"Lua": "return 1"})");
  WriteFile(documents / "DialogMeta.lua", "say('hello')");
  Refresh();
  EXPECT_EQ(ScriptOf(ConfigKeys::HudMeta), "return 1");
  EXPECT_EQ(ScriptOf(ConfigKeys::DialogMeta), "say('hello')");
  EXPECT_EQ(CountServed("yendraconfig"), 3) << "with the map of keys";

  StartAgain();
  Refresh();
  EXPECT_EQ(ScriptOf(ConfigKeys::HudMeta), "return 1");
  EXPECT_EQ(ScriptOf(ConfigKeys::DialogMeta), "say('hello')");
  EXPECT_EQ(CountServed("yendraconfig"), 0);

  // The line break inside the object makes this file 22 characters long instead of 19, so it
  // differs from the first in length too.
  WriteFile(documents / "HudMeta.json", R"({"Lua": "return 2"
  })");
  std::filesystem::last_write_time(documents / "HudMeta.json", std::filesystem::file_time_type::clock::now());
  Refresh();
  EXPECT_EQ(ScriptOf(ConfigKeys::HudMeta), "return 2");
  // A changed file costs one request, not the three of the first round.
  EXPECT_EQ(CountServed("yendraconfig"), 1);
}

}  // namespace velkor::config
