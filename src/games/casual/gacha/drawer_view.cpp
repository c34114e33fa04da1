/*
 * Turns an award into integer parameters for the animators of one machine and its capsule. The
 * constructor resets to the symbol of the document; a draw then sets its result, and Reset returns
 * to that symbol. The server's names become numbers through the AwardMap.
 */
#include "games/casual/gacha/drawer_view.h"

#include "base/exceptions.h"
#include "base/log/log.h"
#include "engine/animation/skeleton.h"

namespace velkor::casual {

DrawerView::DrawerView(GameObject& background, GameObject& content, const DrawerConfig& config,
                       const AwardMapConfig& awardMap, Logger& log)
    : config_(config),
      awardMap_(awardMap),
      log_(log),
      background_(background.GetComponentInChildren<Animator>(true)),
      content_(content.GetComponentInChildren<Animator>(true)) {
  auto* skeleton = background.GetComponentInChildren<Skeleton>(true);
  if (!background_ || !content_ || !skeleton) {
    throw ConfigException(fmt::format("The drawer '{}' lacks an animator or its skeleton.", config.id));
  }
  Reset();
  // Follows Reset, so the capsule starts with its symbol already set.
  content_->SetTrigger("Init");
  content.AddComponent<BoneFollower>().Follow(*skeleton, "Reel", true, false);
}

void DrawerView::SetResult(const network::AwardInfo& award) {
  // Without exactly one item, the parameters stay as they are.
  if (award.items.size() != 1) return;
  const network::AwardItemInfo& item = award.items.front();
  const bool isCapsule = item.type != network::AwardItemInfo::kNone;
  background_->SetInteger("Result", isCapsule ? 1 : 0);
  // The item's own type and rarity are enough here. The empty subtype becomes kNone without a
  // warning.
  if (isCapsule) return SetAward(item.type, item.rarity, {});
  if (item.items.size() != 1) return log_.Warn("Award Item Count > 1");
  // Here the subtype comes from the single item inside.
  SetAward(item.type, item.rarity, item.items.front().subtype);
}

void DrawerView::Reset() {
  background_->SetInteger("Result", kNone);
  SetAward(config_.symbolInitType, config_.symbolInitRarity, config_.symbolInitSubtype);
}

void DrawerView::Trigger(std::string_view name) {
  background_->SetTrigger(name);
  content_->SetTrigger(name);
}

void DrawerView::SetAward(std::string_view type, std::string_view rarity, std::string_view subtype) {
  // All three are set each time, so nothing remains from an earlier award.
  content_->SetInteger("Type", Lookup(awardMap_.awardContainerTypes, type));
  content_->SetInteger("Rarity", Lookup(awardMap_.awardContainerRarities, rarity));
  content_->SetInteger("Subtype", Lookup(awardMap_.awardSubtypes, subtype));
}

int DrawerView::Lookup(const AwardMapConfig::Map& map, std::string_view key) const {
  // An empty name means nothing to show and is no error; only an unknown one is logged.
  if (key.empty()) return kNone;
  if (const int* value = map.Find(key)) return *value;
  log_.Warn("The AwardMap has no '{}'.", key);
  return kNone;
}

}  // namespace velkor::casual
