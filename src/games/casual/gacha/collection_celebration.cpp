/*
 * Finds the collectibles in an award that completed a collection and opens the collection's book
 * for each, one after another. The book's action is changed first, so that it shows the finished
 * collection. After the book, the boosters that came with the completion are logged.
 */
#include "games/casual/gacha/collection_celebration.h"

#include "meta/collections/collection_data_model.h"
#include "meta/consumables/consumable_inventory_bi_logger.h"
#include "sequencer/init_data.h"
#include "sequencer/params/event_params.h"

namespace velkor::casual {

using network::AwardInfo;
using network::AwardItemInfo;

namespace {

/// The book as it was when the last collectible came, though the next round has begun.
sequencer::EventAction WithCelebration(sequencer::EventAction book, const std::string& collectibleId) {
  // Works on a copy, because the init data is shared through a pointer and the original must stay
  // as it is.
  auto data = std::make_shared<sequencer::InitData>(book.initData ? *book.initData : sequencer::InitData());
  data->baseData = [base = std::move(data->baseData)](sequencer::EventParams& params) {
    if (base) base(params);
    // Runs after the base has filled the params, or the base would overwrite it. With 9
    // collectibles in total, 9 are shown as owned.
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
  // No neighbours, so the book has no other collection to go to.
  book.actionParams["PreviousCollectionId"] = nullptr;
  book.actionParams["NextCollectionId"] = nullptr;
  book.actionParams["Celebrate"] = true;
  return book;
}

}  // namespace

Task<> CollectionCelebration::CoCelebrate(AwardInfo award) {
  for (const AwardItemInfo& capsule : award.items) {
    for (const AwardItemInfo& item : capsule.items) {
      // CoOpenBook reads item.collection without a check and relies on this one.
      if (item.type == AwardItemInfo::kCollectible && item.status == "CollectionComplete" && item.collection)
        co_await CoOpenBook(item);
    }
  }
}

Task<> CollectionCelebration::CoOpenBook(AwardItemInfo collectible) {
  const std::string& collectionId = collectible.collection->collectionId;
  const auto book = collections_.GetCollectionBookDialogAction(collectionId, false);
  // Without a book the dialog is skipped, but the boosters are still logged.
  if (book) co_await ui::CoShowDialog(dialogs_, WithCelebration(*book, collectible.id));
  std::vector<AwardItemInfo> award = collectible.items;
  award.insert(award.end(), collectible.nextItems.begin(), collectible.nextItems.end());  // servers use either
  for (const auto& [initializerId, amount] : network::AllBoosterDict(award)) {
    const auto id = flavors_.GetConsumableIdFromConsumableInitializerId(initializerId);
    // A booster without a known consumable id is left out of the log.
    if (id) analytics_.LogBoosterCrafted(*id, amount.Truncate().ToInteger<int>(), collectionId);
  }
}

}  // namespace velkor::casual
