#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"

#include <optional>
#include <set>
#include <string>

namespace velkor::slots {

/// Lets the player cut a spin short by pressing the spin button again.
class ISlamStopController {
 public:
  virtual ~ISlamStopController() = default;

  /// From now on every spin resets it.
  virtual void Init() = 0;
  virtual void TriggerSlamStop() = 0;
  /// The reel has begun to wait for its stop time.
  virtual void SetReelReadyToStop(int reelIndex) = 0;

  /// Whether a press would still have an effect.
  virtual bool IsSlamStopAvailable() const = 0;
  virtual bool IsSlamStopTriggered(int reelIndex) const = 0;
  virtual bool IsAnySlamStopTriggered() const = 0;
  virtual bool ShouldSkipAnticipation() const = 0;
  /// A text key or a text.
  virtual std::string GetSlamStopButtonText() const = 0;
};

/// One press stops all reels.
class AllAtOnceSlamStopController final : public ISlamStopController {
 public:
  INJECT(AllAtOnceSlamStopController(const Source<BasicSlotsConfig>& config, SharedSlotSignals& signals,
                                     sequencer::IEventExecutor& events))
      : config_(config), signals_(signals), events_(events) {}

  void Init() override;
  void TriggerSlamStop() override;
  void SetReelReadyToStop(int) override {}
  bool IsSlamStopAvailable() const override { return !slamStopped_; }
  bool IsSlamStopTriggered(int) const override { return slamStopped_; }
  bool IsAnySlamStopTriggered() const override { return slamStopped_; }
  bool ShouldSkipAnticipation() const override { return slamStopped_; }
  std::string GetSlamStopButtonText() const override;

 private:
  const Source<BasicSlotsConfig>& config_;
  SharedSlotSignals& signals_;
  sequencer::IEventExecutor& events_;
  bool slamStopped_ = false;
  Subscription spinStarted_;
};

/// Each press stops the reel that is waiting, and gives the next one its "SlamStopDelay" as extra time.
class OneByOneSlamStopController final : public ISlamStopController {
 public:
  INJECT(OneByOneSlamStopController(const Source<BasicSlotsConfig>& config, SharedSlotSignals& signals,
                                    SpinTimer& timer))
      : config_(config), signals_(signals), timer_(timer) {}

  void Init() override;
  void TriggerSlamStop() override;
  void SetReelReadyToStop(int reelIndex) override;
  bool IsSlamStopAvailable() const override { return !readyReel_ || !IsSlamStopTriggered(*readyReel_); }
  bool IsSlamStopTriggered(int reelIndex) const override { return stoppedReels_.contains(reelIndex); }
  bool IsAnySlamStopTriggered() const override { return wasPressedEarly_ || !stoppedReels_.empty(); }
  bool ShouldSkipAnticipation() const override { return !IsSlamStopAvailable(); }
  std::string GetSlamStopButtonText() const override;

 private:
  void Reset();
  void AddSlamStopDelay(int reelIndex);

  const Source<BasicSlotsConfig>& config_;
  SharedSlotSignals& signals_;
  SpinTimer& timer_;
  std::optional<int> readyReel_;
  std::set<int> stoppedReels_;
  bool wasPressedEarly_ = false;  // before any reel was ready
  Subscription spinStarted_;
};

}  // namespace velkor::slots
