/*
 * Raises scene events for the collectibles of the collections that one capsule machine awards.
 * ShowCollectionsOf stores the machine's id, and the later update events reuse it, so it has to be
 * called first. Each event rebuilds its parameters from the model and thus shows the progress of
 * that moment.
 */
#include "meta/collections/collection_inventory_controller.h"

#include "base/containers/collections.h"
#include "engine/scene/game_object.h"
#include "meta/collections/collection_data_model.h"
#include "sequencer/init_data.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_executor.h"

namespace velkor::meta {

TaskHandle CollectionInventoryController::ShowCollectionsOf(std::string gachaId) {
  gachaId_ = std::move(gachaId);
  return Raise("InitCollectible");
}

GameObject* CollectionInventoryController::GetLastCollectibleGameObject() const { return lastCollectible_.Get(); }

void CollectionInventoryController::SetLastCollectibleGameObject(GameObject& collectible) {
  lastCollectible_ = collectible;
}

TaskHandle CollectionInventoryController::Raise(std::string_view event) {
  auto& collections = services_.Get<CollectionDataModel>();
  auto& factory = services_.Get<sequencer::ICommonEventParamsFactory>();
  std::vector<sequencer::IEventExecutor::Params> params;
  for (const CollectionConfig& collection : collections.GetAllCollections()) {
    const auto book = collections.GetCollectionBookDialogAction(collection.collectionId, false);
    // The book is tested first because GetMapping throws for a collection without a mapping.
    if (!book || !Contains(collections.GetMapping(collection.collectionId).gachas, gachaId_)) continue;
    for (const auto& collectible : book->initData->buildables) {
      // The collection's values join those of the collectible in the same parameters; the two
      // functions write different fields.
      book->initData->baseData(*params.emplace_back(factory.CreateEventParamsWithCustomOverlay(collectible)));
    }
  }
  // Two matching collections of 3 and 4 collectibles make one call with 7 parameter sets.
  return services_.Get<sequencer::IEventExecutor>().DoEvents(event, std::move(params));
}

}  // namespace velkor::meta
