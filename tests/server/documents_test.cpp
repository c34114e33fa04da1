/*
 * Writes small content folders, reads them back as the documents that clients get, and compares
 * the results. The first tests cover how a document is put together from included parts, texts and
 * the files of an edition, and which errors and lost entries are noted on the way. Those on
 * DocumentsFromRulesTest start from a common map and its rules, add further files, and check what
 * the rules fill in and where the content's own values stay. The last test follows changes of the
 * files into the manifest.
 */
#include "server/documents.h"

#include "base/files.h"
#include "server/published_documents.h"
#include "tests/support/temporary_folder.h"

#include <regex>

namespace velkor::server {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Pair;

struct DocumentPartsTest : testing::Test {
  void Write(const std::string& path, std::string_view text) {
    // Creates the folders on the way too, so a test can name any path below the temporary folder.
    std::filesystem::create_directories((folder.Path() / path).parent_path());
    WriteFile(folder.Path() / path, text);
  }

  TemporaryFolder folder;
};

TEST_F(DocumentPartsTest, LaterPartsOverrideByKeyAndById) {
  Write("parts/Base.json", R"({"Lines": [[0], [1]], "Button": {"Idle": 1, "Name": "Spin"},
                               "Views": [{"Id": "a", "X": 1, "Y": 1}, {"Id": "b"}]})");
  // Base is looked up from the parts folder, not from Big, where this part lies.
  Write("parts/Big/Look.json", R"({"Include": ["Base"], "Views": [{"Id": "a", "X": 2}, {"Id": "c"}]})");
  Write("documents/Game.json", R"({"Include": ["Big/Look"], "Lines": [[2]], "Button": {"Idle": 2}})");

  const ContentDocuments documents = ContentDocuments::Read(folder.Path());
  EXPECT_EQ(documents.byId.Size(), 1u);
  // Button keeps Name from Base and takes Idle from the document. View a gets X from Look and
  // keeps Y from Base, while c is added at the end. Lines has entries without an Id, so the later
  // list replaces the whole earlier one. Include itself doesn't reach the result.
  EXPECT_EQ(documents.byId.At("Game").json, Json::Parse(R"({"Lines": [[2]], "Button": {"Idle": 2, "Name": "Spin"},
                                           "Views": [{"Id": "a", "X": 2, "Y": 1}, {"Id": "b"}, {"Id": "c"}]})"));
}

TEST_F(DocumentPartsTest, ReplacedEntriesOfAListAreNoted) {
  Write("parts/Reels.json",
        R"({"SymbolGroupBindings": [{"Group": "Scatter"}], "Rules": [{"ReelIndex": 2}, {"ReelIndex": 3}],
                                "Offset": [1, 2], "Buttons": [{"Actions": []}]})");
  Write("parts/Meter.json",
        R"({"SymbolGroupBindings": [{"Group": "Moth"}], "Rules": [{"ReelIndex": 3}], "Offset": [2]})");
  Write("documents/Game.json", R"({"Include": ["Reels", "Meter"], "Buttons": []})");

  const ContentDocuments documents = ContentDocuments::Read(folder.Path());
  // The bindings of both parts are kept, since they differ in Group.
  EXPECT_EQ(documents.byId.At("Game").json["SymbolGroupBindings"].Size(), 2u);
  // Only the entry for reel 2 counts as lost: that for reel 3 is in the later list as well.
  // Neither the number dropped from Offset nor the button that the document itself removes is
  // noted.
  ASSERT_EQ(documents.lostEntries.size(), 1u);
  EXPECT_EQ(documents.lostEntries[0].file.filename(), "Meter.json");
  EXPECT_EQ(documents.lostEntries[0].message, R"(Rules: it replaces an earlier part's entry {"ReelIndex":2})");
}

TEST_F(DocumentPartsTest, ATextWithoutSimplifiedChineseHasItMadeFromTheTraditional) {
  Write("texts/menu.json", R"({"MENU/ACCOUNT": {"en": "Your account", "zh-Hant": "你的帳號"},
                               "MENU/SIGN_OUT": {"en": "Sign out", "zh-Hant": "登出", "zh-Hans": "退出登录"}})");
  // Only the first text is converted. The second keeps its own wording, which differs from a mere
  // conversion of the traditional characters.
  EXPECT_EQ(
      ContentDocuments::Read(folder.Path()).byId.At("Localization_zh-Hans_default").json["LanguageSource"]["Data"],
      Json::Parse(R"([{"Key": "MENU/ACCOUNT", "Value": "你的账号"}, {"Key": "MENU/SIGN_OUT", "Value": "退出登录"}])"));
}

