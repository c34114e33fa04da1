/*
 * Compares what a slot machine shows players with what the server's rules draw for it.
 * CheckSlotsAgainstRules walks the games of the manifest and hands the slots to CheckSlot, which
 * reads the machine's document and, for the type BasicSlots, its rules file, then gives both to
 * SlotChecker. The checks write their findings through one CheckedSlot into a shared list, which
 * is taken at the end. The number of reels is compared before the rest of SlotChecker's work,
 * because later checks use one reel index for both sides. Input that can't be parsed ends the
 * checks of that machine only.
 */
#include "tools/content/slot_check.h"

#include "base/containers/collections.h"
#include "base/files.h"
#include "base/text/nearest_name.h"
#include "games/slots/sidebar/text_icon_accumulator.h"
#include "tools/content/checked_slot.h"

#include <set>

using namespace velkor;

namespace {

/// Whether the reels, symbols, lines and bets are those of the rules.
class SlotChecker {
 public:
  explicit SlotChecker(const CheckedSlot& slot) : slot_(slot) {}

  // Stops at once when the number of reels differs, since the row check and the later ones would
  // pair up reels that don't belong together. Other differences don't stop it, so one run can
  // report several.
  void Compare(const slots::BasicSlotsConfig& config, const server::SlotRules& rules) {
    if (std::ssize(config.reels) != rules.ReelCount()) {
      return slot_.AddInDocument("Reels", fmt::format("there are {}, but {} has {} strips", config.reels.size(),
                                                      slot_.rulesFile, rules.ReelCount()));
    }
    for (size_t reel = 0; reel < config.reels.size(); ++reel) {
      if (config.reels[reel].rows == rules.rows) continue;
      slot_.AddInDocument(fmt::format("Reels[{}].Rows", reel),
                          fmt::format("{} has {} rows", slot_.rulesFile, rules.rows));
    }
    // The rules may have more padding than the machine needs, but not less: with 2 hidden symbols
    // here, a padding of 2 or 3 passes and 1 is reported.
    const int hidden = config.reels[0].symbolPadding;
    if (hidden > rules.padding)
      slot_.AddInRules("Padding", fmt::format("the machine's reels need {} hidden symbols at each end", hidden));
    CompareSymbols(config, rules);
    CheckTallSymbols(config, rules);
    CheckReelsOfSymbols(config, rules);
    if (rules.payModel == server::PayModel::Lines) CompareLines(config, rules);
    CheckStripIds(config, rules);
    CheckPays(rules);
    CheckBets(rules);
    CheckJackpots(rules);
    if (config.freeSpinAccumulator) CheckMeter(rules);
    const Json* freeSpins = rules.mechanisms.Find("FreeSpins");
    // The quotes make the search below match a whole JSON string and not a piece of a longer one:
    // "Bonus" isn't found in "BonusWheel". Without an id only the two quotes remain, which is why
    // the size must exceed 2.
    const std::string mode = fmt::format("\"{}\"", freeSpins ? (*freeSpins)["Id"].AsText("") : "");
    if (mode.size() > 2 && slot_.Document().Document().json.ToText().find(mode) == std::string::npos)
      slot_.AddInRules("Mechanisms.FreeSpins.Id", fmt::format("{} knows no free spins {}", slot_.id, mode));
    if (!config.spinButton || !config.popsicle)
      slot_.AddMissing("SpinButton", "the player can't spin or bet: include Slots/Common/Controls");
  }

 private:
  // Gathers all texts and keys in the mechanisms' settings first, then tests the symbols against
  // them. A text that happens to equal a symbol's name also counts as naming it, so the check errs
  // towards silence.
  void CompareSymbols(const slots::BasicSlotsConfig& config, const server::SlotRules& rules) {
    std::set<std::string_view> named;  // by a mechanism, which can bring it
    for (const auto& [name, settings] : rules.mechanisms) {
      devtools::Walk(settings, [&](const devtools::JsonPlace& at) {
        if (at.value.IsText()) named.insert(at.value.AsText());
        // Settings can use a symbol as a key, with its value beside it, so keys count as much as
        // texts.
        if (at.value.IsObject()) {
          for (const auto& [key, value] : at.value.Members()) named.insert(key);
        }
      });
    }
    for (int id = 0; id < std::ssize(rules.symbols); ++id) {
      const std::string& symbol = rules.symbols[id];
      if (!config.slotsSymbols.Contains(symbol)) {
        slot_.AddInRules("Symbols", fmt::format("the machine's document has no symbol \"{}\"{}", symbol,
                                                SuggestKey(symbol, config.slotsSymbols)));
      }
      // Strips hold ids, which are indexes into rules.symbols, so the loop's index can be looked
      // up directly.
      const bool isOnStrip = std::ranges::any_of(rules.strips, [id](const auto& strip) { return Contains(strip, id); });
      if (!isOnStrip && !named.contains(symbol))
        slot_.AddInRules("Symbols", fmt::format("\"{}\" never appears: no strip has it", symbol));
      // A wild or a scatter may have an empty entry here without being useless. Needing isOnStrip
      // keeps a symbol that no strip has from being reported a second time.
      if (isOnStrip && rules.pays[id].empty() && id != rules.wild && id != rules.scatter && !named.contains(symbol))
        slot_.AddInRules("Pays", fmt::format("\"{}\" pays nothing, and no mechanism needs it", symbol));
    }
  }

