#pragma once

#include "base/async/signal.h"
#include "base/reflect/inject.h"

#include <cstdint>
#include <functional>
#include <string>

namespace velkor {

namespace network {
struct Balances;
struct LoyaltyAccumulator;
enum class MetaCurrencyTypes : int32_t;
}  // namespace network
namespace sequencer {
class EventAction;
struct TransitionData;
}  // namespace sequencer
namespace ui {
class Alert;
class AlertBase;
class ISubViewController;
}  // namespace ui

/// Application-wide notifications and requests between services that don't know each other. One for the whole program;
/// it stays through restarts, and so do its listeners.
class EventManager {
 public:
  INJECT(EventManager(CoroutineRunner& runner));

  // Starting and restarting. The first four are requests: whoever dispatches them can wait for the listeners' tasks.
  CoroutineSignal<std::function<TaskHandle()> /*load*/> restartAppWithLoadAndStartup;
  CoroutineSignal<> restartAppWithStartup;
  CoroutineSignal<> restartAppNoStartup;
  CoroutineSignal<> refreshedManifest;
  Signal<> initialLoadCompleteSignal;  // again after each restart
  Signal<> assetManifestUpdatedSignal;
  Signal<> playerProgressUpdatedSignal;
  Signal<> resetPlayerStateSignal;
  Signal<> resetQuestStateSignal;
  Signal<> resetSagaStateSignal;
  Signal<> fatalFailureSignal;

  // The network and the account. The first is a request.
  CoroutineSignal<> multipleDeviceActivitySignal;  // the listener's task shows the dialog
  Signal<> accountResetSignal;                     // the server asked for it
  Signal<> networkRequestStartSignal;
  Signal<> networkRequestCompleteSignal;
  Signal<> networkRestoredSignal;
  Signal<> networkSessionExtendedSignal;
  Signal<> serverMaintenanceSignal;
  Signal<> upgradeRequiredSignal;

  // Alerts.
  Signal<ui::Alert&> alertOpenedSignal;
  Signal<ui::Alert&> alertClosedSignal;
  Signal<bool /*blocking*/, std::string /*message*/, std::function<void(ui::AlertBase&)> /*ready*/, bool /*pauseGame*/>
      showWaitingAlertSignal;
  Signal<std::function<void()> /*dismissed*/> hideWaitingAlertSignal;

  // Sub-views.
  Signal<> subViewLoadSignal;
  Signal<ui::ISubViewController&> subViewLoadedSignal;
  Signal<ui::ISubViewController&> subViewOpenedSignal;
  Signal<const sequencer::EventAction&, const sequencer::TransitionData&> transitionSignal;
  Signal<> transitionToPreviousSignal;
  Signal<> webViewCloseSignal;

  // The meters of the HUD are to show the balance or level.
  Signal<network::MetaCurrencyTypes, bool /*rollUp*/, bool /*playSound*/> updateCurrencyDisplaySignal;
  Signal<> updateVipDisplaySignal;
  Signal<> loyaltyDooberFlyCompleteSignal;

  // The player's progress.
  Signal<int /*level*/, const network::Balances&> levelUpSignal;
  Signal<int /*level*/> updatedUserLevelSignal;
  Signal<int /*level*/> pendingLevelUnlock;
  Signal<> unlockedGameSignal;
  Signal<> tutorialCompleteSignal;
  Signal<const network::LoyaltyAccumulator*, bool /*loyaltyAvailable*/> loyaltyAccumulatorSignal;  // null: unknown

  // Slots.
  Signal<> wagerStartSignal;
  Signal<> reduceBetSignal;  // the slot is to lower its bet

  // Data that arrived or changed.
  Signal<> rewardsViewDataReadySignal;
  Signal<> walletViewDataReadySignal;
  Signal<> pellaqAwardsAvailableChanged;
  Signal<> purchaseBonusDataUpdated;
  Signal<int /*count*/> inboxMessageCountUpdated;
  Signal<std::string /*playerId*/> sagaProfileShowedSignal;
};

}  // namespace velkor
