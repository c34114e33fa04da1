#pragma once

#include "engine/audio/audio_clip.h"
#include "engine/gui/button.h"
#include "engine/gui/toggle.h"
#include "ui/forward.h"

namespace velkor::ui {

/// The sparkle and the sound with which a control of the engine answers a click.
struct TapFeedback {
  void Play() const;

  WidgetDependencies* services = nullptr;
  bool hasTapEffect = false;
  Shared<AudioClip> clickSound;
};

/// The engine's button with tap feedback.
class UIButton final : public Button {
 public:
  void Inject(WidgetDependencies& services) { feedback_.services = &services; }
  void OnClick(const Pointer& pointer) override;

 private:
  friend void Describe(Fields& f, UIButton& button);
  TapFeedback feedback_;
};

/// The engine's toggle with tap feedback, and with one object for on and another for off.
class UIToggleSwap final : public Toggle {
 public:
  void Inject(WidgetDependencies& services) { feedback_.services = &services; }
  void SetValueWithoutTriggerEvent(bool value) { SetOn(value, false); }
  void OnClick(const Pointer& pointer) override;

 private:
  friend void Describe(Fields& f, UIToggleSwap& toggle);
  void Show() override;

  TapFeedback feedback_;
  Ref<GameObject> selectedObject_, unselectedObject_;
};

}  // namespace velkor::ui
