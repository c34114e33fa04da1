/*
 * Keeps track of the presses that cut a spin short, in two variants that both start afresh with
 * each spin. The first has a single flag for all reels and also fast-forwards the anticipation
 * events. The second remembers which reel is waiting and which were stopped, and shifts the reels'
 * times through the spin timer. Neither stops a reel itself: the code that waits for a reel's stop
 * time asks whether its stop was triggered.
 */
#include "games/slots/reels/stopping/slam_stop_controller.h"

#include "base/log/static_logger.h"
#include "games/slots/model/basic_slots_event.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/reels/stopping/spin_timer.h"
#include "sequencer/playback/event_executor.h"

#include <fmt/format.h>

namespace velkor::slots {

namespace {

std::string StopKeyOr(const BasicSlotsConfig& config, const char* fallback) {
  return config.spinButton && !config.spinButton->stopKey.empty() ? config.spinButton->stopKey : fallback;
}

}  // namespace

void AllAtOnceSlamStopController::Init() {
  slamStopped_ = false;
  spinStarted_ = signals_.spinStartedSignal.AddListener([this] { slamStopped_ = false; });
}

// The flag ends the waits for stop times, while the anticipation events are separate sequences
// that have to be fast-forwarded by name.
void AllAtOnceSlamStopController::TriggerSlamStop() {
  slamStopped_ = true;
  events_.FastForwardEvent(BasicSlotsEvent::SymbolAnticipate);
  events_.FastForwardEvent(BasicSlotsEvent::Anticipate);
  events_.FastForwardEvent(BasicSlotsEvent::PostAnticipate);
  events_.FastForwardEvent("JackpotAnticipate");
  events_.FastForwardEvent("JackpotPostAnticipate");
}

std::string AllAtOnceSlamStopController::GetSlamStopButtonText() const {
  return StopKeyOr(config_.Get(), "SLOT/SPIN_BUTTON_STOP");
}

void OneByOneSlamStopController::Init() {
  Reset();
  spinStarted_ = signals_.spinStartedSignal.AddListener([this] { Reset(); });
}

void OneByOneSlamStopController::Reset() {
  readyReel_.reset();
  stoppedReels_.clear();
  wasPressedEarly_ = false;
}

void OneByOneSlamStopController::AddSlamStopDelay(int reelIndex) {
  timer_.AddToReelStopTime(reelIndex, config_.Get().reels.at(reelIndex).slamStopDelay / 1000);
}

void OneByOneSlamStopController::SetReelReadyToStop(int reelIndex) {
  // Must run before `readyReel_` changes, because it asks whether the previous reel was stopped by
  // a press. If reel 1 was, reel 2 gets its own delay here, so 500 gives the player another 0.5 s
  // to press.
  if (!IsSlamStopAvailable()) AddSlamStopDelay(reelIndex);
  readyReel_ = reelIndex;
  QvLog::Log("Available for slam stop {}", reelIndex);
}

void OneByOneSlamStopController::TriggerSlamStop() {
  // No reel is waiting yet, so the press is spent on the minimum spin time. Setting that to 0 lets
  // the reels' times start counting down.
  if (!readyReel_) {
    AddSlamStopDelay(0);
    timer_.SetMinimumSpinTime(0);
    // The insertion succeeds only once per reel, so further presses on the same reel change
    // nothing.
    wasPressedEarly_ = true;
  } else if (stoppedReels_.insert(*readyReel_).second) {
    QvLog::Log("Slam stopped {}", *readyReel_);
  }
}

std::string OneByOneSlamStopController::GetSlamStopButtonText() const {
  if (!IsAnySlamStopTriggered()) return StopKeyOr(config_.Get(), "Activate\nSUPER\nSTOP");
  // Only an early press leads here, since reels are marked as stopped only once one is ready.
  if (!readyReel_) return "READY?";
  // Reels are counted from 1 for the player: index 0 with 0.25 s left reads "Reel #1" and "0.25".
  return fmt::format("Reel #{}\n{:.2f}", *readyReel_ + 1, timer_.GetReelStopTimeLeft(*readyReel_));
}

}  // namespace velkor::slots
