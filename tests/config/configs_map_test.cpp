/*
 * Checks how a configuration key is translated into the id of a document by way of the ConfigsMap
 * document. GivenConfigs holds the documents in memory, and Greet asks for one by key and returns
 * its text. The tests change or remove the map between requests to see which ids are used then,
 * and dispatch the unload signal to see ids translated back into keys.
 */
#include "config/configs_map.h"

#include "base/log/log_capture.h"
#include "config/yendra_settings.h"
#include "engine/scene/frame_loop.h"
#include "framework/config_manager.h"
#include "framework/prefs/player_prefs.h"
#include "tests/support/given_configs.h"
#include "tests/support/temporary_folder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor::config {

struct Greeting {
  std::string text;
};
void Describe(Fields& f, Greeting& g) { f("Text", g.text); }

struct ConfigsMapTest : testing::Test {
  ConfigsMapTest() { log.Take(); }  // there is no application configuration here, and its reader says so

  std::string Greet(ConfigKey key) {
    // No frame runs here, so this text remains if the task has to wait. "none" means that it ended
    // without a document.
    std::string greeting = "nobody answered";
    runner.Start(CoGreet(key, greeting));
    return greeting;
  }
  Task<> CoGreet(ConfigKey key, std::string& greeting) {
    const std::shared_ptr<const Greeting> found = co_await configs.GetYendraConfig<Greeting>(key);
    greeting = found ? found->text : "none";
  }

  // The order matters: the log captures from the start, and the later members hold on to earlier
  // ones, down to configs, which needs given, settings and runner. Destruction runs the other way
  // round.
  LogCapture log;
  FrameLoop frames;
  CoroutineRunner runner{frames.Tasks(), nullptr};
  TemporaryFolder folder;
  PlayerPrefs prefs{frames.Tasks()};
  ConfigManager app{folder.Path(), prefs};
  YendraSettings settings{app};
  GivenConfigs given;
  ConfigsMap configs{given, settings, runner, Logger::Get("YENDRA")};
};

TEST_F(ConfigsMapTest, FindsDocumentsUnderTheIdThatTheServerSays) {
  // The key is listed twice, and the first entry wins without a line in the log.
  given.documents["ConfigsMap"] = Json::Parse(R"({"Configs": [
    {"ConfigId": "Hud7", "ConfigKey": "HudMeta"}, {"ConfigId": "Hud8", "ConfigKey": "HudMeta"}]})");
  given.documents["Hud7"] = Json::Object({{"Text", "Welcome"}});
  given.documents["DialogMeta"] = Json::Object({{"Text", "Hello"}});

  EXPECT_EQ(configs.GetConfigIdByKey("HudMeta"), "HudMeta") << "before the first request";
  EXPECT_EQ(Greet(ConfigKeys::HudMeta), "Welcome");
  EXPECT_EQ(configs.GetConfigIdByKey("HudMeta"), "Hud7");
  EXPECT_THAT(log.Take(), testing::IsEmpty());

  EXPECT_EQ(Greet(ConfigKeys::DialogMeta), "Hello") << "the key is the id of what the map doesn't list";
  EXPECT_THAT(log.Take(),
              testing::ElementsAre(testing::Field(&LogCapture::Line::text, "Missing ConfigId for key: DialogMeta")));
  // The map now sends HudMeta to the document that says "Hello". When the map is removed
  // afterwards, the last one that could be read stays in force.
  given.documents["ConfigsMap"] = Json::Parse(R"({"Configs": [{"ConfigId": "DialogMeta", "ConfigKey": "HudMeta"}]})");
  EXPECT_EQ(Greet(ConfigKeys::HudMeta), "Hello") << "after a refresh";
  given.documents.erase("ConfigsMap");
  EXPECT_EQ(Greet(ConfigKeys::HudMeta), "Hello") << "when the new map can't be had";
}

TEST_F(ConfigsMapTest, TellsTheKeysOfChangedDocuments) {
  given.documents["ConfigsMap"] = Json::Parse(R"({"Configs": [{"ConfigId": "Hud7", "ConfigKey": "HudMeta"}]})");
  std::vector<std::string> changed;
  const Subscription listening = configs.ConfigsAndConfigKeysUnloadedSignal().AddListener(
      [&](const std::vector<std::string>& ids, const std::vector<ConfigKey>& keys) {
        changed = ids;
        EXPECT_THAT(keys, testing::ElementsAre(ConfigKeys::HudMeta));
      });
  // "Fox" belongs to no key, so it is passed on among the ids and leaves no trace among the keys.
  // The map hasn't been requested by a test call before this.
  given.configsUnloadedSignal.Dispatch({"Fox", "Hud7"});
  EXPECT_THAT(changed, testing::ElementsAre("Fox", "Hud7"));
}

TEST_F(ConfigsMapTest, KeysOutliveTheMapThatNamesThem) {
  given.documents["ConfigsMap"] = Json::Parse(R"({"Configs": [{"ConfigId": "Tiers7", "ConfigKey": "BettingTiers"}]})");
  std::vector<ConfigKey> kept;
  const Subscription listening = configs.ConfigsAndConfigKeysUnloadedSignal().AddListener(
      [&](const std::vector<std::string>&, const std::vector<ConfigKey>& keys) { kept = keys; });
  given.configsUnloadedSignal.Dispatch({"Tiers7"});
  given.documents["ConfigsMap"] = Json::Parse(R"({"Configs": []})");
  // This request makes the client take the empty map. The key kept from the signal must still be
  // readable, so it can't depend on text that the old map owned.
  Greet(ConfigKeys::HudMeta);
  EXPECT_THAT(kept, testing::ElementsAre(ConfigKeys::BettingTiers));
}

TEST_F(ConfigsMapTest, AnswersWithoutAMap) {
  given.documents["HudMeta"] = Json::Object({{"Text", "Welcome"}});
  // Without a map the answer is "none", although a document with the key as its id exists. Falling
  // back to the key is for maps that merely lack the entry.
  EXPECT_EQ(Greet(ConfigKeys::HudMeta), "none");
}

}  // namespace velkor::config
