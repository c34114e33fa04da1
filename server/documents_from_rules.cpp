#include "server/documents_from_rules.h"

#include "base/containers/collections.h"
#include "base/files.h"
#include "server/saga/saga_rules.h"

#include <algorithm>
#include <map>

namespace velkor::server {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view kMap = "SagaMapClient", kPrices = "GachaCostTiers";

/// "LanternMoor" as a part of a text's key: "LANTERN_MOOR".
std::string KeyOf(std::string_view name) {
  std::string key;
  for (const char c : name) {
    const bool isCapital = c >= 'A' && c <= 'Z';
    if (isCapital && !key.empty()) key += '_';
    key += c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
  }
  return key;
}

Json MakeTask(const TaskRules& task) {
  const std::string type = task.type == TaskType::Symbol ? task.symbol : std::string(EnumName(task.type));
  Json values = Json::Array({std::to_string(task.goal)});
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

Json MakeLimits(const ChallengeRules& goals) {
  Json limits = Json::Array();
  if (goals.spins) limits.Append(MakeLimit("Spins", "LIMIT_SPINS", std::to_string(*goals.spins)));
  if (goals.duration) {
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
    const std::string& number = numbers[node.id] =
        node.parent.empty() ? std::to_string(++stops)
                            : fmt::format("{}{:c}", numbers[node.parent], 'a' + branches[node.parent]++);
    Json difficulties = Json::Object();
    for (const auto& [difficulty, challenge] : node.challenges) {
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
  const auto begin = zone.nodes.begin() + (&node - zone.nodes.data()) + 1;
  const auto next = std::find_if(begin, zone.nodes.end(), IsMain);
  return !IsMain(node) || next == begin || next == zone.nodes.end() ? Json() : Json(next->id);
}

/// A zone of the map, with its stops in the order of the rules.
Json CompleteZone(Json zone, const SagaRules::Zone& rules) {
  const auto ruleOf = [&rules](const Json& node) { return rules.FindNode(node["NodeId"].AsText("")); };
  std::vector<Json> nodes(zone["Nodes"].Items().begin(), zone["Nodes"].Items().end());
  std::ranges::sort(nodes, {}, [&](const Json& node) { return std::pair(!ruleOf(node), ruleOf(node)); });
  Json completed = Json::Array();
  for (Json& node : nodes) {
    if (const SagaRules::Node* rule = ruleOf(node)) {
      node.Set("ParentNodeId", IsMain(*rule) ? Json() : Json(rule->parent));
      node.Set("NextNodeId", FindNextAfterBranch(rules, *rule));
    }
    if (!zone["ZonePresetId"]) node.Set("OverridePreset", true);
    completed.Append(node);
  }
  const auto first = std::ranges::find_if(rules.nodes, IsMain);
  const auto last = std::find_if(rules.nodes.rbegin(), rules.nodes.rend(), IsMain);
  if (first != rules.nodes.end()) zone.Set("FirstNodeId", first->id).Set("LastNodeId", last->id);
  return zone.Set("Nodes", completed);
}

/// The stops that give boosters. Those that the map doesn't list look like its first pair of templates.
Json ListGifts(const Json& map, const SagaRules& saga) {
  Json gifts = Json::Array(), look;
  for (const auto& [pair, templates] : map["MapNodeOverridePrefabsPairs"].Members()) {
    if (!look) look = pair;
  }
  for (const SagaRules::Zone& zone : saga.zones) {
    for (const SagaRules::Node& node : zone.nodes) {
      if (node.boosters.empty()) continue;
      const JsonItems listed = map["BoosterRewardNodes"].Items();
      const Json* known = FindIf(listed, [&](const Json& gift) { return gift["NodeId"] == node.id; });
      gifts.Append(known ? *known : Json::Object({{"NodeId", node.id}, {"PairId", look}}));
    }
  }
  return gifts;
}

/// Unless the content has a document of that name.
void AddDocument(std::string_view id, const Json& json, const fs::path& file, ContentDocuments& documents) {
  if (!id.empty() && !documents.byId.Contains(id)) documents.byId[id] = {json, {file}};
}

void AddSaga(const Json& rules, const fs::path& file, ContentDocuments& documents) {
  const auto* document = documents.byId.Find(kMap);
  if (!document) return;
  Json map = document->json, zones = Json::Array();
  const auto saga = Read<SagaRules>(rules);
  int stops = 0;
  for (Json zone : map["Zones"].Items()) {
    if (const SagaRules::Zone* played = saga.FindZone(zone["ZoneId"].AsText(""))) {
      zone = CompleteZone(zone, *played);
      if (stops == 0) map.Set("StartNode", Json::Object({{"ZoneId", played->id}, {"NodeId", zone["FirstNodeId"]}}));
      const Json challenges = MakeChallenges(*played, stops);
      AddDocument(zone["ZoneChallengesInAppId"].AsText(""), challenges, file, documents);
    }
    zones.Append(zone);
  }
  documents.byId[kMap].json = map.Set("BoosterRewardNodes", ListGifts(map, saga)).Set("Zones", zones);
}

/// Unless the content has prices of this draw.
void AddPrices(const Json& rules, const fs::path& file, ContentDocuments& documents) {
  const std::string draw = file.stem().string();
  ContentDocuments::Document& prices = documents.byId[kPrices];
  Json draws = prices.json[kPrices];
  if (!draws) draws = Json::Array();
  if (std::ranges::any_of(draws.Items(), [&](const Json& known) { return known["GachaId"] == draw; })) return;

  const bool isCapsule = rules["Prizes"][0]["Type"] == "GachaBall";
  Json tiers = Json::Array();
  for (const auto& [id, tier] : rules["CostTiers"].Members()) {
    const Json price = Json::Object({{"CurrencyType", tier["Currency"].AsText("Premium")}, {"Amount", tier["Amount"]}});
    tiers.Append(
        Json::Object({{"CostTierId", id},
                      {"AwarderProfile", isCapsule ? Json() : Json(draw)},  // for the booster store's analytics
                      {"DrawCount", tier["DrawCount"].AsInt(1)},
                      {"Currencies", Json::Array({price})}}));
  }
  prices.json.Set(kPrices, draws.Append(Json::Object({{"GachaId", draw}, {"CostTiers", tiers}})));
  prices.files.push_back(file);
}

Json MakePricesOfDice(const Json& rules) {
  const Json tier = Json::Object({{"CostTier", 0}, {"Amount", rules["Price"]}});
  const Json prices = Json::Object({{"CurrencyType", "Premium"}, {"CostTiers", Json::Array({tier})}});
  return Json::Object({{"DiceCostTiers", Json::Array({prices})}});
}

/// Slots of each pay model read a key of their own.
Json MakeBettingTiers(const Json& rules) {
  Json tiers = Json::Array();
  for (const Json& rule : rules["BetTiers"].Items()) {
    Json tier = Json::Object({{"BettingTier", tiers.Size()}});
    for (const char* key : {"LineBetCredits", "WaysBetMultiplier", "PatternBetMultiplier", "AdjacentBetMultiplier"})
      tier.Set(key, rule["Multiplier"]);
    tiers.Append(tier);
  }
  return Json::Object({{"BettingTiers", tiers}});
}

}  // namespace

void AddDocumentsFromRules(ContentDocuments& documents, const fs::path& content) {
  /// False for a broken file.
  const auto read = [&](const fs::path& file, const std::function<void(const Json& rules)>& use) {
    try {
      if (const std::optional<std::string> text = ReadFile(file)) use(Json::Parse(*text));
      return true;
    } catch (const std::exception& error) {
      documents.errors.push_back({file, error.what()});
      return false;
    }
  };
  const fs::path saga = content / "rules/Saga.json", dice = content / "rules/Dice.json",
                 levels = content / "rules/Levels.json";
  if (!read(saga, [&](const Json& rules) { AddSaga(rules, saga, documents); })) documents.byId.Remove(kMap);
  read(dice, [&](const Json& rules) { AddDocument("DiceCostTiers", MakePricesOfDice(rules), dice, documents); });
  read(levels, [&](const Json& rules) { AddDocument("BettingTiers", MakeBettingTiers(rules), levels, documents); });

  bool areRead = true;
  for (const fs::path& file : ContentDocuments::Files(content)) {
    if (file.parent_path() == content / "rules/Draws")
      areRead &= read(file, [&](const Json& rules) { AddPrices(rules, file, documents); });
  }
  if (!areRead) documents.byId.Remove(kPrices);
}

}  // namespace velkor::server
