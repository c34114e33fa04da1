/*
 * Sends a coupon code to the server and turns the status of a failed call into a reason to show.
 * `Redeem` posts the code without a notice of its own, and the caller passes the failed reply's
 * status to `ErrorCodeOf`.
 */
#include "commerce/coupons/coupon_api_controller.h"

#include "base/reflect/fields.h"

namespace velkor::commerce {

void Describe(Fields& f, CouponRedemption& r) { f("Balances", r.balances)("CouponID", r.couponId); }

network::ApiCall<CouponRedemption> CouponApiController::Redeem(const std::string& couponCode,
                                                               std::function<void()> onUnauthorized) {
  const auto onFailure = [onUnauthorized = std::move(onUnauthorized)](const network::Transaction& failed) {
    // Runs before the session is recovered, so the caller can clear the screen for a login dialog.
    if (failed.reply.status == kUnauthorized) onUnauthorized();
    // Without an answer the coupon may be redeemed, and the next attempt tells.
    return failed.reply.status != kUnauthorized && failed.reply.status != 0;
  };
  return Send<CouponRedemption>(Interactive, Result,
                                network::Request::Post(GetPath(), Json::Object({{"CouponCode", couponCode}})),
                                {.onFailure = onFailure, .showsNotice = false});
}

// The enum's values are the statuses, so a range check is enough: 463 gives `CODE_EXPIRED`, while
// 500, 401 and 0 (no answer) give `OTHER_FAILURE`.
CouponErrorCode CouponApiController::ErrorCodeOf(int status) {
  const auto code = static_cast<CouponErrorCode>(status);
  return code >= CouponErrorCode::ALREADY_USED && code <= CouponErrorCode::OTHER_FAILURE
             ? code
             : CouponErrorCode::OTHER_FAILURE;
}

}  // namespace velkor::commerce
