#include "base/files.h"
#include "base/reflect/fields.h"
#include "server/documents.h"
#include "server/gift_rules.h"
#include "server/inventory.h"
#include "server/saga/journey.h"
#include "tests/server/server_fixture.h"

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <map>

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
    Json json = Json::Parse(reply.body);
    for (const Json& delta : json["Common"]["Balances"]["Deltas"].Items()) {
      if (delta["CurrencyType"].AsText() == "Credits")
        gains[std::string(delta["Reason"].AsText())] += InBets(delta["Amount"]).ToDouble();
    }
    return json;
  }
  Player Me() { return {server->GetWorld(), *server->GetWorld().accounts.Find(accountId)}; }
  Decimal Chips() { return Me().Balance(Currency::Credits); }
  Decimal InBets(const Json& chips) { return chips.AsDecimal() / Me().UsualBet(); }

  Json DailyGift(std::string_view call) {
    return Call("POST", fmt::format("punchcard/{}", call), Json::Object({{"utcoffset", "00:00:00"}}));
  }
  /// The multiplier of the highest bet that the player has unlocked and doesn't find too high.
  std::optional<Decimal> ChooseBet(const Decimal& most) {
    std::optional<Decimal> chosen;
    for (const Decimal& multiplier : server->GetWorld().levels.BetMultipliersAt(Me().Level())) {
      if (multiplier * 20 <= most) chosen = multiplier;
    }
    return chosen;
  }
  /// A paid spin with all that it leads to.
  void Spin(std::string_view game, const Decimal& multiplier) {
    const Json body = Json::Object({{"CLP", Json::Array({multiplier * 20, 20, multiplier})}});
    const std::string path = fmt::format("Velkor/{}/", game);
    Json reply;
    do {
      reply = Call("POST", path + (reply["TumblingReelState"] ? "tumble" : "spin"), body);
      if (reply["BonusGame"]) FinishBonus(game);
    } while (reply["TumblingReelState"] || reply["FreeSpinStates"][0]["NumRemainingFreeSpins"].AsInt(0) > 0);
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
  std::map<std::string, double> gains;  // by reason, in usual bets
};

struct Habits {
  int spinsPerVisit = 50;
  bool takesEverything = false;  // besides the hourly bonus and the daily gift
  bool betsMost = false;         // or else about the usual bet
  bool raisesBets = false;       // above the usual one, once the wallet is worth many of them
};

/// How it went for one or more players, in usual bets.
struct Course {
  struct Week {
    std::vector<double> wallets, walletsInOwnBets, levels;  // at the end of each visit
  };
  std::map<int, Week> weeks;            // from 1
  std::vector<double> wallets;          // at the end of each visit from the second day on
  std::vector<double> firstWallets;     // the least of each player before level 4
  std::vector<double> leastWallets;     // of each player, from the second day on
  std::vector<double> spinsUntilBroke;  // of each player; infinite for those who never were
  int refusals = 0;                     // visits that ended because there were neither chips nor a gift
};

constexpr int kHourParts = 6;

/// How the first hour went for one or more players, in usual bets.
struct FirstHour {
  std::vector<double> wallets[kHourParts + 1];      // every ten minutes
  std::map<std::string, double> gains[kHourParts];  // of all players together, by reason
  double leastBeforeLevel4 = std::numeric_limits<double>::infinity();
};

double Quantile(std::vector<double> values, double share) {
  if (values.empty()) return std::numeric_limits<double>::infinity();
  std::ranges::sort(values);
  return values[static_cast<size_t>(share * static_cast<double>(values.size() - 1))];
}

/// What the middle player has on average in the first or second half hour. It varies less than what players have at one
/// moment, so fewer of them tell.
double WalletInHalf(const FirstHour& hour, int half) {
  constexpr int kParts = kHourParts / 2;
  std::vector<double> averages;
  for (size_t player = 0; player < hour.wallets[0].size(); ++player) {
    double sum = 0;
    for (int part = 1; part <= kParts; ++part) sum += hour.wallets[half * kParts + part][player];
    averages.push_back(sum / kParts);
  }
  return Quantile(averages, 0.5);
}