  /// Some symbols are only drawn on some reels.
  void CheckReelsOfSymbols(const slots::BasicSlotsConfig& config, const server::SlotRules& rules) {
    for (int reel = 0; reel < rules.ReelCount(); ++reel) {
      // The set drops repeats, so a symbol that lies ten times on a strip gives one mistake for
      // that reel.
      for (const int id : std::set<int>(rules.strips[reel].begin(), rules.strips[reel].end())) {
        const slots::SymbolConfig* symbol = config.slotsSymbols.Find(rules.symbols[id]);
        // A symbol missing from the document has been reported by CompareSymbols, and one without
        // a list of reels may appear on any reel.
        if (!symbol || !symbol->reels || Contains(*symbol->reels, reel)) continue;
        slot_.AddInRules(fmt::format("Strips[{}]", reel),
                         fmt::format("the machine's document shows no \"{}\" on this reel", rules.symbols[id]));
      }
    }
  }

  /// The parts of a tall symbol lie below each other on some strip, and the client's strips have no others.
  void CheckTallSymbols(const slots::BasicSlotsConfig& config, const server::SlotRules& rules) {
    for (const slots::TallSymbolConfig& tall : config.tallSymbols) {
      const auto hasWhole = [&](const std::vector<int>& strip) {
        // The strip has ids and the tall symbol has names, so the search needs this comparison to
        // match them.
        const auto isPart = [&](int symbol, const std::string& part) { return rules.symbols[symbol] == part; };
        return !std::ranges::search(strip, tall.symbols, isPart).empty();
      };
      // One part alone can't be tall, so fewer than two parts are reported without regard to the
      // strips.
      if (tall.symbols.size() < 2 || std::ranges::none_of(rules.strips, hasWhole))
        slot_.AddInDocument("TallSymbols", fmt::format("no strip of {} has {} below each other", slot_.rulesFile,
                                                       fmt::join(tall.symbols, ", ")));
      // These are the document's own strips, which hold names, not ids. At most one mistake is
      // added for a tall symbol and a strip, for the first stray part.
      for (const auto& [id, strip] : config.reelStrips) {
        if (const std::string part = FindSinglePart(tall.symbols, strip.symbols); !part.empty())
          slot_.AddInDocument(
              fmt::format("ReelStrips[{}].Symbols", id),
              fmt::format("\"{}\" must be a part of {} below each other", part, fmt::join(tall.symbols, ", ")));
      }
    }
  }

  /// One that lies on the strip, which has no end, without the others.
  static std::string FindSinglePart(const std::vector<std::string>& parts, const std::vector<std::string>& strip) {
    // Marks the places covered by whole runs of the parts, then looks for a part on an unmarked
    // place. With parts A, B the strip A, B, A, X has its first two places marked, so the second A
    // is returned. In B, X, A the run starts at the last place and wraps to the first, so nothing
    // is returned. An empty strip enters no loop, which keeps the modulo from dividing by zero.
    const size_t size = strip.size();
    std::vector<bool> isWhole(size);
    for (size_t top = 0; top < size; ++top) {
      size_t count = 0;
      while (count < parts.size() && strip[(top + count) % size] == parts[count]) ++count;
      // The first condition lets the loop run only after a full match; a partial one must leave
      // its places unmarked.
      for (size_t part = 0; count == parts.size() && part < count; ++part) isWhole[(top + part) % size] = true;
    }
    for (size_t index = 0; index < size; ++index) {
      if (!isWhole[index] && Contains(parts, strip[index])) return strip[index];
    }
    return "";
  }

