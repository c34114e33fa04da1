/*
 * Takes a shroud from request to removal through a chain of coroutines: one waits for its turn,
 * one for a calm moment, one loads the template and builds the scene objects, and one fades, polls
 * and clears them. Two flags steer the chain: isActive_ keeps the current shroud going, and
 * isFullyClosed_ holds back the next. A press or a passed time limit doesn't end a shroud here. It
 * is reported to the owner, which can then call Deactivate; the polling loop sees that and goes on
 * to the clearing.
 */
#include "onboarding/tutorial/shroud_presenter.h"

#include "base/log/log.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "ui/dialogs/alerts/i_alert_manager.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/dialogs/interruptions.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/sound/sound_manager.h"
#include "ui/widgets/raycast_manager.h"

#include <limits>

namespace velkor::onboarding {
namespace {

constexpr float kNowhere = -std::numeric_limits<float>::infinity();

// Checked before the Shroud is built, since its constructor needs a parent, and again each frame,
// since the target can be destroyed, detached or hidden while it is shown.
bool CanBeShrouded(const Ref<GameObject>& target) {
  return target && target->Parent() && target->IsActiveInHierarchy();
}

}  // namespace

ShroudPresenter::ShroudPresenter(Dependencies services, Owner& owner)
    : services_(services),
      owner_(owner),
      clock_(services.Get<CoroutineRunner>().Loop().Clock()),
      log_(Logger::Get("TUTORIAL")) {}

// The config is held by reference across all waits, so the caller must keep it alive until the
// task ends. The data is moved into the coroutine itself.
Task<bool> ShroudPresenter::CoActivateShrouding(const TutorialConfig& config, ShroudData data, double delay) {
  co_await Until([this] { return !isScreenLoading_ && isFullyClosed_; });
  isActive_ = true;
  isFullyClosed_ = false;
  // Resets both flags however the coroutine ends, by exception too. It runs after OnShroudFailed,
  // so IsFullyClosed is still false during that call.
  const Subscription close([this] {
    isActive_ = false;
    isFullyClosed_ = true;
  });
  const bool wasShown = co_await CoWaitForCue(data.step, delay) && co_await CoTryShow(config, data);
  if (!wasShown) owner_.OnShroudFailed();
  co_return wasShown;
}

Task<bool> ShroudPresenter::CoTryShow(const TutorialConfig& config, const ShroudData& data) {
  // Kept for later shrouds. A load that gave null is tried again by the next one.
  if (!prefab_) {
    prefab_ = co_await services_.Get<config::IAssetBundleLoader>().GetAssetFromBundle<Template>(
        config.prefabs.tutorialShroud, {.bypassLoadQueue = true});
  }
  // The load may have taken several frames, so what CoWaitForCue found must be checked again.
  if (!prefab_ || !isActive_ || IsLeavingScreen()) co_return false;
  if (!CanBeShrouded(data.target)) {
    log_.Warn("tutorial shroud target was destroyed or is missing. aborting tutorial");
    co_return false;
  }
  try {
    Shroud shroud(*prefab_, data);
    co_await CoShow(shroud, data, config.sounds);
    co_return true;
  } catch (const std::exception& error) {
    log_.Error(error, "The tutorial shroud can't be shown:");
    co_return false;
  }
}

/// The delay begins anew when a spin or dialog comes first. Only a shroud that asks for a spin is out of date then.
Task<bool> ShroudPresenter::CoWaitForCue(const TutorialEventMappingConfig& step, double delay) {
  const auto& interruptions = services_.Get<ui::Interruptions>();
  // With a delay of 2, a wait begun at 10 is due at 12. If a dialog blocks it from 11 to 15, due
  // moves along each frame and ends near 17.
  for (double due = clock_.RealTime() + delay; !IsLeavingScreen(); co_await NextFrame()) {
    const bool mayShow = step.allowShroudInLunetDialog || interruptions.IsPause();
    // A deactivation during the wait counts when the shroud may show, or when it points at the
    // spin button. Otherwise the next line revives it, and it waits for the dialog to go.
    if (!isActive_ && (mayShow || step.targetId == "SpinButton")) co_return false;
    isActive_ = true;
    if (!mayShow) due = clock_.RealTime() + delay;
    if (mayShow && clock_.RealTime() >= due) co_return true;
  }
  co_return false;
}

Task<> ShroudPresenter::CoShow(Shroud& shroud, const ShroudData& data, const TutorialSoundConfig& sounds) {
  const TutorialEventMappingConfig& step = data.step;
  const bool isModal = step.alpha > 0;
  const auto& dialogs = services_.Get<ui::IDialogQueueManager>();
  Subscriptions whileOpen;
  if (isModal) {
    auto& interruptions = services_.Get<ui::Interruptions>();
    whileOpen = interruptions.Open();
    whileOpen += interruptions.ClosingSignal().AddListener([this] { owner_.OnShroudDismissed(); });
  }
  // Declared outside the condition so that the limit lasts through the fade and the loop, until
  // End below.
  Subscription touches;
  // One that locks the interface ends with a spin.
  if (!step.maskTargets.empty() && !step.lockInterface)
    touches = services_.Get<ui::RaycastManager>().PushRayLimit(kNowhere);
  Play(sounds.starFlourish);
  if (step.lockInterface) owner_.LockInterface(step.lockSpinButtonDuration);
  co_await shroud.CoFade(step.alpha, step.alphaDuration);

  Play(sounds.starFlourishLoop, true);
  // Counted from the end of the fade in: with a fade of 0.5 and an exit duration of 3, the time is
  // up 3.5 seconds after the fade began.
  const double end = clock_.RealTime() + step.earlyExitDuration;
  while (isActive_) {
    const bool isVisible = !services_.Get<ui::IAlertManager>().IsDialogVisible() &&
                           (step.allowShroudInLunetDialog || !dialogs.IsDialogVisible());
    shroud.Update(isVisible);
    if (!CanBeShrouded(data.target) || IsLeavingScreen()) {
      // Ends the loop whatever the owner does. After a dismissal the loop goes on until somebody
      // deactivates the shroud.
      Deactivate();
      owner_.OnShroudFailed();
    } else if (WasPressed() || (step.allowEarlyExit && clock_.RealTime() >= end)) {
      owner_.OnShroudDismissed();
    }
    if (isActive_) co_await NextFrame();
  }
  services_.Get<ui::SoundManager>().StopLoopingSoundEffect(sounds.starFlourishLoop);
  // What the tap hits still finds it open. So "Continue" doesn't end automatic play.
  co_await Until([this] {
    const Touch* touch = services_.Get<Scene>().System<Input>().FindTouch(0);
    return !touch || !touch->IsDown();
  });
  co_await NextFrame();
  // Released before the closing animations, so these no longer hold up other dialogs or touches,
  // and a closing signal no longer reaches the owner.
  whileOpen.Clear();
  touches.End();

  // Asked before each animation, because the screen may start to change during the first. The
  // objects then go at once with the Shroud.
  if (!IsLeavingScreen()) co_await shroud.CoCloseCallout();
  if (!IsLeavingScreen()) co_await shroud.CoFade(0, step.alphaDuration);
  Play(sounds.starDisappear);
}

bool ShroudPresenter::IsLeavingScreen() const { return services_.Get<ui::IMainController>().IsTransitioning(); }

// True just in the frame in which the first finger lands, so a finger held down since before the
// shroud doesn't dismiss it.
bool ShroudPresenter::WasPressed() const {
  const Touch* touch = services_.Get<Scene>().System<Input>().FindTouch(0);
  return touch && touch->phase == TouchPhase::Began;
}

void ShroudPresenter::Play(const config::AssetData& sound, bool loop) const {
  if (!sound.asset.empty()) services_.Get<ui::SoundManager>().PlaySoundEffect(sound, {.volume = 0.5f, .loop = loop});
}

}  // namespace velkor::onboarding
