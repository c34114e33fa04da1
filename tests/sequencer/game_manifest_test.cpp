/*
 * Loads game manifests from JSON held in memory and checks which game the model finds by name, by
 * config id or by event action. Load files the documents, starts the loading coroutine and runs
 * the frame loop until it has finished; only then do lookups find the games. Results are compared
 * by server id, since several games may share a name.
 */
#include "base/log/log_capture.h"
#include "config/configs_map.h"
#include "config/yendra_settings.h"
#include "engine/scene/frame_loop.h"
#include "framework/config_manager.h"
#include "framework/prefs/player_prefs.h"
#include "sequencer/routing/game_manifest_model.h"
#include "tests/support/given_configs.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor::sequencer {
namespace {

struct GameManifestTest : testing::Test {
  void Load(std::string_view manifest) {
    // The map tells under which id the GameManifest document is filed, so both have to be in place
    // before loading starts. A second call overwrites them and loads again.
    given.documents["ConfigsMap"] = Json::Parse(R"({"Configs": [{"ConfigId": "Games", "ConfigKey": "GameManifest"}]})");
    given.documents["Games"] = Json::Parse(manifest);
    const TaskHandle loading = runner.Start(games.CoLoad());
    frames.Run(0.1);
    EXPECT_EQ(loading.Outcome(), TaskOutcome::Finished);
  }
  // Turns a failed lookup into text, so that it can be compared and printed like a found game.
  static std::string ServerIdOf(const GameManifestModel::Game& game) { return game ? game->serverId : "none"; }
  std::string FindAction(std::string_view systemType, std::string_view actionId, bool checkActionId) const {
    EventAction action;
    action.system = EventActionSystem::Game;
    action.systemType = systemType;
    action.actionId = actionId;
    return ServerIdOf(games.GetFromAction(action, checkActionId));
  }

  // Members are constructed in this order and destroyed in reverse. Later ones are given earlier
  // ones, so moving one up can hand it an object that does not exist yet.
  LogCapture log;
  FrameLoop frames;
  CoroutineRunner runner{frames.Tasks(), nullptr};
  PlayerPrefs prefs{frames.Tasks()};
  ConfigManager app{{}, prefs};
  config::YendraSettings settings{app};
  config::GivenConfigs given;
  config::ConfigsMap configs{given, settings, runner, Logger::Get("YENDRA")};
  GameManifestModel games{configs, Logger::Get("STARTUP")};
};

TEST_F(GameManifestTest, FindsTheGameInWhichABonusGameRuns) {
  EXPECT_EQ(ServerIdOf(games.GetFromGameName("Moor")), "none") << "before it has loaded";
  Load(R"({"GameConfigs": [
    {"Id": "Broken", "ServerId": "0", "EventAction": {"System": "NoSuchSystem", "ActionId": "BrokenConfig"}},
    {"Id": "Moor", "ServerId": "1", "EventAction": {"System": "Game", "SystemType": "BasicSlots", "ActionId": "MoorV2"},
     "BonusGames": [{"Id": "Wheel", "EventAction": {"System": "Game", "SystemType": "BasicWheel", "ActionId": "W1"}},
                    {"Id": "Closed"}]},
    {"Id": "Moor", "ServerId": "2", "EventAction": {"System": "Game", "SystemType": "BasicSlots", "ActionId": "MoorV3"},
     "Orientation": "Portrait"},
    {"Id": "Wheel", "ServerId": "3"}]})");
  EXPECT_EQ(ServerIdOf(games.GetFromGameName("Moor")), "1");
  // The bonus game of the first Moor wins over the separate game named Wheel, whose server id is
  // 3.
  EXPECT_EQ(ServerIdOf(games.GetFromGameName("Wheel")), "1");
  EXPECT_EQ(ServerIdOf(games.GetFromGameName("moor")), "none");
  EXPECT_EQ(ServerIdOf(games.GetFromConfigId("W1")), "1");
  EXPECT_EQ(ServerIdOf(games.GetFromConfigId("MoorV3")), "2");
  // The bonus game Closed and the last game have no action, yet an empty id does not match them.
  EXPECT_EQ(ServerIdOf(games.GetFromConfigId("")), "none");
  EXPECT_EQ(FindAction("BasicSlots", "MoorV3", true), "2");
  // Without the check of the action id, the first BasicSlots game is taken.
  EXPECT_EQ(FindAction("BasicSlots", "MoorV3", false), "1");
  // Here an empty action id does match: it leaves the type to decide, even with the check on.
  EXPECT_EQ(FindAction("BasicWheel", "", true), "1");
  EXPECT_EQ(FindAction("BasicDice", "", true), "none");
  // Broken stays in the list though its action can't be read, and bonus games are not counted:
  // Broken, two Moors and Wheel make 4.
  ASSERT_EQ(games.GetAll().size(), 4);
  EXPECT_EQ(games.GetAll()[1]->orientation, GameOrientation::Landscape);
  EXPECT_EQ(log.Take().back().text, "The game Broken can't be opened. Failed to parse System 'NoSuchSystem'.");
}

