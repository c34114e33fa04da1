/*
 * Compares the bonus games in the server's rules with what the machine shows of them, and reports
 * each disagreement to the slot rather than returning or throwing it. Check goes through the games
 * of the rules, finds each in the machine's own list and follows the ActionId there to the
 * document that presents it. From this document and the parts it refers to, CheckPrizes collects
 * the choices and compares them with the prizes, while the smaller checks look at scores, levels,
 * options and keys. CheckJackpots looks at the pools and their bindings.
 */
#include "base/containers/collections.h"
#include "base/text/nearest_name.h"
#include "server/bonus/bonus_rules.h"
#include "tools/content/checked_slot.h"

#include <set>

using namespace velkor;

namespace {

class BonusGameChecker {
 public:
  explicit BonusGameChecker(const CheckedSlot& slot) : slot_(slot) {}

  void Check(const server::SlotRules& rules) {
    const Json* won = rules.mechanisms.Find("BonusGames");
    std::vector<std::string_view> shown;
    // One entry for each item, even one without an Id, so that a position in this list is also the
    // position in BonusGames.
    for (const Json& bonus : slot_.game["BonusGames"].Items()) shown.push_back(bonus["Id"].AsText(""));
    for (const auto& [id, bonus] : (won ? *won : Json::Object()).Members()) {
      if (!Contains(shown, id)) {
        slot_.AddInManifest("BonusGames", fmt::format("{} has the bonus game \"{}\", which isn't listed here{}",
                                                      slot_.rulesFile, id, SuggestName(id, shown)));
        continue;
      }
      // The id was found above, so the index is within the list.
      const Json& action =
          slot_.game["BonusGames"][static_cast<size_t>(std::ranges::find(shown, id) - shown.begin())]["EventAction"];
      CheckPrizes(std::string(action["ActionId"].AsText("")), id, bonus);
      CheckJackpots(action, id, bonus, rules.mechanisms.Find("Jackpots"));
    }
  }

 private:
  void Report(const std::string& documentId, std::string path, std::string message) {
    // The document has to exist, as At looks it up without a check. Callers come here only with
    // one that they have read from.
    const devtools::DocumentReport document(slot_.content.documents.At(documentId), slot_.mistakes);
    document.Add(std::move(path), std::move(message));
  }

  /// Whoever can win a jackpot feeds it, and has a document that presents it.
  void CheckJackpots(const Json& action, std::string_view bonusId, const Json& bonus, const Json* pools) {
    std::set<std::string_view> won;
    for (const Json& stage : bonus["Stages"].Items()) {
      for (const Json& prize : stage["Prizes"].Items()) won.insert(prize["Jackpot"].AsText(""));
    }
    // Prizes without a jackpot have left an empty name.
    won.erase("");
    for (const std::string_view pool : won) {
      if (!pools || !(*pools)[pool])
        slot_.AddInRules("Mechanisms.Jackpots",
                         fmt::format("the bonus game \"{}\" pays \"{}\", which isn't listed here", bonusId, pool));
    }
    // A binding belongs to this bonus game if both name the same action. Only a game that pays a
    // jackpot needs one.
    const auto isOfGame = [&](const Json& binding) { return binding["EventAction"]["ActionId"] == action["ActionId"]; };
    if (!won.empty() && std::ranges::none_of(slot_.ProgressiveGame()["ClientConfigBindings"].Items(), isOfGame))
      slot_.AddInRules(fmt::format("Mechanisms.BonusGames.{}", bonusId),
                       "ProgressivesClientMeta has no ClientConfigBindings that present its jackpot in this machine");
  }

  /// A part of a combined game plays the stages of its key.
  void CheckStageKey(const Json& part, const std::string& documentId, const Json& bonus) {
    const std::string_view key = part["StageKey"].AsText("");
    std::vector<std::string_view> keys;
    for (const Json& stage : bonus["Stages"].Items()) keys.push_back(stage["Key"].AsText(""));
    // A part without a key is fine; only a key that no stage has is a mistake.
    if (key.empty() || Contains(keys, key)) return;
    Report(documentId, fmt::format("PartialBonusGames[{}].StageKey", part["Id"].AsText("")),
           fmt::format("{} has no stage \"{}\"{}", slot_.rulesFile, key, SuggestName(key, keys)));
  }