  /// The strips that a mechanism has clients change to.
  void CheckStripIds(const slots::BasicSlotsConfig& config, const server::SlotRules& rules) {
    for (const auto& [name, settings] : rules.mechanisms) {
      devtools::Walk(settings, [&](const devtools::JsonPlace& at) {
        // Settings under other names give an empty id and are skipped, as is an id left empty in
        // the rules.
        const std::string_view id = at.Is("StripIds") || at.Is("DefaultStripIds") ? at.value.AsText("") : "";
        if (id.empty() || config.reelStrips.Contains(id)) return;
        slot_.AddInRules(
            fmt::format("Mechanisms.{}.{}", name, at.path),
            fmt::format("the machine's document has no reel strip \"{}\"{}", id, SuggestKey(id, config.reelStrips)));
      });
    }
  }

  /// Its icons are as many as the symbols to collect.
  void CheckMeter(const server::SlotRules& rules) {
    constexpr int kPlaces = slots::TextIconAccumulator::kIconCount;
    const Json* accumulator = rules.mechanisms.Find("Accumulator");
    // The default equals the number of icons, so rules that give no goal aren't reported.
    if (accumulator && (*accumulator)["Goal"].AsInt(kPlaces) != kPlaces)
      slot_.AddInRules("Mechanisms.Accumulator.Goal", fmt::format("the machine's meter is full at {}", kPlaces));
  }

  /// A pay for each number of symbols that the strips can bring: on lines and ways from the left without a gap, and on
  /// adjacent reels whatever the last pay is for.
  void CheckPays(const server::SlotRules& rules) {
    const auto shows = [&](int reel, int symbol) { return Contains(rules.strips[reel], symbol); };
    const bool isAdjacent = rules.payModel == server::PayModel::Adjacent;
    const int most = rules.ReelCount() * (isAdjacent ? rules.rows : 1);
    for (int id = 0; id < std::ssize(rules.pays); ++id) {
      // Counts the reels from the left that show the symbol or a wild; lowering least also ends
      // the loop. If reel 3 of 0 to 4 has neither, least becomes 3 and 3 to 5 pays are accepted.
      // Adjacent wins need no such run, so only the upper limit holds there: 5 reels of 3 rows
      // allow 15.
      int least = isAdjacent ? 0 : rules.ReelCount();
      for (int reel = 0; reel < least; ++reel) {
        if (!shows(reel, id) && !shows(reel, rules.wild)) least = reel;
      }
      const auto count = std::ssize(rules.pays[id]);
      // No pays at all is a matter for CompareSymbols, which knows whether the symbol needs any.
      if (count == 0 || (count >= least && count <= most)) continue;
      slot_.AddInRules("Pays." + rules.symbols[id],
                       fmt::format("there are {} pays, but up to {} symbols win", count, count < least ? least : most));
    }
    int scatterReels = 0;
    // Adds 1 for a reel with scatters, however many its strip has. Having no scatter pays is
    // accepted below, but a list that has some must reach this number.
    for (int reel = 0; reel < rules.ReelCount(); ++reel) scatterReels += shows(reel, rules.scatter);
    if (const auto count = std::ssize(rules.scatterPays); count > 0 && count < scatterReels)
      slot_.AddInRules("ScatterPays", fmt::format("there are {} pays for {} reels with scatters", count, scatterReels));
  }

  /// Clients offer the tiers of a document that all machines share.
  void CheckBets(const server::SlotRules& rules) {
    const std::string_view key = server::BetKey(rules.payModel);
    const auto* tiers = slot_.content.documents.Find("BettingTiers");
    if (!tiers) return;
    for (const Decimal& bet : rules.betMultipliers) {
      // A tier without this key counts as a bet of 0, so it can't match a real multiplier.
      const auto isBet = [&](const Json& tier) { return tier[key].AsDecimal(0) == bet; };
      if (std::ranges::any_of(tiers->json["BettingTiers"].Items(), isBet)) continue;
      slot_.AddInRules("BetMultipliers",
                       fmt::format("the document BettingTiers has no {} of {}", key, Json(bet).ToText()));
    }
  }

