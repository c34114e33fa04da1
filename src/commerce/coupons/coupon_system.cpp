/*
 * Redeems coupon codes, from an action's id or from a dialog, and shows the outcome. A code that
 * passes `FrontendValidation` goes to `CoRedeem`, which asks the server, updates the balances and
 * ends in `ShowSuccess` or `ShowError`. An invalid code leads back to the input dialog, whose
 * button calls `RedeemCoupon` again, so the player can go round until the code is accepted or
 * refused for another reason. The HUD's meters are held from before the request until the award
 * dialog is done with them.
 */
#include "commerce/coupons/coupon_system.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/log/log.h"
#include "base/text/letter_case.h"
#include "commerce/coupons/mobile_coupon_dialog.h"
#include "framework/config_manager.h"
#include "player/balances_api_controller.h"
#include "player/player_progress_manager.h"
#include "sequencer/routing/event_action.h"
#include "ui/dialogs/alerts/waiting_alert_scope.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/hud/currency_awards_dialog.h"
#include "ui/hud/i_main_view.h"

namespace velkor::commerce {

using analytics::AWSBIEventDetails;
namespace BIEventsList = analytics::BIEventsList;

namespace {

// Gives text keys, not texts. `default` serves `OTHER_FAILURE`, and with it each status that
// `ErrorCodeOf` doesn't know, such as 500.
const char* MessageKey(CouponErrorCode errorCode) {
  switch (errorCode) {
    case CouponErrorCode::ALREADY_USED:
      return "DIALOG/COUPON_ERROR_ALREADY_USED";
    case CouponErrorCode::NO_MORE_AVAILABLE:
      return "DIALOG/COUPON_ERROR_NO_MORE";
    case CouponErrorCode::CODE_EXPIRED:
      return "DIALOG/COUPON_ERROR_EXPIRED";
    case CouponErrorCode::CODE_INVALID:
      return "DIALOG/COUPON_ERROR_INVALID";
    case CouponErrorCode::LOCKED_OUT:
      return "DIALOG/COUPON_ERROR_LOCKED";
    default:
      return "DIALOG/COUPON_ERROR_OTHER";
  }
}

AWSBIEventDetails DetailsOf(const std::string& couponCode) {
  AWSBIEventDetails details;
  details.couponCode = couponCode;
  return details;
}

}  // namespace

CouponSystem::CouponSystem(CoroutineRunner& runner, CouponApiController& api, network::CommonResponseProcessor& replies,
                           player::PlayerProgressManager& player, player::BalancesApiController& balances,
                           ui::ILegacyDialogFactory& dialogs, ui::IMainView& hud, EventManager& events,
                           analytics::IEventTracker& tracker, ConfigManager& config, Named<Logger, "COUPON"> log)
    : api_(api),
      replies_(replies),
      player_(player),
      balances_(balances),
      dialogs_(dialogs),
      hud_(hud),
      events_(events),
      tracker_(tracker),
      config_(config),
      log_(log),
      tasks_(runner) {}

// The returned handle is empty: the redemption runs in `tasks_`, and its outcome reaches the
// player through dialogs, not through the action.
TaskHandle CouponSystem::StartAction(const sequencer::EventAction& action) {
  if (action.actionId.empty()) {
    OpenCouponDialog(action.isUnasked);
  } else {
    RedeemCoupon(action.actionId);
  }
  return {};
}

// Letters are lowered only for the test; the code is sent as it was typed. "SAVE10" passes with 6
// characters, "SAVE1" is too short and "SAVE-10" fails at the hyphen. The length is in bytes,
// which equals characters for each code that passes, since other than ASCII is refused.
bool CouponSystem::FrontendValidation(std::string_view coupon) {
  const auto isAllowed = [](char c) { return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z'); };
  return coupon.size() >= kMinCouponLength && coupon.size() <= kMaxCouponLength &&
         std::ranges::all_of(coupon, isAllowed, [](char c) { return ToLower(c); });
}

// Only this overload logs that the dialog was opened. `ShowError` calls the one with a `Prompt`,
// so a retry isn't counted as a new opening.
void CouponSystem::OpenCouponDialog(bool isUnasked) {
  tracker_.LogEvent(BIEventsList::OpenCouponDialog, {});
  OpenCouponDialog({.title = "DIALOG/COUPON_PROMPT_TITLE",
                    .message = "DIALOG/COUPON_PROMPT_TEXT",
                    .okText = "DIALOG/COUPON_PROMPT_BUTTON",
                    .seededCode = "DIALOG/COUPON_PROMPT_CODE",
                    .seededCodeIsKey = true,
                    .allowSubmit = true,
                    .isUnasked = isUnasked});
}

// The callback keeps its own copy of the prompt, because the dialog may wait in the queue long
// after this call has returned.
void CouponSystem::OpenCouponDialog(Prompt prompt) {
  dialogs_.ShowDialogInAssetBundle(
      {ui::DialogPriority::SETTINGS, prompt.isUnasked}, ui::MainDialogBundle(config_.Config()), "CouponInputDialog",
      [this, prompt](ui::Dialog& dialog) {
        dialog.SetTitle(true, prompt.title);
        dialog.SetMessage(true, prompt.message);
        dialog.SetOkText(true, prompt.okText);
        auto* input = dialog.GetComponent<MobileCouponDialog>();
        if (!input) return;
        // Without a retry the field gives way to the failure image, and no redeeming callback is
        // set, so the button can't send the code again.
        if (!prompt.allowSubmit) return input->HideCode();
        input->SetCode(prompt.seededCodeIsKey, prompt.seededCode);
        // Reads the field when the button is pressed, so a corrected code is sent and not the
        // seeded one.
        input->SetOkCallback([this, input](ui::Dialog&) { RedeemCoupon(input->GetCode()); });
      });
}

void CouponSystem::RedeemCoupon(const std::string& couponCode) {
  // Spares the server a request that it would refuse. The player sees the same dialog as for its
  // `CODE_INVALID`, with the code ready to be corrected.
  if (FrontendValidation(couponCode)) {
    tasks_.Start(CoRedeem(couponCode));
  } else {
    log_.Error("Invalid coupon code pattern!");
    ShowError(CouponErrorCode::CODE_INVALID, couponCode);
  }
  tracker_.LogEvent(BIEventsList::RedeemCouponStart, DetailsOf(couponCode));
}

Task<> CouponSystem::CoRedeem(std::string couponCode) {
  // Taken before the request, so the award can't show in the meters early. It moves on to
  // `ShowSuccess`; after a failure it ends with this coroutine.
  Subscription meterHold = hud_.HoldMeters();
  // Shared with the callback below, which may hide the alert while this coroutine is still waiting
  // for the reply.
  const auto alert = std::make_shared<ui::WaitingAlertScope>(events_);
  alert->Show("ALERT/COUPON_WAITING");
  // Tells whether other balances arrive during the request. If the version is 7 here and 8 after
  // the reply, newer balances are in place already, and those of the reply must not overwrite
  // them.
  const uint32_t balancesVersion = replies_.BalancesVersion();
  // Recovering the session may need a dialog, which the alert would cover.
  const auto reply = co_await api_.Redeem(couponCode, [alert] { alert->Hide(); });
  if (reply) {
    if (balancesVersion == replies_.BalancesVersion()) player_.UpdateBalances(reply->balances);
    replies_.NoteBalances(balancesVersion);
  } else if (CouponApiController::ErrorCodeOf(reply.status) == CouponErrorCode::OTHER_FAILURE &&
             reply.status != CouponApiController::kUnauthorized) {
    // Reached for 466, for unlisted statuses such as 500, and for 0. A definite refusal such as
    // 463 has changed no balances and needs no check.
    balances_.Verify();  // the server may have redeemed it
  }

  // The alert has to be gone before a dialog with the outcome opens.
  co_await alert->CoHide();
  // After a 401 neither branch applies: the recovery of the session has its own dialogs, and the
  // code was not judged.
  if (reply) {
    ShowSuccess(couponCode, reply, std::move(meterHold));
  } else if (reply.status != CouponApiController::kUnauthorized) {
    ShowError(CouponApiController::ErrorCodeOf(reply.status), couponCode);
  }
}

/// The balances have the award already; the meters wait until its dialog has shown it, or has left the queue unseen.
void CouponSystem::ShowSuccess(const std::string& couponCode, const network::ApiReply<CouponRedemption>& redemption,
                               Subscription meterHold) {
  using enum network::DeltaCurrencyType;
  constexpr auto kReason = network::DeltaReason::Coupon;
  const network::Balances& balances = redemption->balances;
  // The callback outlives the reply, so it takes copies of the balances and the request time. The
  // hold is shared among copies of the callback and ends with the last of them, which also frees
  // the meters when the dialog is never shown.
  dialogs_.ShowDialogInAssetBundle(ui::DialogPriority::WARNING, ui::MainDialogBundle(config_.Config()),
                                   "CurrencyAwardsDialog",
                                   [balances, requestTime = redemption.requestTime,
                                    hold = std::make_shared<Subscription>(std::move(meterHold))](ui::Dialog& dialog) {
                                     if (auto* awards = dialog.GetComponent<ui::CurrencyAwardsDialog>())
                                       awards->SetBalances(balances, kReason, requestTime);
                                   });

  AWSBIEventDetails details = DetailsOf(couponCode);
  details.couponId = redemption->couponId;
  // Counts only what the coupon itself gave, since the deltas are asked for by `kReason`.
  details.chipsUp = balances.GetDeltaTotal(Credits, kReason);
  details.loyaltyUp = balances.GetDeltaTotal(Loyalty, kReason);
  details.premiumUp = balances.GetDeltaTotal(Premium, kReason);
  details.premiumSilverUp = balances.GetDeltaTotal(PremiumSilver, kReason);
  details.premiumGoldUp = balances.GetDeltaTotal(PremiumGold, kReason);
  details.chipBalanceChangeEvent = "cpn";
  tracker_.LogEvent(BIEventsList::RedeemCouponComplete, details);
}

void CouponSystem::ShowError(CouponErrorCode errorCode, const std::string& attemptedCode) {
  // Only a mistyped code can be cured by editing it. For an expired or used one the dialog keeps
  // just the message and a button to dismiss it.
  const bool canRetry = errorCode == CouponErrorCode::CODE_INVALID;
  OpenCouponDialog({.title = "DIALOG/COUPON_ERROR_TITLE",
                    .message = MessageKey(errorCode),
                    .okText = canRetry ? "DIALOG/COUPON_ERROR_RETRY_BTN" : "DIALOG/COUPON_ERROR_DISMISS_BTN",
                    .seededCode = attemptedCode,
                    .seededCodeIsKey = false,
                    .allowSubmit = canRetry});

  AWSBIEventDetails details = DetailsOf(attemptedCode);
  details.couponErrorCode = EnumName(errorCode);
  tracker_.LogEvent(BIEventsList::RedeemCouponFailed, details);
}

}  // namespace velkor::commerce
