#include "framework/loading_progress.h"

namespace velkor {

namespace {

struct StateRange {
  float min, max;
  const char* message;
};

StateRange RangeOf(BootstrapProgressState state) {
  switch (state) {
    case BootstrapProgressState::LoadingStore:
      return {0, 1, "META/LOADING_CURRENCY"};
    case BootstrapProgressState::InitializingSocialSdk:
      return {1, 5, "META/LOADING_CURRENCY"};
    case BootstrapProgressState::CreatingAccount:
      return {5, 10, "META/LOADING_CURRENCY"};
    case BootstrapProgressState::LoadingManifest:
      return {10, 15, "META/LOADING_CONFIGS"};
    case BootstrapProgressState::LoadingPlayerState:
      return {15, 20, "META/LOADING_CONFIGS"};
    case BootstrapProgressState::PreloadingItems:
      return {20, 60, "META/LOADING_BUNDLES"};
    case BootstrapProgressState::LoadingMetaItems:
      return {60, 65, "META/LOADING_BUNDLES"};
    case BootstrapProgressState::BuildingHud:
      return {65, 70, "META/LOADING_LANGUAGE"};
    case BootstrapProgressState::BuildingSubview:
      return {70, 100, "META/LOADING_COMPLETE"};
  }
  throw std::out_of_range("not a stage of the start");
}

float StartOf(SubViewProgressState state) {
  switch (state) {
    case SubViewProgressState::ClearingView:
      return 0.01f;
    case SubViewProgressState::LoadingData:
      return 0.25f;
    case SubViewProgressState::LoadingBundles:
      return 0.5f;
    case SubViewProgressState::BuildingView:
      return 0.75f;
  }
  throw std::out_of_range("not a stage of a change of screen");
}

void Publish(Signal<std::string, float>& signal, const std::string& message, float progress) {
  signal.StartAutoDispatching(message, progress);
  signal.Dispatch(message, progress);
}

}  // namespace

void LoadingProgressModel::SetBootstrapLoadingProgressState(BootstrapProgressState state, float stateProgress) {
  StateRange range = RangeOf(state);
  Publish(bootstrapSignal_, range.message, range.min + (range.max - range.min) * stateProgress);
}

void LoadingProgressModel::SetSubviewLoadingProgressState(SubViewProgressState state, float stateProgress) {
  float progress = StartOf(state) + stateProgress * 0.25f;
  Publish(transitionSignal_, "testTransition", progress);
  SetBootstrapLoadingProgressState(BootstrapProgressState::BuildingSubview, progress);
}

}  // namespace velkor
