/*
 * Plays the displays of a tooltip one after another in a single task. A request is put into
 * `waiting_` and starts `CoDisplay` unless that is running. The task takes the request, scales the
 * object up, waits for the duration or for `Hide`, scales it down, and goes round again if a newer
 * request has come in. The callback runs after the last round.
 */
#include "ui/widgets/text/tooltip.h"

#include "base/log/static_logger.h"
#include "engine/animation/tween.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {

namespace {

constexpr double kScaleTime = 0.1;  // seconds

}  // namespace

void Tooltip::OnCreated() {
  Object().SetLayerRecursively(RenderLayer::TopUI);
  const auto check = [](bool isSet, std::string_view name) {
    if (!isSet) QvLog::LogWarning("Tooltip is missing {} reference. Please check the prefab!", name);
  };
  check(bool(downPointer_), "downPointer");
  check(bool(background_), "background");
  check(bool(text_), "text");
  check(bool(body_), "body");
  if (!waiting_) Object().SetActive(false);
}

void Tooltip::OnDisabled() {
  waiting_.reset();
  // Disabling can come in the middle of a pop, so the full scale is restored.
  Object().SetLocalScale({1, 1, 1});
  Object().SetActive(false);  // so that it doesn't come back with its parent
}

void Tooltip::Show(std::string message, float pointerOffset, float duration, std::function<void()> callback,
                   bool forceResize) {
  // There is one callback for all displays, so a newer `Show` replaces the one before.
  hideCallback_ = std::move(callback);
  if (resizesToText_ || forceResize) {
    // The text has to be in place before `ResizeToText` measures it.
    SetText(message);
    ResizeToText();
  }
  Request({std::move(message), pointerOffset, duration});
}

void Tooltip::ShowLocalized(std::string_view textKey, float pointerOffset, float duration,
                            std::vector<FormatArgument> arguments) {
  if (text_) SetLabelKey(&text_->Object(), textKey, std::move(arguments));
  Show(text_ ? text_->GetText() : "", pointerOffset, duration);
}

void Tooltip::Request(Display display) {
  // Below an inactive parent the request is dropped, not kept for later.
  if (Object().Parent() && !Object().Parent()->IsActiveInHierarchy()) return;
  // Set before the activation, as `OnCreated` hides the object when nothing is waiting.
  waiting_ = std::move(display);
  Object().SetActive(true);
  if (!IsShowing()) display_ = StartTask(CoDisplay());
}

void Tooltip::Hide(bool useSetCallback) {
  if (!useSetCallback) hideCallback_ = nullptr;
  // `CoDisplay` tests this flag only after the pop-in, and a waiting request still gets its turn.
  isHideRequested_ = true;
}

Task<> Tooltip::CoDisplay() {
  const FrameClock& clock = GetScene().Clock();
  Object().SetLocalScale({});
  while (waiting_) {
    const Display display = *waiting_;
    // Emptied before the first wait, so whatever is found here at the end of the round is a newer
    // request.
    waiting_.reset();
    isHideRequested_ = false;
    if (display.message) {
      SetText(*display.message);
      // Keeps the arrow within the middle two thirds: a background 300 wide turns an offset of 140
      // into 100. Without a background the arrow is centred.
      const float limit = background_ ? std::abs(background_->Size().x) / 3 : 0;
      SetPointerOffset(std::clamp(display.pointerOffset, -limit, limit));
    }
    co_await Tween(Object(), kScaleTime, Ease::Linear).ScaleTo(1).Unscaled();
    const double end = clock.UnscaledTime() + display.duration;
    co_await Until([&] { return isHideRequested_ || clock.UnscaledTime() >= end; });
    co_await Tween(Object(), kScaleTime, Ease::Linear).ScaleTo(0).Unscaled();
  }
  // Makes `IsShowing` false before the callback, so that a `Show` from there starts a new task.
  display_ = {};
  Object().SetActive(false);
  if (destroysOnHide_) Object().DestroyAfter(1);
  // Taken out before the call, so that a callback set during it isn't lost.
  if (const auto callback = std::exchange(hideCallback_, nullptr)) callback();
}

void Tooltip::ResizeToText() {
  if (!text_) return;
  text_->Object().SetLocalScale(textScale_);
  if (!backgroundFollows_ || !background_) return;
  const Vector2 text = Scale(text_->TextSize(), textScale_.XY());
  // A text of 120 by 20 at scale 1 with adjustments of 10 and 8 gives 130 by 48. The arrows then
  // sit at -24 and 24, each shifted by its scaled border offset.
  const Vector2 size(text.x + widthAdjustment_, 2 * text.y + heightAdjustment_);
  background_->SetSize(size);
  SetLocalY(downPointer_.Get(), borderOffsetDownside_ * textScale_.y - size.y / 2);
  SetLocalY(upPointer_.Get(), borderOffsetUpside_ * textScale_.y + size.y / 2);
}

void Tooltip::SetText(std::string message) {
  if (text_) text_->SetText(std::move(message));
}

void Tooltip::SetPointerOffset(float x) {
  SetLocalX(body_.Get(), -x);
  SetLocalX(downPointer_.Get(), x);
  SetLocalX(upPointer_.Get(), x);
}

void Tooltip::SetUpArrow(bool useUp) {
  ShowPart(downPointer_, !useUp);
  ShowPart(upPointer_, useUp);
}

void Describe(Fields& f, Tooltip& t) {
  f("DownPointer", t.downPointer_)("UpPointer", t.upPointer_)("Body", t.body_)("Background", t.background_);
  f("Text", t.text_)("DestroyOnHide", t.destroysOnHide_)("BackgroundFollow", t.backgroundFollows_);
  f("ResizeToText", t.resizesToText_)("Scale", t.textScale_);
  f("WidthAdjustment", t.widthAdjustment_)("HeightAdjustment", t.heightAdjustment_);
  f("BorderOffsetDownside", t.borderOffsetDownside_)("BorderOffsetUpside", t.borderOffsetUpside_);
}

}  // namespace velkor::ui
