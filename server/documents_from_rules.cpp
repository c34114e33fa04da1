/*
 * Turns the game's rules into documents for clients and fills gaps in those that the content
 * already has. AddDocumentsFromRules reads each rules file through ReadRules, which collects
 * failures in `errors`, and hands the parsed Json to one function per topic. Those functions build
 * Json and store it with AddDocument or AddEntries, which record what the rules say in `fromRules`
 * and let the content's own values win. The order matters: the collections need the draws read
 * before them, and CompleteJackpots needs the "BettingTiers" document, so it has to run after the
 * bets were added.
 */
#include "server/documents_from_rules.h"

#include "base/containers/collections.h"
#include "base/files.h"
#include "server/draw_rules.h"
#include "server/levels.h"
#include "server/saga/saga_rules.h"
#include "server/slots/slot_rules.h"

#include <algorithm>
#include <map>

namespace velkor::server {
namespace {

namespace fs = std::filesystem;

// kPrices and kBets name both a document and the list inside it.
constexpr std::string_view kMap = "SagaMapClient", kPrices = "GachaCostTiers", kBets = "BettingTiers",
                           kCollections = "CollectionsCollectiblesMapping";

/// "LanternMoor" as a part of a text's key: "LANTERN_MOOR".
std::string KeyOf(std::string_view name) {
  std::string key;
  for (const char c : name) {
    const bool isCapital = c >= 'A' && c <= 'Z';
    // Each capital but a leading one starts a new word, so "BigWIN" would give "BIG_W_I_N". Digits
    // and other characters pass unchanged.
    if (isCapital && !key.empty()) key += '_';
    key += c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
  }
  return key;
}

// A symbol task takes its symbol as the type, so its text keys differ from symbol to symbol, while
// other tasks use the name of the enum value.
Json MakeTask(const TaskRules& task) {
  const std::string type = task.type == TaskType::Symbol ? task.symbol : std::string(EnumName(task.type));
  Json values = Json::Array({std::to_string(task.goal)});
  // The number of times comes second, after the goal, because clients get the values as a plain
  // list without names.
  if (task.type == TaskType::BigWin) values.Append(std::to_string(task.times));
  return Json::Object({{"TaskId", task.taskId},
                       {"Type", type},
                       {"Key", "CHALLENGE/" + KeyOf(type)},
                       {"CalloutKey", "CALLOUT/" + KeyOf(type)},
                       {"Values", values}});
}

Json MakeLimit(std::string_view type, const std::string& key, const std::string& value) {
  return Json::Object({{"Type", type}, {"Key", "CHALLENGE/" + key}, {"Values", Json::Array({value})}});
}

// Only limits that the rules set are listed, always in the order spins, time, bet, game. A least
// bet of zero counts as none.
Json MakeLimits(const ChallengeRules& goals) {
  Json limits = Json::Array();
  if (goals.spins) limits.Append(MakeLimit("Spins", "LIMIT_SPINS", std::to_string(*goals.spins)));
  if (goals.duration) {
    // Rounded up to whole minutes, so 90 seconds are shown as 2 and a short limit never as 0.
    const auto minutes = std::chrono::ceil<std::chrono::minutes>(*goals.duration);
    limits.Append(MakeLimit("Time", "LIMIT_TIME", std::to_string(minutes.count())));
  }
  if (goals.minBet > 0) limits.Append(MakeLimit("MinBet", "LIMIT_MIN_BET", goals.minBet.ToText()));
  if (!goals.game.empty())
    limits.Append(MakeLimit("Game", "GAME_" + KeyOf(goals.game), goals.game).Set("GameId", goals.game));
  return limits;
}

/// `stops` counts those of the whole map. A branch has the number of the stop that it hangs from: "3a".
Json MakeChallenges(const SagaRules::Zone& zone, int& stops) {
  Json nodes = Json::Object(), definitions = Json::Object();
  std::map<std::string, std::string> numbers;  // by node
  std::map<std::string, int> branches;
  for (const SagaRules::Node& node : zone.nodes) {
    // A main stop takes the next count, a branch the number of its parent and a letter: after stop
    // 3 its branches are "3a" and "3b", and a branch of "3a" is "3aa". The parent's number is
    // looked up here, so the parent has to stand before its branches in the rules.
    const std::string& number = numbers[node.id] =
        node.parent.empty() ? std::to_string(++stops)
                            : fmt::format("{}{:c}", numbers[node.parent], 'a' + branches[node.parent]++);
    Json difficulties = Json::Object();
    for (const auto& [difficulty, challenge] : node.challenges) {
      // This id links the two halves of the document: the node's difficulty names it, and the
      // definition is stored under it.
      const std::string id = fmt::format("{}_{}", node.id, difficulty);
      difficulties.Set(difficulty, Json::Object({{"QuestDefinitionId", id}}));
      Json tasks = Json::Array();
      for (const TaskRules& task : challenge.goals.tasks) tasks.Append(MakeTask(task));
      definitions.Set(id, Json::Object({{"AwardType", challenge.gems > 0 ? "Premium" : "Chips"},
                                        {"Tasks", tasks},
                                        {"Limits", MakeLimits(challenge.goals)}}));
    }
    nodes.Set(node.id, Json::Object({{"ChallengeDisplayString", number}, {"Difficulties", difficulties}}));
  }
  return Json::Object({{"Nodes", nodes}, {"QuestDefinitions", definitions}});
}

bool IsMain(const SagaRules::Node& node) { return node.parent.empty(); }

/// The stop after this one, if it isn't the next of the list, which is a branch.
Json FindNextAfterBranch(const SagaRules::Zone& zone, const SagaRules::Node& node) {
  // The index comes from the node's address, so `node` must be an element of `zone.nodes` and not
  // a copy.
  const auto begin = zone.nodes.begin() + (&node - zone.nodes.data()) + 1;
  const auto next = std::find_if(begin, zone.nodes.end(), IsMain);
  // With the stops 3, 3a, 3b, 4 in the list, stop 3 gets the id of 4. Stop 4 gets nothing if 5
  // follows directly, and neither do branches or the last main stop.
  return !IsMain(node) || next == begin || next == zone.nodes.end() ? Json() : Json(next->id);
}

/// A zone of the map, with its stops in the order of the rules.
Json CompleteZone(Json zone, const SagaRules::Zone& rules) {
  // Gives a pointer into the zone's rules, or null for a node that they don't have.
  const auto ruleOf = [&rules](const Json& node) { return rules.FindNode(node["NodeId"].AsText("")); };
  std::vector<Json> nodes(zone["Nodes"].Items().begin(), zone["Nodes"].Items().end());
  // The pointers point into one vector, so comparing them gives the order of the rules. The first
  // half of the pair is true for nodes without a rule, which puts them at the end.
  std::ranges::sort(nodes, {}, [&](const Json& node) { return std::pair(!ruleOf(node), ruleOf(node)); });
  Json completed = Json::Array();
  for (Json& node : nodes) {
    if (const SagaRules::Node* rule = ruleOf(node)) {
      // Set for main stops too, so that a parent which the map's document names doesn't outlast
      // the rules.
      node.Set("ParentNodeId", IsMain(*rule) ? Json() : Json(rule->parent));
      node.Set("NextNodeId", FindNextAfterBranch(rules, *rule));
    }
    if (!zone["ZonePresetId"]) node.Set("OverridePreset", true);
    completed.Append(node);
  }
  // Branches can't be the first or last stop of a zone. If there is a first main stop there is
  // also a last one, so checking `first` is enough.
  const auto first = std::ranges::find_if(rules.nodes, IsMain);
  const auto last = std::find_if(rules.nodes.rbegin(), rules.nodes.rend(), IsMain);
  if (first != rules.nodes.end()) zone.Set("FirstNodeId", first->id).Set("LastNodeId", last->id);
  return zone.Set("Nodes", completed);
}

/// The stops that give boosters. Those that the map doesn't list look like its first pair of templates.
Json ListGifts(const Json& map, const SagaRules& saga) {
  // The list is built anew from the rules, so an entry of the map for a stop without boosters
  // drops out. `look` becomes the first key of the pairs and stays empty if there are none.
  Json gifts = Json::Array(), look;
  for (const auto& [pair, templates] : map["MapNodeOverridePrefabsPairs"].Members()) {
    if (!look) look = pair;
  }
  for (const SagaRules::Zone& zone : saga.zones) {
    for (const SagaRules::Node& node : zone.nodes) {
      if (node.boosters.empty()) continue;
      const JsonItems listed = map["BoosterRewardNodes"].Items();
      const Json* known = FindIf(listed, [&](const Json& gift) { return gift["NodeId"] == node.id; });
      // The map's own entry is taken whole, which keeps the look that its author chose.
      gifts.Append(known ? *known : Json::Object({{"NodeId", node.id}, {"PairId", look}}));
    }
  }
  return gifts;
}

/// Unless the content has a document of that name.
void AddDocument(std::string_view id, const Json& json, const fs::path& file, ContentDocuments& documents) {
  // A zone that names no document for its challenges ends up here with an empty id.
  if (id.empty()) return;
  // Recorded before the check, so that `fromRules` also has what the content's own document
  // overrides.
  documents.fromRules.push_back({std::string(id), json, file});
  if (!documents.byId.Contains(id)) documents.byId[id] = {json, {file}};
}

/// Those entries that the document's own list hasn't.
void AddEntries(std::string_view id, std::string_view list, const char* key, const Json& entries, const fs::path& file,
                ContentDocuments& documents) {
  documents.fromRules.push_back({std::string(id), Json::Object({{list, entries}}), file});
  for (const Json& entry : entries.Items()) {
    // Looked up inside the loop, so that an empty list of entries doesn't create a document.
    ContentDocuments::Document& document = documents.byId[id];
    Json own = document.json[list] ? document.json[list] : Json::Array();
    // The list is read again for each entry, so two new entries with the same key also leave only
    // the first.
    const auto isSame = [&](const Json& known) { return known[key].AsText("") == entry[key].AsText(""); };
    if (std::ranges::any_of(own.Items(), isSame)) continue;
    document.json.Set(list, own.Append(entry));
    if (!Contains(document.files, file)) document.files.push_back(file);
  }
}

// Does nothing if the content has no map, since the rules alone can't make one.
void AddSaga(const Json& rules, const fs::path& file, ContentDocuments& documents) {
  const auto* document = documents.byId.Find(kMap);
  if (!document) return;
  // A copy, stored again at the end: AddDocument adds to `byId` in the loop, so nothing there
  // relies on `document` staying valid.
  Json map = document->json, zones = Json::Array();
  const auto saga = Read<SagaRules>(rules);
  int stops = 0;
  for (Json zone : map["Zones"].Items()) {
    if (const SagaRules::Zone* played = saga.FindZone(zone["ZoneId"].AsText(""))) {
      zone = CompleteZone(zone, *played);
      // `stops` is still 0 only until a zone with stops has been counted, so this has to come
      // before MakeChallenges. The start is thus the first stop of the first zone in the map's
      // order that the rules know.
      if (stops == 0) map.Set("StartNode", Json::Object({{"ZoneId", played->id}, {"NodeId", zone["FirstNodeId"]}}));
      // The count runs on from zone to zone: if the first has 5 main stops, the second begins with
      // "6".
      const Json challenges = MakeChallenges(*played, stops);
      AddDocument(zone["ZoneChallengesInAppId"].AsText(""), challenges, file, documents);
    }
    // Zones that the rules don't have are kept as they are.
    zones.Append(zone);
  }
  documents.byId[kMap].json = map.Set("BoosterRewardNodes", ListGifts(map, saga)).Set("Zones", zones);
}

Json MakePrices(const std::string& draw, const DrawRules& rules) {
  // The first prize alone decides whether the draw is a capsule machine. A draw without prizes
  // counts as a pack.
  const bool isCapsule = !rules.prizes.empty() && rules.prizes[0].type == "GachaBall";
  Json tiers = Json::Array();
  for (const auto& [id, tier] : rules.costTiers) {
    const Json price = Json::Object({{"CurrencyType", EnumName(tier.currency)}, {"Amount", tier.amount}});
    tiers.Append(
        Json::Object({{"CostTierId", id},
                      {"AwarderProfile", isCapsule ? Json() : Json(draw)},  // for the booster store's analytics
                      {"DrawCount", tier.drawCount},
                      {"Currencies", Json::Array({price})}}));
  }
  return Json::Object({{"GachaId", draw}, {"CostTiers", tiers}});
}

// Looks into the items of a prize at any depth, so a collectible inside a bundle counts as well.
bool Gives(const AwardItem& prize, const Json& collectibles) {
  return (prize.type == "Collectible" && Contains(collectibles.Items(), Json(prize.id))) ||
         std::ranges::any_of(prize.items, [&](const AwardItem& item) { return Gives(item, collectibles); });
}

/// What the collections consist of, and the capsule machines that have it.
Json MakeCollections(const Json& rules, const OrderedMap<std::string, DrawRules>& draws) {
  Json collections = Json::Object();
  for (const Json& rule : rules["Collections"].Items()) {
    const Json& collectibles = rule["Collectibles"];
    Json machines = Json::Array();
    for (const auto& [id, draw] : draws) {
      const auto gives = [&](const AwardItem& prize) { return Gives(prize, collectibles); };
      if (std::ranges::any_of(draw.prizes, gives)) machines.Append(id);
    }
    collections.Set(rule["CollectionId"].AsText(),
                    Json::Object({{"Collectibles", collectibles}, {"Gachas", machines}}));
  }
  return Json::Object({{"Collections", collections}});
}

Json MakePricesOfDice(const Json& rules) {
  const Json tier = Json::Object({{"CostTier", 0}, {"Amount", rules["Price"]}});
  const Json prices = Json::Object({{"CurrencyType", "Premium"}, {"CostTiers", Json::Array({tier})}});
  return Json::Object({{"DiceCostTiers", Json::Array({prices})}});
}

/// Slots of each pay model read a key of their own.
Json MakeBettingTiers(const LevelRules& rules) {
  Json tiers = Json::Array();
  for (const LevelRules::BetTier& rule : rules.betTiers) {
    // The size before appending is the index, so the tiers are numbered 0, 1, 2 in the order of
    // the rules.
    Json tier = Json::Object({{"BettingTier", tiers.Size()}});
    for (const char* key : {"LineBetCredits", "WaysBetMultiplier", "PatternBetMultiplier", "AdjacentBetMultiplier"})
      tier.Set(key, rule.multiplier);
    tiers.Append(tier);
  }
  return Json::Object({{kBets, tiers}});
}

/// The level-up tells of each bet that it opens, and explains the first.
Json MakeUnlocksOfBets(const LevelRules& rules, const Json& tiers) {
  Json unlocks = Json::Array();
  // Stays 1 until a bet needs a higher level. With bets at the levels 1, 5 and 10, the one at 5
  // sets it and keeps its tutorial, and the one at 10 hides it.
  int explained = 1;
  for (const Json& tier : tiers.Items()) {
    // The tiers may come from the content's own document, so they are matched to the rules by
    // their bet and not by their place. A tier whose bet the rules don't have gets no entry.
    const Decimal bet = tier[BetKey(PayModel::Lines)].AsDecimal(0);
    const auto rule = std::ranges::find(rules.betTiers, bet, &LevelRules::BetTier::multiplier);
    if (rule == rules.betTiers.end()) continue;
    Json unlock = Json::Object({{"Key", tier["BettingTier"].ToText()}, {"LevelMin", rule->level}, {"LevelMax", 9999}});
    if (explained == 1) explained = rule->level;
    if (rule->level > explained) unlock.Set("HideTutorial", true);
    // Bets of level 1 are open from the start, so no level-up announces them.
    if (rule->level > 1) unlock.Set("UnlockActions", Json::Array({Json::Object({{"Preset", "LevelUp"}})}));
    unlocks.Append(unlock);
  }
  return unlocks;
}

void AddBets(const Json& json, const fs::path& file, ContentDocuments& documents) {
  const auto rules = LevelRules::Parse(json);
  AddDocument(kBets, MakeBettingTiers(rules), file, documents);
  // Taken from the stored document, which may be the content's own, so that the keys fit the tiers
  // that clients get.
  const Json unlocks = MakeUnlocksOfBets(rules, documents.byId[kBets].json[kBets]);
  AddEntries("FeaturesUnlock", "BetTiers", "Key", unlocks, file, documents);
  // Without this, the lookup below could create an empty "FeaturesUnlock".
  if (unlocks.Size() == 0) return;
  // Clients look up the level of a bet by its place in the list.
  Json& document = documents.byId["FeaturesUnlock"].json;
  auto tiers = Read<std::vector<Json>>(document["BetTiers"]);
  // AddEntries puts new entries behind the content's own, so they need sorting. The keys are
  // compared as numbers, since as text "10" would come before "2".
  std::ranges::sort(tiers, {}, [](const Json& tier) { return tier["Key"].AsInt(0); });
  document.Set("BetTiers", Write(tiers));
}

/// The bets at which the machine's jackpots can be won, where its document doesn't say them.
void AddBetsOfJackpots(const Json& rules, const fs::path& file, std::string_view id, ContentDocuments& documents) {
  // Rules without a pay model count as lines.
  const std::string_view key = BetKey(rules["PayModel"] ? Read<PayModel>(rules["PayModel"]) : PayModel::Lines);
  const auto* bets = documents.byId.Find(kBets);
  if (!bets) return;
  const Json known = bets->json[kBets];
  const auto playable = Read<std::vector<Decimal>>(rules["BetMultipliers"]);
  ContentDocuments::Document& document = documents.byId[id];
  Json pools = Json::Array(), made = Json::Array();
  for (Json pool : document.json["ProgressivePools"].Items()) {
    if (const Json& rule = rules["Mechanisms"]["Jackpots"][pool["ProgressivePoolId"].AsText("")]) {
      Json tiers = Json::Array();
      for (const Json& tier : known.Items()) {
        const Decimal bet = tier[key].AsDecimal(0);
        // A tier qualifies if its bet is high enough and the machine offers it. With the bets 1,
        // 2, 5 and 10 in the tiers 0 to 3, a least bet of 5 and a machine that offers 1, 5 and 10,
        // the result is 2 and 3.
        if (bet >= rule["LeastBetMultiplier"].AsDecimal(0) && Contains(playable, bet))
          tiers.Append(tier["BettingTier"]);
      }
      // `made` has the tiers by the rules for each pool with a rule, even where the document's own
      // list stays in force.
      made.Append(Json::Object({{"ProgressivePoolId", pool["ProgressivePoolId"]}, {"QualifyingBetTiers", tiers}}));
      if (!pool["QualifyingBetTiers"]) pool.Set("QualifyingBetTiers", tiers);
    }
    pools.Append(pool);
  }
  document.json.Set("ProgressivePools", pools);
  document.files.push_back(file);
  documents.fromRules.push_back({std::string(id), Json::Object({{"ProgressivePools", made}}), file});
}

/// False for a broken file.
bool ReadRules(const fs::path& file, ContentDocuments& documents, const std::function<void(const Json& rules)>& use) {
  try {
    // A file that doesn't exist is no error: `use` isn't called and the result is still true.
    if (const std::optional<std::string> text = ReadFile(file)) use(Json::Parse(*text));
    return true;
  } catch (const std::exception& error) {
    documents.errors.push_back({file, error.what()});
    return false;
  }
}

}  // namespace

void AddDocumentsFromRules(ContentDocuments& documents, const fs::path& content) {
  const auto read = [&](const fs::path& file, const std::function<void(const Json& rules)>& use) {
    return ReadRules(file, documents, use);
  };
  const fs::path saga = content / "rules/Saga.json", dice = content / "rules/Dice.json",
                 levels = content / "rules/Levels.json", collections = content / "rules/Collections.json";
  // Broken rules take the map away altogether, whereas a content folder without this file keeps
  // its map as written.
  if (!read(saga, [&](const Json& rules) { AddSaga(rules, saga, documents); })) documents.byId.Remove(kMap);
  read(dice, [&](const Json& rules) { AddDocument("DiceCostTiers", MakePricesOfDice(rules), dice, documents); });
  read(levels, [&](const Json& rules) { AddBets(rules, levels, documents); });

  // Filled by the loop below and read by MakeCollections, so the collections have to come last.
  OrderedMap<std::string, DrawRules> draws;
  std::vector<fs::path> drawFiles;
  for (const fs::path& file : ContentDocuments::Files(content)) {
    // Only files directly in this folder are draws, not those in subfolders.
    if (file.parent_path() != content / "rules/Draws") continue;
    const std::string draw = file.stem().string();
    read(file, [&](const Json& rules) {
      // The rules are read before the entry is made, so a broken file leaves no empty draw behind
      // for the collections.
      draws[draw] = Read<DrawRules>(rules);
      AddEntries(kPrices, kPrices, "GachaId", Json::Array({MakePrices(draw, draws[draw])}), file, documents);
      drawFiles.push_back(file);
    });
  }
  read(collections, [&](const Json& rules) {
    AddDocument(kCollections, MakeCollections(rules, draws), collections, documents);
    // The machines listed in this document depend on the draws, so their files belong to it too.
    std::ranges::copy(drawFiles, std::back_inserter(documents.byId[kCollections].files));
  });
}

// Goes from each game to its progressive game, and from there to the document of its jackpots,
// which "ClientConfigId" names.
void CompleteJackpots(ContentDocuments& documents, const fs::path& content) {
  const auto* meta = documents.byId.Find("ProgressivesClientMeta");
  // Without the meta document both loops have nothing to go through.
  const Json games = meta ? meta->json : Json();
  for (const Json& mapping : games["GameMappings"].Items()) {
    const fs::path file = content / "rules/Slots" / fmt::format("{}.json", mapping["GameId"].AsText(""));
    for (const Json& game : games["ProgressiveGames"].Items()) {
      const std::string_view id = game["ClientConfigId"].AsText("");
      // The id must exist already, because AddBetsOfJackpots looks it up in a way that would
      // create it.
      if (game["ProgressiveGameId"] != mapping["ProgressiveGameId"] || !documents.byId.Contains(id)) continue;
      ReadRules(file, documents, [&](const Json& rules) { AddBetsOfJackpots(rules, file, id, documents); });
    }
  }
}

}  // namespace velkor::server
