/*
 * Shows the current page as a bright dot over a centred row of dim ones, each standing for one
 * page or a group. Build works out the groups and starts a task that loads the two dot templates;
 * the active dot is an object of its own that is moved when the page changes. Inject must come
 * before Build, because the task loads through the bundle loader.
 */
#include "ui/widgets/card_slider_page_indicator.h"

#include "config/i_asset_bundle_loader.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/templates/fields.h"
#include "engine/templates/templates.h"
#include "framework/config_manager.h"

#include <algorithm>

namespace velkor::ui {
namespace {

int DivideRoundingUp(int dividend, int divisor) { return (dividend + divisor - 1) / divisor; }

}  // namespace

void CardSliderPageIndicator::Inject(config::IAssetBundleLoader& bundles, ConfigManager& config) {
  bundles_ = &bundles;
  bundle_ = config.Config().bundleRootPath + "/common";
}

void CardSliderPageIndicator::Build(int numPages, int startPage, int maxPages) {
  // A load still running for the earlier row would otherwise add its dots to the new one.
  StopTasks();
  if (dots_) dots_->Destroy();
  numPages_ = numPages;
  currentPage_ = startPage;
  if (numPages < 1) return;
  // 12 pages with at most 5 dots give 3 pages per dot and so 4 dots. The max keeps a `maxPages` of
  // 0 from dividing by zero.
  pagesPerIndicator_ = DivideRoundingUp(numPages, std::max(maxPages, 1));
  numberOfIndicators_ = DivideRoundingUp(numPages, pagesPerIndicator_);
  dots_ = GetScene().Create("Dots", &Object());
  StartTask(CoBuildDots());
}

Task<> CardSliderPageIndicator::CoBuildDots() {
  if (const auto dot = co_await bundles_->GetAssetFromBundle<Template>({bundle_, "ui/CMN_UI_ActiveDot_P"})) {
    activeDot_ = AddDot(*dot, activeDotColor_);
    // The page may have changed during the load, so the dot goes to the current page rather than
    // the start page.
    SetActiveDot();
  }
  const auto dot = co_await bundles_->GetAssetFromBundle<Template>({bundle_, "ui/CMN_UI_InactiveDot_P"});
  for (int index = 1; dot && index <= numberOfIndicators_; ++index) {
    AddDot(*dot, inactiveDotColor_).SetLocalPosition(GetOffsetForIndex(index));
  }
}

GameObject& CardSliderPageIndicator::AddDot(const GameObject& prefab, Color color) {
  GameObject& dot = GetScene().Instantiate(prefab, dots_.Get());
  dot.SetLayerRecursively(Object().Layer());
  if (auto* sprite = dot.GetComponentInChildren<SpriteRenderer>()) sprite->SetColor(color);
  return dot;
}

void CardSliderPageIndicator::ChangePage(int pageDelta) {
  if (numPages_ < 1) return;
  currentPage_ = std::clamp(currentPage_ + pageDelta, 1, numPages_);
  SetActiveDot();
}

void CardSliderPageIndicator::SetActiveDot() {
  if (activeDot_) activeDot_->SetLocalPosition(GetOffsetForIndex(DivideRoundingUp(currentPage_, pagesPerIndicator_)));
}

Vector3 CardSliderPageIndicator::GetOffsetForIndex(int index) const {
  // Centres the row on 0: four dots 50 apart stand at -75, -25, 25 and 75.
  return {spacing_ * static_cast<float>(2 * index - 1 - numberOfIndicators_) / 2, 0};
}

void Describe(Fields& f, CardSliderPageIndicator& indicator) {
  f("PageDotIndicatorSpacing", indicator.spacing_);
  f("ActiveDotColor", indicator.activeDotColor_)("InactiveDotColor", indicator.inactiveDotColor_);
}

}  // namespace velkor::ui
