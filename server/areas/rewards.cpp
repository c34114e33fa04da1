/*
 * Sells rewards for loyalty points and keeps what a player has bought in a wallet. ListRewards is
 * the base of all but the plain lookups: it joins the rules with the player's language, earlier
 * purchases and the stock that is left. Purchase takes its reward from there, checks it, and
 * stores it in the wallet as it was at that moment. The number sold is kept in the world and the
 * wallet with the player, and the stock is worked out from both.
 */
#include "base/containers/collections.h"
#include "base/reflect/field_rules.h"
#include "base/time/device_clock.h"
#include "server/translations.h"
#include "server/world.h"

namespace velkor::server {

namespace {

// A purchase is stored as pending. Expiry is worked out when the wallet is shown and isn't stored.
constexpr int kPending = 601, kExpired = 604;
constexpr int kTooFewPoints = 1, kSoldOut = 2, kLimitReached = 3;

using Texts = OrderedMap<std::string, OrderedMap<std::string, std::string>>;  // by name and language

enum class LinkType : uint8_t { Pre, Post };  // before and after the purchase
ENUM_NAMES(LinkType, Pre, Post)

/// To a page about the reward.
struct LinkRules {
  LinkType type = LinkType::Pre;
  std::string description, label, url;
};
void Describe(Fields& f, LinkRules& l) {
  f("Type", l.type)("Description", l.description)("Label", l.label).Required("Url", l.url);
}

/// An entry of "Rewards" in rules/Rewards.json.
struct RewardRules {
  int rewardId = 0, offerId = 0, partnerId = 0, propertyId = 0, categoryId = 0;
  int categoryOrder = 0, propertyOrder = 0, featuredOrder = 0;
  int cost = 0, durationDays = 0, quantityRemaining = 0, playerLimit = 0, unlockLevel = 0;
  bool featured = false, nonRefundable = false;
  std::string image, locationGroupId;
  std::vector<LinkRules> links;
  Texts texts;
};
void Describe(Fields& f, RewardRules& r) {
  f("RewardId", r.rewardId)("OfferId", r.offerId)("PartnerId", r.partnerId, Names<"partner">);
  f("PropertyId", r.propertyId, Names<"property">)("CategoryId", r.categoryId, Names<"reward category">);
  f("CategoryOrder", r.categoryOrder)("PropertyOrder", r.propertyOrder)("FeaturedOrder", r.featuredOrder);
  f("Cost", r.cost, NotNegative)("DurationDays", r.durationDays, Positive);
  f("QuantityRemaining", r.quantityRemaining, NotNegative)("PlayerLimit", r.playerLimit, NotNegative);
  f("UnlockLevel", r.unlockLevel, Positive)("Featured", r.featured)("NonRefundable", r.nonRefundable);
  f("Image", r.image)("LocationGroupId", r.locationGroupId)("Links", r.links)("Texts", r.texts);
}

/// What the client looks up by id. It reads more than these fields.
struct RewardGroupings {
  std::vector<Json> categories, locationGroups, properties;
};
void Describe(Fields& f, RewardGroupings& g) {
  f("Categories", g.categories, Defines<"reward category", "Id">)("LocationGroups", g.locationGroups);
  f("Properties", g.properties, Defines<"property", "Id">);
}

/// rules/Rewards.json. Only the content check reads this record: clients get the JSON.
struct RewardsRules {
  std::vector<RewardRules> rewards;
  Texts texts;
  RewardGroupings groupings;
  std::vector<Json> restrictions;
};
void Describe(Fields& f, RewardsRules& r) {
  f("Rewards", r.rewards, Defines<"reward", "RewardId">)("Texts", r.texts)("Groupings", r.groupings);
  f("Restrictions", r.restrictions, Defines<"partner", "PartnerId">);
}

/// A reward's "Texts" become members of its own, in the language with which the player's client last started.
void TranslateReward(Json& reward, const Player& player) {
  // Both are copies. The loop below adds members to the reward, which must not disturb the texts
  // it goes through.
  const Json texts = reward["Texts"], language = player.Load<Json>("Language");
  for (const auto& [key, text] : texts.Members()) reward.Set(key, Translate(text, language.AsText("en")));
  reward.Set("NameShort", Json(reward["Name"]));
}

bool HasExpired(const World& world, const Json& reward) {
  // A reward is still good at the very moment at which it expires.
  return Read<DateTime>(reward["Expires"]) < world.clock.UtcNow();
}

/// rules/Rewards.json has the rewards as the client reads their details, with "Image" for "ImageThumbUrl". The
/// "Texts" beside the list are those of every reward.
std::vector<Json> ListRewards(World& world, const Player& player) {
  // A copy: the stored wallet keeps its expired rewards, but they no longer count as bought here,
  // which frees the player's limit.
  auto wallet = player.Load<std::vector<Json>>("RewardWallet");
  std::erase_if(wallet, [&world](const Json& reward) { return HasExpired(world, reward); });  // they can be had again
  const Json rules = world.ReadRules("Rewards");
  auto rewards = Read<std::vector<Json>>(rules["Rewards"]);
  for (Json& reward : rewards) {
    Json texts = reward["Texts"];
    // Set after the reward's own texts, so a shared text replaces one of the same name.
    for (const auto& [key, text] : rules["Texts"].Members()) texts.Set(key, text);
    // Translated after the texts are joined, or the shared ones would be missing from the reward's
    // members.
    TranslateReward(reward.Set("Texts", texts), player);
    reward.Set("ImageThumbUrl", fmt::format("{}assets/web/{}.png", world.url, reward["Image"].AsText()));
    // Always a year ahead of the request.
    reward.Set("RedemptionEndDate", (world.clock.UtcNow() + std::chrono::days(365)).ToIso());
    const auto bought =
        std::ranges::count_if(wallet, [&reward](const Json& owned) { return owned["OfferId"] == reward["OfferId"]; });
    reward.Set("Bought", bought);
    // The count in the world begins at zero with each start, while wallets stay. Of 10 in stock
    // with 5 sold and 2 of them to this player, 5 are left; after a restart the player finds 8.
    const int sold = std::max(world.rewardsSold[reward["OfferId"].AsInt()], static_cast<int>(bought));
    // A reward without a quantity stays without one, and Purchase takes that for one in stock.
    if (reward["QuantityRemaining"]) reward.Set("QuantityRemaining", reward["QuantityRemaining"].AsInt() - sold);
  }
  return rewards;
}

Json FindReward(World& world, const Player& player, std::string_view offerId) {
  for (const Json& reward : ListRewards(world, player)) {
    // Compared as text, so the id matches whether it comes as a number in a body or as text in a
    // query.
    if (reward["OfferId"].ToText() == offerId) return reward;
  }
  throw Refusal(404, "There is no such reward.");
}

bool IsLimitReached(const Json& reward) {
  // No limit or a limit of 0 lets a player buy without end. With a limit of 2, the second purchase
  // reaches it.
  const int limit = reward["PlayerLimit"].AsInt(0);
  return limit > 0 && reward["Bought"].AsInt() >= limit;
}

Json Purchase(World& world, Call& call) {
  Player& player = *call.player;
  Json reward = FindReward(world, player, call.body["OfferId"].ToText());
  const int cost = reward["Cost"].AsInt();
  // The first reason that holds is the one reported, so a player who is short of points still
  // learns that a reward is sold out. Nothing has been spent or stored at this point.
  const int error = reward["QuantityRemaining"].AsInt(1) <= 0  ? kSoldOut
                    : IsLimitReached(reward)                   ? kLimitReached
                    : player.Balance(Currency::Loyalty) < cost ? kTooFewPoints
                                                               : 0;
  if (error) return Json::Object({{"RewardErrorCode", error}});

  player.Spend(Currency::Loyalty, cost, "Unknown");
  auto wallet = player.Load<std::vector<Json>>("RewardWallet");
  // The wallet keeps expired rewards, so its size gives 1, 2, 3 and so on without repeats.
  // Removing entries from the stored wallet would give an id out twice.
  reward.Set("TransactionId", std::ssize(wallet) + 1)
      .Set("Status", kPending)
      .Set("Expires", (world.clock.UtcNow() + std::chrono::days(reward["DurationDays"].AsInt())).ToIso())
      .Set("RedemptionCode", fmt::format("FAIR-{}", world.random.Between(1000, 9999)));
  // The whole reward is stored, so the wallet can still show it after it has left the rules.
  wallet.push_back(reward);
  player.Store("RewardWallet", wallet);
  // Counted only after a purchase has gone through. Other players find one less in stock from here
  // on.
  ++world.rewardsSold[reward["OfferId"].AsInt()];
  return Json::Object({{"PurchasedRewards", Json::Array({reward})}});
}

}  // namespace

/// What loyalty points buy. All players share the stock. After the server's start, each finds it full but for what they
/// have bought themselves. Buyers' names aren't kept.
void AddRewards(Routes& routes, World& world) {
  world.rulesTypes.Add<RewardsRules>("Rewards");
  routes.On("GET rewards/v2/rewards", [&world](Call& call) {
    auto rewards = ListRewards(world, *call.player);
    std::erase_if(rewards, IsLimitReached);  // the wallet has them
    return Json::Object({{"Rewards", Write(rewards)}});
  });
  // Also finds a reward whose limit the player has reached, which the list above leaves out.
  routes.On("GET rewards/v2/details",
            [&world](Call& call) { return FindReward(world, *call.player, call.query["id"]); });
  routes.On("GET rewards/v2/groupings", [&world](Call&) { return Json(world.ReadRules("Rewards")["Groupings"]); });
  routes.On("GET rewards/v2/restrictions",
            [&world](Call&) { return Json(world.ReadRules("Rewards")["Restrictions"]); });
  routes.On("POST rewards/v2/purchase", [&world](Call& call) { return Purchase(world, call); });
  routes.On("GET rewards/v2/wallet", [&world](Call& call) {
    auto wallet = call.player->Load<std::vector<Json>>("RewardWallet");
    const std::vector<Json> offered = ListRewards(world, *call.player);
    for (Json& reward : wallet) {
      const auto isSame = [&reward](const Json& other) { return other["OfferId"] == reward["OfferId"]; };
      // A reward that is no longer offered keeps the texts it was bought with.
      if (const Json* now = FindIf(offered, isSame)) reward.Set("Texts", (*now)["Texts"]);  // they may have changed
      TranslateReward(reward, *call.player);
      // Changes the reply alone, as this handler doesn't store the wallet.
      if (HasExpired(world, reward)) reward.Set("Status", kExpired);
      // Made anew, since the stored address has the server's URL from the time of purchase.
      reward.Set("ImageThumbUrl", fmt::format("{}assets/web/{}.png", world.url, reward["Image"].AsText()));
    }
    return Json::Object({{"WalletRewards", Write(wallet)}});
  });
}

}  // namespace velkor::server
