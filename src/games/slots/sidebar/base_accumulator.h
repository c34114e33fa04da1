#pragma once

#include "base/color.h"
#include "engine/animation/tween.h"
#include "engine/scene/component.h"
#include "engine/templates/templates.h"
#include "games/forward.h"

#include <string>

namespace velkor::slots {

/// Fills move by so much of the whole in a second.
inline constexpr float kFillRate = 0.5f;

/// Of all sprites on and below the object; at once without a duration.
void FadeSprites(GameObject& object, float alpha, double seconds = 0, double delay = 0);

/// Shows the progress towards a reward: a roundel with a gauge, and a tray that slides out on a tap or a gain.
///
/// The template has "AccumRoundel", "AccumMeter/AccumMeterFill" (a wedge) and, below "AccumBar", "Accum_frame_fill",
/// "Accum_bar_edge", "Accum_frame_countbar" and "Accum_desc_text", all laid out for the open tray.
class BaseAccumulator : public Component {
 public:
  void Inject(CoroutineRunner& runner, ui::SoundManager& sounds, EventManager& events);

  /// Comes first. Either template may be null. Throws when a part is missing.
  virtual void Initialize(const Template* accumIconPrefab, Shared<Template> meterEffectPrefab);
  /// Moves the icon by so much.
  void SetOffset(Vector3 offset);
  virtual void SetIconScale(Vector3 newScale);
  void SetDescriptionText(std::string description);
  void SetColor(Color barColor, Color wedgeColor);

  int AccumulationTotal() const { return total_; }
  int CurrentAccumulation() const { return current_; }
  void SetAccumulationTotal(int total) { total_ = total; }
  /// At once.
  virtual void SetAccumulation(int accumulation);
  // These wait for a running gain. A hidden accumulator takes the count at once.
  TaskHandle Accumulate(int numSymbols);
  TaskHandle AccumulateAll() { return Accumulate(total_); }
  void ResetAccumulation();
  bool IsAccumulationAnimationRunning() const { return isGaining_; }

  bool IsTrayOpen() const { return isOpen_; }
  void CloseTray();
  /// Closes the tray; while it is disabled, the tray doesn't open.
  void DisableInteraction(bool isDisabled);

  void OnDisabled() override;

 protected:
  static constexpr double kTransitionSeconds = 0.25;
  static constexpr Vector3 kTraySlide{370, 0, 0};  // of what lies on the bar

  /// A kind adds the motion of its own parts.
  virtual void MoveTray(bool open);
  virtual void OnPressed();
  /// The tray has opened for a gain.
  virtual void ShowGain(int /*gained*/) {}
  virtual void ShowEmpty() {}

  Task<> CoShowBar();
  Task<> CoWaitThenCloseBar(double waitSeconds);
  Task<> CoMeterFillTo(float fill);
  void SetMeterFill(float fill);
  void CreateMeterEffect();
  GameObject& Bar() const;

  CoroutineRunner* runner_ = nullptr;
  EventManager* events_ = nullptr;
  Ref<GameObject> icon_;
  int total_ = 10, current_ = 0;
  bool isLocked_ = false;

 private:
  Task<> CoAccumulate(int numSymbols);
  Task<> CoResetAccumulation();
  void PlayTraySound();
  float Fill() const;

  ui::SoundManager* sounds_ = nullptr;
  Shared<Template> meterEffect_;
  Vector3 openMeterPosition_, openTextPosition_, openFillScale_, openCountBarScale_;
  float meterFill_ = 0;
  bool isOpen_ = false, isInTransition_ = false, isGaining_ = false;
};

}  // namespace velkor::slots
