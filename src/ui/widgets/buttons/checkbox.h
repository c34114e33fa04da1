#pragma once

#include "base/async/signal.h"
#include "engine/audio/audio_clip.h"
#include "ui/widgets/gui_widget_base.h"

#include <any>

namespace velkor::ui {

/// A flag that flips when a finger is lifted over it.
class CheckboxBase : public GuiWidgetBase {
 public:
  bool IsChecked() const { return isChecked_; }
  void SetChecked(bool isChecked, bool isPlayingSound = false, bool isFiringEvent = false);
  void ToggleCheckbox() { SetChecked(!isChecked_, true, true); }
  /// Enabling also unchecks it.
  void SetCheckboxEnabled(bool isEnabled);
  /// With the new state.
  ReadOnlySignal<bool>& OnCheckboxModifiedEvent() { return modifiedEvent_; }
  /// Any value of the owner's.
  std::any& Tag() { return tag_; }

 protected:
  virtual void ShowChecked() {}
  virtual void ShowDisabled() {}

 private:
  friend void Describe(Fields& f, CheckboxBase& checkbox);
  void OnTapped() override { ToggleCheckbox(); }

  Shared<AudioClip> checkedSound_;
  bool isChecked_ = false;
  std::any tag_;
  Signal<bool> modifiedEvent_;
};
void Describe(Fields& f, CheckboxBase& checkbox);

/// A check box that shows one of its children "checked", "unchecked" and "disabled".
class GameObjectCheckbox final : public CheckboxBase {
 public:
  void OnCreated() override;

 private:
  friend void Describe(Fields& f, GameObjectCheckbox& checkbox);
  void ShowChecked() override { ShowOnly(IsChecked() ? checked_ : unchecked_); }
  void ShowDisabled() override { ShowOnly(disabled_); }
  void ShowOnly(const Ref<GameObject>& visual) const;

  Ref<GameObject> checked_, unchecked_, disabled_;
};

}  // namespace velkor::ui
