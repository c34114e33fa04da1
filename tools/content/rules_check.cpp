/*
 * Compares what the documents tell players with the rules the server plays by, and finds rules
 * that nobody could reach, pay for or win by. Check runs a row of independent passes over the same
 * content, and they share one list of mistakes that is handed over at the end. The passes read
 * through Document and Rules, which give an empty value for what is absent, so a pass mostly stays
 * silent about things that don't exist. Compare files a difference under the document, while
 * mistakes within the rules go straight to the list with the name of the rules file.
 */
#include "tools/content/rules_check.h"

#include "base/containers/collections.h"
#include "base/files.h"
#include "base/text/text.h"
#include "commerce/coupons/coupon_system.h"
#include "meta/saga/model/saga_configs.h"
#include "server/draw_rules.h"
#include "server/levels.h"

#include <cmath>
#include <set>

using namespace velkor;

namespace {

using FromRules = server::ContentDocuments::FromRules;

constexpr int kHighestLevel = server::LevelRules::kHighest;
// CompareWithRules compares the values under these keys and merely walks through the others. A key
// that the rules newly decide has to be added here, or differences in it go unnoticed.
constexpr std::string_view kDecidedByRules[] = {"Amount",   "Collectibles",       "CurrencyType", "DrawCount",
                                                "LevelMin", "QualifyingBetTiers", "Values"};

// Keeps references to both arguments of its constructor, so it must not outlive them.
class Checker {
 public:
  Checker(const devtools::Content& content, const std::vector<FromRules>& fromRules)
      : content_(content), fromRules_(fromRules) {}

  std::vector<devtools::ContentMistake> Check() {
    for (const auto check :
         {&Checker::CheckUnlocks, &Checker::CheckPrices, &Checker::CheckChallenges, &Checker::CheckCards,
          &Checker::CheckQuest, &Checker::CheckBoosters, &Checker::CheckChances, &Checker::CheckOwnDocuments}) {
      // Within the loop, so that a value of the wrong type ends just one pass. What that pass had
      // found before stays in the list, and the next passes still run.
      try {
        (this->*check)();
      } catch (const JsonError&) {
        continue;  // a value of the wrong type, which is reported with its record
      }
    }
    return mistakes_.Take();
  }

 private:
  // The result refers to the content or to a static empty value, never to a temporary, so callers
  // may keep references into it.
  const Json& Document(const std::string& id) const {
    static const Json kNone;
    const auto* document = content_.documents.Find(id);
    return document ? document->json : kNone;
  }

  /// A missing value for a file that can't be read, which is reported elsewhere.
  Json Rules(const std::string& name) const {
    try {
      // The file is read and parsed anew on each call. One that doesn't exist counts as an empty
      // object, so its keys are simply absent for the caller.
      return Json::Parse(ReadFile(content_.folder / "rules" / (name + ".json")).value_or("{}"));
    } catch (const JsonError&) {
      return {};
    }
  }

  void Report(const std::string& documentId, std::string path, std::string message) {
    const devtools::DocumentReport document(content_.documents.At(documentId), mistakes_);
    document.Add(std::move(path), std::move(message));
  }

  /// Numbers may be texts, and lists in any order. What one of them lacks isn't compared.
  void Compare(const std::string& documentId, std::string path, const Json& shown, const std::string& rules,
               const Json& real) {
    const auto textOf = [](const Json& value) { return value.IsText() ? std::string(value.AsText()) : value.ToText(); };
    const auto listOf = [&](const Json& value) {
      if (!value.IsArray()) return textOf(value);
      // Sorts the items but keeps repeats: [2, "1"] and [1, 2] both become "1, 2", while [1, 1]
      // and [1] still differ.
      std::multiset<std::string> texts;
      for (const Json& item : value.Items()) texts.insert(textOf(item));
      return fmt::to_string(fmt::join(texts, ", "));
    };
    if (!shown || !real || listOf(shown) == listOf(real)) return;
    Report(documentId, std::move(path),
           fmt::format("{} differs from {} in rules/{}.json", listOf(shown), listOf(real), rules));
  }

