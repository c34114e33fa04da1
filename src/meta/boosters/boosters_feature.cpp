/*
 * Registers what boosters need across the program: store classes shared by contexts, two
 * configuration documents, and the inventory, tutorial and store features. While its module is
 * active, a completed purchase becomes a dispatch of consumablesUpdateCounter, a signal on which
 * the inventory widget updates itself.
 */
#include "meta/boosters/boosters_feature.h"

#include "commerce/purchases/purchase_flow_controller.h"
#include "config/document_types.h"
#include "framework/feature_registry.h"
#include "meta/boosters/inventory/consumable_inventory_bindings.h"
#include "meta/boosters/inventory/consumable_inventory_tutorial.h"
#include "meta/boosters/store/felgan_draw_packages_meta_model.h"
#include "meta/boosters/store/felgan_store_bindings.h"
#include "meta/boosters/store/felgan_store_controller.h"
#include "meta/boosters/store/felgan_store_group_bi_tracker.h"
#include "meta/consumables/quessa_signals.h"

namespace velkor::meta {

namespace {

class BoostersBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<FelganDrawPackagesMetaModel>().ToSelf().CrossContext();
    Bind<FelganStoreGroupBITracker>().ToSelf().CrossContext();
    Bind<FelganStoreController>().ToSelf().CrossContext();
  }
  void OnInit() override {
    purchased_ = GetInstance<commerce::PurchaseFlowController>().PurchaseCompletedSignal().AddListener(
        [this](const auto&) { GetInstance<QuessaSignals>().consumablesUpdateCounter.Dispatch(); });
  }
  // Ends the listener, which uses this module to reach the signals.
  void OnRemove() override { purchased_.End(); }

  Subscription purchased_;
};

}  // namespace

void AddBoosters(FeatureRegistry& features) {
  features.AddRootModule<BoostersBindings>();
  // The root module only binds this model; its place among the loadables is a separate entry.
  features.AddLoadable<FelganDrawPackagesMetaModel>();
  AddConsumableInventory(features);
  AddConsumableInventoryTutorial(features);
  AddFelganStore(features);
  auto& documents = features.Table<config::DocumentTypes>();
  documents.Add<FelganDrawPackagesConfig>("FelganDrawPackages");
  documents.Add<FelganDrawStoreMappingConfig>("FelganDrawStoreMapping");
}

}  // namespace velkor::meta