TEST_F(DocumentPartsTest, AnEditionChangesTheMergedDocument) {
  Write("documents/a/Menu.social.regional.json",
        R"({"Presets": [{"PresetId": "Home", "To": "Slider"}], "Preload": ["Slider"], "Pages": 1})");
  Write("documents/b/Menu.json",
        R"({"Presets": [{"PresetId": "Home", "To": "Grid"}], "Preload": ["Hud"], "Pages": 2})");

  // The edition's file lies in a folder that sorts before that of the plain one, but is still laid
  // over it. Home is matched by its PresetId, Preload gains an entry and Pages is replaced.
  EXPECT_EQ(
      ContentDocuments::Read(folder.Path(), "regional").byId.At("Menu").json,
      Json::Parse(R"({"Presets": [{"PresetId": "Home", "To": "Slider"}], "Preload": ["Hud", "Slider"], "Pages": 1})"));
  EXPECT_EQ(ContentDocuments::Read(folder.Path(), "partner").byId.At("Menu").json["Pages"], Json(2));

  Write("documents/Intro.lua", "x = 1");
  Write("documents/Intro.social.lua", "x = 2");
  // A script has no parts to merge, so that of the edition replaces the plain one as a whole. The
  // document is a text that holds JSON in turn, hence the second parse.
  for (const auto& [edition, script] : {std::pair("partner", "x = 1"), {"social", "x = 2"}})
    EXPECT_EQ(Json::Parse(ContentDocuments::Read(folder.Path(), edition).byId.At("Intro").json.AsText())["Lua"],
              Json(script));
}

TEST_F(DocumentPartsTest, ErrorsNameThePartThatHasThem) {
  Write("parts/Loop.json", R"({"Include": ["Loop"]})");
  Write("parts/Half.json", R"({"Include": ["Absent"]})");
  Write("parts/List.json", "[]");
  Write("documents/A.json", R"({"Include": ["Half"]})");
  Write("documents/B.json", R"({"Include": ["Loop"]})");
  Write("documents/C.json", R"({"Include": ["List"]})");

  const ContentDocuments documents = ContentDocuments::Read(folder.Path());
  std::vector<std::pair<std::string, std::string>> errors;
  for (const auto& [file, message] : documents.errors) errors.emplace_back(file.stem(), message);
  // A, B and C are only the way to the errors: each is reported for the part in which it occurs,
  // and one doesn't keep the others from being found.
  EXPECT_THAT(errors, ElementsAre(Pair("Half", HasSubstr("parts/Absent.json")), Pair("Loop", HasSubstr("each other")),
                                  Pair("List", HasSubstr("expected an object"))));
}

struct DocumentsFromRulesTest : DocumentPartsTest {
  DocumentsFromRulesTest() {
    // A1b, A1c and A2b are side nodes, as they have a Parent. The journey itself goes through A1,
    // A2 and B1.
    Write("rules/Saga.json", R"({"Zones": [
      {"Id": "A", "Nodes": [
        {"Id": "A1", "Challenges": {"d1": {"Spins": 9, "Tasks": [{"TaskId": "t", "Type": "Spin", "Goal": 5}]}}},
        {"Id": "A1b", "Parent": "A1"}, {"Id": "A1c", "Parent": "A1"}, {"Id": "A2"}, {"Id": "A2b", "Parent": "A2"}]},
      {"Id": "B", "Nodes": [{"Id": "B1", "Boosters": [{"Type": "Consumable", "Id": "Ink"}], "Challenges": {
        "d2": {"Gems": 1, "MinBet": 1000, "Game": "OwlHours", "Duration": "00:04:30", "Tasks": [
          {"TaskId": "t", "Type": "Symbol", "Symbol": "OwlTop", "Goal": 7}, {"TaskId": "u", "Type": "BigWin"}]}}}]}]})");
    // Zone A has its nodes in another order than the rules and a LastNodeId that doesn't fit them,
    // so the tests can tell whether the rules prevail. Below has no counterpart in the rules.
    Write("documents/SagaMapClient.json", R"({"MapNodeOverridePrefabsPairs": {"Gift": {}}, "Zones": [
      {"ZoneId": "Below"},
      {"ZoneId": "A", "ZoneChallengesInAppId": "ChallengesA", "LastNodeId": "A1",
       "Nodes": [{"NodeId": "A2"}, {"NodeId": "A1"}, {"NodeId": "A2b"}, {"NodeId": "A1c"}, {"NodeId": "A1b"}]},
      {"ZoneId": "B", "ZoneChallengesInAppId": "ChallengesB", "ZonePresetId": "Row", "Nodes": [{"NodeId": "B1"}]}]})");
  }
  Json Read(std::string_view id, std::string_view edition = "partner") {
    return ContentDocuments::Read(folder.Path(), edition).byId.At(id).json;
  }
};