  /// Where the content has its own document instead of one that is made from rules.
  void CheckOwnDocuments() {
    for (const FromRules& made : fromRules_) {
      // Gives the name that messages put between "rules/" and ".json": the file
      // rules/Draws/Gold.json becomes "Draws/Gold".
      const auto rules = made.file.lexically_relative(content_.folder / "rules").replace_extension();
      CompareWithRules(made.id, "", "", Document(made.id), rules.string(), made.json);
    }
  }

  /// `key` is the last step of the path. How things look isn't compared.
  void CompareWithRules(const std::string& documentId, const std::string& path, std::string_view key, const Json& shown,
                        const std::string& rules, const Json& real) {
    // The value is compared as a whole and not walked further, so a list under such a key is one
    // mistake at most.
    if (Contains(kDecidedByRules, key)) return Compare(documentId, path, shown, rules, real);
    // Follows the members of the rules, so keys that only the document has are ignored. Those that
    // only the rules have end in Compare, which skips an absent value.
    for (const auto& [name, value] : (real.IsObject() ? real : Json()).Members()) {
      const std::string place = path.empty() ? std::string(name) : JoinJsonPath(path, name);
      CompareWithRules(documentId, place, name, shown[name], rules, value);
    }
    for (size_t i = 0; real.IsArray() && i < real.Size() && real[i].IsObject(); ++i) {
      // The first member tells entries apart, so an entry must not be empty. If the rules have
      // {"Id": "A", "Values": [5]} and the document has "A" at another place with [4], the two are
      // still matched, and 4 is reported against 5 under [A]. An entry that the document doesn't
      // have is not reported.
      const auto [name, id] = *real[i].Members().begin();
      // When the first member is itself a value that the rules decide, it can't serve as an id,
      // since a difference in it would look like another entry.
      const bool isId = !Contains(kDecidedByRules, name);  // otherwise it is the entry at the same place
      for (size_t j = 0; j < shown.Size(); ++j) {
        if (isId ? shown[j][name] == id : j == i)
          CompareWithRules(documentId, fmt::format("{}[{}]", path, id.AsText("")), "", shown[j], rules, real[i]);
      }
    }
  }