TEST_F(GameManifestTest, ABonusGameOfSeveralGamesBelongsToTheOneThatOpenedIt) {
  Load(R"({"GameConfigs": [
    {"Id": "Moor", "ServerId": "1", "EventAction": {"System": "Game", "SystemType": "BasicSlots", "ActionId": "Moor"},
     "BonusGames": [{"Id": "Wheel", "EventAction": {"System": "Game", "SystemType": "BasicWheel", "ActionId": "W1"}}]},
    {"Id": "Owl", "ServerId": "2", "EventAction": {"System": "Game", "SystemType": "BasicSlots", "ActionId": "Owl"},
     "BonusGames": [{"Id": "Wheel", "EventAction": {"System": "Game", "SystemType": "BasicWheel", "ActionId": "W1"}}]}]})");
  const EventAction wheel(EventActionSystem::Game, "BasicWheel", "W1");
  const auto openedBy = [&](std::string_view id) {
    return wheel.WithOrigin(EventAction(EventActionSystem::Game, "BasicSlots", std::string(id)));
  };
  // Both games have this wheel, so the origin decides. Without an origin, or with one that is
  // neither game, the first owner in the manifest is taken.
  const std::pair<EventAction, const char*> kCases[] = {
      {wheel, "1"}, {openedBy("Moor"), "1"}, {openedBy("Owl"), "2"}, {openedBy("Lobby"), "1"}};
  for (const auto& [action, serverId] : kCases) {
    EXPECT_EQ(ServerIdOf(games.GetFromConfigId(action)), serverId) << action.Origin().actionId;
    EXPECT_EQ(ServerIdOf(games.GetFromAction(action, true)), serverId) << action.Origin().actionId;
  }
}

TEST_F(GameManifestTest, AnActionMayNameAPreset) {
  // The preset supplies system and type, the manifest entry the action id. It has to be given
  // before Load, which also finishes the loading.
  given.documents["EventActionPresets"] = Json::Parse(R"({"Presets": [
    {"PresetId": "Slot", "Action": {"System": "Game", "SystemType": "BasicSlots"}}]})");
  Load(
      R"({"GameConfigs": [{"Id": "Moor", "ServerId": "1", "EventAction": {"Preset": "Slot", "ActionId": "MoorV2"}}]})");
  EXPECT_EQ(ServerIdOf(games.GetFromConfigId("MoorV2")), "1");
  EXPECT_EQ(FindAction("BasicSlots", "MoorV2", true), "1");
  EXPECT_EQ(games.GetAll()[0]->eventAction->systemType, "BasicSlots");
}

TEST_F(GameManifestTest, GamesFoundEarlierOutliveTheNextManifest) {
  Load(R"({"GameConfigs": [{"Id": "Moor", "ServerId": "1"}]})");
  const GameManifestModel::Game old = games.GetFromGameName("Moor");
  Load(R"({"GameConfigs": [{"Id": "Owl", "ServerId": "2"}]})");
  // The handle keeps its game alive after the second manifest has replaced the first, while a new
  // lookup no longer finds Moor.
  EXPECT_EQ(ServerIdOf(old), "1");
  EXPECT_FALSE(games.GetFromGameName("Moor"));
}

}  // namespace
}  // namespace velkor::sequencer
