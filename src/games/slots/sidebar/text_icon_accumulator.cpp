/*
 * Shows a count as a row of five icons that slides and fades with the tray. Each icon pairs a
 * filled sprite with an empty one and changes their alpha, so a change of the count needs no new
 * icons. An icon remembers isFilled_ even while it is invisible, and its next fade in shows it.
 * The row follows the base through the overridden methods, and SetCountIcon has to build it before
 * there is anything to show.
 */
#include "games/slots/sidebar/text_icon_accumulator.h"

#include "engine/scene/scene.h"

namespace velkor::slots {

namespace {
constexpr Vector3 kClosedIconsPosition{-293, 28, 0}, kIconSpacing{90, 0, 0};
}

void CountIcon::Initialize(const Template& iconFilledPrefab, const Template& iconEmptyPrefab,
                           Shared<Template> iconSparkleBurstPrefab) {
  filled_ = GetScene().Instantiate(iconFilledPrefab, &Object());
  filled_->SetLocalPosition(filled_->LocalPosition() + Vector3(0, 0, -2));
  FadeSprites(*filled_, 0);
  empty_ = GetScene().Instantiate(iconEmptyPrefab, &Object());
  burst_ = std::move(iconSparkleBurstPrefab);
}

void CountIcon::SetIcon(bool fill) {
  isFilled_ = fill;
  if (isVisible_) FadeSprites(*filled_, fill ? 1 : 0);
}

void CountIcon::FillIcon() {
  isFilled_ = true;
  if (!isVisible_) return;  // the tray is locked
  FadeSprites(*filled_, 1);
  filled_->SetLocalScale({0, 0, 1});
  Tween(*filled_, 0.3, Ease::Linear).ScaleTo(1).Start();
  if (burst_) GetScene().Instantiate(*burst_, &Object()).SetLocalPosition({0, 0, -100});
}

void CountIcon::Fade(bool fadeIn, double seconds, double delay) {
  isVisible_ = fadeIn;
  // The filled sprite of an empty place already has alpha 0 and must keep it, or it would appear
  // with the fade in.
  if (isFilled_) FadeSprites(*filled_, fadeIn ? 1 : 0, seconds, delay);
  FadeSprites(*empty_, fadeIn ? 1 : 0, seconds, delay);
}

void TextIconAccumulator::Initialize(const Template* accumIconPrefab, Shared<Template> meterEffectPrefab) {
  BaseAccumulator::Initialize(accumIconPrefab, std::move(meterEffectPrefab));
  SetAccumulationTotal(kIconCount);
}

void TextIconAccumulator::SetCountIcon(const Template& filledPrefab, const Template& emptyPrefab,
                                       const Shared<Template>& burstPrefab) {
  container_ = GetScene().Create("CountIconContainer", &Bar());
  container_->SetLocalPosition(kClosedIconsPosition);
  for (int i = 0; i < kIconCount; ++i) {
    auto& icon = GetScene().Create("CountIcon", container_.Get()).AddComponent<CountIcon>();
    icon.Initialize(filledPrefab, emptyPrefab, burstPrefab);
    // Within the container, x runs 0, 90, 180, 270, 360.
    icon.Object().SetLocalPosition(kIconSpacing * static_cast<float>(i));
    icon.SetVisible(false);
    icons_.emplace_back(icon);
  }
}

void TextIconAccumulator::SetAccumulation(int accumulation) {
  BaseAccumulator::SetAccumulation(accumulation);
  // Uses the stored count and not the argument, so the icons agree with what the base has kept.
  SetIcons(CurrentAccumulation());
}

void TextIconAccumulator::SetIcons(int filledCount) {
  for (const Ref<CountIcon>& icon : icons_) icon->SetIcon(filledCount-- > 0);
}

void TextIconAccumulator::ShowGain(int gained) {
  for (const Ref<CountIcon>& icon : icons_) {
    // gained goes down only at empty places: with two filled and a gain of 2, the third and fourth
    // icons pop.
    if (!icon->IsFilled() && gained-- > 0) icon->FillIcon();
  }
}

void TextIconAccumulator::MoveTray(bool open) {
  BaseAccumulator::MoveTray(open);
  if (!container_) return;
  // The open row lies at x = -293 + 370 = 77.
  Tween(*container_, kTransitionSeconds, Ease::Linear)
      .MoveTo(open ? kClosedIconsPosition + kTraySlide : kClosedIconsPosition)
      .Start();
  for (const Ref<CountIcon>& icon : icons_) icon->Fade(open, 0.15, open ? 0.2 : 0);
}

}  // namespace velkor::slots
