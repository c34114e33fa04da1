/*
 * Connects a game's jackpots with the sequencer, the HUD and analytics. Init hooks up the pool
 * counters and listens for wins, which CoNotify turns into notifications; the player's own win is
 * logged and celebrated on request. Event parameters are built in layers: the common set, then
 * what the bet qualifies for, then the pool. The document must be loaded before Init, and Outro
 * and CleanUp each end one of the two subscriptions made there.
 */
#include "games/jackpots/game/progressive_controller.h"

#include "analytics/bi_event_facts.h"
#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "engine/scene/game_object.h"
#include "engine/text/text.h"
#include "games/core/i_bet_model.h"
#include "games/jackpots/pools/progressive_pool_counter_view.h"
#include "games/jackpots/pools/progressives_meta_model.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_sequencer.h"
#include "sequencer/views/view_lookup.h"
#include "social/auth/social_sdk_controller.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/dialogs/interruptions.h"
#include "ui/hud/i_main_view.h"

namespace velkor::jackpots {

using enum ProgressivesEvent;

// Without a document nothing is subscribed, and the caller gets an empty handle.
TaskHandle ProgressiveController::Init() { return Config() ? tasks_.Start(CoInit()) : TaskHandle(); }

Task<> ProgressiveController::CoInit() {
  // The HUD's hiding announces the end of the game until CleanUpListener ends this subscription.
  hudHiding_ = services_.Get<ui::IMainView>().MainViewHide().AddListener([this] { Raise(JackpotPreOutro); });
  std::vector<std::string> ids;
  for (const PoolGameConfig& pool : Config()->progressivePools) {
    // Collected before the counter is looked up, so wins of a pool without a counter are still
    // reported.
    ids.push_back(pool.progressivePoolId);
    if (GameObject* counter = GetCounterGameObjectForPool(pool.progressivePoolId)) {
      counter->GetOrAddComponent<ProgressivePoolCounterView>().SetPool(
          meta_.GetProgressivePoolModel(pool.progressivePoolId));
    }
  }
  // Each win gets its own task, so a slow profile lookup for one doesn't hold up the next.
  wins_ = meta_.SetPoolListeners(std::move(ids), [this](const auto&... win) { tasks_.Start(CoNotify(win...)); });
  // Comes last, so counters and win news already work while the sequence plays.
  co_await PlayInitSequence();
}

/// Not through the context's libraries: the game's document may have an init sequence of the same name.
TaskHandle ProgressiveController::PlayInitSequence() {
  const sequencer::InitSettingConfig* setting = document_.FindInitSetting();
  // A setting is only found in a loaded document, so Config() isn't null when there is one.
  const auto* sequence = setting ? Config()->initSequences.Find(setting->initSequence) : nullptr;
  if (!sequence) return {};
  // The sequence is part of the document, so the document's shared pointer goes along with it.
  return services_.Get<sequencer::EventSequencer>().DoEvent(setting->initSequence, {document_.Get(), sequence},
                                                            CreateEventParams());
}

TaskHandle ProgressiveController::Outro() {
  // Ended first, so that a HUD hidden during the outro can't raise JackpotPreOutro after it.
  CleanUpListener();
  return Raise(JackpotOutro);
}

ProgressiveController::Params ProgressiveController::CreatePlainEventParams() const {
  return services_.Get<sequencer::ICommonEventParamsFactory>().CreateEventParams();
}

ProgressiveController::Params ProgressiveController::CreateEventParams() const {
  Params params = CreatePlainEventParams();
  const auto& bets = services_.Get<games::IBetModel>();
  // Without bet tiers, as when no bet applies, the bet and jackpot fields stay unset.
  if (bets.GetValidBetTiers().empty()) return params;
  // The model counts bets by index, while pools qualify by tier number, so both indices are
  // translated.
  params->currentBetTier = GetBettingTier(bets.CurrentBetIndex());
  params->previousBetTier = GetBettingTier(bets.PreviousBetIndex());
  params->isProgressiveOn = Config() && !Config()->GetActivePoolIds(params->currentBetTier).empty();
  params->isProgressiveMax = Config() && Config()->IsMaxTier(params->currentBetTier);
  return params;
}

ProgressiveController::Params ProgressiveController::WithPool(Params params, const std::string& poolId) const {
  params->progressivePoolId = poolId;
  params->isStandalonePool = meta_.IsStandalonePool(poolId);
  return params;
}

TaskHandle ProgressiveController::Raise(ProgressivesEvent event) const {
  // Also an empty handle when the game has no sequence for the event, so callers needn't ask
  // first.
  return Config() && events_.HasEvent(event) ? events_.DoEvent(event, CreateEventParams()) : TaskHandle();
}

int ProgressiveController::GetBettingTier(int betIndex) const {
  const auto tiers = services_.Get<games::IBetModel>().GetValidBetTiers();
  // With three tiers, indices 0 to 2 give their tier numbers, while -1 and 3 give 0.
  return betIndex >= 0 && betIndex < std::ssize(tiers) ? tiers[betIndex].bettingTier : 0;
}

GameObject* ProgressiveController::GetCounterGameObjectForPool(std::string_view poolId) const {
  // Tolerates a missing document, since this method is public and can be called before loading.
  const PoolGameConfig* pool = Config() ? Config()->FindPool(poolId) : nullptr;
  if (!pool || pool->counterGameObjectName.empty()) return nullptr;
  return services_.Get<sequencer::ViewLookup>().GetView(pool->counterGameObjectName);
}

GameObject* ProgressiveController::GetNotificationGameObjectForPool(std::string_view poolId) const {
  log_.Info("GetNotificationGameObjectForPool poolId = {}", poolId);
  // No null check is needed: this is reached only through the listener that CoInit sets up once a
  // document exists, and a reload replaces the document but never clears it.
  const PoolGameConfig* pool = Config()->FindPool(poolId);
  if (!pool) log_.Error("Please check! No pool config for poolId = {}", poolId);
  if (!pool || pool->notificationGameObjectName.empty()) return nullptr;
  return services_.Get<sequencer::ViewLookup>().GetView(pool->notificationGameObjectName);
}

// Everything is taken by value, because the lookup below can suspend long after the listener's
// call has returned.
Task<> ProgressiveController::CoNotify(std::string poolId, ProgressiveWinnerData winner, bool isCurrentPlayer) {
  const Params params = WithPool(CreateEventParams(), poolId);
  params->isAnonymous = winner.isAnonymous;
  // These names remain if there is no social service, no account id or no usable profile.
  params->firstName = winner.firstName;
  params->lastName = winner.lastName;
  params->winAmount = winner.winAmount.ToText();
  log_.Info("OnOtherPlayerWon: poolId = {}", poolId);
  if (auto* social = services_.TryGet<social::ISocialSdkController>(); social && !winner.facebookId.empty()) {
    const auto users = co_await social->CoGetUsers({winner.facebookId});
    // The provider answers "Unknown", without the game, for those whom it doesn't know.
    if (users && !users->empty() && users->front().appInstalled) {
      params->url = users->front().avatarUrl;
      params->name = users->front().name;
      params->firstName = users->front().firstName;
      params->lastName = users->front().lastName;
    }
  }

  // Looked up after the wait, so no pointer to a scene object is held across the suspension.
  const GameObject* notification = GetNotificationGameObjectForPool(poolId);
  // Leaving here or below means that neither the event nor the analytics entry happens.
  if (!notification) co_return log_.Warn("Probably missing NotificationGameObjectName in config file, please check!");
  const Text* text = notification->GetComponentInChildren<Text>(true);
  if (!text) co_return log_.Warn("No textmesh in notification object, please check! poolId = {}", poolId);
  // The sequence gets the text object by its full name, not as a pointer.
  params->notificationObj = services_.Get<sequencer::ViewLookup>().GetFullNameOfObject(text->Object());
  // Not awaited, so the viewing is logged as soon as the event has been started.
  events_.DoEvent(isCurrentPlayer ? JackpotCurrentPlayerWin : JackpotOtherPlayerWin, params);
  services_.Get<analytics::IEventTracker>().LogEvent(analytics::BIEventsList::ProgressiveViewedOtherWin,
                                                     DescribePool(poolId));
}

// The details common to both jackpot entries; LogWin adds the amounts to them.
analytics::AWSBIEventDetails ProgressiveController::DescribePool(const std::string& poolId) const {
  analytics::AWSBIEventDetails details;
  details.progressiveGameId = GetProgressiveGameId();
  details.progressivePoolsIds = std::vector{poolId};
  services_.Get<analytics::BIEventFacts>().AddConfigDetails(
      details, services_.Get<ISource<sequencer::EventAction>>().Get().actionId);
  return details;
}

void ProgressiveController::LogWin(const std::string& poolId, const Decimal& amount) const {
  analytics::AWSBIEventDetails details = DescribePool(poolId);
  details.chipsUp = amount;
  details.chipBalanceChangeEvent = "pgw";
  services_.Get<analytics::IEventTracker>().LogEvent(analytics::BIEventsList::ProgressiveWin, details);
}

Task<> ProgressiveController::CoCelebrate(std::string poolId, Decimal amount, std::optional<std::string> tier) const {
  // Taken before the wait and held to the end of the coroutine, so that lesser dialogs can't slip
  // in between the two events.
  const Subscription dialogsHeldBack =
      services_.Get<ui::IDialogQueueManager>().SuppressDialogsUnderPriority(ui::DialogsHeldBackBy::Spin);
  co_await services_.Get<ui::Interruptions>().CoWaitForFreeScreen();
  for (const ProgressivesEvent event : {JackpotCelebration, JackpotPostCelebration}) {
    // Built anew for each event, so nothing the first one writes to its parameters carries over to
    // the second.
    const Params params = WithPool(CreatePlainEventParams(), poolId);
    params->totalWinnings = amount;
    // Without a tier, the field keeps whatever the common parameters gave it.
    if (tier) params->winCelebrationTier = tier;
    co_await events_.DoEvent(event, params);
  }
}

}  // namespace velkor::jackpots