  void CheckJackpots(const server::SlotRules& rules) {
    const Json* won = rules.mechanisms.Find("Jackpots");
    if (!won) return;
    // A missing file reads as an empty object, so the jackpots below are then reported as having
    // no pool.
    const Json pools = Json::Parse(ReadFile(slot_.content.folder / "rules/Jackpots.json").value_or("{}"));
    std::vector<std::string_view> ids;
    for (const auto& [id, pool] : pools.Members()) ids.push_back(id);
    for (const auto& [id, pool] : won->Members()) {
      const JsonItems chances = pool["Chances"].Items();
      const auto isCertain = [](const Json& chance) { return chance.AsDouble(0) == 1; };
      // all_of is true for an empty list, so a jackpot without chances has to be ruled out first.
      if (!std::ranges::empty(chances) && std::ranges::all_of(chances, isCertain))
        slot_.AddInRules(fmt::format("Mechanisms.Jackpots.{}.Chances", id), "each spin wins this jackpot");
      // The document is only asked about pools that the rules know, so an unknown id gives one
      // mistake and not two.
      if (!pools[id]) {
        slot_.AddInRules("Mechanisms.Jackpots",
                         fmt::format("rules/Jackpots.json has no pool \"{}\"{}", id, SuggestName(id, ids)));
      } else if (!Contains(slot_.ProgressiveGame()["ProgressivePools"].Items(), Json(id))) {
        slot_.AddInRules("Mechanisms.Jackpots",
                         fmt::format("the document ProgressivesClientMeta has no pool \"{}\" for this machine", id));
      }
    }
  }

  void CompareLines(const slots::BasicSlotsConfig& config, const server::SlotRules& rules) {
    for (int line = 0; line < std::ssize(rules.lines); ++line) {
      const std::vector<int>* shown = config.payline ? config.payline->FindLine(line) : nullptr;
      if (shown && *shown == rules.lines[line]) continue;
      return slot_.AddInDocument("Payline", fmt::format("line {} isn't [{}], as in {}", line + 1,
                                                        fmt::join(rules.lines[line], ", "), slot_.rulesFile));
    }
  }

  // Only a reference, so the CheckedSlot must outlive the checker.
  const CheckedSlot& slot_;
};

/// An offline slot needs all of its replies.
void CheckPreparedReplies(const CheckedSlot& slot) {
  // For a game with the Id "Gems" the first file is resources/Data/GemsSlots_State.json. The loop
  // goes on after a missing file, so all the absent ones are named.
  for (const char* reply : {"State", "Spin_1", "Spin_2"}) {
    const std::string file = fmt::format("resources/Data/{}Slots_{}.json", slot.game["Id"].AsText(""), reply);
    if (!ReadFile(slot.content.folder / file)) slot.AddInManifest("Id", "there is no " + file);
  }
}

// Pictures and choreography are checked before the type is looked at, so offline slots get them
// too. Those then need only their prepared replies and no rules file. What was added before a
// JsonError stays in the list.
void CheckSlot(const devtools::Content& content, const Json& game, devtools::MistakeList& mistakes) {
  const std::string id(game["EventAction"]["ActionId"].AsText(""));
  const auto* document = content.documents.Find(id);
  if (!document) return;
  const CheckedSlot slot{content, mistakes, game, id, fmt::format("rules/Slots/{}.json", game["Id"].AsText(""))};
  try {
    const auto config = Read<slots::BasicSlotsConfig>(document->json);
    CheckSymbolPictures(slot, config);
    CheckChoreography(slot, config.featuresChoreography);
    if (game["EventAction"]["SystemType"].AsText("") != "BasicSlots") return CheckPreparedReplies(slot);
    const auto text = ReadFile(content.folder / slot.rulesFile);
    if (!text) return slot.AddInManifest("Id", "there is no " + slot.rulesFile);
    const server::SlotRules rules = server::SlotRules::Parse(Json::Parse(*text));
    SlotChecker(slot).Compare(config, rules);
    // These two run even when Compare has stopped early at a different number of reels, so they
    // can't count on equal reels.
    CheckMechanisms(slot, config, rules);
    CheckBonusGames(slot, rules);
  } catch (const JsonError&) {
    return;  // reported with the document or the rules
  }
}

}  // namespace

// Games of other system types are passed over, and without a manifest there is nothing to check.
std::vector<devtools::ContentMistake> CheckSlotsAgainstRules(const devtools::Content& content) {
  devtools::MistakeList mistakes;
  const auto* manifest = content.documents.Find("GameManifest");
  for (const Json& game : (manifest ? manifest->json["GameConfigs"] : Json()).Items()) {
    const std::string_view type = game["EventAction"]["SystemType"].AsText("");
    if (type == "BasicSlots" || type == "LocalSlots") CheckSlot(content, game, mistakes);
  }
  return mistakes.Take();
}
