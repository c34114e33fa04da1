/*
 * Connects offers and the purchase bonus to the rest of the game through bindings and three
 * signals. Low funds lead to OfferChips, the startup reply fills in the bonus state quietly, and a
 * completed purchase starts CoFollowPurchase, which deals with the bonus before it asks for an
 * offer. The listeners are held in subscriptions_ until OnRemove clears them.
 */
#include "meta/offers/offers_feature.h"

#include "commerce/purchases/purchase_flow_controller.h"
#include "config/document_types.h"
#include "framework/context.h"
#include "framework/feature_registry.h"
#include "meta/offers/purchase_bonus_controller.h"
#include "meta/offers/triggered_offer_controller.h"
#include "network/controllers/startup_reply_steps.h"
#include "network/models/startup_response.h"
#include "player/player_progress_manager.h"
#include "sequencer/playback/event_names.h"
#include "ui/hud/i_main_view.h"

namespace velkor::meta {

namespace {

constexpr double kSecondsToSeePurchase = 3;  // reach the meters

using OffersFeatureServices = Uses<ui::IMainView, PurchaseBonusController, TriggeredOfferController>;

/// The action id is the trigger type.
class TriggeredOfferSystem final : public sequencer::IActionResponder {
 public:
  INJECT(TriggeredOfferSystem(TriggeredOfferController& offers)) : offers_(offers) {}

  TaskHandle StartAction(const sequencer::EventAction& action) override {
    // An action whose id is the configured low funds or high roller trigger ends up in OfferChips,
    // just as the signal does.
    return offers_.ProcessTriggeredOfferLogic(action.actionId, action.isUnasked);
  }

 private:
  TriggeredOfferController& offers_;
};

// Takes its arguments by value, because it goes on after the signal's handler has returned, when
// the reply may be gone.
Task<> CoFollowPurchase(OffersFeatureServices services, Json bonus) {
  if (bonus) {
    auto state = Read<PurchaseBonusState>(bonus);
    // The meters are held only when the purchase has won a prize. The hold lasts to the end of
    // this block, through both the delay and the dialog.
    const Subscription meters = state.award ? services.Get<ui::IMainView>().HoldMeters() : Subscription();
    co_await RealSeconds(kSecondsToSeePurchase);
    // Awaited so that the offer below doesn't come up while the bonus dialog is still open.
    co_await services.Get<PurchaseBonusController>().UpdatePurchaseBonusState(std::move(state), false);
  }
  auto& offers = services.Get<TriggeredOfferController>();
  // Runs without a bonus too. If the config has no purchase id, the server isn't asked, but the
  // campaigns still hear of the purchase.
  offers.ProcessTriggeredOfferLogic(offers.TriggeredEventIds().purchase);
}

class OffersBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<SalesApiController>().ToSelf();
    Bind<TriggeredOfferController>().ToSelf().CrossContext();
    Bind<sequencer::IActionResponder>()
        .To<TriggeredOfferSystem>()
        .ToName(sequencer::EventActionSystem::TriggeredOffer)
        .CrossContext();
    Bind<PurchaseBonusApiController>().ToSelf();
    Bind<PurchaseBonusController>().ToSelf().CrossContext();
  }

  void OnInit() override {
    subscriptions_ += GetInstance<player::PlayerProgressManager>().LowFundsSignal().AddListener(
        [this](bool canReduceBet) { GetInstance<TriggeredOfferController>().OfferChips(canReduceBet); });
    subscriptions_ += GetInstance<network::StartupReplySteps>().purchaseBonus.AddListener(
        [this](const network::StartUpResponse& reply) {
          const Json& state = reply.purchaseBonusState;
          // A reply without a bonus installs an empty state, which replaces whatever was there.
          // Being quiet, it opens no dialog during startup.
          GetInstance<PurchaseBonusController>().UpdatePurchaseBonusState(
              state ? Read<PurchaseBonusState>(state) : PurchaseBonusState(), true);
        });
    subscriptions_ += GetInstance<commerce::PurchaseFlowController>().PurchaseCompletedSignal().AddListener(
        [this](const commerce::PurchaseResponse& reply) {
          GetContext().Runner().Start(CoFollowPurchase(GetContext(), reply.purchaseBonus));
        });
  }

  void OnRemove() override { subscriptions_.Clear(); }

  Subscriptions subscriptions_;
};

}  // namespace

void AddOffers(FeatureRegistry& features) {
  features.AddRootModule<OffersBindings>();
  // The names that TriggeredOfferController passes to TriggerEvent; the two places have to agree.
  features.Table<sequencer::EventNames>().Add({"SlotsLowFunds", "SlotsHighRoller", "PostPurchaseAwardDialogClosed"});
  features.AddLoadable<TriggeredOfferController>();
  features.Table<config::DocumentTypes>().Add<TriggeredEventsClientConfig>("TriggeredEventsClient");
}

}  // namespace velkor::meta
