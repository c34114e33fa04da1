/*
 * Gives each stage of the start a slice of one scale from 0 to 100 and publishes the position with
 * the key of a text. A change of screen has its own scale from 0 to 1, and also counts as the last
 * stage of the start.
 */
#include "framework/loading_progress.h"

namespace velkor {

namespace {

struct StateRange {
  BootstrapProgressState state;
  float min, max;
  const char* message;
};

using enum BootstrapProgressState;
// Looked up by state, as the order differs from the enum's. Each state needs a row, and each range
// begins where the one before it ends.
constexpr StateRange kRanges[] = {
    {LoadingStore, 0, 1, "META/LOADING_CURRENCY"},        {InitializingSocialSdk, 1, 5, "META/LOADING_CURRENCY"},
    {CreatingAccount, 5, 10, "META/LOADING_CURRENCY"},    {LoadingManifest, 10, 15, "META/LOADING_CONFIGS"},
    {LoadingPlayerState, 15, 20, "META/LOADING_CONFIGS"}, {PreloadingItems, 20, 60, "META/LOADING_BUNDLES"},
    {LoadingMetaItems, 60, 65, "META/LOADING_BUNDLES"},   {BuildingHud, 65, 70, "META/LOADING_LANGUAGE"},
    {BuildingSubview, 70, 100, "META/LOADING_COMPLETE"},
};

float StartOf(SubViewProgressState state) {
  // Indexed by the enum's value, so the order must match its members.
  constexpr float kStarts[] = {0.01f, 0.25f, 0.5f, 0.75f};
  return kStarts[static_cast<size_t>(state)];
}

}  // namespace

void LoadingProgressModel::SetBootstrapLoadingProgressState(BootstrapProgressState state, float stateProgress) {
  stageSignal_.Dispatch(state, stateProgress);
  const StateRange& range = *std::ranges::find(kRanges, state, &StateRange::state);
  // Half of PreloadingItems gives 20 + 40 * 0.5 = 40.
  bootstrapSignal_.Publish(range.message, range.min + (range.max - range.min) * stateProgress);
}

void LoadingProgressModel::SetSubviewLoadingProgressState(SubViewProgressState state, float stateProgress) {
  // Half of LoadingBundles gives 0.5 + 0.125 = 0.625, which the bootstrap scale shows as 70 + 30 *
  // 0.625 = 88.75.
  const float progress = StartOf(state) + stateProgress * 0.25f;
  transitionSignal_.Publish("testTransition", progress);
  SetBootstrapLoadingProgressState(BuildingSubview, progress);
}

}  // namespace velkor