TEST_F(DocumentsFromRulesTest, TheMapFollowsTheJourneyOfTheRules) {
  // Nodes take the order of the rules. NextNodeId skips the side nodes and ends with the zone, so
  // A1 leads to A2 and A2 to nothing. LastNodeId is A2 for the same reason, not the side node A2b.
  // Zone B has a ZonePresetId, and its node gets no OverridePreset.
  EXPECT_EQ(Read("SagaMapClient"), Json::Parse(R"({
    "MapNodeOverridePrefabsPairs": {"Gift": {}}, "StartNode": {"ZoneId": "A", "NodeId": "A1"},
    "BoosterRewardNodes": [{"NodeId": "B1", "PairId": "Gift"}],
    "Zones": [
      {"ZoneId": "Below"},
      {"ZoneId": "A", "ZoneChallengesInAppId": "ChallengesA", "FirstNodeId": "A1", "LastNodeId": "A2", "Nodes": [
        {"NodeId": "A1", "NextNodeId": "A2", "OverridePreset": true},
        {"NodeId": "A1b", "ParentNodeId": "A1", "OverridePreset": true},
        {"NodeId": "A1c", "ParentNodeId": "A1", "OverridePreset": true},
        {"NodeId": "A2", "OverridePreset": true}, {"NodeId": "A2b", "ParentNodeId": "A2", "OverridePreset": true}]},
      {"ZoneId": "B", "ZoneChallengesInAppId": "ChallengesB", "ZonePresetId": "Row", "FirstNodeId": "B1",
       "LastNodeId": "B1", "Nodes": [{"NodeId": "B1"}]}]})"));
}

TEST_F(DocumentsFromRulesTest, ChallengesTellAllThatTheRulesAsk) {
  std::vector<std::string> numbers;
  for (const auto& [id, node] : Read("ChallengesA")["Nodes"].Members())
    numbers.emplace_back(node["ChallengeDisplayString"].AsText());
  // Side nodes take the number of their parent and a letter. The count goes on in the next zone,
  // so B1 is 3 below.
  EXPECT_THAT(numbers, ElementsAre("1", "1a", "1b", "2", "2a"));
  // A quest's name joins node and difficulty. A Symbol task takes the symbol as its type, and its
  // keys are made from that name, as OWL_TOP from OwlTop. BigWin has no Goal, which counts as 1,
  // and the limit of 4.5 minutes is shown as 5.
  EXPECT_EQ(Read("ChallengesB"), Json::Parse(R"({
    "Nodes": {"B1": {"ChallengeDisplayString": "3", "Difficulties": {"d2": {"QuestDefinitionId": "B1_d2"}}}},
    "QuestDefinitions": {"B1_d2": {
      "AwardType": "Premium",
      "Tasks": [
        {"TaskId": "t", "Type": "OwlTop", "Key": "CHALLENGE/OWL_TOP", "CalloutKey": "CALLOUT/OWL_TOP", "Values": ["7"]},
        {"TaskId": "u", "Type": "BigWin", "Key": "CHALLENGE/BIG_WIN", "CalloutKey": "CALLOUT/BIG_WIN",
         "Values": ["1", "5"]}],
      "Limits": [
        {"Type": "Time", "Key": "CHALLENGE/LIMIT_TIME", "Values": ["5"]},
        {"Type": "MinBet", "Key": "CHALLENGE/LIMIT_MIN_BET", "Values": ["1000"]},
        {"Type": "Game", "GameId": "OwlHours", "Key": "CHALLENGE/GAME_OWL_HOURS", "Values": ["OwlHours"]}]}}})"));
}

