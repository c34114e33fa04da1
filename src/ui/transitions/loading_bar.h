#pragma once

#include "engine/draw/sprite_renderer.h"
#include "engine/scene/component.h"
#include "engine/text/text.h"

namespace velkor::ui {

/// Rolls up to the progress that its owner reports, from 0 to 100, and never goes back. The percentage text and the
/// thumb at the end of the fill are optional.
class LoadingBar final : public Component {
 public:
  /// It jumps to 100.
  void RollUpProgress(float percentage);
  float DisplayedPercentage() const { return shown_; }

  void OnEnabled() override { Show(target_ = 0); }
  void OnUpdate() override;

 private:
  friend void Describe(Fields& f, LoadingBar& bar);
  void Show(float percentage);

  Ref<SpriteRenderer> fill_;
  Ref<Text> percentage_;
  Ref<GameObject> thumb_;
  float width_ = 0;  // of the full bar
  float target_ = 0, shown_ = 0;
};

}  // namespace velkor::ui