  const Json* FindDocument(const std::string& id) const {
    const auto* document = slot_.content.documents.Find(id);
    return document ? &document->json : nullptr;
  }

  /// Each choice has one key, and each key one format. Those of a combined game are in the documents of its parts.
  void CheckChoiceKeys(const std::string& documentId, const Json& document) {
    const Json& formats = document["ChoiceKeyFormats"];
    std::set<int> choices;
    for (const Json& entry : document["ChoiceKeyMap"]["ChoiceKeys"].Items()) {
      const std::string_view key = entry["ChoiceKey"].AsText("");
      for (const Json& choice : entry["ChoiceIds"].Items()) {
        // The insertion fails if the choice was there before: with 3 under the keys "a" and "b",
        // the report is for "b".
        if (!choices.insert(choice.AsInt(0)).second)
          Report(documentId, fmt::format("ChoiceKeyMap.ChoiceKeys[{}]", key),
                 fmt::format("the choice {} has another key, too", choice.AsInt(0)));
      }
      const auto isOfKey = [key](const Json& format) { return format["ChoiceKey"].AsText("") == key; };
      const auto count = std::ranges::count_if(formats.Items(), isOfKey);
      // Both a missing format and a second one are mistakes. A document with parts is left out
      // here; its parts get their own turn.
      if (!document["PartialBonusGames"] && count != 1)
        Report(documentId, "ChoiceKeyFormats", fmt::format("there are {} for the choice key \"{}\"", count, key));
    }
  }

  /// A casual game has a prize for each score, and time to reach the highest.
  void CheckTiers(const std::string& documentId, const Json& document, std::string_view bonusId, const Json& bonus) {
    constexpr double kSecondsToBegin = 5, kMostPointsPerSecond = 10'000;
    const Json& scores = document["TotalScoreThresholds"];
    const size_t prizes = bonus["Stages"][0]["Prizes"].Size();
    if (!scores.IsArray()) return;
    const double highest = scores[scores.Size() - 1].AsDouble(0), seconds = document["TotalPlaySeconds"].AsDouble(0);
    // The last threshold is taken as the highest. In 60 seconds, 55 remain to score, which allows
    // 550,000 points; a threshold of 600,000 is reported.
    if (highest > (seconds - kSecondsToBegin) * kMostPointsPerSecond)
      Report(documentId, "TotalPlaySeconds", fmt::format("nobody scores {} points in {} seconds", highest, seconds));
    // Compares with the prizes of the first stage only.
    if (scores.Size() == prizes) return;
    slot_.AddInRules(fmt::format("Mechanisms.BonusGames.{}", bonusId),
                     fmt::format("there are {} prizes for the {} scores of {}", prizes, scores.Size(), documentId));
  }

  /// A wheel has a level for each stage.
  void CheckLevels(const std::string& documentId, const Json& levels, std::string_view bonusId, const Json& bonus) {
    // More levels than stages are accepted. A document without a list of levels isn't checked.
    if (!levels.IsArray() || levels.Size() >= bonus["Stages"].Size()) return;
    Report(documentId, "Levels",
           fmt::format("there are {} for the {} stages of {} in {}", levels.Size(), bonus["Stages"].Size(), bonusId,
                       slot_.rulesFile));
  }

  /// With all further ones that its prizes can award.
  static size_t MostPicks(const server::BonusStageRules& stage) {
    // With 3 rounds and a prize that awards 2 more, there can be 5 picks. In a Pick stage with 4
    // prizes it's 4, as there can't be more picks than prizes.
    size_t picks = stage.rounds;
    for (const server::BonusPrize& prize : stage.prizes) picks += prize.rounds;
    return stage.kind == server::StageKind::Pick ? std::min(picks, stage.prizes.size()) : picks;
  }

