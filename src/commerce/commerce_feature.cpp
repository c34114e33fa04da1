/*
 * Wires purchases and rewards into the framework. One module binds the store, the purchase flow,
 * the responder to purchase actions and the rewards to the root; a second one is added to elements
 * and decorates those whose config asks for it. `AddCommerce` registers both, along with the
 * names, dialog and document type that they use.
 */
#include "commerce/commerce_feature.h"

#include "commerce/purchases/cheat_store.h"
#include "commerce/purchases/purchase_flow_controller.h"
#include "commerce/purchases/purchase_package_store.h"
#include "commerce/purchases/store_currency_resolver.h"
#include "commerce/rewards/rewards_manager.h"
#include "commerce/store/element_purchase_package_decorator.h"
#include "config/document_types.h"
#include "config/known_names.h"
#include "framework/config_manager.h"
#include "framework/feature_registry.h"
#include "framework/source.h"
#include "sequencer/playback/event_names.h"
#include "ui/elements/configured_contexts.h"
#include "ui/elements/element_config.h"

namespace velkor::commerce {

namespace {

class CommerceBindings final : public ContextBindingModule {
  void OnBind() override {
    Rebind<ui::ISmartPackages>().Bind<PurchasePackageStore>().To<PurchasePackageStore>().CrossContext();
    // `CheatStore` takes no money: it opens the `MockPaymentDialog` that `AddCommerce` registers
    // by name.
    Bind<IStorePurchaser>().To<CheatStore>();
    Bind<PurchaseApiController>().ToSelf();
    Bind<PurchaseFlowController>().ToSelf().CrossContext();
    Bind<sequencer::IActionResponder>()
        .To<InAppPurchaseSystem>()
        .ToName(sequencer::EventActionSystem::InAppPurchase)
        .CrossContext();
    // Without purchases the currency is "USD" and resolved from the start, so nobody has to wait
    // for a store's answer.
    if (GetInstance<ConfigManager>().Config().iapEnabled) {
      Bind<IStoreCurrencyResolver>().To<StoreCurrencyResolver>().CrossContext();
    } else {
      Bind<IStoreCurrencyResolver>().To<AlwaysUsdStoreCurrencyResolver>().CrossContext();
    }

    Bind<RewardsApiController>().ToSelf();
    Bind<RewardsManager>().ToSelf().CrossContext();
  }
  // Created at once, not at the first purchase: its constructor subscribes to the end of the
  // initial load, which resends stored receipts, and to payments that the store reports late.
  void OnInit() override { GetInstance<PurchaseFlowController>(); }
};

class PurchasePackageBindingModule final : public ContextBindingModule {
  void OnBind() override { Bind<ElementPurchasePackageDecorator>().ToSelf(); }
  void OnInit() override {
    // The binding alone creates nothing; the decorator exists only for elements with
    // `purchasePackageDecorations`.
    if (GetInstance<ISource<ui::ElementConfig>>().Get().purchasePackageDecorations)
      GetInstance<ElementPurchasePackageDecorator>();
  }
};

}  // namespace

void AddCommerce(FeatureRegistry& features) {
  features.AddRootModule<CommerceBindings>();
  features.Table<config::KnownNames>().Add("InAppPurchase action", {"Buy"});
  features.Table<sequencer::EventNames>().Add({"SuccessfullyPurchased"});
  features.AddLoadable<PurchasePackageStore>();
  features.AddComponent<MockPaymentDialog>("MockPaymentDialog");
  features.Table<ui::ContextModules>().AddToElements<PurchasePackageBindingModule>();
  features.Table<config::DocumentTypes>().Add<PurchasePricingPackagesConfig>("PurchasePricingPackages");
}

}  // namespace velkor::commerce