  /// What waits for a level must be reached.
  void CheckUnlocks() {
    const auto check = [&](const devtools::Content::Document& document) {
      const devtools::DocumentReport report(document, mistakes_);
      const auto require = [&](const std::string& path, int level) {
        if (level > kHighestLevel)
          report.Add(path, fmt::format("hardly anybody gets beyond level {}, let alone to {}", kHighestLevel, level));
      };
      devtools::Walk(document.json, [&](const devtools::JsonPlace& at) {
        // Is also takes a key together with the one around it, as in the last of these, so that
        // other keys named Min don't count as levels.
        const bool isLevel = at.Is("LevelMin") || at.Is("MinimumLevel") || at.Is("UnlockLevel") || at.Is("Level") ||
                             at.Is("PlayerLevelCondition.Min");
        if (isLevel && at.value.IsNumber()) require(at.path, at.value.AsInt());
        // Under Gifts the keys themselves are levels: an entry with the key "25" requires level
        // 25. A key that is no number becomes 0, which passes.
        if (at.outer && at.outer->Is("Gifts")) require(at.path, ParseInteger<int>(at.key).value_or(0));
      });
    };
    for (const auto& [id, document] : content_.documents) check(document);
    // The rules files are wrapped as documents, so that the same walk covers them and reports
    // under their own names.
    for (const std::string name : {"Letters", "Levels", "Quests", "Rewards"})
      check({Rules(name), {{fmt::format("rules/{}.json", name), {}}}});
    for (const std::string list : {"SlotGames", "MetaFeatures", "BetTiers"}) {
      for (const Json& entry : Document("FeaturesUnlock")[list].Items()) {
        // An absent LevelMax reads as 0 and is reported in the same way.
        if (entry["LevelMax"].AsInt(0) == 0)
          Report("FeaturesUnlock", fmt::format("{}[{}].LevelMax", list, entry["Key"].AsText("")),
                 "without a last level, such as 9999, this never opens");
      }
    }
    // The lists are searched as text, which finds an Id however deeply the lobby nests its cards.
    const std::string cards = Document("Lobby")["ListContents"].ToText() + Document("LobbyCards")["Lobbies"].ToText();
    for (const Json& game : Document("GameManifest")["GameConfigs"].Items()) {
      const bool isListed = cards.find(game["Id"].ToText()) != std::string::npos;  // not while it's taken off
      const std::string_view type = game["EventAction"]["SystemType"].AsText("");
      const bool isMachine = type.ends_with("Slots") || type.ends_with("Dice");  // an edition may lack other places
      // LevelOf is tested for having a value, so any entry in the list will do, whatever its
      // level.
      if (!isListed || !isMachine || LevelOf("SlotGames", game["Id"].AsText(""))) continue;
      Report("FeaturesUnlock", "SlotGames", fmt::format("nothing unlocks the machine {}", game["Id"].AsText("")));
    }
    const auto rules = server::LevelRules::Parse(Rules("Levels"));
    if (rules.BetMultipliersAt(1).empty()) mistakes_.Add("rules/Levels.json", "BetTiers", "level 1 has no bet");
    const Json& survey = Document("TutorialSurvey");
    bool canStart = false;
    for (const Json& entry : Document("FeaturesUnlock")["SlotGames"].Items()) {
      CheckBetsOf(entry, rules);
      // An entry without LevelMin is open from level 1.
      const bool isLocked = entry["LevelMin"].AsInt(1) > 1;
      // One machine is enough. It must be open at level 1 and have Strips in its rules, which is
      // how ListMachines also recognizes what the server plays.
      canStart |= !isLocked && Rules("Slots/" + std::string(entry["Key"].AsText("")))["Strips"];
      if (isLocked && survey["Enable"].AsBool(false) && entry["Key"] == survey["SlotGameId"])
        Report("TutorialSurvey", "SlotGameId", "new players haven't unlocked this machine");
    }
    if (Document("FeaturesUnlock") && !canStart)
      Report("FeaturesUnlock", "SlotGames", "level 1 unlocks no machine that the server plays");
  }

  /// The level that unlocks a machine, or something of another list; none if nothing does.
  std::optional<int> LevelOf(std::string_view list, std::string_view key) const {
    for (const Json& entry : Document("FeaturesUnlock")[list].Items()) {
      // The first entry with the key decides, and one without LevelMin counts as level 1.
      if (entry["Key"] == key) return entry["LevelMin"].AsInt(1);
    }
    return {};
  }

  /// Whoever has just unlocked a machine can bet on it, and each of its bets is within somebody's means.
  void CheckBetsOf(const Json& unlock, const server::LevelRules& levels) {
    // With a usual bet of 100 at the tier's level, a spin may cost up to 100 * 5000 = 500000
    // chips. A multiplier of 2000 on a CostToPlay of 300 makes 600000 and is reported.
    constexpr int kLargestWallet = 5000;  // in usual bets
    const std::string game(unlock["Key"].AsText(""));
    const Json rules = Rules("Slots/" + game);
    // The level is raised to at least 1, so that an absent or lower LevelMin asks for the bets of
    // level 1.
    const std::vector<Decimal> known = levels.BetMultipliersAt(std::max(unlock["LevelMin"].AsInt(1), 1));
    const auto isKnown = [&](const Json& bet) { return Contains(known, bet.AsDecimal()); };
    // A single bet that the player already has is enough. A machine that lists no multipliers is
    // not checked.
    if (rules["BetMultipliers"] && std::ranges::none_of(rules["BetMultipliers"].Items(), isKnown))
      mistakes_.Add(fmt::format("rules/Slots/{}.json", game), "BetMultipliers",
                    fmt::format("players of level {}, which unlocks the machine, have none of these bets",
                                unlock["LevelMin"].ToText()));
    for (size_t i = 0; i < levels.betTiers.size(); ++i) {
      const auto& [multiplier, level] = levels.betTiers[i];
      const Decimal cost = multiplier * rules["CostToPlay"].AsDecimal(0);
      const auto isOffered = [&, bet = multiplier](const Json& other) { return other.AsDecimal() == bet; };
      // A tier counts only if this machine offers its multiplier, because no player could
      // otherwise bet so much on it.
      if (cost > levels.At(level).bet * kLargestWallet &&
          std::ranges::any_of(rules["BetMultipliers"].Items(), isOffered))
        mistakes_.Add("rules/Levels.json", fmt::format("BetTiers[{}].Multiplier", i),
                      fmt::format("a spin costs {} chips, and the usual Bet of level {} is {}", cost.ToText(), level,
                                  levels.At(level).bet.ToText()));
    }
  }

