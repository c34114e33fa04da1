#pragma once

#include "meta/collections/collection_data_model.h"
#include "network/controllers/api_controller.h"

namespace velkor::meta {

class CollectionsApiController : public network::ApiController {
 public:
  INJECT(CollectionsApiController(network::ApiDependencies& api, CollectionDataModel& model))
      : ApiController(api, api.endPoints.collections), model_(model) {}

  /// Updates the model. False if the call failed; an edition without collections makes none. The caller tells a player
  /// who has asked for it.
  Task<bool> CoGetCollectionsState(network::CallKind kind) {
    if (!model_.IsAvailable()) co_return true;
    const auto states = co_await Send<network::CollectionStates>(kind, MayBeEmpty, network::Request::Get(GetPath()),
                                                                 {.showsNotice = false});
    if (states) model_.SetUpdatedCollectionStates(*states);
    co_return static_cast<bool>(states);
  }

 private:
  CollectionDataModel& model_;
};

}  // namespace velkor::meta
