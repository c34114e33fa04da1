#pragma once

#include "network/controllers/api_controller.h"
#include "network/models/inventory.h"

namespace velkor::meta {

// STUB: the default body keeps nothing; the collections' model is missing.
class ICollectionDataModel {
 public:
  virtual ~ICollectionDataModel() = default;
  /// Replaces the state of every collection.
  virtual void SetUpdatedCollectionStates(const network::CollectionStates& /*states*/) {}
};

class CollectionsApiController : public network::ApiController {
 public:
  INJECT(CollectionsApiController(network::ApiServices& api, ICollectionDataModel& model))
      : ApiController(api, api.endPoints.collections), model_(model) {}

  /// The model has the states before the caller goes on.
  network::ApiCall<network::CollectionStates> GetCollectionsState() {
    return Send<network::CollectionStates>(network::Request::Get(GetPath()), {},
                                           [this](network::CollectionStates& states) {
                                             model_.SetUpdatedCollectionStates(states);
                                             return network::ApiCallbackResult::Ok;
                                           });
  }

 private:
  ICollectionDataModel& model_;
};

}  // namespace velkor::meta