  void CheckPrices() {
    std::set<std::string_view> capsules;  // the client draws them for gems only
    for (const Json& drawer : Document("Gacha")["Drawers"].Items()) capsules.insert(drawer["Id"].AsText(""));
    for (const Json& draw : Document("GachaCostTiers")["GachaCostTiers"].Items()) {
      const std::string rules = "Draws/" + std::string(draw["GachaId"].AsText(""));
      const auto tiers = Read<server::DrawRules>(Rules(rules)).costTiers;
      for (const auto& [id, tier] : tiers) {
        const std::string key = fmt::format("CostTiers.{}.", id);
        if (capsules.contains(draw["GachaId"].AsText("")) && tier.currency != server::Currency::Premium)
          mistakes_.Add(fmt::format("rules/{}.json", rules), key + "Currency",
                        "a capsule can only cost Premium, which are gems");
        CheckPrice(rules, key + "Amount", tier.amount, EnumName(tier.currency));
        for (const auto& [otherId, fewer] : tiers) {
          // A tier must not cost more than buying a smaller one several times. Ten draws for 950
          // against one draw for 90 gives times = 10, and 90 * 10 = 900 is less than 950, so it is
          // reported. Three draws against ten are skipped, as 3 * 3 isn't 10. A tier compared with
          // itself gives 1 and is skipped too, and the max keeps a drawCount of 0 from dividing by
          // zero.
          const int times = tier.drawCount / std::max(fewer.drawCount, 1);
          if (times > 1 && fewer.currency == tier.currency && fewer.drawCount * times == tier.drawCount &&
              fewer.amount * times < tier.amount)
            mistakes_.Add(fmt::format("rules/{}.json", rules), key + "Amount",
                          fmt::format("costs more than {} times {}", times, otherId));
        }
      }
    }
    // The prices of the dice and of the rewards name no currency in their rules, so it is given
    // here.
    CheckPrice("Dice", "Price", Rules("Dice")["Price"].AsDecimal(0), "Premium");
    for (const Json& reward : Rules("Rewards")["Rewards"].Items())
      CheckPrice("Rewards", fmt::format("Rewards[{}].Cost", reward["RewardId"].ToText()), reward["Cost"].AsDecimal(0),
                 "Loyalty");
    for (const Json& coupon : Rules("Coupons").Items()) {
      if (!commerce::CouponSystem::FrontendValidation(coupon["Code"].AsText("")))
        mistakes_.Add("rules/Coupons.json", fmt::format("[{}].Code", coupon["Code"].AsText("")),
                      fmt::format("players can only enter {} to {} letters and digits",
                                  commerce::CouponSystem::kMinCouponLength, commerce::CouponSystem::kMaxCouponLength));
    }
    for (const auto& [id, package] : Document("PurchasePricingPackages")["Packages"].Members()) {
      const Json& prices = package["NominalValues"];
      for (size_t i = 0; i < prices.Size(); ++i) {
        // An absent Value reads as 0 and is reported as well.
        if (prices[i]["Value"].AsDecimal(0) <= 0)
          Report("PurchasePricingPackages", fmt::format("Packages.{}.NominalValues[{}].Value", id, i),
                 "a price must be above 0");
      }
    }
    for (const auto& [id, package] : Rules("Store")["Packages"].Members()) {
      // Adds the number of consumables to the amounts of all currencies. The sum has no meaning of
      // its own; it only tells a package with something in it from an empty one.
      auto given = Decimal(static_cast<int>(package["Consumables"].Size()));
      for (const auto& [currency, amount] : package["Base"].Members()) given += amount.AsDecimal(0);
      if (given == 0) mistakes_.Add("rules/Store.json", fmt::format("Packages.{}", id), "gives nothing");
    }
  }

