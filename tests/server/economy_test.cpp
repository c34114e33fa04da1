#include "base/files.h"
#include "base/reflect/fields.h"
#include "server/documents.h"
#include "tests/server/server_fixture.h"

#include <algorithm>

namespace velkor::server {
namespace {

/// A player whose calls need no connection.
struct EconomyTest : ServerTest {
  EconomyTest() { StartAnew(1); }

  void StartAnew(uint32_t seed) {
    server.emplace(GameServer::Options{.seed = seed}, clock);
    account = Ask(Request::Post("users/device", Json::Object({{"DeviceId", "device"}})));
    accountId = account["QvaId"].AsText();
    Wait(TimeSpan(0));
  }
  void Wait(TimeSpan time) {
    clock.Advance(time);
    headers = StartSession(account);
    headers.Set("X-Edition", "partner");
  }
  Json Call(std::string method, std::string path, const Json& body = {}) {
    const HttpReply reply = server->Answer({.method = std::move(method),
                                            .path = std::move(path),
                                            .query = {},
                                            .headers = headers,
                                            .body = body ? body.ToText() : ""});
    EXPECT_EQ(reply.status, 200) << reply.body;
    return Json::Parse(reply.body);
  }
  Player Me() { return {server->GetWorld(), *server->GetWorld().accounts.Find(accountId)}; }
  Decimal Chips() { return Me().Balance(Currency::Credits); }
  Decimal InBets(const Json& chips) { return chips.AsDecimal() / Me().UsualBet(); }

  Json DailyGift(std::string_view call) {
    return Call("POST", fmt::format("punchcard/{}", call), Json::Object({{"utcoffset", "00:00:00"}}));
  }
  /// Plays at the highest bet up to the usual one. False when the player can't pay it.
  bool Spin() {
    const Player player = Me();
    Decimal multiplier = 10;
    for (const Decimal& higher : server->GetWorld().levels.BetMultipliersAt(player.Level())) {
      if (higher * 20 <= player.UsualBet()) multiplier = higher;
    }
    if (Chips() < multiplier * 20) return false;
    Json bet = Json::Array({multiplier * 20, 20, multiplier});
    const Json reply = Call("POST", "Velkor/LanternMoor/spin", Json::Object({{"CLP", bet}}));
    if (reply["BonusGame"]) FinishBonus("LanternMoor");
    return true;
  }
  void FinishBonus(std::string_view game) {
    const std::string path = fmt::format("Velkor/{}/bonus/BonusGame", game);
    Json bonus = Call("GET", path + "/state");
    while (true) {
      const Json& data = bonus["BonusData"];
      const Json& state = data["BonusGameState"];
      const Json& stage = data["Stages"][state["StagesPlayed"].AsInt()];
      if (!stage) break;
      const int index = state["RoundsPlayed"].AsInt();
      const Json touched = Json(state["StageState"]).Append(index);
      const Json& round = stage["Rounds"][index];
      const Json choice = round["Choices"][round["SelectedChoiceIndices"][0].AsInt(0)]["ChoiceId"];
      bonus = Call("POST", path, Json::Object({{"ChoiceId", choice}, {"StageState", touched}}))["BonusGame"];
    }
    Call("POST", path, Json::Object());
  }

