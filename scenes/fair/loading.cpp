/*
 * Feeds the loading model that the bar's context provides and checks the bar a second later each
 * time. Half of an early state must not fill it; the end of BuildingSubview must.
 */
#include "framework/context.h"
#include "framework/loading_progress.h"
#include "scenes/stage.h"
#include "ui/loading/loading_bar.h"

namespace velkor::scenes {

Task<> CoFairLoading(Stage& stage) {
  Context& root = stage.StartRootContext();
  auto& bar = *stage.Add("Screens/Loading", nullptr, &root).Find("Progress")->GetComponent<ui::LoadingBar>();
  auto& progress = root.Get<LoadingProgressModel>();
  progress.SetBootstrapLoadingProgressState(BootstrapProgressState::PreloadingItems, 0.5);
  co_await Seconds(1);
  co_await stage.Step("The bar fills");
  EXPECT_FALSE(bar.IsFull());
  progress.SetBootstrapLoadingProgressState(BootstrapProgressState::BuildingSubview, 1);
  co_await Seconds(1);
  EXPECT_TRUE(bar.IsFull());
}

}  // namespace velkor::scenes