  /// In gems or loyalty points, measured by what the store sells.
  void CheckPrice(const std::string& rules, std::string path, Decimal price, std::string_view currency) {
    constexpr int kMostPackages = 100;
    Decimal largest;
    for (const auto& [id, package] : Rules("Store")["Packages"].Members())
      largest = std::max(largest, package["Base"][currency].AsDecimal(0));
    // If the largest package has 500 of the currency, a price of 50000 still passes and 50001
    // doesn't. When the store sells none of the currency there is no measure, and nothing is
    // reported.
    if (largest > 0 && price > largest * kMostPackages)
      mistakes_.Add(fmt::format("rules/{}.json", rules), std::move(path),
                    fmt::format("nobody can pay {}: the largest package of the store has {}", price, largest));
  }

  /// The inventory shows what has a tag. A package tells what its draw gives for certain.
  void CheckBoosters() {
    const JsonItems tagged = Document("QuessaTags")["Consumables"].Items();
    for (const auto& [id, consumable] : Document("QuessaClient")["Consumables"].Members()) {
      const auto isSame = [&, name = id](const Json& entry) { return entry["ConsumableId"].AsText("") == name; };
      if (std::ranges::none_of(tagged, isSame)) Report("QuessaTags", "Consumables", fmt::format("{} has no tags", id));
    }
    const Json store = Rules("Store")["Packages"];
    const Json& packages = Document("FelganDrawPackages")["FelganDrawPackages"];
    for (const auto& [id, package] : packages.Members()) {
      // The boosters of a package can come with the purchase or from its draw, so each amount is
      // compared with both. A source that doesn't have the booster gives an absent value, which
      // Compare skips.
      const Json& bought = store[package["PurchasePackageId"].AsText("")]["Consumables"];
      for (const Json& booster : package["SpecificBoosters"].Items())
        Compare("FelganDrawPackages", fmt::format("FelganDrawPackages.{}.SpecificBoosters", id),
                booster["BoosterAmount"], "Store", bought[booster["BoosterId"].AsText("")]);
      const std::string draw = "Draws/" + std::string(package["GachaId"].AsText(""));
      const Json prizes = Rules(draw)["Prizes"];
      // Only a single prize is certain; with several, chance decides which one the player gets.
      if (!prizes || prizes.Size() != 1) continue;
      for (const Json& booster : package["SpecificBoosters"].Items()) {
        for (const Json& item : prizes[0]["Items"].Items()) {
          if (item["Id"] != booster["BoosterId"]) continue;
          Compare("FelganDrawPackages", fmt::format("FelganDrawPackages.{}.SpecificBoosters", id),
                  booster["BoosterAmount"], draw, item["Amount"]);
        }
      }
    }
  }

