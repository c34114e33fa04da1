/*
 * Runs rewarded videos and the offer wall through the ad service and shows the player the outcome.
 * The service reports by signals: `OnAdEvent` turns its events into the state `video_`, and the
 * coroutine that shows a video waits for that state to change. `Init` must have succeeded before
 * anything is loaded or shown; until then, requests end in the dialog that says there are no ads.
 * Rewards arrive by a signal of their own, apart from the video's course.
 */
#include "social/ads/adiscope_sdk_controller.h"

#include "base/log/log.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "player/balances_api_controller.h"
#include "social/time_limit.h"
#include "ui/dialogs/alerts/waiting_alert_scope.h"
#include "ui/dialogs/dialog.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/hud/currency_fly.h"
#include "ui/hud/i_main_view.h"
#include "ui/sound/sound_manager.h"

namespace velkor::social {

AdiscopeSdkController::AdiscopeSdkController(IAdService& ads, const AdiscopeSettings& settings, Dependencies services,
                                             CoroutineRunner& runner, Named<Logger, "ADVERTISING"> log)
    : ads_(ads), settings_(settings), services_(services), runner_(runner), log_(log), tasks_(runner) {
  subscriptions_ += ads.events.AddListener([this](AdEvent event) { OnAdEvent(event); });
  subscriptions_ += ads.rewarded.AddListener([this](const Decimal& amount) { ShowRewardDialog(amount); });
}

void AdiscopeSdkController::Init() {
  // Reset first, so that a repeated start that fails doesn't leave the flag from an earlier
  // success.
  isInitialized_ = false;
  try {
    ads_.Initialize(settings_.mediaId, settings_.mediaSecret);
    ads_.SetUserId(services_.Get<PlayerPrefs>().GetString(PlayerPrefsKey::user_qvaid));
    // Set only after both calls went through; a refused user id also counts as a failed start.
    isInitialized_ = true;
  } catch (const std::exception& error) {
    log_.Error(error, "The ad service can't be started:");
  }
}

bool AdiscopeSdkController::IsRewardedVideoAdLoaded() const {
  return isInitialized_ && ads_.IsVideoLoaded(settings_.rewardedVideoUnitId);
}

TaskHandle AdiscopeSdkController::PreloadRewardedVideoAd() {
  // Doesn't set `video_`, so a failed preload is logged but shows no dialog to the player.
  if (isInitialized_ && !IsRewardedVideoAdLoaded()) LoadVideo();
  return {};
}

void AdiscopeSdkController::LoadVideo() {
  log_.Debug("_rewardedVideoAd Load");
  ads_.LoadVideo(settings_.rewardedVideoUnitId);
}

TaskHandle AdiscopeSdkController::ShowRewardedVideoAd() {
  // Two checks are needed, because the coroutine already ends when the video starts. While it
  // runs, further calls get the same handle; while the video plays, they get the finished one.
  if (!showing_.IsRunning() && video_ != Video::Playing) showing_ = tasks_.Start(CoShowVideo());
  return showing_;
}

Task<> AdiscopeSdkController::CoShowVideo() {
  ui::WaitingAlertScope alert(services_.Get<EventManager>());
  // One limit for both waits: the time spent on loading is no longer available for the start.
  const TimeLimit limit(runner_, kSdkCallSeconds);
  if (isInitialized_ && !IsRewardedVideoAdLoaded()) {
    co_await alert.CoShow("ALERT/NETWORK_WAITING");
    // Set before the call, so that a failure reported during it is not missed: `OnAdEvent` heeds a
    // failed load only in this state.
    video_ = Video::Loading;
    LoadVideo();
    co_await Until([&] { return IsRewardedVideoAdLoaded() || video_ == Video::Failed || limit.HasPassed(); });
  }
  // Reached with no video when loading failed, the time ran out or the service was never started.
  if (!IsRewardedVideoAdLoaded()) co_return ShowNoVideoDialog();
  log_.Debug("_rewardedVideoAd Show");
  // Also set before the call, as an event raised within `ShowVideo` would otherwise be overwritten
  // and the wait below would miss it.
  video_ = Video::Starting;
  ads_.ShowVideo();
  // Waits for the start, not for the end of the video; `VideoClosed` is handled by `OnAdEvent`
  // alone.
  co_await Until([&] { return video_ != Video::Starting || limit.HasPassed(); });
  if (video_ == Video::Failed) ShowNoVideoDialog();
}

TaskHandle AdiscopeSdkController::ShowOfferWall() {
  if (!isInitialized_) {
    ShowNoVideoDialog();
  } else if (ads_.ShowOfferWall(settings_.offerWallUnitId)) {
    log_.Debug("_offerWallAd Show");
  } else {
    // The service returns false when an offer wall is showing already, so this is no error and
    // needs no dialog.
    log_.Info("ShowOfferWall is duplicated.");
  }
  return {};
}

void AdiscopeSdkController::OnAdEvent(AdEvent event) {
  using enum AdEvent;
  const bool isFailure = event == VideoFailedToLoad || event == VideoFailedToShow || event == OfferWallFailedToShow;
  (isFailure ? log_.Error : log_.Info)(EnumName(event));
  if (event == VideoOpened) {
    // Ends the second wait in `CoShowVideo` and blocks another start until `VideoClosed` resets
    // the state.
    video_ = Video::Playing;
    services_.Get<ui::SoundManager>().PauseMusic();
  }
  if (event == VideoClosed) {
    video_ = Video::None;
    services_.Get<ui::SoundManager>().ResumeMusic();
  }
  // The game server may have credited a reward of which the network's reply was lost.
  if (event == VideoClosed || event == OfferWallClosed) services_.Get<player::BalancesApiController>().Verify();
  // A failed load counts only while the player waits for it; one from a preload leaves the state
  // alone.
  if (event == VideoFailedToShow || (event == VideoFailedToLoad && video_ == Video::Loading)) video_ = Video::Failed;
}

void AdiscopeSdkController::ShowRewardDialog(const Decimal& amount) {
  ui::GenericDialog dialog;
  dialog.title = "DIALOG/STORE_CHIPS_UPDATING_TITLE";
  dialog.message = "DIALOG/STORE_CHIPS_UPDATING_CONTENT";
  dialog.messageParams = {amount};
  dialog.ok = "DIALOG/STORE_CHIPS_UPDATING_BUTTON";
  dialog.hideCloseButton = true;
  dialog.shown = [this, amount](ui::Dialog& shown) {
    shown.SetAllowCloseByEscapeKey(true);
    // The position is taken while the dialog is shown and kept by value, so the chips can fly from
    // there after it has been dismissed.
    shown.SetDismissedCallback([this, amount, place = shown.Object().Position()] {
      services_.Get<ui::CurrencyFly>().Fly(network::MetaCurrencyTypes::Chips, amount, place);
      services_.Get<player::BalancesApiController>().Verify();  // the server may hear of the reward later than the game
    });
  };
  services_.Get<ui::ILegacyDialogFactory>().ShowDialog(ui::DialogPriority::DEFAULT, dialog);
}

void AdiscopeSdkController::ShowNoVideoDialog() {
  ui::GenericDialog dialog;
  dialog.title = "DIALOG/NO_ADS_TITLE";
  dialog.message = "DIALOG/NO_ADS_CONTENT";
  dialog.ok = "META/UI_OK_BUTTON";
  services_.Get<ui::ILegacyDialogFactory>().ShowDialog(ui::DialogPriority::WARNING, dialog);
}

}  // namespace velkor::social
