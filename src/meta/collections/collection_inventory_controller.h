#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "meta/forward.h"

#include <string>
#include <string_view>

namespace velkor::meta {

/// An element that shows how far the collections of a capsule machine are: the module "collectioninventory". Each of
/// its events is raised once for every collectible, with the parameters that the collection's book has.
class CollectionInventoryController {
 public:
  using Dependencies = Uses<CollectionDataModel, sequencer::ICommonEventParamsFactory, sequencer::IEventExecutor>;

  INJECT(CollectionInventoryController(Dependencies services)) : services_(services) {}

  /// Raises "InitCollectible".
  TaskHandle ShowCollectionsOf(std::string gachaId);
  // After a draw: before and after a completed collection is celebrated. They raise the events of their names.
  TaskHandle UpdatePreCompletionAward() { return Raise("UpdatePreCompletionAward"); }
  TaskHandle UpdatePostCompletionAward() { return Raise("UpdatePostCompletionAward"); }

  /// What the tutorials point at: the view that the action "SetLastCollectible" named last; null before that.
  GameObject* GetLastCollectibleGameObject() const;
  void SetLastCollectibleGameObject(GameObject& collectible);

 private:
  TaskHandle Raise(std::string_view event);

  Dependencies services_;
  std::string gachaId_;
  Ref<GameObject> lastCollectible_;
};

}  // namespace velkor::meta