  /// The help of the capsule machines tells the chances, in percent: of each common and rare collectible, of
  /// boosters, and of chips.
  void CheckChances() {
    // Stays empty when no dialog text is the help, and then nothing below is compared. If several
    // objects have that text, the last one counts.
    Json shown;
    devtools::Walk(Document("EducationDialog-Gacha"), [&](const devtools::JsonPlace& at) {
      if (at.value.IsObject() && at.value["Text"] == Json("GACHA/HELP")) shown = at.value["Args"];
    });
    for (const Json& machine : Document("Gacha")["Drawers"].Items()) {
      const std::string draw = "Draws/" + std::string(machine["Id"].AsText(""));
      const Json prizes = Rules(draw)["Prizes"];
      int all = 0, boosters = 0, chips = 0;
      // A prize without Weight counts as 1, here and in the loop below. Both must use the same
      // default, or the shares would not add up.
      for (const Json& prize : prizes.Items()) all += prize["Weight"].AsInt(1);
      // Without prizes there is nothing to divide by.
      if (all == 0) continue;
      const auto compare = [&](int index, int weight) {
        // Rounded to whole percents, with halves going up: a weight of 1 in 8 is 12.5 and must be
        // shown as 13.
        const auto percent = static_cast<int>(std::lround(100.0 * weight / all));
        Compare("EducationDialog-Gacha", fmt::format("Args[{}]", index), shown[index], draw, percent);
      };
      for (const Json& prize : prizes.Items()) {
        // The first item decides what kind of prize it is.
        const Json& type = prize["Items"][0]["Type"];
        const int weight = prize["Weight"].AsInt(1);
        if (type == Json("Collectible")) {
          // The chance is that of each single collectible, so every prize of this kind is compared
          // by itself, and all of one rarity have to round to the same percentage.
          compare(prize["Rarity"] == Json("Rare") ? 1 : 0, weight);
        } else {
          (type == Json("Consumable") ? boosters : chips) += weight;
        }
      }
      compare(2, boosters);
      compare(3, chips);
    }
  }

  /// A card starts the game that the manifest has under its name.
  void CheckCards() {
    for (const Json& card : Document("LobbyCards")["Cards"].Items()) {
      const Json& shown = card["Value"];
      for (const Json& game : Document("GameManifest")["GameConfigs"].Items()) {
        if (game["Id"] != shown["GameName"]) continue;
        for (const auto& [key, value] : game["EventAction"].Members()) {
          // A card with a Preset is not compared. For the others, each key of the manifest's entry
          // must be there with the same value, while further keys of the card are ignored.
          if (shown["Action"]["Preset"] || shown["Action"][key] == value) continue;
          Report("LobbyCards", fmt::format("Cards[{}].Action.{}", card["Key"].AsText(""), key),
                 fmt::format("the game's entry in GameManifest has {}", value.ToText()));
        }
      }
    }
  }

  /// All that the server plays.
  Json ListMachines() const {
    Json machines = Json::Array();
    for (const Json& entry : Document("FeaturesUnlock")["SlotGames"].Items()) {
      // The Strips show that there are rules to play the machine by; a machine that is merely
      // unlocked isn't listed.
      if (Rules("Slots/" + std::string(entry["Key"].AsText("")))["Strips"]) machines.Append(entry["Key"]);
    }
    return machines;
  }

  void CheckQuest() {
    const Json rules = Rules("Quests");
    // A chance that is absent or above 0 isn't "never", so one such symbol is enough for the
    // quest.
    const auto isNever = [](const Json& chance) { return chance == Json(0); };
    if (rules["SymbolChances"] && std::ranges::all_of(rules["SymbolChances"].Items(), isNever))
      mistakes_.Add("rules/Quests.json", "SymbolChances", "no spin brings a symbol of the quest");
    const Json& client = Document("QuestsClientMeta");
    for (const Json& mapping : client["QuestMappings"].Items()) {
      // Only the campaign that the rules run is compared; the client may know others.
      if (mapping["QuestCampaignId"] != rules["CampaignId"]) continue;
      // The id of the quest's definition is also the id of the document with its path.
      CheckMilestones(rules["Milestones"], std::string(mapping["QuestDefinitionId"].AsText("")));
      for (const Json& quest : client["QuestDefinitions"].Items()) {
        if (quest["QuestDefinitionId"] != mapping["QuestDefinitionId"]) continue;
        const std::string key = fmt::format("QuestDefinitions[{}].Games", quest["QuestDefinitionId"].AsText(""));
        // A quest that lists no games means every machine that the server plays, so the rules must
        // list all of those. Their order doesn't matter to Compare.
        const Json games = quest["Games"].Size() > 0 ? quest["Games"] : ListMachines();
        Compare("QuestsClientMeta", key, games, "Quests", rules["Games"]);
      }
    }
  }

