#pragma once

#include "engine/draw/sprite_renderer.h"
#include "ui/effects/motion/easing.h"

#include <cstdint>

namespace velkor::ui {

/// Sweeps a shine across a sprite while its brightness swells and fades, pauses, and repeats.
///
/// With a "MainTexture" it shows that sprite on a child of its own. Without one it uses its object's renderer, which
/// has the sweep material only during a sweep: that adds no overdraw, and no draw call in between. There is no shine
/// while the renderer has any other material, such as a disabled button's.
class Schwing final : public Component {
 public:
  /// The preview: the shine stays in the middle at full brightness.
  void SetEditMode(bool isOn) { editMode_ = isOn; }

  void OnEnabled() override;
  void OnUpdate() override;
  void OnDisabled() override { HideShine(); }

 private:
  friend void Describe(Fields& f, Schwing& schwing);
  enum class Phase : uint8_t { Delay, Sweep, Pause, Done };

  Renderer& MakeQuad();
  void Enter(Phase phase);
  /// `x` goes from 1 to 0 during a sweep.
  void ShowShine(float x, float brightness);
  void HideShine();
  bool IsShining() const;

  bool editMode_ = true, loop_ = true;
  float startDelay_ = 0, duration_ = 1;  // real time
  float delayBetween_ = 1;               // game time
  float direction_ = 0;                  // degrees
  SimpleEase speedEase_ = SimpleEase::Linear, brightnessEase_ = SimpleEase::Linear;
  Shared<Sprite> mainTexture_;
  Shared<Texture> shineTexture_;  // none: a soft band
  Shared<Material> material_;     // none: the plain sweep material
  float textureScale_ = 1, brightness_ = 1;
  Color color_{0.5f, 0.5f, 0.5f, 1};
  SortingLayer sortingLayer_ = SortingLayer::Default;
  int orderInLayer_ = 0;

  Ref<Renderer> renderer_;
  Shared<Material> shine_;
  Phase phase_ = Phase::Delay;
  float elapsed_ = 0;
};

}  // namespace velkor::ui