TEST_F(DocumentsFromRulesTest, PricesAreThoseOfTheRulesUnlessTheContentHasItsOwn) {
  Write("rules/Draws/Machine.json", R"({"CostTiers": {"Triple": {"Amount": 8, "DrawCount": 3}},
                                        "Prizes": [{"Type": "GachaBall"}]})");
  Write("rules/Dice.json", R"({"Price": 4})");
  Write("documents/DiceCostTiers.social.json", R"({"Note": 1})");
  EXPECT_EQ(Read("GachaCostTiers"), Json::Parse(R"({"GachaCostTiers": [{"GachaId": "Machine", "CostTiers": [
    {"CostTierId": "Triple", "DrawCount": 3, "Currencies": [{"CurrencyType": "Premium", "Amount": 8}]}]}]})"));
  // The social file has only a Note, so the price of the rules must be added to it rather than be
  // kept out by its presence.
  for (const char* edition : {"partner", "social"}) {
    EXPECT_EQ(Read("DiceCostTiers", edition)["DiceCostTiers"],
              Json::Parse(R"([{"CurrencyType": "Premium", "CostTiers": [{"CostTier": 0, "Amount": 4}]}])"));
  }
  Write("documents/GachaCostTiers.json", R"({"GachaCostTiers": [{"GachaId": "Own"}, {"GachaId": "Machine"}]})");
  Write("rules/Draws/Another.json", R"({"CostTiers": {}})");
  const Json prices = Read("GachaCostTiers")["GachaCostTiers"];
  EXPECT_EQ(prices.Size(), 3u);
  // The content's entry for Machine stays without tiers, although the rules have some. Another is
  // in the rules alone and makes the third entry.
  EXPECT_EQ(prices[1], Json::Parse(R"({"GachaId": "Machine"})"));
}

TEST_F(DocumentsFromRulesTest, ADrawWithAMistakeTakesNoOtherDrawsPrices) {
  Write("rules/Collections.json", R"({"Collections": [{"CollectionId": "Moor", "Collectibles": ["Fox"]}]})");
  Write("rules/Draws/Broken.json", R"({"CostTiers": {"Single": {"Currency": "Chips"}}})");
  Write("rules/Draws/Sound.json", R"({"CostTiers": {"Single": {"Amount": 3}}})");
  const Json prices = Read("GachaCostTiers")["GachaCostTiers"];
  // Broken gets no entry, but it mustn't cost Sound its prices or the collections their document.
  ASSERT_EQ(prices.Size(), 1u);
  EXPECT_EQ(prices[0]["GachaId"], Json("Sound"));
  EXPECT_TRUE(Read("CollectionsCollectiblesMapping")["Collections"]["Moor"]);
}

TEST_F(DocumentsFromRulesTest, LevelsOpenTheBetsOfTheRulesUnlessTheContentHasItsOwn) {
  Write("rules/Levels.json", R"({"BetTiers": [
    {"Multiplier": 1, "Level": 1}, {"Multiplier": 5, "Level": 3}, {"Multiplier": 6, "Level": 3},
    {"Multiplier": 9, "Level": 8}]})");
  Write("documents/FeaturesUnlock.json", R"({"BetTiers": [{"Key": 2, "LevelMin": 4}]})");
  // A tier's key is its index in the rules: multipliers 1, 5, 6 and 9 become 0 to 3. The content's
  // entry for 2 stays as it is, though its key is a number and not a text. Tier 0 is open from
  // level 1 and so has no unlock action.
  EXPECT_EQ(Read("FeaturesUnlock")["BetTiers"], Json::Parse(R"([
    {"Key": "0", "LevelMin": 1, "LevelMax": 9999},
    {"Key": "1", "LevelMin": 3, "LevelMax": 9999, "UnlockActions": [{"Preset": "LevelUp"}]},
    {"Key": 2, "LevelMin": 4},
    {"Key": "3", "LevelMin": 8, "LevelMax": 9999, "HideTutorial": true, "UnlockActions": [{"Preset": "LevelUp"}]}])"));

  // Numbers of the content's own.
  Write("documents/BettingTiers.json", R"({"BettingTiers": [{"BettingTier": 7, "LineBetCredits": 9}]})");
  // Multiplier 9 is matched with LineBetCredits 9 and so goes by the number 7 instead of its index
  // 3.
  EXPECT_EQ(Read("FeaturesUnlock")["BetTiers"][1]["Key"], Json("7"));
}

