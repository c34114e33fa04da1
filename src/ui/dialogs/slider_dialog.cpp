/*
 * Turns drags and arrow presses into steps of one card. Both paths meet in `OnSliderEndDrag`: an
 * arrow's message stands in for a drag one unit longer than the threshold. That method picks the
 * card, moves the dots, starts the slide and refreshes the arrows. The cards must be in place
 * before `UpdateSlider`, since the slider's bounds and the dots come from their number. The first
 * frame makes that call if a derived class hasn't.
 */
#include "ui/dialogs/slider_dialog.h"

#include "base/log/static_logger.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/animation/tween.h"
#include "engine/templates/fields.h"
#include "engine/templates/templates.h"
#include "framework/app_config.h"
#include "ui/dialogs/dialog_mask.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/card_slider_page_indicator.h"
#include "ui/widgets/scrolling/slider.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace velkor::ui {

void SliderDialog::OnCreated() {
  Dialog::OnCreated();
  // While the flag is off, `OnSliderEndDrag` returns early and so never reaches
  // `CoSlideToPosition`, which uses the slider without checking it.
  if (cards_.size() <= 1 || !slider_) SetAllowSliding(false);
  if (!slider_) return;
  Keep(slider_->EndDragEvent().AddListener([this](Vector2 dragOffset) { OnSliderEndDrag(dragOffset); }));
  Keep(slider_->StartDragEvent().AddListener([this] { OnSliderStartDrag(); }));
  GameObject* frame = shouldCreateDialogMask_ ? Object().Find("Body/NP-frame") : nullptr;
  if (frame) frame->AddComponent<DialogMask>().Create(slider_->Object(), {.left = 5, .right = 5});
}

void SliderDialog::OnFirstFrame() {
  Dialog::OnFirstFrame();
  if (!isSliderUpdated_) {
    QvLog::Log(this, "Slider not updated by derived class, update it automatically now.");
    UpdateSlider();
  }
  if (shouldCreateLeftRightButtons_) StartTask(CoCreateLeftRightButtons());
}

void SliderDialog::SetAllowSliding(bool isAllowed) {
  allowSliding_ = isAllowed;
  // Without this lock a drag could still move the strip, and `OnSliderEndDrag` would no longer
  // bring it to a card.
  if (!isAllowed && slider_) slider_->SetSlideable(false);
}

void SliderDialog::UpdateSlider() {
  constexpr int kMaxDots = 24;
  // Four cards at an offset of 1750 give 3 * 1750 = 5250. An empty list has -1 as its last card,
  // which `max` raises to 0.
  if (slider_) slider_->SetUIBounds(0, 0, cardOffset_ * static_cast<float>(std::max(LastCard(), 0)), 0);
  pageIndicator_ = Object().GetComponentInChildren<CardSliderPageIndicator>();
  if (pageIndicator_) pageIndicator_->Build(LastCard() + 1, 1, kMaxDots);
  isSliderUpdated_ = true;
}

Task<> SliderDialog::CoCreateLeftRightButtons() {
  leftButton_ = co_await CoCreateArrow("ui/NP-leftButton", -arrowButtonOffset_, "LeftButtonPressed");
  rightButton_ = co_await CoCreateArrow("ui/NP-rightButton", arrowButtonOffset_, "RightButtonPressed");
  // The arrows are created inactive, so they show only from here on. One that couldn't be loaded
  // is null and is skipped.
  ReactivateRLButtons();
}

Task<GameObject*> SliderDialog::CoCreateArrow(std::string asset, float x, std::string message) {
  auto& bundles = services_.Get<config::IAssetBundleLoader>();
  const Shared<Template> prefab =
      co_await bundles.GetAssetFromBundle<Template>({Config().bundleRootPath + "/common", std::move(asset)});
  if (!prefab || !BodyObject()) co_return nullptr;
  GameObject& arrow = GetScene().InstantiateInactive(*prefab, BodyObject());
  arrow.SetLocalPosition({x, 0, arrow.LocalPosition().z});
  if (auto* button = arrow.GetComponentInChildren<BaseButton>(true)) button->SetMessage({Object(), message});
  co_return &arrow;
}

void SliderDialog::OnSliderEndDrag(Vector2 dragOffset) {
  if (!allowSliding_) return;
  // A shorter drag keeps the card, but the slide below still runs and brings the strip back.
  if (std::abs(dragOffset.x) > pageDragThreshold_) {
    // Dragging to the right uncovers the card on the left, hence the -1. With three cards, a drag
    // of -200 leads from card 1 to 2; another one is clamped to 2 and moves the dots by 0.
    const int index = std::clamp(cardIndex_ + (dragOffset.x > 0 ? -1 : 1), 0, LastCard());
    if (pageIndicator_) pageIndicator_->ChangePage(index - cardIndex_);
    cardIndex_ = index;
  }
  // Two running slides would pull the same transform towards different cards.
  sliding_.Stop();
  sliding_ = StartTask(CoSlideToPosition());
  ReactivateRLButtons();
}

Task<> SliderDialog::CoSlideToPosition() {
  const Vector3 target(-static_cast<float>(cardIndex_) * cardOffset_, 0);
  // The end is still reported: a slide stopped by this drag never reached its own, and the slider
  // would stay locked.
  if (slider_->GetUIPos() == target) co_return OnSlideToEnd();  // a tap
  OnSlideToStart();
  // The speed counts slides a second, so 3 gives a third of a second. Zero or less gives no
  // duration instead of a division by zero.
  co_await Tween(*slider_->GetUITransform(), slideSpeed_ > 0 ? 1 / slideSpeed_ : 0, Ease::Linear)
      .MoveTo(target)
      .Unscaled();
  OnSlideToEnd();
}

void SliderDialog::OnSlideToStart() {
  if (allowSliding_) slider_->SetSlideable(false);
}

void SliderDialog::OnSlideToEnd() {
  if (allowSliding_) slider_->SetSlideable(true);
}

void SliderDialog::ReactivateRLButtons() {
  if (leftButton_) leftButton_->SetActive(allowSliding_ && cardIndex_ > 0);
  if (rightButton_) rightButton_->SetActive(allowSliding_ && cardIndex_ < LastCard());
}

void Describe(Fields& f, SliderDialog& dialog) {
  Describe(f, static_cast<Dialog&>(dialog));
  f("Slider", dialog.slider_)("Cards", dialog.cards_)("SlideSpeed", dialog.slideSpeed_)("CardOffset",
                                                                                        dialog.cardOffset_);
  f("PageDragThreshold", dialog.pageDragThreshold_)("ArrowButtonOffset", dialog.arrowButtonOffset_);
  f("ShouldCreateDialogMask", dialog.shouldCreateDialogMask_);
  f("ShouldCreateLeftRightButtons", dialog.shouldCreateLeftRightButtons_);
  // These names must match the messages that `CoCreateLeftRightButtons` gives to the arrows.
  f.Message("LeftButtonPressed", &SliderDialog::LeftButtonPressed);
  f.Message("RightButtonPressed", &SliderDialog::RightButtonPressed);
}

}  // namespace velkor::ui
