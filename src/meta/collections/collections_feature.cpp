#include "meta/collections/collections_feature.h"

#include "config/document_types.h"
#include "framework/feature_registry.h"
#include "meta/collections/collection_inventory_controller.h"
#include "meta/collections/collections_api_controller.h"
#include "ui/dialogs/lunet_dialog_config.h"

namespace velkor::meta {

namespace {

class CollectionsBindings final : public ContextBindingModule {
  void OnBind() override {
    Rebind<platform::ICollectionBookActions>().Bind<CollectionDataModel>().To<CollectionDataModel>().CrossContext();
    Bind<CollectionsApiController>().ToSelf().CrossContext();
  }
};

class CollectionInventoryBindingModule final : public ContextBindingModule {
  void OnBind() override { Bind<CollectionInventoryController>().ToSelf(); }
};

}  // namespace

void AddCollections(FeatureRegistry& features) {
  features.AddRootModule<CollectionsBindings>();
  features.AddModule<CollectionInventoryBindingModule>("collectioninventory");
  features.AddLoadable<CollectionDataModel>();
  auto& documents = features.Table<config::DocumentTypes>();
  documents.Add<CollectionsClientConfig>("CollectionsClientData");
  documents.Add<CollectionMappingConfig>("CollectionsCollectiblesMapping");
  documents.AddReference<ui::LunetDialogConfig>("LayoutId");
}

}  // namespace velkor::meta
