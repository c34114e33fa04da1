#pragma once

#include "base/async/signal.h"
#include "base/decimal.h"
#include "base/reflect/enum_names.h"
#include "base/reflect/inject.h"
#include "games/forward.h"

namespace velkor::slots {

struct WinEventParams;

enum class SpinState {
  Init,
  WaitingForInput,
  WaitingForAutoSpin,
  WaitingForFreeSpin,
  Spinning,
  WinCelebration,
  PostWinCelebration,
  Exit,
  Pause,
};
ENUM_NAMES(SpinState, Init, WaitingForInput, WaitingForAutoSpin, WaitingForFreeSpin, Spinning, WinCelebration,
           PostWinCelebration, Exit, Pause)

/// The signals within one slot's context.
struct BasicSlotsSignals {
  // The player's input.
  Signal<> inputSpinSignal, inputAutoSpinsSignal, inputShowPayTableSignal, inputSwipeSignal;
  Signal<> popsicleOpenedSignal, popsicleClosedSignal;

  /// The model is being initialised: when the slot opens, and again when it resumes.
  Signal<> modelInitSignal;
  Signal<SpinState /*old*/, SpinState /*new*/> spinStateChangedSignal;
  Signal<bool /*old*/, bool /*new*/> idleChangedSignal;
  Signal<> trySpinFailSignal;

  /// A reply has become the latest spin, and the model's own caches are up to date.
  Signal<const LatestSlotsSpin&> slotsResponseReceivedSignal;
  /// A spin's or a tumble's result is about to be shown.
  Signal<> latestResultReadySignal;
};

/// The signals of whichever slot is open, for the whole application.
struct SharedSlotSignals {
  INJECT(SharedSlotSignals(CoroutineRunner& runner)) : winCelebrationSignal(runner) {}

  Signal<int /*previous*/, int /*new*/> betChangedSignal;  // bet indices
  Signal<> initiateSpinSignal;                             // the first step of a spin
  Signal<> spinStartedSignal;                              // its request is about to be sent
  Signal<> paidSpinsStartedSignal, paidSpinsEndedSignal;
  CoroutineSignal<const WinEventParams&> winCelebrationSignal;
};

}  // namespace velkor::slots