std::string Summary(const std::vector<double>& values) {
  return fmt::format("{:.0f} ({:.0f} to {:.0f})", Quantile(values, 0.5), Quantile(values, 0.1), Quantile(values, 0.9));
}

/// Simulated players, who come three times a day.
struct EconomySimulation : EconomyTest {
  static constexpr int kVisits = 3;

  /// Few players, since it takes time. VELKOR_PLAYERS=100 gives the figures of docs/local-server.md, over four weeks at
  /// least.
  Course Play(int players, int days, const Habits& habits) {
    if (const char* more = std::getenv("VELKOR_PLAYERS")) players = std::stoi(more), days = std::max(days, 28);
    Course course;
    for (int player = 1; player <= players; ++player) {
      StartAnew(player);
      PlayOne(days, habits, course);
    }
    fmt::print("Wallet {}, least {}, broke after {} spins, {} refusals;", Summary(course.wallets),
               Summary(course.leastWallets), Summary(course.spinsUntilBroke), course.refusals);
    fmt::print(" before level 4 never less than {:.0f}\n", Quantile(course.firstWallets, 0));
    for (const auto& [number, week] : course.weeks) {
      fmt::print("Week {}: {} usual bets, {} of their own, level {}\n", number, Summary(week.wallets),
                 Summary(week.walletsInOwnBets), Summary(week.levels));
    }
    return course;
  }

  void PlayOne(int days, const Habits& habits, Course& course) {
    double least = std::numeric_limits<double>::infinity();
    double first = std::numeric_limits<double>::infinity();
    double untilBroke = std::numeric_limits<double>::infinity();
    int spins = 0;
    for (int visit = 0; visit < days * kVisits; ++visit) {
      if (visit > 0) {
        Wait(std::chrono::hours(24 / kVisits));
        Call("POST", "hourlybonus/collect");
      }
      if (visit % kVisits == 0) {
        DailyGift("prepare");
        DailyGift("claim");
        if (habits.takesEverything) TakeFriendsGifts();
      }
      if (habits.takesEverything) TakeWhatThereIs();
      for (int spin = 0; spin < habits.spinsPerVisit; ++spin) {
        const auto [hasPlayed, wasBroke] = PlaySpin(habits);
        if (wasBroke) untilBroke = std::min<double>(untilBroke, spins);
        if (!hasPlayed) {
          ++course.refusals;
          break;
        }
        ++spins;
        clock.Advance(std::chrono::seconds(3));
        if (Me().Level() < 4) first = std::min(first, Wallet());
        if (visit >= kVisits) least = std::min(least, Wallet());
      }
      Course::Week& week = course.weeks[visit / (7 * kVisits) + 1];
      week.wallets.push_back(Wallet());
      week.walletsInOwnBets.push_back((Chips() / (*ChooseBet(MostToBet(habits)) * 20)).ToDouble());
      week.levels.push_back(Me().Level());
      if (visit >= kVisits) course.wallets.push_back(Wallet());
    }
    course.firstWallets.push_back(first);
    course.leastWallets.push_back(least);
    course.spinsUntilBroke.push_back(untilBroke);
  }