  /// A picker has something to tap for each pick, and for each prize that the player chooses.
  void CheckOptions(const std::string& documentId, std::string_view stageKey, const server::BonusRules& bonus) {
    // With a key, only the stages of that key count, and they are matched with the document's
    // stages in order, from its first. A missing document gives no options, so nothing is
    // reported.
    const Json* document = FindDocument(documentId);
    const Json& shown = document ? (*document)["Stages"] : Json();
    size_t next = 0;
    for (const server::BonusStageRules& stage : bonus.stages) {
      if (!stageKey.empty() && stage.key != stageKey) continue;
      const bool isMissing = next >= shown.Size();  // the last one serves it, too
      // With two stages shown for three in the rules, the indices are 0, 1, 1. With none shown
      // it's 0, without going below.
      const size_t index = isMissing ? std::max<size_t>(shown.Size(), 1) - 1 : next;
      ++next;
      const Json& options = shown[index]["PickerOptions"];
      if (!options.IsArray()) continue;
      const size_t count = options.Size(), prizes = stage.prizes.size();
      const bool isChosen = stage.kind == server::StageKind::Choose;
      // A player who chooses has to see every prize. Otherwise there need only be enough options
      // for the picks: 3 for three rounds without further ones, even if there are 5 prizes.
      const size_t least = isChosen ? prizes : MostPicks(stage);
      // More options than prizes are fine on a stage's own page if the player doesn't choose, or
      // if the document has score thresholds. A page that serves a further stage may not have more
      // than that stage has prizes. The document can't be null here, as the options came from it.
      const bool canBeMore = !isMissing && (!isChosen || (*document)["TotalScoreThresholds"]);
      const bool isTooFew = count < least;
      const bool isTooMany = count > prizes && !canBeMore;
      if (!isTooFew && !isTooMany) continue;
      Report(documentId, fmt::format("Stages[{}].PickerOptions", index),
             fmt::format("there are {} for {} {} of the stage {} in {}", count, isTooFew ? least : prizes,
                         isTooFew && !isChosen ? "picks" : "prizes", stage.key, slot_.rulesFile));
    }
  }

  void CheckPrizes(const std::string& documentId, std::string_view bonusId, const Json& bonus) {
    std::set<int> known;
    const auto rules = Read<server::BonusRules>(bonus);
    // Goes down into the parts of a combined game and gathers the choices of all of them in one
    // set. The lambda gets itself as an argument because it has no name to call from within.
    const auto collect = [&](const auto& self, const std::string& id) -> void {
      const auto* document = slot_.content.documents.Find(id);
      if (!document) return;
      CheckChoiceKeys(id, document->json);
      for (const Json& key : document->json["ChoiceKeyMap"]["ChoiceKeys"].Items()) {
        for (const Json& choice : key["ChoiceIds"].Items()) known.insert(choice.AsInt(0));
      }
      for (const Json& part : document->json["PartialBonusGames"].Items()) {
        CheckStageKey(part, id, bonus);
        const std::string partId(part["ConfigId"].AsText(""));
        // A part is checked against the stages of its key here; the document at the top is checked
        // against all of them below.
        if (const std::string_view key = part["StageKey"].AsText(""); !key.empty()) CheckOptions(partId, key, rules);
        self(self, partId);
      }
    };
    collect(collect, documentId);
    if (const Json* document = FindDocument(documentId)) {
      CheckTiers(documentId, *document, bonusId, bonus);
      CheckLevels(documentId, (*document)["Levels"], bonusId, bonus);
      CheckOptions(documentId, "", rules);
    }
    if (known.empty()) return;  // it shows them in another way
    // Starts with every choice shown and loses those that a prize in some stage uses. With choices
    // 1, 2, 3 and prizes 1, 2, 4, the 4 is reported as missing in the document and the 3 as left
    // without a prize.
    std::set<int> unused = known;
    for (const Json& stage : bonus["Stages"].Items()) {
      for (const Json& prize : stage["Prizes"].Items()) {
        unused.erase(prize["Id"].AsInt(0));
        if (known.contains(prize["Id"].AsInt(0))) continue;
        slot_.AddInRules(fmt::format("Mechanisms.BonusGames.{}", bonusId),
                         fmt::format("the document {} has no choice {}", documentId, prize["Id"].AsInt(0)));
      }
    }
    if (!unused.empty())
      slot_.AddInRules(
          fmt::format("Mechanisms.BonusGames.{}", bonusId),
          fmt::format("no stage has a prize {}, which the document {} shows", fmt::join(unused, ", "), documentId));
  }

  const CheckedSlot& slot_;
};

}  // namespace

void CheckBonusGames(const CheckedSlot& slot, const server::SlotRules& rules) { BonusGameChecker(slot).Check(rules); }