  Json account;
  network::HttpHeaders headers;
};

TEST_F(EconomyTest, APlayerWithUsualBetsAndHabitsKeepsPlayingForTwoWeeks) {
  constexpr int kRuns = 10, kDays = 14, kVisits = 3, kSpins = 50;
  int lasting = 0;
  for (int run = 1; run <= kRuns; ++run) {
    StartAnew(run);
    bool canPlay = true;
    Decimal fewest = 10'000;
    for (int visit = 0; visit < kDays * kVisits && canPlay; ++visit) {
      Wait(std::chrono::hours(24 / kVisits));
      Call("POST", "hourlybonus/collect");
      if (visit % kVisits == 0) {
        DailyGift("prepare");
        DailyGift("claim");
      }
      if (Me().Level() > 1) Call("POST", "quest/v2/participate", Json::Object({{"QuestId", "WispTrail1"}}));
      for (int spin = 0; spin < kSpins && canPlay; ++spin) canPlay = Spin();
      fewest = std::min(fewest, Chips() / Me().UsualBet());
    }
    lasting += canPlay;
    fmt::print("Run {}: level {}, {:.0f} usual bets, never less than {:.0f}\n", run, Me().Level(),
               (Chips() / Me().UsualBet()).ToDouble(), fewest.ToDouble());
    if (canPlay) EXPECT_GE(fewest, 100);
  }
  EXPECT_GE(lasting, kRuns * 9 / 10);
}

TEST_F(EconomyTest, WhatIsEarnedKeepsItsWorthAndAQuestsPrizesGrowWithTheLevel) {
  const auto riseTo = [&](int level) { Call("POST", "balances/CheatToLevel", Json::Object({{"Level", level}})); };
  StartAnew(1);
  riseTo(4);
  DailyGift("prepare");
  const Json gift = DailyGift("claim")["Awards"]["TodayAwards"];
  const Json letter = Call("GET", "inbox")["InboxItems"][0];
  Call("POST", "quest/v2/participate", Json::Object({{"QuestId", "WispTrail1"}}));

  riseTo(30);
  EXPECT_EQ(Call("GET", "inbox")["InboxItems"][0], letter);
  EXPECT_EQ(DailyGift("preview")["TodayAwards"]["Awards"], gift);
  const Json milestone = Call("GET", "quest/v2/state")["Actives"][0]["Milestones"][0];
  EXPECT_EQ(InBets(milestone["Awards"][0]["Value"]), 10);
}

TEST_F(EconomyTest, PrizesAreWorthTheSameNumberOfBetsAtEveryLevel) {
  for (const int level : {1, 10, 30, 100}) {
    SCOPED_TRACE(level);
    StartAnew(1);
    Call("POST", "balances/CheatToLevel", Json::Object({{"Level", level}}));
    ASSERT_EQ(Me().Level(), level);
    EXPECT_EQ(InBets(Call("POST", "hourlybonus/collect")["CreditsCollected"]), 10);

    Decimal last = 24;
    for (int day = 0; day < 7; ++day, Wait(std::chrono::days(1))) {
      DailyGift("prepare");
      const Decimal gift = InBets(DailyGift("claim")["Awards"]["TodayAwards"][0]["Value"]);
      EXPECT_GT(gift, last);
      if (day == 0) EXPECT_EQ(gift, 25);
      last = gift;
    }

    const Json places = Call("GET", "quest/v2/state")["Common"]["PreviewQuests"][0]["Milestones"];
    EXPECT_EQ(InBets(places[0]["Awards"][0]["Value"]), 10);
    EXPECT_EQ(InBets(places[places.Size() - 1]["Awards"][0]["Value"]), 150);

    const Json rules = server->GetWorld().ReadRules("Saga");
    for (const Json& zone : rules["Zones"].Items()) EXPECT_EQ(zone["Award"][0]["Bets"].AsInt(), 200);

    Decimal before = Chips();
    for (const char* curio : {"Fox", "Owl", "Bell", "Lantern", "Toadstool", "Dice"})
      Call("POST", fmt::format("collections/{}/cheat", curio));
    EXPECT_EQ((Chips() - before) / Me().UsualBet(), 500);

    const Json roll = Json::Object({{"CHEAT", "Four"}, {"CurrencyType", "Premium"}, {"Amount", 1}});
    EXPECT_EQ(InBets(Call("POST", "luckydice/cheat", roll)["PayWin"]), 75);

    const Json user = Json::Object({{"UserId", accountId}});
    const Json video = Call("POST", "ad-network/videos", user)["VideoId"];
    Call("POST", fmt::format("ad-network/videos/{}", video.AsText()), user);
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
  Call("POST", "balances/CheatToLevel", Json::Object({{"Level", 100}}));
  Me().Add(Currency::Credits, 1'000'000'000, "Test");
  for (const auto& [game, outcome, pool] : wins) {
    const auto state = [&] { return Call("GET", "progressive/state")["ProgressivePools"][pool]; };
    const auto letSomebodyWin = [&] { server->GetWorld().jackpots.LetSomebodyWin(pool, false); };
    const Json rules = server->GetWorld().ReadRules("Slots/" + game);
    const Decimal cost = rules["CostToPlay"].AsDecimal();
    for (int tier = 0; const Json& multiplier : rules["BetMultipliers"].Items()) {
      SCOPED_TRACE(fmt::format("{}, {}, {}", game, pool, multiplier.ToText()));
      const Decimal shown = state()["ResetBaseValueByBetTiers"][std::to_string(tier++)].AsDecimal();
      letSomebodyWin();
      const Json bet = Json::Array({multiplier.AsDecimal() * cost, cost, multiplier});
      Call("POST", fmt::format("Velkor/{}/cheat", game), Json::Object({{"CLP", bet}, {"CHEAT", outcome}}));
      if (game == "MoonWheel") FinishBonus(game);
      EXPECT_TRUE(state()["IsCurrentPlayerWinning"].AsBool());
      EXPECT_GE(state()["LastWinners"][0]["WinAmount"].AsDecimal(), shown);
    }
  }
}

TEST(EconomyContent, TheDocumentsUnlockTheBetsThatTheRulesKnow) {
  const auto documents = ContentDocuments::Read("content").byId;
  const auto rules = Read<LevelRules>(Json::Parse(ReadFile("content/rules/Levels.json").value()));
  const Json tiers = documents.At("BettingTiers").json["BettingTiers"];
  const Json unlocks = documents.At("FeaturesUnlock").json["BetTiers"];
  ASSERT_EQ(tiers.Size(), rules.betTiers.size());
  ASSERT_EQ(unlocks.Size(), rules.betTiers.size());
  for (size_t index = 0; const LevelRules::BetTier& tier : rules.betTiers) {
    EXPECT_EQ(tiers[index]["BettingTier"].AsInt(), index);
    EXPECT_EQ(tiers[index]["LineBetCredits"].AsDecimal(), tier.multiplier);
    EXPECT_EQ(unlocks[index]["Key"].AsText(), std::to_string(index));
    EXPECT_EQ(unlocks[index++]["LevelMin"].AsInt(), tier.level);
  }
  // A player keeps the tier from slot to slot, so it costs the same in all of them.
  for (const auto& file : std::filesystem::directory_iterator("content/rules/Slots")) {
    const Json slot = Json::Parse(ReadFile(file.path()).value());
    EXPECT_EQ(slot["CostToPlay"].AsInt(), 20) << file.path();
    EXPECT_EQ(slot["BetMultipliers"], Write(rules.BetMultipliersAt(100))) << file.path();
  }
}

}  // namespace
}  // namespace velkor::server
