#pragma once

#include "meta/collections/collection_data_model.h"
#include "network/controllers/api_controller.h"

namespace velkor::meta {

class CollectionsApiController : public network::ApiController {
 public:
  INJECT(CollectionsApiController(network::ApiServices& api, CollectionDataModel& model))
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
  CollectionDataModel& model_;
};

}  // namespace velkor::meta
