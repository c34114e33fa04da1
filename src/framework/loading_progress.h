#pragma once

#include "base/async/signal.h"
#include "base/reflect/enum_names.h"

#include <string>

namespace velkor {

enum class BootstrapProgressState {
  InitializingSocialSdk,
  LoadingStore,
  CreatingAccount,
  LoadingManifest,
  LoadingPlayerState,
  PreloadingItems,
  LoadingMetaItems,
  BuildingHud,
  BuildingSubview,
};
ENUM_NAMES(BootstrapProgressState, InitializingSocialSdk, LoadingStore, CreatingAccount, LoadingManifest,
           LoadingPlayerState, PreloadingItems, LoadingMetaItems, BuildingHud, BuildingSubview)

enum class SubViewProgressState { ClearingView, LoadingData, LoadingBundles, BuildingView };

/// Turns the stages of the program's start, and of a change of screen, into one progress for the loading screens.
class LoadingProgressModel {
 public:
  /// `stateProgress` runs from 0 to 1 within the stage.
  void SetBootstrapLoadingProgressState(BootstrapProgressState state, float stateProgress);
  void SetSubviewLoadingProgressState(SubViewProgressState state, float stateProgress);

  /// The key of a text and the progress from 0 to 100. New listeners get the last ones at once.
  ReadOnlySignal<std::string, float>& BootstrapSignal() { return bootstrapSignal_; }
  /// The same as it was reported.
  ReadOnlySignal<BootstrapProgressState, float>& StageSignal() { return stageSignal_; }
  /// For a change of screen, from 0 to 1.
  ReadOnlySignal<std::string, float>& TransitionSignal() { return transitionSignal_; }

 private:
  Signal<std::string, float> bootstrapSignal_, transitionSignal_;
  Signal<BootstrapProgressState, float> stageSignal_;
};

}  // namespace velkor
