/*
 * Declares the handler that turns the raw start-up reply into game state. Callers come through the
 * network interface with the reply text and the time of the request, and get a handle to the
 * running task. The longer work is declared as a coroutine beside plain steps that each read the
 * parsed response. The collaborators are held by reference, so they must outlive the processor.
 */
#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "commerce/i_store_currency_resolver.h"
#include "network/i_startup_response_processor.h"
#include "startup/forward.h"

#include <string>

namespace velkor::startup {

/// Applies the server's answer to the start-up request: who plays, where, in which language, and what they own.
/// Features get their share through `network::StartupReplySteps`.
class StartupResponseProcessor final : public network::IStartupResponseProcessor {
 public:
  INJECT(StartupResponseProcessor(CoroutineRunner& runner, ServerTime& time, player::PlayerProgressManager& player,
                                  EventManager& events, analytics::IEventTracker& tracker,
                                  const analytics::BIEventFacts& facts, network::DeviceInfoApiController& device,
                                  config::Localizer& texts, const commerce::IStoreCurrencyResolver& currency,
                                  LoadingProgressModel& progress, PlayerPrefs& prefs,
                                  network::CommonResponseProcessor& common, network::StartupReplySteps& steps,
                                  Named<Logger, "STARTUP"> log));

  TaskHandle ProcessStartupInfo(std::string reply, DateTime requestTime) override;

 private:
  // Takes the reply by value, so the coroutine frame holds its own text across suspensions.
  Task<> CoProcess(std::string reply, DateTime requestTime);
  // Like the other steps that return void, this cannot suspend, so it finishes before its caller
  // goes on.
  void SetPunchCard(const network::StartUpResponse& state);
  void SetPlayer(const network::StartUpResponse& state);
  void SetLocale(const network::StartUpResponse& state);
  void ReportFirstReply();

  ServerTime& time_;
  player::PlayerProgressManager& player_;
  EventManager& events_;
  analytics::IEventTracker& tracker_;
  const analytics::BIEventFacts& facts_;
  network::DeviceInfoApiController& device_;
  config::Localizer& texts_;
  const commerce::IStoreCurrencyResolver& currency_;
  LoadingProgressModel& progress_;
  PlayerPrefs& prefs_;
  network::CommonResponseProcessor& common_;
  network::StartupReplySteps& steps_;
  Logger& log_;
  // True for each new processor; as a member, it keeps its value between replies.
  bool isFirst_ = true;
  // Stays the last member, so it is destroyed first, while the other members still exist.
  TaskScope tasks_;
};

}  // namespace velkor::startup
