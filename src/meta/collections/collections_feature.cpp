/*
 * Registers the collections feature: its bindings, sequencer actions, event names and document
 * types. AddCollections puts one module with cross-context bindings at the root and two more under
 * the names "collectioninventory" and "collectionbook". Each of those two binds its own controller
 * in OnBind and then, in OnPostBind, adds the actions that use this controller to the action map.
 * The functions that add the actions also go into the LocalActions table, so a renamed action or
 * changed parameter shows up in both places.
 */
#include "meta/collections/collections_feature.h"

#include "config/document_types.h"
#include "config/known_names.h"
#include "framework/feature_registry.h"
#include "meta/collections/collection_book_controller.h"
#include "meta/collections/collection_inventory_controller.h"
#include "meta/collections/collections_api_controller.h"
#include "sequencer/params/param_values.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/playback/local_actions.h"
#include "ui/dialogs/lunet_dialog_config.h"

namespace velkor::meta {

namespace {

class CollectionsBindings final : public ContextBindingModule {
  void OnBind() override {
    // One binding with two keys: code that asks for the interface and code that asks for the
    // concrete model are both given CollectionDataModel.
    Rebind<platform::ICollectionBookActions>().Bind<CollectionDataModel>().To<CollectionDataModel>().CrossContext();
    Bind<CollectionsApiController>().ToSelf().CrossContext();
  }
};

void AddInventoryActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("SetLastCollectible",
                     [](const sequencer::TargetsParams& p, CollectionInventoryController& inventory) {
                       // With targets A, B and C the inventory gets C. An empty list leaves the
                       // earlier collectible in place, and the check must stay because back() on
                       // an empty list is undefined.
                       if (!p.targets.empty()) inventory.SetLastCollectibleGameObject(p.targets.back().Get());
                     });
}

class CollectionInventoryBindingModule final : public ContextBindingModule {
  void OnBind() override { Bind<CollectionInventoryController>().ToSelf(); }
  void OnPostBind() override { AddInventoryActions(GetInstance<sequencer::EventSequencerActionMap>()); }
};

/// "InitCollectionBookPaging" takes the buttons for the previous and the next book.
void AddBookActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("InitCollectionBookPaging", [](const sequencer::TargetsParams& p, CollectionBookController& book) {
    // Checked before either button is set up, so a wrong number of targets leaves the book's
    // paging as it was.
    if (p.targets.size() != 2) throw sequencer::InvalidMethodParamsException("Paging takes two buttons.");
    // The order of the targets carries the meaning: the first button gets the step -1, the second
    // +1.
    book.InitPageButton(p.targets[0].Get(), -1);
    book.InitPageButton(p.targets[1].Get(), 1);
  });
}

class CollectionBookBindingModule final : public ContextBindingModule {
  void OnBind() override { Bind<CollectionBookController>().ToSelf(); }
  void OnPostBind() override { AddBookActions(GetInstance<sequencer::EventSequencerActionMap>()); }
};

}  // namespace

void AddCollections(FeatureRegistry& features) {
  features.AddRootModule<CollectionsBindings>();
  features.Table<config::KnownNames>().Add("feature", {"Collections"});
  features.Table<sequencer::EventNames>().Add(
      {"InitCollectible", "UpdatePreCompletionAward", "UpdatePostCompletionAward"});
  features.AddModule<CollectionInventoryBindingModule>("collectioninventory");
  features.AddModule<CollectionBookBindingModule>("collectionbook");
  features.Table<sequencer::LocalActions>().Add(&AddInventoryActions, {"collectioninventory"});
  features.Table<sequencer::LocalActions>().Add(&AddBookActions);
  features.AddLoadable<CollectionDataModel>();
  auto& documents = features.Table<config::DocumentTypes>();
  documents.Add<CollectionsClientConfig>("CollectionsClientData");
  documents.Add<CollectionMappingConfig>("CollectionsCollectiblesMapping");
  documents.AddReference<ui::LunetDialogConfig>("LayoutId");
}

}  // namespace velkor::meta