TEST_F(DocumentsFromRulesTest, JackpotsCanBeWonAtTheBetsOfTheRules) {
  Write("rules/Levels.json", R"({"BetTiers": [{"Multiplier": 1}, {"Multiplier": 5}, {"Multiplier": 6},
                                              {"Multiplier": 9}]})");
  Write("rules/Slots/Mill.json", R"({"PayModel": "Ways", "BetMultipliers": [1, 5, 9], "Mechanisms": {"Jackpots": {
    "Pot": {"LeastBetMultiplier": 5}, "Jar": {}}}})");
  Write("documents/ProgressivesClientMeta.social.json", R"({
    "GameMappings": [{"GameId": "Mill", "ProgressiveGameId": "M"}, {"GameId": "Gone", "ProgressiveGameId": "M"}],
    "ProgressiveGames": [{"ProgressiveGameId": "M", "ClientConfigId": "MillJackpots"}]})");
  Write("documents/MillJackpots.social.json", R"({"ProgressivePools": [
    {"ProgressivePoolId": "Pot"}, {"ProgressivePoolId": "Jar", "QualifyingBetTiers": [0]}, {"ProgressivePoolId": "Urn"}]})");
  // The pools are found from Mill through M to MillJackpots. Pot needs at least 5, and Mill offers
  // 5 and 9, whose indices among all bets are 1 and 3; index 2 is multiplier 6, which Mill lacks.
  // Jar keeps its own tiers, and Urn, unknown to the rules, gets none.
  EXPECT_EQ(Read("MillJackpots", "social")["ProgressivePools"], Json::Parse(R"([
    {"ProgressivePoolId": "Pot", "QualifyingBetTiers": [1, 3]},
    {"ProgressivePoolId": "Jar", "QualifyingBetTiers": [0]}, {"ProgressivePoolId": "Urn"}])"));
}

TEST_F(DocumentsFromRulesTest, CollectionsConsistOfWhatTheRulesSay) {
  Write("rules/Collections.json", R"({"Collections": [{"CollectionId": "Moor", "Collectibles": ["Fox", "Owl"]}]})");
  Write("rules/Draws/Moor.json", R"({"Prizes": [{"Items": [{"Type": "Collectible", "Id": "Owl"}]}]})");
  // This prize shares the Id of a collectible but not its type, so Ink mustn't be listed among the
  // draws of Moor.
  Write("rules/Draws/Ink.json", R"({"Prizes": [{"Type": "Consumable", "Id": "Owl"}]})");
  EXPECT_EQ(Read("CollectionsCollectiblesMapping"),
            Json::Parse(R"({"Collections": {"Moor": {"Collectibles": ["Fox", "Owl"], "Gachas": ["Moor"]}}})"));
}

TEST_F(DocumentsFromRulesTest, RunningClientsGetWhatHasChangedButNothingBroken) {
  Write("documents/SagaMapClient.partner.json", R"({"DownloadWaitTime": 1})");
  // With the texts in two files, dropping a broken one would still leave a localization, but a
  // different one, which the manifest would show.
  Write("texts/map.json", R"({"MAP": {"en": "Map"}})");
  Write("texts/store.json", R"({"STORE": {"en": "Store"}})");
  Write("rules/Collections.json", R"({"Collections": [{"CollectionId": "Moor", "Collectibles": ["Owl"]}]})");
  Write("rules/Draws/Moor.json", R"({"Prizes": [{"Items": [{"Type": "Collectible", "Id": "Owl"}]}]})");
  PublishedDocuments documents(folder.Path(), "http://server/", "partner", "");
  documents.Refresh("");
  const auto publish = [&](const std::string& name, std::string_view text) {
    const std::filesystem::path file = folder.Path() / name;
    const auto time = last_write_time(file);
    Write(name, text);
    // Two writes may fall within the resolution of file times, so the time is moved on by a second
    // to make the change visible. The file must exist already, as its earlier time is read first.
    last_write_time(file, time + std::chrono::seconds(1));
    documents.Refresh("");
    return documents.Manifest()["Manifest"]["ManifestList"];
  };
  const std::string rules = ReadFile(folder.Path() / "rules/Saga.json").value();
  const Json before = publish("rules/Saga.json", rules);
  // Only a task in zone A has the goal 5, so the challenges of zone B must keep their entry in the
  // manifest.
  const Json changed = publish("rules/Saga.json", std::regex_replace(rules, std::regex("\"Goal\": 5"), "\"Goal\": 6"));
  EXPECT_NE(changed["ChallengesA"], before["ChallengesA"]);
  EXPECT_EQ(changed["ChallengesB"], before["ChallengesB"]);
  // The broken files aren't repaired in between, so the later checks run with several of them at
  // once, and the manifest must stay that of the last good state.
  EXPECT_EQ(publish("rules/Saga.json", "{"), changed);
  EXPECT_EQ(publish("texts/store.json", "{"), changed);
  EXPECT_EQ(publish("rules/Draws/Moor.json", "{"), changed);
}

}  // namespace
}  // namespace velkor::server
