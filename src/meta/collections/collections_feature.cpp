#include "meta/collections/collections_feature.h"

#include "framework/feature_registry.h"
#include "meta/collections/collections_api_controller.h"

namespace velkor::meta {
namespace {

class CollectionsBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<ICollectionDataModel>().ToSelf().CrossContext();
    Bind<CollectionsApiController>().ToSelf().CrossContext();
  }
};

}  // namespace

void AddCollections(FeatureRegistry& features) { features.AddRootModule<CollectionsBindings>(); }

}  // namespace velkor::meta
