#include "server/gift_rules.h"
#include "server/inventory.h"
#include "server/players/people.h"
#include "server/quests/campaign_quest.h"
#include "server/saga/journey.h"
#include "tests/server/economy_fixture.h"

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <map>

namespace velkor::server {
namespace {

struct Habits {
  int spinsPerVisit = 50;
  bool takesEverything = false;  // besides the hourly bonus and the daily gift
  bool betsMost = false;         // or else about the usual bet
  bool raisesBets = false;       // above the usual one, once the wallet is worth many of them
};

/// How it went for one or more players, in usual bets.
struct Course {
  struct Week {
    std::vector<double> wallets, walletsInOwnBets, levels, trails;  // at the end of each visit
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
      fmt::print("Week {}: {} usual bets, {} of their own, level {}, {} trails\n", number, Summary(week.wallets),
                 Summary(week.walletsInOwnBets), Summary(week.levels), Summary(week.trails));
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
      Player me = Me();
      week.trails.push_back(CampaignQuest(server->GetWorld(), me).CompletedRounds());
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
  for (const auto& [person, inAWeek] : server->GetWorld().questRules.friendsRounds)
    EXPECT_GT(Quantile(course.weeks.at(13).trails, 0.5), SimulatedProgress(Me(), inAWeek)) << person;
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

}  // namespace
}  // namespace velkor::server
