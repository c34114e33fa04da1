#pragma once

#include "base/async/signal.h"
#include "base/log/log.h"
#include "base/reflect/enum_names.h"
#include "base/reflect/inject.h"
#include "ui/forward.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace velkor::ui {

/// In whose name the screen is locked. The log shows these names.
enum class LockerResponsible : uint8_t {
  DialogError,
  DialogQueue,
  Dialog,
  Alert,
  BonusGameTransition,
  RewardsView,
  RewardsWalletView,
  Transition,
  Purchase,
  DiceGame,
  GachaGame,
  SlotGame,
  SlotTutorial,
  Lobby,
  AlertManager,
  TriggeredOfferFlow,
  Bootstrapper,
};
ENUM_NAMES(LockerResponsible, DialogError, DialogQueue, Dialog, Alert, BonusGameTransition, RewardsView,
           RewardsWalletView, Transition, Purchase, DiceGame, GachaGame, SlotGame, SlotTutorial, Lobby, AlertManager,
           TriggeredOfferFlow, Bootstrapper)

/// Locks the screen's buttons while something runs that they would disturb. Buttons listen to the two signals and
/// disable themselves; dialogs and alerts ignore the lock.
class ViewLockerManager {
 public:
  INJECT(ViewLockerManager(Named<Logger, "VIEW"> log, GuiWidgetManager& widgets));

  /// The screen is locked until all locks have ended, whoever holds them:
  ///
  ///   Subscription lock = locker.Lock(LockerResponsible::Purchase);
  ///   co_await CoBuy();
  [[nodiscard]] Subscription Lock(LockerResponsible responsible);

  bool IsLocked() const { return isLocked_; }
  /// Who holds locks now, each once.
  std::vector<LockerResponsible> Holders() const;

  /// Dispatched when the first lock is taken; while the screen is locked, new listeners are called at once.
  ReadOnlySignal<>& LockViewSignal() { return lockViewSignal_; }
  /// Dispatched when the last lock has ended. From then on until the next lock, new listeners are called at once.
  ReadOnlySignal<>& UnlockViewSignal() { return unlockViewSignal_; }

  /// Like `LockViewSignal`, with the holders. From the first lock on, new listeners are called at once with true and
  /// the current holders, who may be none; `UnlockViewSignal` tells when the screen is free again.
  ReadOnlySignal<bool, std::vector<LockerResponsible>>& DetailedLockViewSignal() { return detailedLockViewSignal_; }

  /// Whether the press is to be swallowed: as long as widgets take no input at all. Locks don't matter here.
  bool OnAndroidBackButtonPressed() const;

 private:
  void Change(LockerResponsible responsible, int locks);
  void Publish();

  Logger& log_;
  GuiWidgetManager& widgets_;
  std::array<int, static_cast<size_t>(LockerResponsible::Bootstrapper) + 1> locks_{};
  bool isLocked_ = false;
  Signal<> lockViewSignal_, unlockViewSignal_;
  Signal<bool, std::vector<LockerResponsible>> detailedLockViewSignal_;
};

}  // namespace velkor::ui
