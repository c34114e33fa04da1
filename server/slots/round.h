#pragma once

#include "base/reflect/enum_names.h"
#include "server/slots/wins.h"

#include <optional>
#include <string_view>
#include <vector>

namespace velkor::server {

/// The part that a cell plays in an event, by which documents tell them apart.
enum class CellKey { Connected, Expanded, Mystery, Origin, Overlay, Source, Trigger, Wild };
ENUM_NAMES(CellKey, Connected, Expanded, Mystery, Origin, Overlay, Source, Trigger, Wild)

/// What one request plays: a spin, or one tumble of it. Mechanisms read and change it while it is played.
struct Round {
  bool isTumble = false;
  Decimal betMultiplier;
  bool isFree = false;
  int winMultiplier = 1;
  const Strips* strips = nullptr;

  std::vector<int> stops;
  Grid grid;

  // Their pays include the win multiplier.
  std::vector<Win> wins;
  std::optional<Win> scatterWin;  // only in the last round of a spin
  bool tumblesAgain = false;
  int earnedFreeSpins = 0;       // by other means than scatters; set it before `OnEnd`,
  Decimal earnedFreeSpinsBet{};  // with the bet multiplier that they are played at

  std::vector<Json> events;  // {"Type": …, "Value": …}, in the order in which they happened
  Json extras;               // further members of this round's reply

  void AddEvent(std::string_view type, const Json& value) {
    events.push_back(Json::Object({{"Type", type}, {"Value", value}}));
  }

  // For mechanisms that change symbols; README.md has the rule.

  /// Whether an event that changes symbols may follow what has happened.
  bool MaySubstitute() const;
  /// Changes the cell, and describes it with the symbol that it had.
  Json Substitute(Cell cell, int symbol, CellKey key);
  /// An event of such cells, which may follow one of `RandomWilds`. The groups list them again.
  void AddSubstitutions(std::string_view type, const Json& value, const Json& groups);

  Pay TotalPay() const {
    Pay total = scatterWin ? scatterWin->pay : 0;
    for (const Win& win : wins) total += win.pay;
    return total;
  }
};

}  // namespace velkor::server
