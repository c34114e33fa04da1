/*
 * Turns award lists from the rules into changes to a player, and into the JSON that tells the
 * client what was given. GrantAward groups the items, GrantAll walks a list and Grant gives one
 * item; a container, or a collectible that completes its collection, leads back into GrantAll. A
 * player's progress is loaded from and stored to the player under "Collections", while the
 * collections themselves come from the world's rules. DescribeAward builds the same kind of JSON
 * without giving anything, and AwardsRule checks award lists while they are still JSON.
 */
#include "server/awards.h"

#include "base/containers/collections.h"
#include "server/inventory.h"
#include "server/world.h"

namespace velkor::server {

namespace {

struct CollectionRules {
  std::string collectionId;
  std::vector<std::string> collectibles;
  std::vector<AwardItem> award;  // for completing it
};
void Describe(Fields& f, CollectionRules& c) {
  // Distinct matters to GrantCollectible, which compares list sizes: a repeated id here would make
  // the collection impossible to complete, because the player's list holds an id once.
  f("CollectionId", c.collectionId)("Collectibles", c.collectibles, Distinct & DefinesForAll<"collectible">);
  f("Award", c.award, Awards & Filled);
}

/// rules/Collections.json.
struct CollectionsRules {
  std::vector<CollectionRules> collections;
  std::vector<AwardItem> repeatedAward;     // comes with a collectible that the player has already
  std::vector<AwardItem> allCompleteAward;  // for completing the last collection of a round
};
void Describe(Fields& f, CollectionsRules& c) {
  f("Collections", c.collections, DefinesForAll<"collection", "CollectionId">);
  f("RepeatedAward", c.repeatedAward, Awards)("AllCompleteAward", c.allCompleteAward, Awards);
}

struct Collectible {
  std::string id;
  bool operator==(const Collectible&) const = default;
};
void Describe(Fields& f, Collectible& c) { f("CollectibleId", c.id); }

// The player's progress in one collection. There is no entry until the first collectible arrives,
// so readers treat an absent one as zero completions.
struct Collection {
  std::string id;
  int numCompletions = 0;
  std::vector<Collectible> collectibles = {};
};
void Describe(Fields& f, Collection& c) {
  f("CollectionId", c.id)("NumCompletions", c.numCompletions)("Collectibles", c.collectibles);
}

// Whatever isn't one of the four plain types counts as a container, so a misspelt type does too.
// AwardsRule::Check reports it if it has no Items.
bool IsContainer(const AwardItem& item) {
  return item.type != "Currency" && item.type != "Consumable" && item.type != "Counter" && item.type != "Collectible";
}

Json DescribeWithoutContents(const Player& player, const AwardItem& item) {
  // With 25 bets and a usual bet of 200 the amount shown is 5000; with no bets it is the plain
  // amount.
  Json json = Json::Object({{"Type", item.type}, {"Amount", item.AmountAt(player.UsualBet())}});
  if (!item.id.empty()) json.Set(item.type == "Currency" ? "Subtype" : "Id", item.id);
  if (!item.rarity.empty()) json.Set("Rarity", item.rarity);
  return json;
}

// Declared early because GrantAll, Grant and GrantCollectible call each other.
Json GrantAll(Player& player, const std::vector<AwardItem>& items, std::string_view reason);

/// Whether every collection has been completed at least as often as this one.
bool IsRoundComplete(const CollectionsRules& rules, const std::vector<Collection>& collections, int numCompletions) {
  return std::ranges::all_of(rules.collections, [&](const CollectionRules& each) {
    const Collection* collection = FindBy(collections, each.collectionId, &Collection::id);
    // A collection without an entry fails the test, so a player who has completed two of three
    // collections, and has nothing of the third, hasn't finished the round.
    return collection && collection->numCompletions >= numCompletions;
  });
}

Json DescribeCollection(const Player& player, const CollectionRules& rules, const Collection& collection) {
  Decimal prize;
  for (const AwardItem& item : rules.award) {
    // Looks only at the award's own entries; chips inside a container's Items don't add to the
    // prize.
    if (item.id == "Chips") prize += item.AmountAt(player.UsualBet());
  }
  return Write(collection).Set("Prize", prize);
}

/// Completing a collection gives its award.
void GrantCollectible(Player& player, const std::string& id, Json& reply) {
  const auto& all = player.GetWorld().Rules<CollectionsRules>("Collections");
  for (const CollectionRules& rules : all.collections) {
    // The first collection that lists the id takes it, and the loop doesn't go on to later ones.
    if (!Contains(rules.collectibles, id)) continue;
    auto collections = player.Load<std::vector<Collection>>("Collections");
    auto collection = std::ranges::find(collections, rules.collectionId, &Collection::id);
    if (collection == collections.end()) collection = collections.insert(collection, {rules.collectionId});

    const bool isNew = AddDistinct(collection->collectibles, {id});
    // A duplicate can't complete a collection again. The comparison is >= because a saved list may
    // be longer than the rules' list if the rules have since shrunk.
    const bool isComplete = isNew && collection->collectibles.size() >= rules.collectibles.size();
    if (isComplete) ++collection->numCompletions;
    // Stored before the award is given: the award may hold collectibles, whose own
    // GrantCollectible loads and stores "Collections", and storing afterwards would overwrite
    // their progress.
    player.Store("Collections", collections);
    reply.Set("Status", isComplete ? "CollectionComplete" : isNew ? "New" : "Duplicate");
    reply.Set("Collection", DescribeCollection(player, rules, *collection));
    if (!isComplete) return;
    // A copy, as the award for the round may be appended and the rules are shared.
    std::vector<AwardItem> award = rules.award;
    // The local list already has the new count, so this collection passes its own test.
    if (IsRoundComplete(all, collections, collection->numCompletions))
      award.insert(award.end(), all.allCompleteAward.begin(), all.allCompleteAward.end());
    reply.Set("Items", GrantAll(player, award, "CollectiblesCollectionComplete"));
    return;
  }
  throw Refusal(400, fmt::format("There is no collectible {}.", id));
}

// The reply is the item's description, to which a collectible adds Status and Collection, and a
// container adds Items.
Json Grant(Player& player, const AwardItem& item, std::string_view reason) {
  Json reply = DescribeWithoutContents(player, item);
  if (item.type == "Currency") {
    player.Add(ReadCurrency(item.id), item.AmountAt(player.UsualBet()), reason);
  } else if (item.type == "Consumable") {
    AddConsumable(player, item.id, Json(item.amount).AsInt());
  } else if (item.type == "Counter") {
    AddToCounter(player, item.id, Json(item.amount).AsInt());
  } else if (item.type == "Collectible") {
    GrantCollectible(player, item.id, reply);
  } else {
    // The contents are given once, whatever the container's own amount is.
    reply.Set("Items", GrantAll(player, item.items, reason));
  }
  return reply;
}

Json GrantAll(Player& player, const std::vector<AwardItem>& items, std::string_view reason) {
  Json granted = Json::Array();
  for (const AwardItem& item : items) {
    granted.Append(Grant(player, item, reason));
    // Only collectibles set a Status; for other items the missing value reads as an empty text.
    if (granted[granted.Size() - 1]["Status"].AsText("") != "Duplicate") continue;
    const auto& rules = player.GetWorld().Rules<CollectionsRules>("Collections");
    // The extras go through Grant rather than GrantAll, so a repeated collectible among them
    // doesn't bring further extras at this level. With two extras, one duplicate adds three
    // entries to the reply, each with the status "Duplicate".
    for (const AwardItem& extra : rules.repeatedAward)
      granted.Append(Grant(player, extra, reason).Set("Status", "Duplicate"));
  }
  return granted;
}

}  // namespace

void AddCollectionRules(RulesTypes& types) { types.Add<CollectionsRules>("Collections"); }

Json DescribeCollections(const Player& player) {
  const auto collections = player.Load<std::vector<Collection>>("Collections");
  Json all = Json::Array();
  for (const CollectionRules& rules : player.GetWorld().Rules<CollectionsRules>("Collections").collections) {
    const Collection* collection = FindBy(collections, rules.collectionId, &Collection::id);
    // Collections that the player hasn't started are listed too, with no completions and no
    // collectibles.
    all.Append(DescribeCollection(player, rules, collection ? *collection : Collection{rules.collectionId}));
  }
  return Json::Object({{"Collections", std::move(all)}});
}

AwardItem DrawCollectible(World& world, const Player& player) {
  const auto& all = world.Rules<CollectionsRules>("Collections").collections;
  const auto collections = player.Load<std::vector<Collection>>("Collections");
  const auto incomplete = std::ranges::find_if(all, [&](const CollectionRules& rules) {
    const Collection* collection = FindBy(collections, rules.collectionId, &Collection::id);
    return !collection || collection->numCompletions == 0;
  });
  // Once each collection has been completed, one is picked at random. The collectible is drawn
  // from the collection's whole list, so it may be one that the player has; nothing is granted
  // here.
  const CollectionRules& rules = incomplete == all.end() ? world.random.Pick(all) : *incomplete;
  return {"Collectible", world.random.Pick(rules.collectibles)};
}

void Describe(Fields& f, AwardItem& a) {
  f("Type", a.type)("Id", a.id)("Amount", a.amount, Positive)("Bets", a.bets, NotNegative)("Rarity", a.rarity,
                                                                                           Names<"rarity">);
  // Check doesn't descend into Items by itself; the rule on this field covers the nested lists.
  f("Items", a.items, Awards);
}

void AwardsRule::Check(const Json& awards, RecordCheck& check) const {
  // An object is taken as several lists under keys of its own, and each is checked in turn.
  if (awards.IsObject()) {
    for (const auto& [key, list] : awards.Members()) Check(list, check);
  }
  if (!awards.IsArray()) return;
  for (size_t i = 0; i < awards.Size(); ++i) {
    const std::string place = fmt::format("[{}]", i);
    const std::string type(awards[i]["Type"].AsText("")), id(awards[i]["Id"].AsText(""));
    if (type == "Currency") {
      // The error becomes an entry in the mistakes, so the items after it are still checked.
      try {
        ReadCurrency(id);
      } catch (const JsonError& error) {
        check.mistakes.push_back({place + ".Id", error.what()});
      }
    } else if (type == "Consumable" || type == "Collectible") {
      const std::string_view kind = type == "Consumable" ? "consumable" : "collectible";
      // Whether the id exists isn't decided here: the name is only noted as used, with its kind
      // and place.
      check.names.push_back({place + ".Id", kind, id, RecordCheck::Name::Use});
    } else if (type != "Counter" && awards[i]["Items"].Size() == 0) {
      check.mistakes.push_back({place, fmt::format("\"{}\" is a container without Items, which gives nothing", type)});
    }
  }
}

Json DescribeAward(const Player& player, const AwardItem& item) {
  Json json = DescribeWithoutContents(player, item);
  if (!IsContainer(item)) return json;
  Json contents = Json::Array();
  for (const AwardItem& inner : item.items) contents.Append(DescribeAward(player, inner));
  return json.Set("Items", contents);
}

Json GrantAward(Player& player, const std::vector<AwardItem>& items, std::string_view reason,
                std::string_view sourceType) {
  std::vector<AwardItem> containers, loose;
  // Containers keep their order and the loose items follow in one more. Chips, a GachaBall and an
  // Acorn become the GachaBall, then a "Giftbox" with the chips and the Acorn; a single loose item
  // is wrapped as "None". Neither name is a plain type, so Grant opens both as containers.
  for (const AwardItem& item : items) (IsContainer(item) ? containers : loose).push_back(item);
  if (!loose.empty()) containers.push_back({.type = loose.size() > 1 ? "Giftbox" : "None", .items = loose});
  return Json::Object(
      {{"SourceType", sourceType.empty() ? reason : sourceType}, {"Items", GrantAll(player, containers, reason)}});
}

}  // namespace velkor::server
