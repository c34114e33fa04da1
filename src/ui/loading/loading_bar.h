#pragma once

#include "engine/draw/sprite_renderer.h"
#include "engine/scene/component.h"

namespace velkor {
class LoadingProgressModel;
}

namespace velkor::ui {

/// Shows how far loading has come, from 0 to 100. It never goes back.
class LoadingBar final : public Component {
 public:
  void Inject(LoadingProgressModel& progress) { progress_ = &progress; }
  void RollUpProgress(float percentage);
  /// Whether it shows the end.
  bool IsFull() const { return shown_ >= 100; }

  void OnEnabled() override;
  void OnUpdate() override;

 private:
  friend void Describe(Fields& f, LoadingBar& bar);
  void Show(float percentage);

  LoadingProgressModel* progress_ = nullptr;
  Ref<SpriteRenderer> fill_;
  float width_ = 0;  // of the full bar
  float target_ = 0, shown_ = 0;
};

}  // namespace velkor::ui
