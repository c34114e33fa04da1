#include "tools/content/rules_check.h"

#include "base/containers/collections.h"
#include "base/files.h"
#include "server/levels.h"

using namespace velkor;

namespace {

class Checker {
 public:
  explicit Checker(const devtools::Content& content) : content_(content) {}

  std::vector<devtools::ContentMistake> Check() {
    for (const auto check : {&Checker::CheckUnlocks, &Checker::CheckPrices, &Checker::CheckChallenges}) {
      try {
        (this->*check)();
      } catch (const JsonError&) {
        continue;  // a value of the wrong type, which is reported with its record
      }
    }
    return std::move(mistakes_);
  }

 private:
  const Json& Document(const std::string& id) const {
    static const Json kNone;
    const auto* document = content_.documents.Find(id);
    return document ? document->json : kNone;
  }

  /// A missing value for a file that can't be read, which is reported elsewhere.
  Json Rules(const std::string& name) const {
    try {
      return Json::Parse(ReadFile(content_.folder / "rules" / (name + ".json")).value_or("{}"));
    } catch (const JsonError&) {
      return {};
    }
  }

  void Report(const std::string& documentId, std::string_view subject, std::string key, std::string message) {
    mistakes_.push_back(
        {content_.NameFilesWith(subject, content_.documents.At(documentId).files), std::move(key), std::move(message)});
  }

  /// Numbers may be texts. What one of them lacks isn't compared.
  void Compare(const std::string& documentId, std::string key, const Json& shown, const std::string& rules,
               const Json& real) {
    const auto textOf = [](const Json& value) { return value.IsText() ? std::string(value.AsText()) : value.ToText(); };
    if (!shown || !real || textOf(shown) == textOf(real)) return;
    Report(documentId, key.substr(0, key.find_first_of(".[")), key,
           fmt::format("{} differs from {} in rules/{}.json", textOf(shown), textOf(real), rules));
  }

  void CheckUnlocks() {
    const auto rules = server::LevelRules::Parse(Rules("Levels"));
    for (const auto& [list, entries] : Document("FeaturesUnlock").Members()) {
      for (const Json& entry : entries.Items()) {
        const std::string_view name = entry["Key"].AsText("");
        const std::string key = fmt::format("{}[{}].LevelMin", list, name);
        const int level = entry["LevelMin"].AsInt(0);
        if (level > std::ssize(rules.levels)) {
          Report("FeaturesUnlock", name, key,
                 fmt::format("no player reaches level {}: rules/Levels.json ends at {}", level, rules.levels.size()));
        } else if (level > entry["LevelMax"].AsInt(level)) {
          Report("FeaturesUnlock", name, key, fmt::format("{} is above LevelMax", level));
        }
        if (list == "BetTiers") CheckBetTier(key, entry, rules);
      }
    }
  }

  void CheckBetTier(const std::string& key, const Json& unlock, const server::LevelRules& rules) {
    for (const Json& tier : Document("BettingTiers")["BettingTiers"].Items()) {
      if (tier["BettingTier"].ToText() != unlock["Key"].AsText("")) continue;
      const Decimal bet = tier["LineBetCredits"].AsDecimal(0);
      const auto rule = std::ranges::find(rules.betTiers, bet, &server::LevelRules::BetTier::multiplier);
      if (rule != rules.betTiers.end()) Compare("FeaturesUnlock", key, unlock["LevelMin"], "Levels", rule->level);
    }
  }

  void CheckPrices() {
    for (const Json& draw : Document("GachaCostTiers")["GachaCostTiers"].Items()) CheckPricesOf(draw);
    const Json& dice = Document("DiceCostTiers")["DiceCostTiers"][0];
    Compare("DiceCostTiers", "DiceCostTiers[0].CostTiers[0].Amount", dice["CostTiers"][0]["Amount"], "Dice",
            Rules("Dice")["Price"]);
  }

  void CheckPricesOf(const Json& draw) {
    const std::string id(draw["GachaId"].AsText(""));
    const Json rules = Rules("Draws/" + id);
    for (const Json& tier : draw["CostTiers"].Items()) {
      const std::string tierId(tier["CostTierId"].AsText(""));
      const std::string key = fmt::format("GachaCostTiers[{}].CostTiers[{}]", id, tierId);
      const Json& real = rules["CostTiers"][tierId];
      if (rules["CostTiers"] && !real)
        Report("GachaCostTiers", id, key, fmt::format("rules/Draws/{}.json has no such tier", id));
      Compare("GachaCostTiers", key + ".DrawCount", tier["DrawCount"], "Draws/" + id, real["DrawCount"]);
      Compare("GachaCostTiers", key + ".Currencies[0].Amount", tier["Currencies"][0]["Amount"], "Draws/" + id,
              real["Amount"]);
    }
  }

  void CheckChallenges() {
    for (const Json& zone : Rules("Saga")["Zones"].Items()) {
      for (const Json& node : zone["Nodes"].Items()) CheckChallengesOf(node);
    }
  }

  /// The documents of the zones list each challenge as "<node>_<difficulty>".
  void CheckChallengesOf(const Json& node) {
    for (const auto& [difficulty, real] : node["Challenges"].Members()) {
      const std::string id = fmt::format("{}_{}", node["Id"].AsText(""), difficulty);
      for (const auto& [documentId, document] : content_.documents) {
        const Json& shown =
            document.json["QuestDefinitions"].IsObject() ? document.json["QuestDefinitions"][id] : Json();
        const std::string key = "QuestDefinitions." + id;
        for (const Json& task : shown["Tasks"].Items()) {
          for (const Json& goal : real["Tasks"].Items()) {
            if (goal["TaskId"].AsText("") != task["TaskId"].AsText("")) continue;
            Compare(documentId, fmt::format("{}.Tasks[{}].Values", key, goal["TaskId"].AsText("")), task["Values"][0],
                    "Saga", goal["Goal"]);
          }
        }
        for (const Json& limit : shown["Limits"].Items()) {
          const std::string_view type = limit["Type"].AsText("");
          Compare(documentId, fmt::format("{}.Limits[{}].Values", key, type), limit["Values"][0], "Saga", real[type]);
        }
      }
    }
  }

  const devtools::Content& content_;
  std::vector<devtools::ContentMistake> mistakes_;
};

}  // namespace

std::vector<devtools::ContentMistake> CheckDocumentsAgainstRules(const devtools::Content& content) {
  return Checker(content).Check();
}