  /// Each has its place on the quest's path.
  void CheckMilestones(const Json& milestones, const std::string& documentId) {
    const JsonItems nodes = Document(documentId)["Progression"]["Nodes"].Items();
    for (const Json& milestone : milestones.Items()) {
      const auto isShown = [&](const Json& node) { return node["MilestoneId"] == milestone["MilestoneId"]; };
      // A document without nodes, or no document at all, has no path on which a milestone could
      // lack its place.
      if (std::ranges::empty(nodes) || std::ranges::any_of(nodes, isShown)) continue;
      Report(documentId, "Progression.Nodes",
             fmt::format("the milestone {} has no place", milestone["MilestoneId"].AsText("")));
    }
  }

  void CheckChallenges() {
    constexpr int kMostLevelsForAStop = 3;
    // An upper estimate that grows along the stops, through all zones. If Saga opens at level 10,
    // the first stop is checked against level 10, the second against 13 and the third against 16.
    int level = LevelOf("MetaFeatures", "Saga").value_or(kHighestLevel);  // at which players reach a stop, or before
    for (const Json& zone : Rules("Saga")["Zones"].Items()) {
      // The empty text lets a stop have no parent. The set starts anew for each zone, so a parent
      // in another zone is a mistake.
      std::set<std::string_view> parents = {""};
      for (const Json& node : zone["Nodes"].Items()) {
        const std::string_view id = node["Id"].AsText("");
        if (!parents.contains(node["Parent"].AsText("")))
          mistakes_.Add("rules/Saga.json", fmt::format("Zones[{}].Nodes[{}].Parent", zone["Id"].AsText(""), id),
                        "must be an earlier stop of the zone");
        // After the check, so that a stop can't be its own parent.
        parents.insert(id);
        CheckChallengesOf(node, level);
        level += kMostLevelsForAStop;
      }
    }
    CheckMap();
  }

  /// It leads past the stops of the rules.
  void CheckMap() {
    std::vector<std::string_view> shown;
    for (const Json& zone : Document("SagaMapClient")["Zones"].Items()) {
      const std::string challenges(zone["ZoneChallengesInAppId"].AsText(""));
      for (const Json& node : zone["Nodes"].Items()) {
        shown.push_back(node["NodeId"].AsText(""));
        // An Offset counts only when the node overrides its preset; otherwise the empty value
        // gives 0 for both axes.
        const Json& offset = node["OverridePreset"].AsBool(false) ? node["Offset"] : Json();
        // Offsets are measured from the middle of the page: with a width of 1000, x may go from
        // -500 to 500. An absent ZoneWidth takes the default of the client's configuration, but an
        // absent ZoneHeight is 0, so that any vertical offset is reported.
        if (std::abs(offset["x"].AsDouble(0)) > zone["ZoneWidth"].AsDouble(meta::SagaMapZoneConfig().zoneWidth) / 2 ||
            std::abs(offset["y"].AsDouble(0)) > zone["ZoneHeight"].AsDouble(0) / 2)
          Report("SagaMapClient", fmt::format("Zones[{}].Nodes[{}].Offset", zone["ZoneId"].AsText(""), shown.back()),
                 "is off the zone's page");
        if (!Document(challenges)["Nodes"][shown.back()])
          Report("SagaMapClient", fmt::format("Zones[{}].ZoneChallengesInAppId", zone["ZoneId"].AsText("")),
                 fmt::format("the document \"{}\" has no challenges of {}", challenges, shown.back()));
      }
    }
    // Without a map there is no order to compare.
    if (shown.empty()) return;
    auto last = shown.begin();
    for (const Json& zone : Rules("Saga")["Zones"].Items()) {
      for (const Json& node : zone["Nodes"].Items()) {
        const std::string_view id = node["Id"].AsText("");
        // Each stop of the rules must come no earlier on the map than the one before it. For a map
        // of a, b, c and rules of a, c, b, the last is found at 1 after 2, which is another order.
        // Stops that only the map has may lie between them.
        const auto before = std::exchange(last, std::ranges::find(shown, id));
        if (last != shown.end() && last >= before) continue;
        // Ends at the first such stop, since the places of the later ones would be measured from a
        // wrong one.
        return mistakes_.Add("rules/Saga.json", fmt::format("Zones[{}].Nodes[{}]", zone["Id"].AsText(""), id),
                             last != shown.end() ? "the map has its zones in another order"
                                                 : "the map in SagaMapClient.json has no such stop");
      }
    }
  }

