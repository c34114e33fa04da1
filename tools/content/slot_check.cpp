#include "tools/content/slot_check.h"

#include "base/files.h"
#include "base/text/nearest_name.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "server/slots/slot_rules.h"

using namespace velkor;

namespace {

class SlotChecker {
 public:
  SlotChecker(const devtools::Content& content, std::vector<devtools::ContentMistake>& mistakes)
      : content_(content), mistakes_(mistakes) {}

  void Check(const Json& game) {
    const std::string documentId(game["EventAction"]["ActionId"].AsText(""));
    const auto* document = content_.documents.Find(documentId);
    if (!document) return;
    rulesFile_ = fmt::format("rules/Slots/{}.json", game["ServerId"].AsText(""));
    const auto text = ReadFile(content_.folder / rulesFile_);
    if (!text) {
      return Report(content_.NameFilesWith(game["Id"].AsText(""), content_.documents.At("GameManifest").files),
                    fmt::format("GameConfigs[{}].ServerId", game["Id"].AsText("")), "there is no " + rulesFile_);
    }
    files_ = document->files;
    try {
      Compare(Read<slots::BasicSlotsConfig>(document->json), server::SlotRules::Parse(Json::Parse(*text)));
    } catch (const JsonError&) {
      return;
    }
  }

 private:
  void Report(std::string file, std::string key, std::string message) {
    mistakes_.push_back({std::move(file), std::move(key), std::move(message)});
  }
  void ReportInDocument(std::string_view key, std::string message) {
    const std::string_view outer = key.substr(0, key.find_first_of(".["));
    Report(content_.NameFilesWith(outer, files_), std::string(key), std::move(message));
  }

  void Compare(const slots::BasicSlotsConfig& config, const server::SlotRules& rules) {
    if (std::ssize(config.reels) != rules.ReelCount()) {
      return ReportInDocument("Reels", fmt::format("there are {}, but {} has {} strips", config.reels.size(),
                                                   rulesFile_, rules.ReelCount()));
    }
    for (size_t reel = 0; reel < config.reels.size(); ++reel) {
      if (config.reels[reel].rows == rules.rows) continue;
      ReportInDocument(fmt::format("Reels[{}].Rows", reel), fmt::format("{} has {} rows", rulesFile_, rules.rows));
    }
    for (const std::string& symbol : rules.symbols) {
      if (config.slotsSymbols.Contains(symbol)) continue;
      Report(rulesFile_, "Symbols",
             fmt::format("the machine's document has no symbol \"{}\"{}", symbol,
                         SuggestKey(symbol, config.slotsSymbols)));
    }
    if (rules.payModel == server::PayModel::Lines) CompareLines(config, rules);
    CheckBets(rules);
    CheckJackpots(rules);
  }

  /// Clients offer the tiers of a document that all machines share.
  void CheckBets(const server::SlotRules& rules) {
    constexpr std::string_view kKeys[] = {"LineBetCredits", "WaysBetMultiplier", "AdjacentBetMultiplier"};
    const std::string_view key = kKeys[static_cast<size_t>(rules.payModel)];
    const auto* tiers = content_.documents.Find("BettingTiers");
    if (!tiers) return;
    for (const Decimal& bet : rules.betMultipliers) {
      const auto isBet = [&](const Json& tier) { return tier[key].AsDecimal(0) == bet; };
      if (std::ranges::any_of(tiers->json["BettingTiers"].Items(), isBet)) continue;
      Report(rulesFile_, "BetMultipliers",
             fmt::format("the document BettingTiers has no {} of {}", key, Json(bet).ToText()));
    }
  }

  void CheckJackpots(const server::SlotRules& rules) {
    const Json* won = rules.mechanisms.Find("Jackpots");
    if (!won) return;
    const Json pools = Json::Parse(ReadFile(content_.folder / "rules/Jackpots.json").value_or("{}"));
    std::vector<std::string_view> ids;
    for (const auto& [id, pool] : pools.Members()) ids.push_back(id);
    for (const auto& [id, pool] : won->Members()) {
      if (pools[id]) continue;
      Report(rulesFile_, "Mechanisms.Jackpots",
             fmt::format("rules/Jackpots.json has no pool \"{}\"{}", id, SuggestName(id, ids)));
    }
  }

  void CompareLines(const slots::BasicSlotsConfig& config, const server::SlotRules& rules) {
    for (int line = 0; line < std::ssize(rules.lines); ++line) {
      const std::vector<int>* shown = config.payline ? config.payline->FindLine(line) : nullptr;
      if (shown && *shown == rules.lines[line]) continue;
      return ReportInDocument("Payline", fmt::format("line {} isn't [{}], as in {}", line + 1,
                                                     fmt::join(rules.lines[line], ", "), rulesFile_));
    }
  }

  const devtools::Content& content_;
  std::vector<devtools::ContentMistake>& mistakes_;
  std::string rulesFile_;
  std::vector<std::string> files_;  // of the machine's document
};

}  // namespace

std::vector<devtools::ContentMistake> CheckSlotsAgainstRules(const devtools::Content& content) {
  std::vector<devtools::ContentMistake> mistakes;
  const auto* manifest = content.documents.Find("GameManifest");
  for (const Json& game : (manifest ? manifest->json["GameConfigs"] : Json()).Items()) {
    if (game["EventAction"]["SystemType"].AsText("") == "BasicSlots") SlotChecker(content, mistakes).Check(game);
  }
  return mistakes;
}
