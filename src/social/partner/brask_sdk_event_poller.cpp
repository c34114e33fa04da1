/*
 * Drives the partner's library: a background coroutine updates it and dispatches the queued
 * events, and CoPollUntil does the same in each frame for a caller that waits. The destructor
 * stops the polling before it shuts the library down.
 */
#include "social/partner/brask_sdk_event_poller.h"

#include "engine/device/device.h"
#include "social/partner/sdk/brask_sdk.h"
#include "social/time_limit.h"

namespace velkor::social {

BraskSdkEventPoller::BraskSdkEventPoller(BraskSdk& sdk, Device& device, CoroutineRunner& runner)
    : sdk_(sdk), runner_(runner), tasks_(runner) {
  lifeCycle_ += device.Resumed().AddListener([&sdk] { sdk.OnAppResume(); });
  lifeCycle_ += device.Paused().AddListener([&sdk] { sdk.OnAppPause(); });
  tasks_.Start(CoPoll());
}

BraskSdkEventPoller::~BraskSdkEventPoller() {
  tasks_.StopAll();
  sdk_.OnAppTerminate();
  sdk_.Term();
}

Task<> BraskSdkEventPoller::CoPoll() {
  for (;;) {
    Poll();
    co_await RealSeconds(0.1);  // also while an alert pauses the game
  }
}

void BraskSdkEventPoller::Poll() {
  sdk_.Update();
  while (const std::optional<BraskSdkEvent> event = sdk_.PollEvent()) events_.Dispatch(*event);
}

Task<bool> BraskSdkEventPoller::CoPollUntil(std::function<bool()> condition, double seconds) {
  // The condition is tested before the time, so one that holds already gives true without any
  // polling.
  for (const TimeLimit limit(runner_, seconds); !condition(); Poll()) {
    if (limit.HasPassed()) co_return false;
    co_await NextFrame();
  }
  co_return true;
}

}  // namespace velkor::social
