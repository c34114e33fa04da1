/*
 * Drives a shine through the phases delay, sweep and pause, or done when it doesn't loop.
 * `OnEnabled` picks the renderer and restarts the delay; `OnUpdate` then advances `elapsed_` and
 * calls either `ShowShine` or `HideShine`. Those two lend the material `shine_` to the renderer
 * and take it away again, and the renderer's current material tells them whether it is free.
 */
#include "ui/effects/motion/schwing.h"

#include "engine/scene/scene.h"
#include "engine/templates/fields.h"

namespace velkor::ui {
namespace {

constexpr const char* kQuadName = "Schwing";
constexpr float kTextureScaleFactor = 0.8f;

}  // namespace

void Schwing::OnEnabled() {
  renderer_ = mainTexture_ ? &MakeQuad() : GetComponent<Renderer>();
  Enter(Phase::Delay);
}

Renderer& Schwing::MakeQuad() {
  // Looking the child up by name lets a component that is enabled again reuse it.
  GameObject* quad = Object().Find(kQuadName);
  if (!quad) quad = &GetScene().Create(kQuadName, &Object());
  quad->SetLocalPosition({0, 0, -1});
  quad->SetLayer(Object().Layer());
  auto& sprite = quad->GetOrAddComponent<SpriteRenderer>();
  sprite.SetSprite(mainTexture_);
  sprite.SetSortingLayer(sortingLayer_);
  sprite.SetSortingOrder(orderInLayer_);
  return sprite;
}

void Schwing::Enter(Phase phase) {
  phase_ = phase;
  elapsed_ = 0;
}

void Schwing::OnUpdate() {
  const FrameClock& clock = GetScene().Clock();
  elapsed_ += phase_ == Phase::Pause ? clock.DeltaTime() : clock.UnscaledDeltaTime();
  if (phase_ == Phase::Delay || phase_ == Phase::Pause) {
    if (elapsed_ < (phase_ == Phase::Delay ? startDelay_ : delayBetween_)) return HideShine();
    // Restarts the clock, so the sweep begins at 0 in this same frame and the time beyond the
    // delay is dropped.
    Enter(Phase::Sweep);
  }
  if (editMode_) {
    // Entering the sweep anew in each frame holds `elapsed_` at 0, so a full sweep follows once
    // the edit mode is turned off. It also leaves the done phase.
    Enter(Phase::Sweep);
    return ShowShine(0.5f, brightness_);
  }
  if (phase_ == Phase::Done) return HideShine();
  // Tested before the division below, so a duration of 0 ends the sweep at once instead of
  // dividing by zero.
  if (elapsed_ >= duration_) {
    Enter(loop_ ? Phase::Pause : Phase::Done);
    return HideShine();
  }
  const float t = elapsed_ / duration_;
  // Rises to 1 in the first half and falls in the second. With a linear ease, 0.25 gives 0.5, 0.5
  // gives 1 and 0.75 gives 0.5.
  const float swell = t < 0.5f ? Evaluate(brightnessEase_, 2 * t) : 1 - Evaluate(brightnessEase_, 2 * t - 1);
  ShowShine(1 - Evaluate(speedEase_, t), brightness_ * swell);
}

void Schwing::ShowShine(float x, float brightness) {
  // An empty material means that the renderer is free; one other than `shine_` belongs to someone
  // else and is left in place.
  if (!renderer_ || (renderer_->SharedMaterial() && !IsShining())) return;
  // Created at the first sweep and then kept. Working on a copy keeps the values set below out of
  // the shared `material_`.
  if (!shine_) shine_ = material_ ? material_->Copy() : Shared<Material>(new Material(Shader::Sweep));
  renderer_->SetSharedMaterial(shine_);
  const float scale = textureScale_ * kTextureScaleFactor;
  shine_->Set("_SchwingTex", shineTexture_);
  shine_->Set("_TintColor", color_);
  shine_->Set("_Brightness", brightness);
  shine_->Set("_TextureRotation",
              Matrix::FromPlace({x, 0.5f, 0.5f}, Quaternion::FromEuler({0, 0, direction_}), {scale, scale, 1}));
}

// Runs in every frame between sweeps: a button that was disabled during one restores the sweep material later.
void Schwing::HideShine() {
  if (IsShining()) renderer_->SetSharedMaterial({});
}

bool Schwing::IsShining() const { return shine_ && renderer_ && renderer_->SharedMaterial().Get() == shine_.Get(); }

void Describe(Fields& f, Schwing& s) {
  f("EditMode", s.editMode_)("Loop", s.loop_)("StartDelay", s.startDelay_)("SchwingDuration", s.duration_);
  f("DelayBetweenSchwings", s.delayBetween_)("SchwingDirection", s.direction_)("SchwingSpeedEase", s.speedEase_);
  f("MainTexture", s.mainTexture_)("SchwingTexture", s.shineTexture_)("SchwingMaterial", s.material_);
  f("SchwingTextureScale", s.textureScale_)("SchwingColor", s.color_)("Brightness", s.brightness_);
  f("BrightnessFadingEase", s.brightnessEase_)("SortingLayer", s.sortingLayer_)("OrderInLayer", s.orderInLayer_);
}

}  // namespace velkor::ui
