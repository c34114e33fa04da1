/*
 * Checks how much the game pays, measured in the player's usual bets instead of in chips, so that
 * prizes at different levels can be compared. The fixture tests play through Call against a server
 * and read the amounts from its replies or from the player's balances. The content tests read the
 * JSON files under content by relative paths, so the working directory must hold that folder.
 * There PrizesIn flattens a rules file into a list of its bet values, to which the tests apply
 * their bounds.
 */
#include "base/files.h"
#include "base/reflect/fields.h"
#include "server/documents.h"
#include "tests/server/economy_fixture.h"
#include "tests/support/test_content.h"

#include <limits>

namespace velkor::server {
namespace {

TEST_F(EconomyTest, TheFirstBetReachesLevelTwoInTenSpinsAndLevelFiveInEighty) {
  // CLP holds the total bet, the cost to play and the multiplier, here 50 x 20 = 1000. The jackpot
  // test below builds its bets in the same order.
  const Json spin = Json::Object({{"CLP", Json::Array({1000, 20, 50})}, {"CHEAT", "NoWin"}});
  std::vector<int> levelUps;
  for (int count = 1; count <= 85; ++count) {
    if (Call("POST", "Velkor/LanternMoor/cheat", spin)["Common"]["LevelUpEvent"]) levelUps.push_back(count);
  }
  // The gaps grow: 10, 17, 23 and 30 spins. The loop runs five spins past the last expected one,
  // so a further level-up that came too soon would show as well.
  EXPECT_THAT(levelUps, testing::ElementsAre(10, 27, 50, 80));
}

TEST_F(EconomyTest, WhatHasBeenShownStaysAsItIs) {
  const auto riseTo = [&](int level) { Call("POST", "balances/CheatToLevel", Json::Object({{"Level", level}})); };
  StartAnew(1);
  riseTo(4);
  DailyGift("prepare");
  const Json gift = DailyGift("claim")["Awards"]["TodayAwards"];
  const Json letter = Call("GET", "inbox")["InboxItems"][0];
  Call("POST", "quest/v2/participate", Json::Object({{"QuestId", "WispTrail1"}}));
  // Asks the server anew at each call, so the final check compares two replies and not one reply
  // with itself.
  const auto milestones = [&] { return Json(Call("GET", "quest/v2/state")["Actives"][0]["Milestones"]); };
  const Json shown = milestones();

  // Gift, letter and milestones must all have been read at level 4 before this call. Read after
  // it, both sides of each comparison would come from level 30 and prove nothing.
  riseTo(30);
  EXPECT_EQ(Call("GET", "inbox")["InboxItems"][0], letter);
  // The claim gives the awards under Awards.TodayAwards, the preview the same list under
  // TodayAwards.Awards.
  EXPECT_EQ(DailyGift("preview")["TodayAwards"]["Awards"], gift);
  EXPECT_EQ(milestones(), shown);
}

TEST_F(EconomyTest, PrizesAreWorthTheSameNumberOfBetsAtEveryLevel) {
  // Levels count from 1, so the size of the table is also the number of the highest level.
  const int last = static_cast<int>(server->GetWorld().levels.levels.size());
  for (const int level : {1, 10, 30, 100, last}) {
    SCOPED_TRACE(level);
    StartAnew(1);
    Call("POST", "balances/CheatToLevel", Json::Object({{"Level", level}}));
    // The checks below count in bets of this level, so a wrong level would make them meaningless.
    // A failure here leaves the whole test, including the levels still to come.
    ASSERT_EQ(Me().Level(), level);
    const Json hourly = Call("POST", "hourlybonus/collect")["CreditsCollected"];
    EXPECT_EQ(InBets(hourly), 7);
    // This limit is in chips. Seven bets grow with the bet, so the highest levels come closest to
    // it.
    EXPECT_LE(hourly.AsDecimal(), std::numeric_limits<int32_t>::max()) << "Clients read no more.";

    // The previous day's gift, which hides the level of the same name outside the loop.
    Decimal last;
    // The wait belongs to the loop's step and so also follows the seventh gift: the checks after
    // the loop run a full week after the first claim.
    for (int day = 0; day < 7; ++day, Wait(std::chrono::days(1))) {
      DailyGift("prepare");
      const Decimal gift = InBets(DailyGift("claim")["Awards"]["TodayAwards"][0]["Value"]);
      EXPECT_GT(gift, last);
      if (day == 0) EXPECT_EQ(gift, 25);
      last = gift;
    }

    const Json places = Call("GET", "quest/v2/state")["Common"]["PreviewQuests"][0]["Milestones"];
    EXPECT_EQ(InBets(places[0]["Awards"][0]["Value"]), 5);
    EXPECT_EQ(InBets(places[places.Size() - 1]["Awards"][0]["Value"]), 10);

    const Decimal before = Chips(), gems = Me().Balance(Currency::Premium);
    for (const char* curio : {"Fox", "Owl", "Bell", "Lantern", "Toadstool", "Dice"})
      Call("POST", fmt::format("collections/{}/cheat", curio));
    // The balances were taken before the first curio, so 40 bets and 3 premium are the sum of what
    // all six calls credit, whichever of them pays.
    EXPECT_EQ((Chips() - before) / Me().UsualBet(), 40);
    EXPECT_EQ(Me().Balance(Currency::Premium) - gems, 3);

    const Json roll = Json::Object({{"CHEAT", "Four"}, {"CurrencyType", "Premium"}, {"Amount", 1}});
    EXPECT_EQ(InBets(Call("POST", "luckydice/cheat", roll)["PayWin"]), 15);

    const Json user = Json::Object({{"UserId", accountId}});
    const Json video = Call("POST", "ad-network/videos", user)["VideoId"];
    Call("POST", fmt::format("ad-network/videos/{}", video.AsText()), user);
    // The order counts: ask for a video, report on its id, let six seconds pass on the test's
    // clock, and only then ask for the reward.
    clock.Advance(std::chrono::seconds(6));
    EXPECT_EQ(InBets(Call("POST", "ad-network/rewards", Json(user).Set("VideoId", video))["Amount"]), 5);
  }
}

TEST_F(EconomyTest, AJackpotPaysWhatItsCounterShowedEvenIfSomebodyElseHasJustWon) {
  const struct {
    std::string game, outcome, pool;
  } wins[] = {{"OwlHours", "MoonJackpot", "MoonPot"},
              {"OwlHours", "OwlJackpot", "OwlPot"},
              {"MoonWheel", "GreatWheelJackpot", "MoonPot"}};
  // The highest level allows each multiplier that the slots list, and the credits below have to
  // cover the bets on all of them.
  Call("POST", "balances/CheatToLevel", Json::Object({{"Level", LevelRules::kHighest}}));
  Me().Add(Currency::Credits, 100'000'000'000, "Test");
  for (const auto& [game, outcome, pool] : wins) {
    const auto state = [&] { return Call("GET", "progressive/state")["ProgressivePools"][pool]; };
    const auto letSomebodyWin = [&] { server->GetWorld().jackpots.LetSomebodyWin(pool, false); };
    const Json rules = server->GetWorld().ReadRules("Slots/" + game);
    const Decimal cost = rules["CostToPlay"].AsDecimal();
    for (int tier = 0; const Json& multiplier : rules["BetMultipliers"].Items()) {
      SCOPED_TRACE(fmt::format("{}, {}, {}", game, pool, multiplier.ToText()));
      // Tiers are keyed by their position as text, "0" for the first multiplier, "1" for the next.
      // The value must be read before somebody else wins, as it stands for what the player saw
      // when betting.
      const Decimal shown = state()["ResetBaseValueByBetTiers"][std::to_string(tier++)].AsDecimal();
      letSomebodyWin();
      const Json bet = Json::Array({multiplier.AsDecimal() * cost, cost, multiplier});
      Call("POST", fmt::format("Velkor/{}/cheat", game), Json::Object({{"CLP", bet}, {"CHEAT", outcome}}));
      // In this game the win comes out of a bonus, which has to be played to its end before the
      // state is read.
      if (game == "MoonWheel") FinishBonus(game);
      EXPECT_TRUE(state()["IsCurrentPlayerWinning"].AsBool());
      EXPECT_GE(state()["LastWinners"][0]["WinAmount"].AsDecimal(), shown);
    }
  }
}

/// All prizes that the rules give in usual bets.
std::vector<double> PrizesIn(const Json& rules) {
  std::vector<double> prizes;
  const auto add = [&](const Json& part) {
    const std::vector<double> more = PrizesIn(part);
    prizes.insert(prizes.end(), more.begin(), more.end());
  };
  if (rules.IsObject()) {
    // Works depth first in the order of the members: {"Bets": 5, "Items": [{"Bets": 2}]} gives 5,
    // then 2. A value under "Bets" is taken as a number and not searched further. Plain values
    // under other keys match neither branch and add nothing.
    for (const auto& [key, value] : rules.Members()) key == "Bets" ? prizes.push_back(value.AsDouble()) : add(value);
  } else if (rules.IsArray()) {
    for (const Json& item : rules.Items()) add(item);
  }
  return prizes;
}

TEST(EconomyContent, APrizeIsWorthComingBackForButNoFortune) {
  const std::filesystem::path folder = "content/rules";
  for (const char* name :
       {"Collections", "Draws/MoorMachine", "Draws/WaresMachine", "Draws/LakeMachine", "Draws/NestMachine",
        "Draws/PicnicMachine", "Gifts", "Letters", "PunchCards", "Quests", "Saga", "TriggeredAwards"}) {
    const bool hasGreatOnes = name == std::string_view("Collections") || name == std::string_view("Saga");
    const Json rules = Json::Parse(ReadFile(folder / fmt::format("{}.json", name)).value());
    // A file without BetBonus keeps the floor of 3; a bonus of 2 would lower it to 1.
    const double least = 3 - rules["BetBonus"].AsDouble(0);  // a challenge adds as many of the player's own bets
    const double most = hasGreatOnes ? 150 : 60;
    // Each accepts an empty list, so the list must also be shown to hold something, or a file
    // without a single "Bets" would pass.
    EXPECT_THAT(PrizesIn(rules), testing::AllOf(testing::Not(testing::IsEmpty()),
                                                testing::Each(testing::AllOf(testing::Ge(least), testing::Le(most)))))
        << name;
  }
}

TEST(EconomyContent, NothingThatIsFreeIsWorthMoreThanTheDailyGift) {
  const auto prizes = [](std::string_view name) {
    return PrizesIn(Json::Parse(ReadFile(fmt::format("content/rules/{}.json", name)).value()));
  };
  // The yardstick is the first prize that PrizesIn finds in PunchCards, so the order within that
  // file matters. That the lists compared here are not empty is checked by the test above.
  for (const char* name : {"Draws/MoorMachine", "Draws/WaresMachine", "Draws/LakeMachine", "Draws/NestMachine",
                           "Draws/PicnicMachine", "Gifts", "Letters", "Quests"})
    EXPECT_THAT(prizes(name), testing::Each(testing::Lt(prizes("PunchCards").front()))) << name;
}

TEST(EconomyContent, TheCabinetTellsTheChancesOfItsCapsules) {
  const auto documents = ContentDocuments::Read("content").byId;
  const std::string help = documents.At("EducationDialog-Gacha").json.ToText();
  for (const Json& machine : documents.At("Gacha").json["Drawers"].Items()) {
    const std::string_view name = machine["Id"].AsText();
    const Json rules = Json::Parse(ReadFile(fmt::format("content/rules/Draws/{}.json", name)).value());
    int total = 0, common = 0, rare = 0, boosters = 0, chips = 0;
    for (const Json& prize : rules["Prizes"].Items()) {
      const int weight = prize["Weight"].AsInt();
      total += weight;
      // Only the first item of a prize decides its group, and rarity counts only if that item is
      // neither currency nor consumable.
      const Json type = prize["Items"][0]["Type"];
      (type == "Currency"          ? chips
       : type == "Consumable"      ? boosters
       : prize["Rarity"] == "Rare" ? rare
                                   : common) += weight;
    }
    EXPECT_EQ(total, 100) << name << " has no whole percentages.";
    // The order must match the help text: common, rare, boosters, chips. Weights of 50, 20, 20 and
    // 10 become ["10","20","20","10"], as the common weight is told in fifths. The division is in
    // whole numbers, so 52 would also be told as 10.
    const std::vector<std::string> told{std::to_string(common / 5), std::to_string(rare), std::to_string(boosters),
                                        std::to_string(chips)};
    EXPECT_THAT(help, testing::HasSubstr(Write(told).ToText())) << name;
  }
}

TEST(EconomyContent, TheDocumentsUnlockTheBetsThatTheRulesKnow) {
  const auto documents = ContentDocuments::Read("content").byId;
  const auto rules = Read<LevelRules>(Json::Parse(ReadFile("content/rules/Levels.json").value()));
  const Json tiers = documents.At("BettingTiers").json["BettingTiers"];
  const Json unlocks = documents.At("FeaturesUnlock").json["BetTiers"];
  // The loop below indexes both lists by the rules' tiers, so it must not start unless all three
  // have the same length.
  ASSERT_EQ(tiers.Size(), rules.betTiers.size());
  ASSERT_EQ(unlocks.Size(), rules.betTiers.size());
  for (size_t index = 0; const LevelRules::BetTier& tier : rules.betTiers) {
    EXPECT_EQ(tiers[index]["BettingTier"].AsInt(), index);
    EXPECT_EQ(tiers[index]["LineBetCredits"].AsDecimal(), tier.multiplier);
    EXPECT_EQ(unlocks[index]["Key"].AsText(), std::to_string(index));
    // The index moves on here, in its last use, so the checks above still see the current tier. A
    // check added below this line would read the next one.
    EXPECT_EQ(unlocks[index++]["LevelMin"].AsInt(), tier.level);
  }
  // A player keeps the tier from slot to slot, so it costs the same in all of them.
  for (const std::filesystem::path& file : FindSlotRules()) {
    const Json slot = Json::Parse(ReadFile(file).value());
    EXPECT_EQ(slot["CostToPlay"].AsInt(), 20) << file;
    EXPECT_EQ(slot["BetMultipliers"], Write(rules.BetMultipliersAt(LevelRules::kHighest))) << file;
  }
}

}  // namespace
}  // namespace velkor::server
