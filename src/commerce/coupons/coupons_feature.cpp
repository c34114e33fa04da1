/*
 * Registers coupon redemption: the API controller, the dialog component, and `CouponSystem` as the
 * responder to coupon actions.
 */
#include "commerce/coupons/coupons_feature.h"

#include "commerce/coupons/coupon_system.h"
#include "commerce/coupons/mobile_coupon_dialog.h"
#include "framework/feature_registry.h"
#include "sequencer/routing/event_action.h"

namespace velkor::commerce {
namespace {

class CouponBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<CouponApiController>().ToSelf();
    // Responders share one interface and are told apart by name; `InAppPurchase` is bound the same
    // way. Without this name, coupon actions would not find `CouponSystem`.
    Bind<sequencer::IActionResponder>().To<CouponSystem>().ToName(sequencer::EventActionSystem::Coupon).CrossContext();
  }
};

}  // namespace

void AddCoupons(FeatureRegistry& features) {
  features.AddRootModule<CouponBindings>();
  features.AddComponent<MobileCouponDialog>("MobileCouponDialog");
}

}  // namespace velkor::commerce