  /// Each plays on without a break.
  FirstHour PlayFirstHours(int players, const Habits& habits) {
    constexpr int kSpins = 700, kSpinsBetweenGifts = 35;
    constexpr std::chrono::milliseconds kSpinTime = std::chrono::milliseconds(std::chrono::hours(1)) / kSpins;
    if (const char* more = std::getenv("VELKOR_PLAYERS")) players = std::stoi(more);
    FirstHour hour;
    for (int player = 1; player <= players; ++player) {
      StartAnew(player);
      DailyGift("prepare");
      DailyGift("claim");
      TakeFriendsGifts();
      hour.wallets[0].push_back(Wallet());
      for (int spin = 0; spin < kSpins; ++spin) {
        const int part = spin * kHourParts / kSpins;
        gains.clear();
        if (spin % kSpinsBetweenGifts == 0) TakeWhatThereIs();
        PlaySpin(habits);
        clock.Advance(kSpinTime);
        for (const auto& [reason, gain] : gains) hour.gains[part][reason] += gain;
        if (Me().Level() < 4) hour.leastBeforeLevel4 = std::min(hour.leastBeforeLevel4, Wallet());
        if ((spin + 1) * kHourParts / kSpins > part) hour.wallets[part + 1].push_back(Wallet());
      }
    }
    for (int part = 0; part < kHourParts; ++part) {
      fmt::print("Minute {}: {};", (part + 1) * 60 / kHourParts, Summary(hour.wallets[part + 1]));
      for (const auto& [reason, gain] : hour.gains[part]) fmt::print(" {} {:.0f}", reason, gain / players);
      fmt::print("\n");
    }
    return hour;
  }

