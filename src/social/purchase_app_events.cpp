/*
 * Reports purchases to the social analytics tracker by listening to two signals of the purchase
 * flow, one for the start and one for the completion. Both reports carry the package id and the
 * player's level.
 */
#include "social/purchase_app_events.h"

#include "commerce/purchases/purchase_flow_controller.h"
#include "commerce/purchases/purchase_package_store.h"
#include "player/player_progress_manager.h"
#include "social/auth/social_analytics_tracker.h"

namespace velkor::social {

PurchaseAppEvents::PurchaseAppEvents(Dependencies services) {
  auto& flow = services.Get<commerce::PurchaseFlowController>();
  const auto& tracker = services.Get<SocialAnalyticsTracker>();
  // The level is read when an event happens, not when the listeners are set up.
  const auto describe = [&player = services.Get<player::PlayerProgressManager>()](const std::string& packageId) {
    return Json::Object({{"PurchasePackageId", packageId}, {"PlayerLevel", player.CurrentLevel()}});
  };
  subscriptions_ += flow.PurchaseStartedSignal().AddListener([&tracker, describe](const std::string& packageId) {
    tracker.LogAppEvent("p_30-pst IAPAttempt", describe(packageId));
  });
  subscriptions_ += flow.PurchaseCompletedSignal().AddListener(
      [&tracker, describe, services](const commerce::PurchaseResponse& purchase) {
        // The price is looked up by the pricing package, but the report names the purchase
        // package. Without a price, no purchase is reported.
        const auto price = services.Get<commerce::PurchasePackageStore>().GetPrice(purchase.pricingPackageId);
        if (price)
          tracker.LogPurchase(static_cast<float>(price->value.ToDouble()), price->currency,
                              describe(purchase.purchasePackageId));
      });
}

}  // namespace velkor::social
