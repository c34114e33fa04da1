/*
 * Applies the server's start-up reply to the client. ProcessStartupInfo starts CoProcess as a
 * task, which parses the JSON and then passes one shared state through a fixed sequence: server
 * time, bonuses, player, analytics, pools and quests, locale, and finally balances. Other code
 * hooks in through the signals of StartupReplySteps, of which `applied` tells that the whole reply
 * has been taken in. isFirst_ stays true until a reply gets that far, and the app-load event is
 * sent only while it is.
 */
#include "startup/startup_response_processor.h"

#include "analytics/bi_event_facts.h"
#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/events/multi_step_timer.h"
#include "analytics/i_event_tracker.h"
#include "base/log/log.h"
#include "commerce/i_store_currency_resolver.h"
#include "config/localizer.h"
#include "framework/event_manager.h"
#include "framework/loading_progress.h"
#include "framework/prefs/player_prefs.h"
#include "framework/server_time.h"
#include "network/account/device_info_api_controller.h"
#include "network/controllers/common_response_processor.h"
#include "network/controllers/startup_reply_steps.h"
#include "network/i_startup_response_processor.h"
#include "network/models/startup_response.h"
#include "player/player_progress_manager.h"

namespace velkor::startup {

using network::StartUpResponse;

StartupResponseProcessor::StartupResponseProcessor(
    CoroutineRunner& runner, ServerTime& time, player::PlayerProgressManager& player, EventManager& events,
    analytics::IEventTracker& tracker, const analytics::BIEventFacts& facts, network::DeviceInfoApiController& device,
    config::Localizer& texts, const commerce::IStoreCurrencyResolver& currency, LoadingProgressModel& progress,
    PlayerPrefs& prefs, network::CommonResponseProcessor& common, network::StartupReplySteps& steps,
    Named<Logger, "STARTUP"> log)
    : time_(time),
      player_(player),
      events_(events),
      tracker_(tracker),
      facts_(facts),
      device_(device),
      texts_(texts),
      currency_(currency),
      progress_(progress),
      prefs_(prefs),
      common_(common),
      steps_(steps),
      log_(log),
      tasks_(runner) {}

// The task belongs to tasks_, and the reply is moved into the coroutine, which takes it by value
// so that it outlives this call.
TaskHandle StartupResponseProcessor::ProcessStartupInfo(std::string reply, DateTime requestTime) {
  return tasks_.Start(CoProcess(std::move(reply), requestTime));
}

Task<> StartupResponseProcessor::CoProcess(std::string reply, DateTime requestTime) {
  log_.Info("Processing startup");
  // Shared, because the pool and quest steps are awaited and take the pointer, while the others
  // take a reference for the length of the call.
  const auto state = std::make_shared<const StartUpResponse>(Read<StartUpResponse>(Json::Parse(reply)));
  // Checked before anything is changed, so a reply without it leaves the player as they were.
  if (!state->common) throw JsonError("the player's balances are missing", "Common");

  if (state->serverTime) time_.SetServerTime(*state->serverTime);
  steps_.hourlyBonus.Dispatch(*state);
  SetPunchCard(*state);
  SetPlayer(*state);
  steps_.purchaseBonus.Dispatch(*state);
  events_.playerProgressUpdatedSignal.Dispatch();
  tracker_.CompleteInitialization();
  if (isFirst_) ReportFirstReply();
  co_await steps_.progressivePools.Dispatch(state);
  co_await steps_.quests.Dispatch(state);

  if (state->sendDeviceInfo) device_.UploadDeviceInfo();
  SetLocale(*state);
  progress_.SetBootstrapLoadingProgressState(BootstrapProgressState::LoadingPlayerState, 0.5f);
  events_.assetManifestUpdatedSignal.Dispatch();
  prefs_.Save();
  // This reply tells all: a balance that it leaves out is 0. It may be another player's than the last one.
  if (state->common->balances) player_.UpdateBalances(network::Balances());
  // Comes after the reset to empty balances above, so the balances in the reply land on zeros. The
  // other way round they would be wiped.
  common_.Process(*state->common, requestTime);
  // StartupController can be waiting for this signal after an end of play, so it comes when
  // everything above is done.
  steps_.applied.Dispatch();
  isFirst_ = false;
}

void StartupResponseProcessor::SetPunchCard(const StartUpResponse& state) {
  steps_.punchCard.Dispatch(state);
  if (const auto& card = state.punchCard) {
    log_.Debug("Startup has PunchCard data : HasUnclaimedAward:{} IsAvailableToday:{}",
               card->hasUnclaimedAward ? "True" : "False", card->isAwardAvailableToday ? "True" : "False");
  } else {
    log_.Warn("Startup has no PunchCard data");
  }
  // Sent with or without a card, since a card that is gone is a change too.
  events_.pellaqAwardsAvailableChanged.Dispatch();
}

void StartupResponseProcessor::SetPlayer(const StartUpResponse& state) {
  player_.InitLevel(state.levelInfo, state.vipValue);
  player_.SetIpMatch({.country = state.countryCode,
                      .region = state.subdivisionName,
                      .city = state.cityCode,
                      .continent = state.continentCode});
  player_.SetMonetizer(state.isMonetizer);
}

void StartupResponseProcessor::ReportFirstReply() {
  analytics::AWSBIEventDetails details;
  details.loadTime = tracker_.Timer().GetTimeMiliseconds("AppLoad");
  facts_.AddDeviceInfo(details);
  tracker_.LogEvent(analytics::BIEventsList::AppLoadStart, details);
}

void StartupResponseProcessor::SetLocale(const StartUpResponse& state) {
  // The language comes from the client's own start-up locale, region and country from the reply,
  // and the currency from the store.
  const config::Locale locale = config::GetFinalLocale(texts_.GetStartupLocale().languageCode, state.regionCode,
                                                       state.countryCode, currency_.CurrencyISO());
  texts_.SetCurrentLanguageCode(locale.languageCode);
  texts_.SetCurrentRegionCode(locale.regionCode);
  log_.Info("LanguageCode={} RegionCode={}", texts_.CurrentLanguageCode(), texts_.CurrentRegionCode());
}

}  // namespace velkor::startup
