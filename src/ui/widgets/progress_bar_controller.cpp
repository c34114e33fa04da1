/*
 * Draws progress by resizing sprites that it looks up by path at each use, skipping those that are
 * absent. SetProgressMeter derives the width of the fill and of its flash twin from the meter
 * width. SetMeterWidth resizes only the background and the highlight, so the fill follows at the
 * next SetProgressMeter. Flashing switches the parent object of the flash fill on and off.
 */
#include "ui/widgets/progress_bar_controller.h"

#include "engine/animation/tween.h"
#include "engine/templates/fields.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {

namespace {

constexpr std::string_view kBackground = "ProgressBarBG", kHighlight = "ProgressHilite";
constexpr std::string_view kFill = "ProgressFill/MainFill", kFlashFill = "ProgressFlash/MainFill";

void ShowFill(SpriteRenderer* fill, bool isShown, float width) {
  if (!fill) return;
  fill->Object().SetActive(isShown);
  if (isShown) fill->SetSize(Vector2(width, fill->Size().y));
}

}  // namespace

SpriteRenderer* ProgressBarController::Part(std::string_view path) const {
  return FindComponent<SpriteRenderer>(Object(), path);
}

float ProgressBarController::CapWidth() const {
  const SpriteRenderer* background = Part(kBackground);
  return background && background->GetSprite() ? background->GetSprite()->size.x : 0;
}

void ProgressBarController::SetProgressMeter(float progress) {
  // NaN fails the comparison and so becomes 0 as well.
  percentProgress_ = progress > 0 ? std::min(progress, 1.f) : 0;
  // The fill's rounded end is centred on the progress.
  const float width = percentProgress_ * meterWidth_ + CapWidth() / 2;
  // A fill no wider than its two caps is hidden. With a meter of 200 and caps of 20 in total,
  // progress 0.5 gives a width of 110, 0.02 gives 14 and hides the fill, and 1 gives 210, which is
  // cut to 201 for the fill and 200 for the flash.
  const bool isShown = width > CapWidth(), isFull = width > meterWidth_;
  ShowFill(Part(kFill), isShown, isFull ? meterWidth_ + 1 : width);
  ShowFill(Part(kFlashFill), isShown, isFull ? meterWidth_ : width);
}

Task<> ProgressBarController::CoTweenMeterProgress(float endProgress, float duration) {
  const auto draw = [this](float progress) { SetProgressMeter(progress); };
  // The start is the stored progress, drawn or not, so SetPercentProgress can choose where the
  // animation begins.
  co_await Tween(Object(), duration, Ease::Linear).Value<float>(percentProgress_, endProgress, draw);
}

void ProgressBarController::FlashMeter(int flashes, float duration) {
  // Earlier flashing would otherwise go on switching the same part.
  StopTasks();
  StartTask(CoFlash(flashes, duration));
}

Task<> ProgressBarController::CoFlash(int flashes, float duration) {
  // Two flashes make four steps, on, off, on, off, so the last leaves the flash hidden; over 1 s
  // each takes 0.25 s. With 0 flashes the loop is skipped, and so is the division by 0.
  for (int i = 0; i < 2 * flashes; ++i) {
    ShowFlash(i % 2 == 0);
    co_await Seconds(duration / static_cast<float>(2 * flashes));
  }
}

void ProgressBarController::ShowFlash(bool isShown) { ShowPart(Object().Find("ProgressFlash"), isShown); }

void ProgressBarController::SetMeterColor(Color color) {
  if (SpriteRenderer* fill = Part(kFill)) fill->SetColor(color);
}

void ProgressBarController::SetMeterFlashColor(Color color) {
  if (SpriteRenderer* fill = Part(kFlashFill)) fill->SetColor(color);
}

void ProgressBarController::SetMeterWidth(float width) {
  // A width below that of the two caps is raised to it.
  meterWidth_ = std::max(width, CapWidth());
  SpriteRenderer* background = Part(kBackground);
  if (!background) return;
  background->SetSize(Vector2(meterWidth_, background->Size().y));
  if (SpriteRenderer* highlight = Part(kHighlight)) highlight->SetSize(background->Size());
}

void Describe(Fields& f, ProgressBarController& bar) {
  f("MeterPixelWidth", bar.meterWidth_);
  f.Message("SetProgressMeter", &ProgressBarController::SetProgressMeter);
}

}  // namespace velkor::ui
