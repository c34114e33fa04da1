// From the bytes of a spin reply to the published result.

#include "base/reflect/fields.h"
#include "games/core/i_bet_model.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/latest_slots_spin_result_cache.h"
#include "games/slots/model/latest_spin_publisher.h"
#include "games/slots/model/params/symbol_group_count.h"
#include "games/slots/model/params/symbol_group_count_events.h"
#include "games/slots/model/replies/latest_spin_converter.h"
#include "games/slots/model/replies/slots_replies.h"

#include <benchmark/benchmark.h>

namespace velkor::slots {
namespace {

// Lantern Moor's document as far as the model reads it, and an epic win as the local server sent it.
constexpr std::string_view kConfig = R"(
  {"Reels": [{"Rows": 3}, {"Rows": 3}, {"Rows": 3}, {"Rows": 3}, {"Rows": 3}], "SymbolGroupBindings": [{"Group":
  "Scatter", "Symbols": ["Lantern"]}, {"Group": "Wild", "Symbols": ["Wild"]}], "Payline": {"Lines": [[1, 1, 1, 1,
  1], [0, 0, 0, 0, 0], [2, 2, 2, 2, 2], [0, 1, 2, 1, 0], [2, 1, 0, 1, 2], [1, 0, 0, 0, 1], [1, 2, 2, 2, 1], [0, 0,
  1, 2, 2], [2, 2, 1, 0, 0], [1, 2, 1, 0, 1], [1, 0, 1, 2, 1], [0, 1, 1, 1, 0], [2, 1, 1, 1, 2], [0, 1, 0, 1, 0],
  [2, 1, 2, 1, 2], [1, 1, 0, 1, 1], [1, 1, 2, 1, 1], [0, 0, 2, 0, 0], [2, 2, 0, 2, 2], [0, 2, 2, 2, 0]]}})";
// The numbers agree with each other and with kConfig. Behind a padding of 2, the reels show 5 4 0,
// 7 0 0, 0 0 0, 6 5 8 and 6 0 0, as indices into SymbolsMapping. Payline 4, counted from 0, is [2,
// 1, 0, 1, 2] and meets 0 0 0 5 0: three Foxes, mask 7, the lowest three bits. Payline 2 meets 0 0
// 0 8 0, where the Wild makes it five, mask 31. The wins add up to 65000, the last delta, and
// 1000000 - 1000 + 65000 gives the balance of 1064000.
constexpr std::string_view kReply = R"(
  {"Reels": [[7, 6, 5, 4, 0, 0, 0], [6, 5, 7, 0, 0, 0, 2], [1, 4, 0, 0, 0, 6, 3], [4, 1, 6, 5, 8, 7, 4], [3, 7, 6,
  0, 0, 0, 7]], "SymbolsMapping": ["Fox", "Owl", "Toadstool", "Bell", "A", "K", "Q", "J", "Wild", "Lantern"],
  "PaddingLengths": [2, 2, 2, 2, 2], "ReelSpinEvents": [], "Stops": [24, 21, 2, 10, 18], "Paylines": [2, 4, 8, 12,
  14, 18], "PaylineWins": [30000, 1250, 1250, 1250, 1250, 30000], "PaylineMasks": [31, 7, 7, 7, 7, 31],
  "PaylineMultipliers": [1, 1, 1, 1, 1, 1], "ResultCode": 1, "Common": {"Balances": {"Credits": 1064000,
  "LevelIndexPoint": 10, "Experience": 10, "Loyalty": 0, "Premium": 20, "PremiumSilver": 0, "PremiumGold": 0,
  "Level": 1, "Deltas": [{"Amount": -1000, "CurrencyType": "Credits", "Reason": "SlotsGamePlay", "MetaData": null},
  {"Amount": 10, "CurrencyType": "Experience", "Reason": "SlotsGamePlay", "MetaData": null}, {"Amount": 10,
  "CurrencyType": "LevelIndexPoint", "Reason": "SlotsGamePlay", "MetaData": null}, {"Amount": 65000, "CurrencyType":
  "Credits", "Reason": "SlotsGamePlay", "MetaData": null}]}, "NextLevelInfo": {"Level": 2, "LevelIndexPointTotal":
  170, "CreditsAwardedForCompletion": 12000, "LoyaltyAwardedForCompletion": 10, "PremiumAwardedForCompletion": 1,
  "PremiumSilverAwardedForCompletion": 0, "PremiumGoldAwardedForCompletion": 0}}})";

// Config and models are made once, outside the timed loop, so an iteration is the parsing of the
// reply, its conversion, the publishing and the update of the counts.
void PublishSpinReply(benchmark::State& state) {
  Source<BasicSlotsConfig> config;
  config.Set(Read<BasicSlotsConfig>(Json::Parse(kConfig)));
  const WinRule rule = WinRule::Paylines;
  const LatestSpinConverter converter(config, rule);
  LatestSpinSource latest;
  FreeSpinsModel freeSpins(config);
  SymbolGroupCountCache groupCounts(config);
  const games::DummyBetModel bets;
  LatestSlotsSpinResultCache results(config, bets);
  BasicSlotsSignals signals;
  LatestSpinPublisher publisher(latest, freeSpins, groupCounts, results, signals);
  SymbolGroupCountEvents countEvents(config, latest);

  for (auto _ : state) {
    // The text is parsed anew each time, since the parsing is part of what is measured. From the
    // second iteration on, an equal result is already there when this one is published.
    publisher.Publish(converter.GetLatestSlotsSpin(Read<BasicSlotsSpin>(Json::Parse(kReply))));
    // Has to follow Publish, which fills the `latest` that these events were made with.
    countEvents.UpdateSymbolCounts();
  }
  // Read from the published result, so a zero here shows that the reply's wins got lost on the
  // way.
  state.counters["wins"] = static_cast<double>(latest.Get().winningCombinations.size());
}
BENCHMARK(PublishSpinReply)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace velkor::slots
