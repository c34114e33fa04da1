#pragma once

#include "commerce/coupons/coupon_api_controller.h"
#include "commerce/forward.h"
#include "sequencer/routing/i_action_responder.h"

#include <cstddef>
#include <string>
#include <string_view>

namespace velkor::commerce {

/// Responds to actions of the system `Coupon`: redeems the code in the action's id, or asks the player for one. Shows
/// what the coupon gave, or why it was refused.
class CouponSystem final : public sequencer::IActionResponder {
 public:
  static constexpr size_t kMinCouponLength = 6, kMaxCouponLength = 12;

  INJECT(CouponSystem(CoroutineRunner& runner, CouponApiController& api, network::CommonResponseProcessor& replies,
                      player::PlayerProgressManager& player, player::BalancesApiController& balances,
                      ui::ILegacyDialogFactory& dialogs, ui::IMainView& hud, EventManager& events,
                      analytics::IEventTracker& tracker, ConfigManager& config, Named<Logger, "COUPON"> log));

  TaskHandle StartAction(const sequencer::EventAction& action) override;
  void OpenCouponDialog(bool isUnasked = false);
  void RedeemCoupon(const std::string& couponCode);
  /// Only ASCII letters and digits, and of an allowed length.
  static bool FrontendValidation(std::string_view coupon);

 private:
  struct Prompt {
    std::string title, message, okText;  // text keys
    std::string seededCode;              // shown while the field is empty
    bool seededCodeIsKey, allowSubmit;
    bool isUnasked = false;
  };

  void OpenCouponDialog(Prompt prompt);
  Task<> CoRedeem(std::string couponCode);
  void ShowSuccess(const std::string& couponCode, const network::ApiReply<CouponRedemption>& redemption,
                   Subscription meterHold);
  void ShowError(CouponErrorCode errorCode, const std::string& attemptedCode);

  CouponApiController& api_;
  network::CommonResponseProcessor& replies_;
  player::PlayerProgressManager& player_;
  player::BalancesApiController& balances_;
  ui::ILegacyDialogFactory& dialogs_;
  ui::IMainView& hud_;
  EventManager& events_;
  analytics::IEventTracker& tracker_;
  ConfigManager& config_;
  Logger& log_;
  TaskScope tasks_;
};

}  // namespace velkor::commerce
