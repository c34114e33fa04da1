#include "games/casual/gacha/collection_celebration.h"

#include "base/containers/collections.h"
#include "meta/collections/collection_data_model.h"
#include "meta/consumables/consumable_inventory_bi_logger.h"
#include "meta/consumables/model/quessa_consumables_model.h"
#include "sequencer/init_data.h"
#include "sequencer/params/event_params.h"

namespace velkor::casual {

using network::AwardInfo;
using network::AwardItemInfo;

namespace {

const AwardItemInfo* FindCompletingCollectible(const AwardInfo& award) {
  const AwardItemInfo* capsule = FindBy(award.items, "GachaBall", &AwardItemInfo::type);
  if (!capsule) return nullptr;
  for (const AwardItemInfo& item : capsule->items) {
    if (item.type == AwardItemInfo::kCollectible && item.status == "CollectionComplete" && item.collection)
      return &item;
  }
  return nullptr;
}

/// The book as it was when the last collectible came, though the next round has begun.
sequencer::EventAction WithCelebration(sequencer::EventAction book, const std::string& collectibleId) {
  auto data = std::make_shared<sequencer::InitData>(book.initData ? *book.initData : sequencer::InitData());
  data->baseData = [base = std::move(data->baseData)](sequencer::EventParams& params) {
    if (base) base(params);
    params.collectiblesNumOwned = params.collectiblesNumTotal;
  };
  for (sequencer::InitData::Overlay& collectible : data->buildables) {
    collectible = [base = std::move(collectible)](sequencer::EventParams& params) {
      base(params);
      params.collectibleOwned = true;
    };
  }
  data->pages = {sequencer::ExternalElement::Create("BoosterCelebrationElement", "BoosterAward")};
  book.initData = std::move(data);
  book.actionParams["Collectible"] = collectibleId;
  book.actionParams["PreviousCollectionId"] = nullptr;
  book.actionParams["NextCollectionId"] = nullptr;
  book.actionParams["Celebrate"] = true;
  return book;
}

}  // namespace

Task<> CollectionCelebration::CoCelebrate(AwardInfo award) {
  const AwardItemInfo* collectible = FindCompletingCollectible(award);
  if (!collectible) co_return;
  const std::string& collectionId = collectible->collection->collectionId;
  for (const meta::Consumable& consumable : consumables_.GetConsumables()) {
    if (consumable.delta <= 0) continue;
    const auto book = collections_.GetCollectionBookDialogAction(collectionId, false);
    if (book) co_await ui::CoShowDialog(dialogs_, WithCelebration(*book, collectible->id));
    analytics_.LogBoosterCrafted(consumable.id, consumable.delta, collectionId);
  }
}

}  // namespace velkor::casual
