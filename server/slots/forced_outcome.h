#pragma once

#include "base/containers/ordered_map.h"
#include "base/decimal.h"
#include "base/forward.h"
#include "base/reflect/enum_names.h"
#include "base/reflect/fields.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::server {

class SlotMachine;
struct SlotRules;

/// What is wrong with the reply to a forced spin.
enum class ReplyFault { None, Reload, Slow, BrokenJson, MalformedEvents };
ENUM_NAMES(ReplyFault, None, Reload, Slow, BrokenJson, MalformedEvents)

/// The bonus game that a forced spin wins.
struct ForcedBonus {
  std::string id;           // empty: it wins none
  std::vector<int> prizes;  // of the first rounds
  int played = 0;           // advances that have been made already
};
void Describe(Fields& f, ForcedBonus& b);

/// What an outcome can compare besides the number of events of a type.
constexpr std::string_view kMeasures[] = {"Combinations", "Win", "Tumbles", "Scatters", "LastScatterReel"};

/// A spin that developers ask for by name: its stops, or conditions that it has to meet. README.md lists the measures.
struct ForcedOutcome {
  std::vector<int> stops;
  OrderedMap<std::string, std::vector<double>> ranges;  // by measure: [least] or [least, most]
  OrderedMap<std::string, Json> states;                 // by mechanism: replaces what it remembers, before the spin
  ReplyFault fault = ReplyFault::None;
  ForcedBonus bonus;
};
void Describe(Fields& f, ForcedOutcome& o);
using ForcedOutcomes = OrderedMap<std::string, ForcedOutcome>;  // by name

/// The machine's own outcome of that name, or else the shared one, or else winning the bonus game of that id. "Stops 4
/// 0 17 2 9" needs no name.
std::optional<ForcedOutcome> FindOutcome(const SlotRules& rules, const ForcedOutcomes& shared, const std::string& name);
/// Plays the spin; `random` is the machine's. False, with the machine as it was, when its rules don't give that
/// outcome.
bool SpinForced(SlotMachine& machine, Random& random, const Decimal& betMultiplier, const ForcedOutcome& outcome);

/// The next spin as players get it: it wins if the machine needs that and its rules allow it.
void SpinForPlayer(SlotMachine& machine, Random& random, const Decimal& betMultiplier);

}  // namespace velkor::server
