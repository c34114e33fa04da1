#pragma once

#include "base/async/task_loop.h"
#include "meta/forward.h"
#include "meta/menu/menu_alerts.h"
#include "meta/punch_cards/pellaq_api_controller.h"
#include "platform/platform_hooks.h"
#include "ui/dialogs/dialog_waits.h"

#include <functional>

namespace velkor::meta {

/// The daily punch cards: knows whether today's can be claimed, opens their dialog and claims.
class PellaqController final : public IDailyGift, public platform::IPunchCardReminders {
 public:
  using Dependencies = Uses<ui::DialogServices, ui::IDialogQueueManager, analytics::IEventTracker, ui::IMainView,
                            sequencer::PresetEventActionLoader>;

  INJECT(PellaqController(CoroutineRunner& runner, Dependencies services, PellaqApiController& api,
                          config::ConfigsMap& configs, EventManager& events, network::StartupReplySteps& startup,
                          Named<Logger, "LUNET"> log));

  /// Of the dialog that opened last.
  const PellaqClientConfig& Config() const { return config_; }
  /// The row of the dialog that opened last.
  const PellaqStateModelClient& CardsData() const { return cards_; }

  bool IsOffered() const override;
  bool IsAvailableToday() const override { return isAvailableToday_; }
  /// The server holds an award of an earlier day.
  bool HasUnclaimedAward() const { return hasUnclaimedAward_; }
  /// Called when a day has begun.
  void Prepare() override;
  /// The card of such a day can be claimed, and hasn't been shown.
  bool HasNewCard() const { return hasNewCard_ && isAvailableToday_; }

  /// True when a dialog is queued, or open already. The callback runs when it has closed, or can't open.
  bool TryShowPellaqDialog(bool forceOpen, std::function<void()> dialogClosedCallback = {}, bool isUnasked = false);
  bool IsShowing() const { return showing_.IsRunning(); }
  /// Does nothing while a claim is in flight. The callback runs after a successful one.
  void DoClaimAwards(std::function<void()> callback);
  void ClosePellaqDialog();

 private:
  Task<> CoShow(network::CallKind kind);
  Task<> CoOpen(network::CallKind kind, const bool& hasLeft);
  Task<bool> CoRecover();
  Task<bool> CoPrepare();
  Task<> CoRefresh();
  Task<> CoClaimAndReport(std::function<void()> callback);
  Task<bool> CoClaim(bool isRecovery);
  void SetState(const network::PunchCardsInfo& info);
  void LogOpen() const;
  void LogClaim(const ClaimAwardsInfo& claimed, bool isRecovery) const;

  Dependencies services_;
  PellaqApiController& api_;
  config::ConfigsMap& configs_;
  EventManager& events_;
  Logger& log_;
  PellaqClientConfig config_;
  PellaqStateModelClient cards_;
  bool isAvailableToday_ = false, hasUnclaimedAward_ = false, hasNewCard_ = false;
  std::function<void()> closedCallback_;
  TaskHandle showing_, claiming_, refreshing_;
  TaskScope tasks_;
  Subscription startup_;
};

}  // namespace velkor::meta
