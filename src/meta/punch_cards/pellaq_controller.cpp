/*
 * Runs the punch cards from the server's news to the claimed award. A request to show them starts
 * one task that first recovers an award of an earlier day, then fetches the preview, builds the
 * row and waits for the dialog to close. Startup, prepare, preview and claim replies meet in
 * SetState, whose flags decide what may open next. Claims from the dialog and from recovery share
 * CoClaim, so the flags are read again after it to tell why one failed.
 */
#include "meta/punch_cards/pellaq_controller.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/log/log.h"
#include "base/random.h"
#include "config/configs_map.h"
#include "framework/event_manager.h"
#include "network/controllers/startup_reply_steps.h"
#include "network/models/startup_response.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/dialogs/alerts/waiting_alert_scope.h"
#include "ui/dialogs/dialog_waits.h"
#include "ui/hud/i_main_view.h"

namespace velkor::meta {

using sequencer::EventActionPreset;

namespace {

// Counts the previews of one opening: with 3, a second and a third can follow only after a
// successful prepare, and then it ends without a dialog.
constexpr int kMostPreviews = 3;  // a server that asks to prepare again and again
constexpr double kSecondsBetweenRefreshes = 30;

}  // namespace

PellaqController::PellaqController(CoroutineRunner& runner, Dependencies services, PellaqApiController& api,
                                   config::ConfigsMap& configs, EventManager& events,
                                   network::StartupReplySteps& startup, Named<Logger, "LUNET"> log)
    : services_(services), api_(api), configs_(configs), events_(events), log_(log), tasks_(runner) {
  // A reply without punch cards still goes through SetState, so flags from an earlier reply don't
  // linger.
  startup_ = startup.punchCard.AddListener(
      [this](const network::StartUpResponse& reply) { SetState(reply.punchCard.value_or(network::PunchCardsInfo())); });
}

bool PellaqController::IsOffered() const {
  return services_.Get<sequencer::PresetEventActionLoader>().HasPreset(EventActionPreset::Pellaq);
}

void PellaqController::SetState(const network::PunchCardsInfo& info) {
  // Both flags change before the event is dispatched, so listeners read the new pair. It is
  // dispatched even if nothing has changed.
  isAvailableToday_ = info.isAwardAvailableToday;
  hasUnclaimedAward_ = info.hasUnclaimedAward;
  events_.pellaqAwardsAvailableChanged.Dispatch();
}

bool PellaqController::TryShowPellaqDialog(bool forceOpen, std::function<void()> dialogClosedCallback, bool isUnasked) {
  // Even a request that is refused below uses up the mark of a new card.
  hasNewCard_ = false;
  // forceOpen skips the check for something to claim, but not the one for the preset. On false the
  // callback is neither kept nor called.
  if (!IsOffered() || !(forceOpen || isAvailableToday_ || hasUnclaimedAward_ || IsShowing())) return false;
  closedCallback_ = std::move(dialogClosedCallback);
  // An unasked request joins the run in progress. One by the player joins only if a dialog is due,
  // and otherwise restarts the run as interactive, with its waiting alert.
  if (IsShowing() && (isUnasked || services_.Get<ui::IDialogQueueManager>().IsDialogDue())) return true;
  ClosePellaqDialog();  // what the game has begun by itself
  showing_.Stop();
  showing_ = tasks_.Start(CoShow(isUnasked ? network::CallKind::Background : network::CallKind::Interactive));
  return true;
}

// Owns hasLeft, which the listener writes and CoOpen reads by reference, so this frame has to
// outlive both.
Task<> PellaqController::CoShow(network::CallKind kind) {
  bool hasLeft = false;
  const Subscription leaving =
      services_.Get<ui::IMainView>().MainViewHide().AddListener([&hasLeft] { hasLeft = true; });
  // A failed recovery skips the opening, but the callback below still runs.
  if (!hasUnclaimedAward_ || co_await CoRecover()) co_await CoOpen(kind, hasLeft);
  // The member is emptied before the call, so a callback runs at most once.
  if (const auto callback = std::exchange(closedCallback_, {})) callback();
}

/// Answers whether today's card is still to be shown.
Task<bool> PellaqController::CoRecover() {
  ui::ShowMessage(services_, ui::DialogPriority::ERROR, "DIALOG/PUNCH_CARDS_RECOVERY_TITLE",
                  "DIALOG/PUNCH_CARDS_RECOVERY_CONTENT");
  co_await services_.Get<ui::IDialogQueueManager>().WaitForAllDialogsFinished();
  // The claim has reset the flags by now, whether it succeeded or was answered with
  // kAlreadyClaimed. Any other failure leaves hasUnclaimedAward_ set, so the next showing tries
  // the recovery again.
  if (co_await CoClaim(true)) {
    services_.Get<ui::IMainView>().UpdateMainViewHudItems();
    log_.Info("Punch Cards recovery claimed.");
  } else if (hasUnclaimedAward_) {  // or else another device has claimed it
    co_return false;
  }
  // The reset also cleared today's availability, so only a fresh prepare can tell whether a card
  // is left to show.
  co_return co_await CoPrepare() && isAvailableToday_;
}

Task<> PellaqController::CoOpen(network::CallKind kind, const bool& hasLeft) {
  // If the document can't be had, the config of the previous opening stays in use.
  if (const auto config = co_await configs_.GetYendraConfig<PellaqClientConfig>(config::ConfigKeys::PellaqClientMeta))
    config_ = *config;
  const auto& dialogs = services_.Get<ui::IDialogQueueManager>();
  for (int attempt = 0; attempt < kMostPreviews; ++attempt) {
    co_await Until([&dialogs] { return !dialogs.CurrentDialog(); });
    ui::WaitingAlertScope alert(events_);
    if (kind == network::CallKind::Interactive) alert.Show("ALERT/LOAD_AWARD");
    auto preview = co_await api_.Preview(kind);
    co_await alert.CoHide();
    if (!preview) co_return;
    // Only an unasked dialog is dropped when the player has left the main view. One that was asked
    // for still opens.
    if (hasLeft && kind == network::CallKind::Background) {  // the next lobby offers it
      hasNewCard_ = true;
      co_return;
    }
    if (preview->needPrepare) {
      log_.Info("Punch Cards NeedPrepare = true in preview.");
      // CoPrepare has just renewed isAvailableToday_. Without a card to claim there is no further
      // preview.
      if (co_await CoPrepare() && isAvailableToday_) continue;
      co_return;
    }

    Random random;
    cards_ = PellaqStateModelClient::FromServerData(std::move(*preview), config_.maxMissedDays, config_.fakeCardCount,
                                                    random);
    // Needs the new row for Today(), and LogOpen needs both the row and the flag, so these three
    // steps keep their order.
    SetState({.isAwardAvailableToday = !cards_.Today().claimed, .hasUnclaimedAward = false, .nextBonusAt = {}});
    LogOpen();
    sequencer::EventAction action =
        services_.Get<sequencer::PresetEventActionLoader>().GetActionFromPreset(EventActionPreset::Pellaq);
    // The name under which AddPunchCards registers the module with the decorator and its actions.
    action.bindingModules.emplace_back("pellaq");
    action.isUnasked = kind == network::CallKind::Background;
    const Subscription meters = services_.Get<ui::IMainView>().HoldMeters();
    co_await ui::CoShowDialog(services_, std::move(action));
    co_return;
  }
}

// The answer says only that the server replied, not that a card is available. A failure leaves the
// flags as they were.
Task<bool> PellaqController::CoPrepare() {
  const auto info = co_await api_.Prepare();
  if (info) SetState(*info);
  co_return bool(info);
}

void PellaqController::Prepare() {
  // Stopping the earlier loop keeps a single one asking the server.
  refreshing_.Stop();
  refreshing_ = tasks_.Start(CoRefresh());
}

/// The card that is being shown is claimed first. A device that wakes up may still be without a network.
Task<> PellaqController::CoRefresh() {
  co_await Until([this] { return !IsShowing(); });
  while (!co_await CoPrepare()) co_await RealSeconds(kSecondsBetweenRefreshes);
  hasNewCard_ = isAvailableToday_;
}

void PellaqController::DoClaimAwards(std::function<void()> callback) {
  // A callback passed while a claim is in flight is dropped.
  if (!claiming_.IsRunning()) claiming_ = tasks_.Start(CoClaimAndReport(std::move(callback)));
}

Task<> PellaqController::CoClaimAndReport(std::function<void()> callback) {
  if (co_await CoClaim(false)) {
    if (callback) callback();
    log_.Info("Punch Cards normal claimed.");
  } else if (!isAvailableToday_) {
    // Reached when the card turned out to be claimed already. After other failures the flag is
    // still set and the dialog stays open for another try.
    ClosePellaqDialog();
  }
}

Task<bool> PellaqController::CoClaim(bool isRecovery) {
  ui::WaitingAlertScope alert(events_);
  alert.Show("ALERT/LOAD_AWARD");
  const auto reply = co_await api_.Claim();
  // Done before the alert is hidden, so callers that resume find the flags up to date. An already
  // claimed card resets them too, though the result is false.
  if (reply || reply.status == PellaqApiController::kAlreadyClaimed) SetState({});
  if (reply) LogClaim(reply->awards, isRecovery);
  co_await alert.CoHide();
  co_return bool(reply);
}

void PellaqController::ClosePellaqDialog() {
  auto& dialogs = services_.Get<ui::IDialogQueueManager>();
  const auto action =
      services_.Get<sequencer::PresetEventActionLoader>().GetActionFromPreset(EventActionPreset::Pellaq);
  // A more urgent dialog may have pushed it back into the queue.
  dialogs.RemoveQueuedDialog(action);
  // With the queued one removed, a match that remains is the dialog on screen, so a different
  // dialog isn't closed.
  if (dialogs.QueueContainsDialog(action, true)) dialogs.CloseCurrentDialog(true);
}

void PellaqController::LogOpen() const {
  auto& tracker = services_.Get<analytics::IEventTracker>();
  if (!isAvailableToday_) return tracker.LogEvent(analytics::BIEventsList::PellaqReopen);
  analytics::AWSBIEventDetails details;
  details.date = cards_.Today().date.ToIso();
  // Days strictly between the two cards of the row: today at 5 and the last claimed at 2 give 5 -
  // 2 - 1 = 2.
  details.missedDays = cards_.todayIndex - cards_.lastDayIndex - 1;
  tracker.LogEvent(analytics::BIEventsList::PellaqOpen, details);
}

void PellaqController::LogClaim(const ClaimAwardsInfo& claimed, bool isRecovery) const {
  using enum PellaqAwardType;
  std::vector<PellaqAward> awards = claimed.todayAwards;
  awards.insert(awards.end(), claimed.consecutiveDayAwards.begin(), claimed.consecutiveDayAwards.end());
  analytics::AWSBIEventDetails details;
  details.isRecovery = isRecovery;
  details.chipsUp = TotalOf(awards, Chips);
  details.premiumUp = TotalOf(awards, Premium);
  details.premiumSilverUp = TotalOf(awards, PremiumSilver);
  details.premiumGoldUp = TotalOf(awards, PremiumGold);
  details.boosters.emplace();
  for (const PellaqAward& award : awards) {
    // Fractions are cut off, so 2.7 is logged as 2.
    if (award.awardType == Consumable)
      details.boosters->push_back({award.consumableId, award.value.Truncate().ToInteger<int64_t>()});
  }
  details.date = claimed.todayAwardsDate;
  details.chipBalanceChangeEvent = "pc";
  services_.Get<analytics::IEventTracker>().LogEvent(analytics::BIEventsList::PellaqClaim, details);
}

}  // namespace velkor::meta
