#include "meta/collections/collections_feature.h"

#include "config/document_types.h"
#include "framework/feature_registry.h"
#include "meta/collections/collection_inventory_controller.h"
#include "meta/collections/collections_api_controller.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/local_actions.h"
#include "ui/dialogs/lunet_dialog_config.h"

namespace velkor::meta {

namespace {

class CollectionsBindings final : public ContextBindingModule {
  void OnBind() override {
    Rebind<platform::ICollectionBookActions>().Bind<CollectionDataModel>().To<CollectionDataModel>().CrossContext();
    Bind<CollectionsApiController>().ToSelf().CrossContext();
  }
};

void AddInventoryActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("SetLastCollectible",
                     [](const sequencer::TargetsParams& p, CollectionInventoryController& inventory) {
                       if (!p.targets.empty()) inventory.SetLastCollectibleGameObject(p.targets.back().Get());
                     });
}

class CollectionInventoryBindingModule final : public ContextBindingModule {
  void OnBind() override { Bind<CollectionInventoryController>().ToSelf(); }
  void OnPostBind() override { AddInventoryActions(GetInstance<sequencer::EventSequencerActionMap>()); }
};

}  // namespace

void AddCollections(FeatureRegistry& features) {
  features.AddRootModule<CollectionsBindings>();
  features.AddModule<CollectionInventoryBindingModule>("collectioninventory");
  features.Table<sequencer::LocalActions>().Add(&AddInventoryActions);
  features.AddLoadable<CollectionDataModel>();
  auto& documents = features.Table<config::DocumentTypes>();
  documents.Add<CollectionsClientConfig>("CollectionsClientData");
  documents.Add<CollectionMappingConfig>("CollectionsCollectiblesMapping");
  documents.AddReference<ui::LunetDialogConfig>("LayoutId");
}

}  // namespace velkor::meta
