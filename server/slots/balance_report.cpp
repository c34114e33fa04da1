/*
 * Simulates a machine on several threads for five seconds and prints its return, hit rate and
 * spins between features against their targets. FindWinTiers supplies the limits that each
 * BalanceMeter counts by, MeasureOnAllCores merges the meters into one Balance, and PrintBalance
 * turns the sums into percentages with standard errors. The tiers must keep their order
 * throughout, since counts are matched to names by position.
 */
#include "server/slots/balance_report.h"

#include "server/documents.h"
#include "server/slots/balance.h"
#include "server/world.h"

#include <future>
#include <thread>

namespace velkor::server {

namespace {

constexpr std::chrono::seconds kMeasuringTime{5};

/// From the machine's document, or else the part that all machines share.
OrderedMap<std::string, double> FindWinTiers(const std::filesystem::path& content, const std::string& game) {
  const ContentDocuments documents = ContentDocuments::Read(content);
  const auto* manifest = documents.byId.Find("GameManifest");
  Json tiers;
  for (const Json& config : (manifest ? manifest->json["GameConfigs"] : Json()).Items()) {
    if (config["Id"].AsText("") != game) continue;
    const auto* document = documents.byId.Find(config["EventAction"]["ActionId"].AsText(""));
    // A later config of the same game replaces the tiers of an earlier one.
    if (document) tiers = document->json["WinCelebrationTiers"]["Tiers"];
  }
  // The meter searches the limits with lower_bound and nothing sorts them here, so the document
  // has to list them rising.
  OrderedMap<std::string, double> leastWins;
  for (const Json& tier : tiers.Items())
    leastWins[tier["WinCelebrationTier"].AsText()] = tier["MinMultiplier"].AsDouble();
  return leastWins;
}

Balance MeasureOnAllCores(const SlotRules& rules, const OrderedMap<std::string, JackpotRules>& jackpots,
                          const std::vector<double>& tiers) {
  const auto end = std::chrono::steady_clock::now() + kMeasuringTime;
  std::vector<std::future<Balance>> measuring;
  // hardware_concurrency may answer 0, so at least one meter runs. Each has its own seed, or all
  // would play the same spins.
  for (uint32_t seed = 1; seed <= std::max(1U, std::thread::hardware_concurrency()); ++seed) {
    // The seed is copied because the loop changes it. The rest is shared by reference, which holds
    // because the futures are waited for before this function returns.
    measuring.push_back(std::async(std::launch::async, [&, seed] {
      BalanceMeter meter(rules, jackpots, seed, tiers);
      while (std::chrono::steady_clock::now() < end) meter.PlaySpin();
      return meter.Measured();
    }));
  }
  Balance all;
  // Rethrows what a meter threw, such as the ConfigException for endless free spins.
  for (std::future<Balance>& balance : measuring) all.Add(balance.get());
  return all;
}

/// Prints whether the figures lie within the target.
bool PrintTarget(const TargetRange& target, double scale, double least, double most) {
  // Too low is tested first: a return from 0.91 to 0.98 against 0.92 to 0.97 prints only TOO LOW.
  const char* verdict = least < target.least ? "TOO LOW" : most > target.most ? "TOO HIGH" : "";
  fmt::print("   target {:g} to {:g}   {}\n", target.least * scale, target.most * scale, verdict);
  return !*verdict;
}

}  // namespace

bool PrintBalance(const std::filesystem::path& content, const std::string& game) {
  const DeviceClock clock;
  const World world{.clock = ServerClock(clock), .content = content};
  const auto& rules = world.Rules<SlotRules>("Slots/" + game);
  if (rules.strips.empty())
    throw std::runtime_error(fmt::format("There is no slot machine rules/Slots/{}.json.", game));

  const OrderedMap<std::string, double> tiers = FindWinTiers(content, game);
  std::vector<double> leastWins;
  for (const auto& [name, least] : tiers) leastWins.push_back(least);
  const Balance all =
      MeasureOnAllCores(rules, world.Rules<OrderedMap<std::string, JackpotRules>>("Jackpots"), leastWins);

  const auto spins = static_cast<double>(all.Spins());
  // The error of a share: 0.3 over 10,000 spins gives the root of 0.21 / 10,000, about 0.0046.
  const double hitError = std::sqrt(all.HitRate() * (1 - all.HitRate()) / spins);
  // The relative error of a count is taken as one over its root: 30 spins per feature, measured
  // from 900 features, gives 30 / 30, so 1.
  const double featureError = all.SpinsPerFeature() / std::sqrt(static_cast<double>(all.features));
  const double least = all.beginner.Return(), most = all.expert.Return();
  const auto share = [&](double won) { return 100 * won / spins; };

  fmt::print("{}, {} paid spins, ± one standard error\n", game, all.Spins());
  fmt::print("return, %                 {:5.1f} to {:5.1f} ± {:.1f}", 100 * least, 100 * most,
             100 * all.expert.StandardError());
  bool isFine = PrintTarget(kReturn, 100, least, most);
  fmt::print("  of it from free spins   {:5.1f}\n", share(all.fromFreeSpins));
  fmt::print("  from bonus games        {:5.1f}\n", share(all.fromBonusGames));
  fmt::print("  from jackpots           {:5.1f}\n", share(all.fromJackpots));
  fmt::print("spins that win, %         {:5.1f} ± {:.1f}         ", 100 * all.HitRate(), 100 * hitError);
  // With && instead of &=, a missed target would keep the later ones from being printed.
  isFine &= PrintTarget(kHitRate, 100, all.HitRate(), all.HitRate());
  fmt::print("spins between features    {:5.1f} ± {:.1f}         ", all.SpinsPerFeature(), featureError);
  isFine &= PrintTarget(kSpinsPerFeature, 1, all.SpinsPerFeature(), all.SpinsPerFeature());
  for (size_t i = 0; i < all.tiers.size(); ++i) {
    const auto& [name, limit] = *(tiers.begin() + static_cast<ptrdiff_t>(i));
    const double part = static_cast<double>(all.tiers[i]) / spins;
    fmt::print("{:<26}{:5.2f} ± {:.2f}\n", fmt::format("{}, over {:g} bets, %", name, limit), 100 * part,
               100 * std::sqrt(part * (1 - part) / spins));
  }
  return isFine;
}

}  // namespace velkor::server
