/*
 * Keeps a checked flag and mirrors it in what the player sees and hears. Taps and re-enabling go
 * through the same setter as calls from code, and a virtual method leaves the display to the
 * derived class.
 */
#include "ui/widgets/buttons/checkbox.h"

#include "base/log/static_logger.h"
#include "engine/templates/fields.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {

// The flag is stored first because ShowChecked reads it to choose the visual.
void CheckboxBase::SetChecked(bool isChecked, bool isPlayingSound, bool isFiringEvent) {
  isChecked_ = isChecked;
  ShowChecked();
  if (isPlayingSound) PlaySound(checkedSound_);
  if (isFiringEvent) modifiedEvent_.Dispatch(isChecked);
}

void CheckboxBase::SetCheckboxEnabled(bool isEnabled) {
  SetAcceptingInput(isEnabled);
  // Enabling unchecks without sound or event; disabling leaves the flag as it was.
  isEnabled ? SetChecked(false) : ShowDisabled();
}

void Describe(Fields& f, CheckboxBase& checkbox) {
  Describe(f, static_cast<GuiWidgetBase&>(checkbox));
  f("CheckedSound", checkbox.checkedSound_)("IsChecked", checkbox.isChecked_);
}

void GameObjectCheckbox::OnCreated() {
  CheckboxBase::OnCreated();
  FindPart(checked_, Object(), "checked");
  FindPart(unchecked_, Object(), "unchecked");
  FindPart(disabled_, Object(), "disabled");
  // The template may have set the flag, so the first look is drawn here, without an event.
  if (checked_ && unchecked_) return IsAcceptingInput() ? ShowChecked() : ShowDisabled();
  QvLog::LogError("Checkbox named \"{}\" is lacking a check or unchecked state and isn't going to function correctly!",
                  Object().Name());
}

void GameObjectCheckbox::ShowOnly(const Ref<GameObject>& visual) const {
  for (const Ref<GameObject>& part : {checked_, unchecked_, disabled_}) ShowPart(part, part == visual);
}

void Describe(Fields& f, GameObjectCheckbox& checkbox) {
  Describe(f, static_cast<CheckboxBase&>(checkbox));
  f("CheckedVisual", checkbox.checked_)("UncheckedVisual", checkbox.unchecked_)("DisabledVisual", checkbox.disabled_);
}

}  // namespace velkor::ui
