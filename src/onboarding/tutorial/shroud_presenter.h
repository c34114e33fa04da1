#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "onboarding/forward.h"
#include "onboarding/tutorial/shroud.h"

namespace velkor::onboarding {

/// Shows one shroud at a time: waits for a pause, fades it in, keeps it until it is deactivated and clears it. A shroud
/// also ends with its target and with its screen. The tap that closes it also does what it hits, unless the shroud asks
/// for a tap anywhere. One that doesn't darken the screen is a mere reminder.
class ShroudPresenter {
 public:
  using Dependencies = Uses<CoroutineRunner, ui::IAlertManager, config::IAssetBundleLoader, ui::IDialogQueueManager,
                            ui::IMainController, ui::Interruptions, ui::RaycastManager, Scene, ui::SoundManager>;

  /// The edition's part.
  class Owner {
   public:
    virtual ~Owner() = default;
    /// A shroud that locks the interface has been built.
    virtual void LockInterface(float lockSpinButtonDuration) = 0;
    /// The player has pressed somewhere, or the shroud's time is up.
    virtual void OnShroudDismissed() = 0;
    /// A shroud has ended without being shown, or its target has gone.
    virtual void OnShroudFailed() = 0;
  };

  ShroudPresenter(Dependencies services, Owner& owner);

  /// True when it was shown and has been cleared; false when it failed, or was deactivated before it appeared.
  Task<bool> CoActivateShrouding(const TutorialConfig& config, ShroudData data, double delay);
  void Deactivate() { isActive_ = false; }
  /// Requested, and not yet deactivated.
  bool IsActive() const { return isActive_; }
  /// None is pending, shown or being cleared.
  bool IsFullyClosed() const { return isFullyClosed_; }
  /// Shrouds wait while this is set.
  void SetScreenLoading(bool isLoading) { isScreenLoading_ = isLoading; }

 private:
  /// False when it was deactivated meanwhile.
  Task<bool> CoWaitForCue(const TutorialEventMappingConfig& step, double delay);
  Task<bool> CoTryShow(const TutorialConfig& config, const ShroudData& data);
  Task<> CoShow(Shroud& shroud, const ShroudData& data, const TutorialSoundConfig& sounds);
  bool IsLeavingScreen() const;
  bool WasPressed() const;
  void Play(const config::AssetData& sound, bool loop = false) const;

  Dependencies services_;
  Owner& owner_;
  const FrameClock& clock_;
  Logger& log_;
  Shared<Template> prefab_;
  bool isActive_ = false, isFullyClosed_ = true, isScreenLoading_ = false;
};

}  // namespace velkor::onboarding