  Decimal MostToBet(const Habits& habits) {
    constexpr int kBetsToKeep = 200;
    const Decimal usual = Me().UsualBet() * (habits.betsMost ? 10'000 : 14) / 10;
    return habits.raisesBets ? std::max(usual, Chips() / kBetsToKeep) : usual;
  }

  struct Outcome {
    bool hasPlayed = false;  // or there is neither a bet that the player can pay nor a gift
    bool wasBroke = false;
  };
  Outcome PlaySpin(const Habits& habits) {
    Outcome outcome;
    const std::string game = habits.takesEverything ? JoinNextChallenge() : "LanternMoor";
    const Decimal most = MostToBet(habits);
    std::optional<Decimal> bet = ChooseBet(most);
    if (*bet * 20 > Chips()) {  // the client asks for a gift, or else lowers the bet
      if (Call("POST", "triggeredaward/LowFunds")["AwardInfo"]) outcome.wasBroke = true;
      bet = ChooseBet(std::min(most, Chips()));
    }
    if (bet) Spin(game, *bet);
    outcome.hasPlayed = bet.has_value();
    return outcome;
  }

  double Wallet() { return (Chips() / Me().UsualBet()).ToDouble(); }

  void TakeFriendsGifts() {
    Player me = Me();
    for (const char* person : {"ben", "chiyo", "dora"}) AddWaitingGift(me, person);
    while (Call("POST", "gifts/FriendChips")["Code"].AsText() == "Collected") continue;
  }

  void TakeWhatThereIs() {
    for (const Json& letter : Call("GET", "inbox")["InboxItems"].Items())
      Call("POST", fmt::format("inbox/trigger/{}", letter["Id"].AsText()));
    if (Me().Level() >= 2) {
      Call("POST", "triggeredaward/Welcome");
      Call("POST", "quest/v2/participate", Json::Object({{"QuestId", "WispTrail1"}}));
    }
    if (Me().Level() < 3) return;
    const Json roll = Json::Object({{"CurrencyType", "Premium"}, {"Amount", 1}});
    const Json triple = Json::Object({{"CostTierId", "Triple"}});
    while (Me().Balance(Currency::Premium) >= 8) {
      Call("POST", fmt::format("gacha/{}Machine/draw", FirstIncompleteCollection()), triple);
      if (Me().Balance(Currency::Premium) > 0) Call("POST", "luckydice/roll", roll);
    }
    for (const char* booster : {"FoxFire", "OwlInk", "MoonDew"}) {
      if (CountConsumable(Me(), booster) > 0) Call("POST", fmt::format("consumables/{}/trigger", booster));
    }
  }

  size_t CountCompleteCollections() {
    const Json collections = DescribeCollections(Me())["Collections"];
    return std::ranges::count_if(collections.Items(), [](const Json& c) { return c["NumCompletions"].AsInt() > 0; });
  }
  /// Or the last one.
  std::string FirstIncompleteCollection() {
    const Json collections = DescribeCollections(Me())["Collections"];
    size_t index = 0;
    while (index + 1 < collections.Size() && collections[index]["NumCompletions"].AsInt() > 0) ++index;
    return std::string(collections[index]["CollectionId"].AsText());
  }

  /// Returns the game to play: that of the running challenge, or of the next one on the map.
  std::string JoinNextChallenge() {
    if (Me().Level() < 5) return "LanternMoor";
    const auto& rules = server->GetWorld().Rules<SagaRules>("Saga");
    std::optional<ChallengeId> id = RunningChallenge(Me());
    const Json completed = id ? Json() : Me().Load<Json>("Saga")["CompletedNodes"];
    for (const char* difficulty : {"d1", "d2", "d3"}) {
      for (const SagaRules::Zone& zone : rules.zones) {
        for (const SagaRules::Node& node : zone.nodes) {
          if (id || completed[node.id]["Results"][difficulty]) continue;
          id = {zone.id, node.id, difficulty};
          Call("POST", fmt::format("saga/{}/{}/{}", zone.id, node.id, difficulty));
        }
      }
    }
    if (!id) return "LanternMoor";
    const std::string& game =
        rules.FindZone(id->zoneId)->FindNode(id->nodeId)->challenges.At(id->difficultyId).goals.game;
    return game.empty() ? "LanternMoor" : game;
  }
};

// So that no unrelated change of the draws fails these tests, each limit is at least three standard errors of its
// estimate away from what hundreds of players have.

TEST_F(EconomySimulation, TheFirstHourIsGenerousAndEndsWithChipsToMind) {
  for (const bool betsMost : {false, true}) {
    SCOPED_TRACE(betsMost);
    const FirstHour hour = PlayFirstHours(16, {.takesEverything = true, .betsMost = betsMost});
    EXPECT_GE(hour.leastBeforeLevel4, 300);
    EXPECT_GE(WalletInHalf(hour, 0), betsMost ? 80 : 200);
    EXPECT_GE(WalletInHalf(hour, 1), betsMost ? 40 : 100);
    EXPECT_LE(WalletInHalf(hour, 1), 300);
  }
}

TEST_F(EconomySimulation, WhoeverTakesAllThereIsHasToMindTheirChipsForMonths) {
  const Course course = Play(1, 91, {.takesEverything = true, .raisesBets = true});
  std::vector<double> first, later;
  for (const auto& [number, week] : course.weeks)
    std::ranges::copy(week.walletsInOwnBets, std::back_inserter(number <= 3 ? first : later));
  for (const std::vector<double>& wallets : {first, later}) {
    EXPECT_GE(Quantile(wallets, 0.5), 150);
    EXPECT_LE(Quantile(wallets, 0.5), 500);
  }
  EXPECT_GE(Quantile(course.weeks.at(13).levels, 0.5), LevelRules::kHighest - 20);
  EXPECT_EQ(course.refusals, 0);
}

TEST_F(EconomySimulation, WhoeverTakesOnlyTheRegularGiftsCanAlwaysPlay) {
  for (const bool betsMost : {false, true}) EXPECT_EQ(Play(1, 7, {.betsMost = betsMost}).refusals, 0);
}

TEST_F(EconomySimulation, TheHighestBetsLastForSomeHoursAndTheGiftCatchesWhoIsBroke) {
  const Course course = Play(15, 10, {.takesEverything = true, .betsMost = true});
  EXPECT_GE(Quantile(course.spinsUntilBroke, 0.5), 550);
  EXPECT_LE(Quantile(course.spinsUntilBroke, 0.2), 1500);  // the median of 100 players is, too
  EXPECT_EQ(course.refusals, 0);
}

TEST_F(EconomySimulation, TheMapAndTheCollectionsLastForMoreThanAWeek) {
  const auto currentZone = [this] {
    Player me = Me();
    return std::string(Journey(me).State()["CurrentZone"]["SagaZoneId"].AsText());
  };
  const std::string last = server->GetWorld().Rules<SagaRules>("Saga").zones.back().id;
  Course course;
  PlayOne(7, {.takesEverything = true}, course);
  EXPECT_NE(currentZone(), last);
  EXPECT_LT(CountCompleteCollections(), 5);
  Wait(std::chrono::days(1));
  PlayOne(14, {.takesEverything = true}, course);
  EXPECT_EQ(currentZone(), last);
  EXPECT_GE(CountCompleteCollections(), 1);
}

TEST_F(EconomyTest, TheFirstBetReachesLevelTwoInTenSpinsAndLevelFiveInEighty) {
  const Json spin = Json::Object({{"CLP", Json::Array({1000, 20, 50})}, {"CHEAT", "NoWin"}});
  std::vector<int> levelUps;
  for (int count = 1; count <= 85; ++count) {
    if (Call("POST", "Velkor/LanternMoor/cheat", spin)["Common"]["LevelUpEvent"]) levelUps.push_back(count);
  }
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
  const auto milestones = [&] { return Json(Call("GET", "quest/v2/state")["Actives"][0]["Milestones"]); };
  const Json shown = milestones();

  riseTo(30);
  EXPECT_EQ(Call("GET", "inbox")["InboxItems"][0], letter);
  EXPECT_EQ(DailyGift("preview")["TodayAwards"]["Awards"], gift);
  EXPECT_EQ(milestones(), shown);
}

TEST_F(EconomyTest, PrizesAreWorthTheSameNumberOfBetsAtEveryLevel) {
  const int last = static_cast<int>(server->GetWorld().levels.levels.size());
  for (const int level : {1, 10, 30, 100, last}) {
    SCOPED_TRACE(level);
    StartAnew(1);
    Call("POST", "balances/CheatToLevel", Json::Object({{"Level", level}}));
    ASSERT_EQ(Me().Level(), level);
    const Json hourly = Call("POST", "hourlybonus/collect")["CreditsCollected"];
    EXPECT_EQ(InBets(hourly), 7);
    EXPECT_LE(hourly.AsDecimal(), std::numeric_limits<int32_t>::max()) << "Clients read no more.";

    Decimal last;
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
    EXPECT_EQ((Chips() - before) / Me().UsualBet(), 40);
    EXPECT_EQ(Me().Balance(Currency::Premium) - gems, 3);

    const Json roll = Json::Object({{"CHEAT", "Four"}, {"CurrencyType", "Premium"}, {"Amount", 1}});
    EXPECT_EQ(InBets(Call("POST", "luckydice/cheat", roll)["PayWin"]), 15);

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
  Call("POST", "balances/CheatToLevel", Json::Object({{"Level", LevelRules::kHighest}}));
  Me().Add(Currency::Credits, 100'000'000'000, "Test");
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

/// All prizes that the rules give in usual bets.
std::vector<double> PrizesIn(const Json& rules) {
  std::vector<double> prizes;
  const auto add = [&](const Json& part) {
    const std::vector<double> more = PrizesIn(part);
    prizes.insert(prizes.end(), more.begin(), more.end());
  };
  if (rules.IsObject()) {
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
    const double least = 3 - rules["BetBonus"].AsDouble(0);  // a challenge adds as many of the player's own bets
    const double most = hasGreatOnes ? 150 : 60;
    EXPECT_THAT(PrizesIn(rules), testing::AllOf(testing::Not(testing::IsEmpty()),
                                                testing::Each(testing::AllOf(testing::Ge(least), testing::Le(most)))))
        << name;
  }
}

TEST(EconomyContent, NothingThatIsFreeIsWorthMoreThanTheDailyGift) {
  const auto prizes = [](std::string_view name) {
    return PrizesIn(Json::Parse(ReadFile(fmt::format("content/rules/{}.json", name)).value()));
  };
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
      const Json type = prize["Items"][0]["Type"];
      (type == "Currency"          ? chips
       : type == "Consumable"      ? boosters
       : prize["Rarity"] == "Rare" ? rare
                                   : common) += weight;
    }
    EXPECT_EQ(total, 100) << name << " has no whole percentages.";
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
    EXPECT_EQ(slot["BetMultipliers"], Write(rules.BetMultipliersAt(LevelRules::kHighest))) << file.path();
  }
}

}  // namespace
}  // namespace velkor::server
