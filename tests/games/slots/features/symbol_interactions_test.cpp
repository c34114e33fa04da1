/*
 * Puts one symbol event on each reel, pairs them by configured origin and destination keys, and
 * compares the pairs, written as text, with the expected ones in order.
 */
#include "games/slots/features/symbol_events/symbol_interactions.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor::slots {
namespace {

TEST(SymbolInteractions, PairEventsByOriginThenEntryThenDestination) {
  struct Case {
    std::vector<SymbolInteractionsConfig> configured;
    std::vector<std::string> keys;  // of the events, one on each reel
    std::string pairs;              // their reels
  };
  // In the second case the entry for "C" comes first, so reel 2 is paired before reel 1. A symbol
  // that is its own destination also pairs with itself, giving 0>0. An empty destination yields
  // each origin once, alone.
  const Case kCases[] = {
      {{{"A", "B"}}, {"B", "A", "C", "B"}, "1>0 1>3 "},
      {{{"A", "C"}, {"A", "B"}}, {"A", "B", "C"}, "0>2 0>1 "},
      {{{"A", "A"}}, {"A", "A"}, "0>0 0>1 1>0 1>1 "},
      {{{"A", ""}}, {"A", "B", "A"}, "0 2 "},
      {{{"A", "B"}}, {"", "B"}, ""},
  };
  for (const auto& [configured, keys, pairs] : kCases) {
    std::vector<games::SymbolEvent> events(keys.size());
    for (int reel = 0; reel < std::ssize(keys); ++reel) {
      events[reel].key = keys[reel];
      events[reel].pos = {reel, 0};
    }
    std::string found;
    for (const SymbolInteraction& interaction : GetInteractions(configured, "Trigger", events)) {
      found += std::to_string(interaction.originPosition.reelIndex);
      // An origin without a destination is written as just its reel, as in "0 2 ".
      found += interaction.destinationKey.empty()
                   ? " "
                   : ">" + std::to_string(interaction.destinationPosition.reelIndex) + " ";
    }
    EXPECT_EQ(found, pairs);
  }
}

}  // namespace
}  // namespace velkor::slots
