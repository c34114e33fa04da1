#pragma once

#include "base/async/signal.h"
#include "base/color.h"
#include "base/decimal.h"
#include "base/reflect/inject.h"
#include "engine/math.h"
#include "engine/scene/ref.h"
#include "games/forward.h"

#include <optional>
#include <string>
#include <vector>

/// Where optional features join a slot's life cycle and its spins. The machine knows none of them: a feature's binding
/// module rebinds its interface, whose default bodies are a slot without that feature, or listens to a signal.
namespace velkor::slots {

/// Moments that any number of features may share. The machine waits for the tasks of the first three.
class SlotHooks {
 public:
  INJECT(SlotHooks(CoroutineRunner& runner)) : buildSidebars(runner), reelsBuilt(runner), beforePaidSpin(runner) {}

  CoroutineSignal<> buildSidebars;   // after the accumulators and before the reels: further side bar items
  CoroutineSignal<> reelsBuilt;      // before the win display exists: views that lie on the reels
  CoroutineSignal<> beforePaidSpin;  // no free spins or bonus game are left: what leads away from the slot
  Signal<> controllerInitialized;
  Signal<> updateAccumulatedFreeSpin;  // at the end of a spin, and when free spins begin
  /// The analytics record of a spin or tumble is about to be logged; listeners add what they know.
  Signal<analytics::AWSBIEventDetails&> describeSpin;
  Signal<Decimal /*totalBet*/> spinLogged;  // not for tumbles
};

/// How the spin button looks while a jackpot can be won.
struct SpinButtonAnimation {
  Ref<GameObject> object;
  Vector3 offset;
  Color color;
};

/// The default bodies are a slot without jackpots, such as the offline one.
class IProgressiveSlotsController {
 public:
  virtual ~IProgressiveSlotsController() = default;

  virtual TaskHandle Init() { return {}; }
  virtual TaskHandle Intro() { return {}; }
  virtual TaskHandle PostSpinStart() { return {}; }
  /// Whether jackpot symbols make this reel anticipate.
  virtual bool ShouldAnticipate(int /*reelIndex*/) const { return false; }
  virtual TaskHandle Anticipate(int /*reelIndex*/, GameObject& /*reel*/) { return {}; }
  virtual void AnticipateInstantly(int /*reelIndex*/, GameObject& /*reel*/) {}
  virtual TaskHandle OnReelLanded(int /*reelIndex*/) { return {}; }
  /// Before the other celebrations of a spin.
  virtual TaskHandle Celebrate() { return {}; }
  virtual TaskHandle FreeSpinTransition(bool /*toFreeSpinMode*/) { return {}; }
  virtual void Pause() {}
  virtual void Resume() {}
  virtual TaskHandle Outro() { return {}; }
  virtual void CleanUp() {}

  /// At the current bet.
  virtual std::vector<std::string> GetActivePoolIds() const { return {}; }
  bool IsAnyProgressivePoolActive() const { return !GetActivePoolIds().empty(); }
  virtual Task<std::optional<SpinButtonAnimation>> CoGetButtonAnimation() { co_return std::nullopt; }
  /// The sounds that it sets replace those of the bet bar.
  virtual const PopsicleConfig* GetPopsicleSounds() const { return nullptr; }
  virtual std::optional<std::string> GetProgressiveGameId() const { return {}; }
};

/// The default bodies are a slot without quests.
class IQuestSlotsController {
 public:
  virtual ~IQuestSlotsController() = default;

  virtual TaskHandle Init() { return {}; }
  /// After the win celebration, or after a bonus game within the slot.
  virtual TaskHandle Celebrate(bool /*bonusGameFollows*/) { return {}; }
  virtual void CleanUp() {}
};

}  // namespace velkor::slots