  void CheckChallengesOf(const Json& node, int level) {
    // Players need the first difficulty of a stop without a parent to get on. Everything else can
    // wait, so it is measured by the highest level instead of the level at which they arrive.
    bool isOnTheWay = !node["Parent"];  // only the first difficulty is
    for (const auto& [difficulty, challenge] : node["Challenges"].Members()) {
      const std::string id = fmt::format("{}_{}", node["Id"].AsText(""), difficulty);
      CheckSymbols(id, challenge);
      // Reads the flag and clears it at once, so that later difficulties count as optional even if
      // this one is left early by the `continue` below.
      const bool isNeeded = std::exchange(isOnTheWay, false);
      const std::string_view game = challenge["Game"].AsText("");
      const int latest = isNeeded ? level : kHighestLevel;
      if (challenge["MinBet"].AsDecimal(0) > HighestBetAt(latest))
        mistakes_.Add("rules/Saga.json", id + ".MinBet",
                      fmt::format("by level {} no bet is above {}", latest, HighestBetAt(latest).ToText()));
      if (game.empty()) continue;
      const std::optional<int> unlock = LevelOf("SlotGames", game);
      if (!unlock) {
        mistakes_.Add("rules/Saga.json", id + ".Game",
                      fmt::format("nothing unlocks the machine {}, so the map ends here", game));
      } else if (isNeeded && *unlock > level) {
        mistakes_.Add("rules/Saga.json", id + ".Game",
                      fmt::format("players come here by level {}, and {} opens at level {}", level, game, *unlock));
      }
    }
  }

  /// Of any machine.
  Decimal HighestBetAt(int level) const {
    // An upper bound: each machine's CostToPlay is combined with every multiplier of the level,
    // whether or not the machine is open by then or offers that bet. It stays 0 when no machine
    // has a cost.
    Decimal highest;
    for (const Json& game : Document("FeaturesUnlock")["SlotGames"].Items()) {
      const Json cost = Rules("Slots/" + std::string(game["Key"].AsText("")))["CostToPlay"];
      for (const Decimal& multiplier : server::LevelRules::Parse(Rules("Levels")).BetMultipliersAt(level))
        highest = std::max(highest, multiplier * cost.AsInt(0));
    }
    return highest;
  }

  /// A challenge counts symbols that its game has.
  void CheckSymbols(const std::string& id, const Json& challenge) {
    const Json symbols = Rules("Slots/" + std::string(challenge["Game"].AsText("")))["Symbols"];
    for (const Json& task : challenge["Tasks"].Items()) {
      const Json& symbol = task["Symbol"];
      // Without a Game, or with one that has no rules, there are no symbols to compare with, and a
      // task may also count something other than symbols.
      if (!symbols || !symbol || Contains(symbols.Items(), symbol)) continue;
      mistakes_.Add("rules/Saga.json", fmt::format("{}.Tasks[{}].Symbol", id, task["TaskId"].AsText("")),
                    fmt::format("{} has no symbol \"{}\"", challenge["Game"].AsText(), symbol.AsText("")));
    }
  }

  const devtools::Content& content_;
  const std::vector<FromRules>& fromRules_;
  // Filled by all passes and emptied by Take, so Check gives its result once.
  devtools::MistakeList mistakes_;
};

}  // namespace

std::vector<devtools::ContentMistake> CheckDocumentsAgainstRules(const devtools::Content& content,
                                                                 const std::vector<FromRules>& fromRules) {
  return Checker(content, fromRules).Check();
}
