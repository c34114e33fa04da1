#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "ui/forward.h"

namespace velkor::ui {

class OrientationController;

/// Gets a new sub view ready behind the loading screen: orientation, bundles, root elements, background, the view
/// itself.
class SubViewLoader {
 public:
  INJECT(SubViewLoader(LoadingProgressModel& progress, IViewManager& views, IDialogQueueManager& dialogs,
                       IRootElements& rootElements, OrientationController& orientation,
                       const sequencer::GameManifestModel& games, config::IAssetBundleLoader& bundles,
                       SoundManager& sounds, const TextureLoader& textures));

  /// Ends when the sub view has reported that it is ready; throws when it never will be.
  Task<> CoLoad(ISubViewController& subView, const sequencer::EventAction& action);

 private:
  Task<> CoExchangeBundles(const ISubViewController& subView, const sequencer::EventAction& action);

  LoadingProgressModel& progress_;
  IViewManager& views_;
  IDialogQueueManager& dialogs_;
  IRootElements& rootElements_;
  OrientationController& orientation_;
  const sequencer::GameManifestModel& games_;
  config::IAssetBundleLoader& bundles_;
  SoundManager& sounds_;
  const TextureLoader& textures_;
};

}  // namespace velkor::ui
