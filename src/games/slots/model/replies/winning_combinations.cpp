/*
 * Builds a spin's wins from the lists in its reply. The machine's rule selects the one list that
 * counts besides the scatter pays; the others are only logged. A WinBuilder turns each entry into
 * cells, has the symbol factory look those up on the given playfield, and keeps the running
 * totals. Negative amounts, incomplete lists and unknown paylines throw, so no partial result gets
 * out.
 */
#include "games/slots/model/replies/winning_combinations.h"

#include "base/exceptions.h"
#include "base/log/static_logger.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/playfield/symbol_factory.h"
#include "games/slots/model/replies/slots_replies.h"

#include <fmt/core.h>

#include <algorithm>
#include <bitset>
#include <string_view>
#include <tuple>

namespace velkor::slots {
namespace {

std::vector<SymbolCoordinate> GetWinningCells(const BasicSlotsConfig& config, int paylineIndex, int bitmask) {
  if (!config.payline) throw ConfigException("Cannot get winning symbols because Payline is null.");
  if (!config.payline->lines && !config.payline->lineConfigs) {
    throw ConfigException("Cannot get winning symbols because LineConfigs is null.");
  }
  const std::vector<int>* rows = config.payline->FindLine(paylineIndex);
  if (!rows) throw ConfigException(fmt::format("Cannot get winning symbols for payline index '{}'.", paylineIndex));

  // The cast keeps the bit pattern, so a mask of -1 sets all 32 bits.
  const std::bitset<32> reels(static_cast<unsigned>(bitmask));
  std::vector<SymbolCoordinate> cells;
  // Stops at the shorter of the two, so bits beyond the line's rows are ignored. Mask 5 has bits 0
  // and 2 set; with rows {1, 1, 0} it gives row 1 of reel 0 and row 0 of reel 2.
  for (size_t reel = 0; reel < std::min(rows->size(), reels.size()); ++reel) {
    if (reels[reel]) cells.push_back({static_cast<int>(reel), (*rows)[reel]});
  }
  return cells;
}

const Decimal& CheckAmount(const Decimal& win) {
  if (win < 0) throw ServerResponseParseException(fmt::format("A win of {} is negative.", win));
  return win;
}

struct WinBuilder {
  void AddPaylines(const BasicSlotsSpin& reply, const BasicSlotsConfig& config) {
    const size_t count = reply.paylines.size();
    // The loop below indexes all four lists by payline, so a shorter one must be refused first.
    // Longer ones are accepted and their surplus is never read.
    if (std::min({reply.paylineMasks.size(), reply.paylineWins.size(), reply.paylineMultipliers.size()}) < count) {
      throw ServerResponseParseException(
          fmt::format("Masks, wins and multipliers don't cover all {} paylines.", count));
    }
    for (size_t i = 0; i < count; ++i) {
      WinningCombination& line =
          Add(GetWinningCells(config, reply.paylines[i], reply.paylineMasks[i]), reply.paylineWins[i]);
      // The reply counts paylines from 0: index 0 gets the id "1".
      line.id = std::to_string(reply.paylines[i] + 1);
      // A multiplier of 0 or less becomes 1. It is only recorded, and the win isn't multiplied by
      // it here.
      line.multiplier = std::max(reply.paylineMultipliers[i], 1);
    }
  }

  void AddWays(const std::vector<WaysWin>& wins, std::string_view kind) {
    for (const WaysWin& ways : wins) {
      if (!ways.symbolGroups || ways.symbolGroups->empty()) {
        throw ServerResponseParseException(fmt::format("Cannot get winning combinations for {} with {} SymbolGroups.",
                                                       kind, ways.symbolGroups ? "empty" : "null"));
      }
      WinningCombination& combination = Add(*ways.symbolGroups, ways.win);
      // Taking the first symbol needs at least one, which is why empty groups are refused above.
      combination.id = combination.winningSymbols.front().symbolId;
    }
  }

  /// A scatter pay without cells counts, but has nothing to show.
  void AddScatters(const std::vector<ScatterPayInfo>& pays) {
    for (const ScatterPayInfo& pay : pays) {
      if (pay.pos) {
        WinningCombination& scatter = Add(*pay.pos, pay.chips);
        scatter.id = "Scatter";
        scatter.type = WinningType::Scatter;
      } else {
        if (pay.chips == 0) QvLog::LogWarning("A scatter pay has neither Chips nor Pos.");
        // Add isn't called without cells, so the total has to be raised here.
        result.totalWinnings += CheckAmount(pay.chips);
      }
      // Both branches have checked the amount and counted it in the overall total by now. A line
      // win of 10 and a scatter pay of 5 give 15 in all and 5 for scatters, which leaves 10 for
      // the paylines.
      result.scatterTotalWinnings += pay.chips;
    }
  }

  // The reference returned points into a growing vector, so it must be finished with before the
  // next Add.
  WinningCombination& Add(const std::vector<SymbolCoordinate>& cells, const Decimal& win) {
    result.totalWinnings += CheckAmount(win);
    return result.winningCombinations.emplace_back(
        WinningCombination{.id = {}, .winningSymbols = symbols.GetSymbols(playfield, cells), .win = win});
  }

  const SlotsPlayfield& playfield;
  const SymbolFactory& symbols;
  SlotsWin result = {};
};

}  // namespace

SlotsWin GetSlotsWin(const BasicSlotsSpin& reply, WinRule rule, const SlotsPlayfield& playfield,
                     const BasicSlotsConfig& config, const SymbolFactory& symbols) {
  WinBuilder wins{playfield, symbols};
  switch (rule) {
    case WinRule::Paylines:
      wins.AddPaylines(reply, config);
      break;
    case WinRule::Ways:
      wins.AddWays(reply.waysWins, "WaysWin");
      break;
    case WinRule::Adjacent:
      wins.AddWays(reply.adjacentWins, "AdjacentWin");
      break;
  }
  // Follows the other wins, because scatter combinations must come last in the list.
  wins.AddScatters(reply.scatterPayWins);
  const std::tuple<WinRule, std::string_view, bool> lists[] = {
      {WinRule::Paylines, "Paylines", !reply.paylines.empty()},
      {WinRule::Ways, "WaysWins", !reply.waysWins.empty()},
      {WinRule::Adjacent, "AdjacentWins", !reply.adjacentWins.empty()}};
  for (const auto& [kind, name, hasWins] : lists) {
    // Such wins are missing from both the combinations and the totals, so the log is the only
    // trace of them.
    if (hasWins && kind != rule) QvLog::LogWarning("This machine doesn't show {}: it pays in another way.", name);
  }
  // A member isn't moved from implicitly on return, so without std::move the combinations would be
  // copied.
  return std::move(wins.result);
}

}  // namespace velkor::slots
