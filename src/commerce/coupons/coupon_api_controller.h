#pragma once

#include "network/controllers/api_controller.h"
#include "network/models/common_response.h"

#include <functional>
#include <string>

namespace velkor::commerce {

/// The values are the server's HTTP statuses.
enum class CouponErrorCode {
  SUCCESS = 0,
  ALREADY_USED = 461,
  NO_MORE_AVAILABLE = 462,
  CODE_EXPIRED = 463,
  CODE_INVALID = 464,
  LOCKED_OUT = 465,
  OTHER_FAILURE = 466,
};
ENUM_NAMES(CouponErrorCode, SUCCESS, ALREADY_USED, NO_MORE_AVAILABLE, CODE_EXPIRED, CODE_INVALID, LOCKED_OUT,
           OTHER_FAILURE)

struct CouponRedemption {
  network::NewBalances balances;
  std::string couponId;
};
void Describe(Fields& f, CouponRedemption& r);

class CouponApiController : public network::ApiController {
 public:
  static constexpr int kUnauthorized = 401;

  INJECT(CouponApiController(network::ApiDependencies& api)) : ApiController(api, api.endPoints.coupon) {}

  /// Failures are left to the caller, without dialogs or retries; all but a refused session, which is recovered as
  /// usual after `onUnauthorized` has run.
  network::ApiCall<CouponRedemption> Redeem(const std::string& couponCode, std::function<void()> onUnauthorized);
  /// Of a call that failed with this status, or with none.
  static CouponErrorCode ErrorCodeOf(int status);
};

}  // namespace velkor::commerce
