/*
 * Edits a string with the typed characters while the field has the focus, and shows it, its mask
 * or the placeholder in a single label. Gaining the focus asks the scene's input for text, and
 * each widget update then applies what was typed through `SetText`. `Show` derives the label from
 * the current state and does nothing until `OnCreated` has found it, so texts and colors may be
 * set earlier.
 */
#include "ui/widgets/text/input_textfield.h"

#include "base/text/utf8.h"
#include "config/texts/localized_text.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {

namespace {

constexpr double kCaretFlashTime = 0.4;  // seconds

// Gives one star for each character rather than each byte, so "é" with its two bytes becomes a
// single star.
std::string Masked(std::string_view text) {
  std::string masked;
  while (!text.empty()) masked += TakeCharacter(text) == '\n' ? '\n' : '*';
  return masked;
}

}  // namespace

void InputTextfield::OnCreated() {
  GuiWidgetBase::OnCreated();
  caret_ = Object().Find("caret");
  ShowPart(caret_, false);
  label_ = FindComponent<Text>(Object(), "text");
  if (!label_) return;
  label_->SetMarkup(false);
  // A color or placeholder that was set before creation wins over the label's own.
  if (!textColor_) textColor_ = label_->GetColor();
  if (defaultText_.empty()) {
    const auto* localized = label_->GetComponent<config::LocalizedText>();
    isDefaultTextKey_ = localized && !localized->Key().empty();
    defaultText_ = isDefaultTextKey_ ? localized->Key() : label_->GetText();
  }
  Show();
}

void InputTextfield::OnDisabled() {
  GuiWidgetBase::OnDisabled();
  TextfieldLoseFocus(false, false);
}

void InputTextfield::SetText(std::string text) {
  if (text == actualText_) return;
  actualText_ = std::move(text);
  Show();
  textModifiedEvent_.Dispatch();
}

void InputTextfield::SetDefaultText(bool useKeys, std::string text) {
  isDefaultTextKey_ = useKeys;
  defaultText_ = std::move(text);
  Show();
}

void InputTextfield::TextfieldGainFocus(bool isPlayingSound, bool isFiringEvent) {
  GetScene().System<Input>().WantText(true);  // also brings back a keyboard that the player has closed
  // With the focus already held, the sound, the event and the clearing aren't repeated.
  if (std::exchange(hasFocus_, true)) return;
  caretStart_ = GetScene().Clock().RealTime();
  Show();
  if (isPlayingSound) PlaySound(gainFocusSound_);
  if (isFiringEvent) gainFocusEvent_.Dispatch();
  // This comes last, so handlers of the focus event can still read the old text.
  if (isTextClearedOnFocus_) SetText("");
}

void InputTextfield::TextfieldLoseFocus(bool isPlayingSound, bool isFiringEvent) {
  // Leaving here also keeps a field without the focus from withdrawing the text input that another
  // field has asked for.
  if (!std::exchange(hasFocus_, false)) return;
  GetScene().System<Input>().WantText(false);
  ShowPart(caret_, false);
  Show();
  if (isPlayingSound) PlaySound(loseFocusSound_);
  if (isFiringEvent) loseFocusEvent_.Dispatch();
}

bool InputTextfield::UpdateWidget() {
  const bool isPressed = GuiWidgetBase::UpdateWidget();
  if (!hasFocus_) return isPressed;
  const double time = GetScene().Clock().RealTime() - caretStart_;
  // The caret shows in the first half of each 0.8 s cycle: visible 0.3 s after the focus, hidden
  // at 0.5 s, visible again at 0.9 s.
  ShowPart(caret_, hasCaret_ && std::fmod(time, 2 * kCaretFlashTime) < kCaretFlashTime);
  TakeTypedText(GetScene().System<Input>().TypedText());
  return isPressed;
}

void InputTextfield::TakeTypedText(std::string_view typed) {
  // The focus is tested each time, as a handler called by `SetText` may remove it; the remaining
  // input is then dropped.
  while (!typed.empty() && hasFocus_) {
    const std::string_view rest = typed;
    const char32_t letter = TakeCharacter(typed);
    if (letter == '\n' || letter == '\r') return TextfieldLoseFocus(true, true);
    std::string text = actualText_;
    if (letter == '\b') {
      DropLastCharacter(text);
    } else {
      // `typed` has been shortened by one character, so the difference is that character's bytes:
      // for "éa", 3 - 1 = 2.
      text += rest.substr(0, rest.size() - typed.size());
    }
    SetText(std::move(text));
  }
}

void InputTextfield::Show() {
  if (!label_) return;
  GameObject& label = label_->Object();
  const bool showsDefault = actualText_.empty() && !hasFocus_;
  label_->SetColor(showsDefault ? defaultTextColor_.value_or(GetTextColor()) : GetTextColor());
  if (showsDefault) return isDefaultTextKey_ ? SetLabelKey(&label, defaultText_) : SetLabelText(&label, defaultText_);
  SetLabelText(&label, isTextHidden_ ? Masked(actualText_) : actualText_);
  // Needs the new text in the label, whose right edge it uses: position 10, bounds up to 40 and
  // scale 0.5 put the caret at 30.
  SetLocalX(caret_.Get(), label.LocalPosition().x + label_->LocalBounds().high.x * label.LocalScale().x);
}

void InputTextfield::SetTextColor(Color color) {
  textColor_ = color;
  Show();
}

void InputTextfield::SetBackgroundFillColor(Color color) {
  if (auto* fill = FindComponent<SpriteRenderer>(Object(), "fill")) fill->SetColor(color);
}

void Describe(Fields& f, InputTextfield& field) {
  Describe(f, static_cast<GuiWidgetBase&>(field));
  f("IsTextHidden", field.isTextHidden_)("IsTextClearedOnFocus", field.isTextClearedOnFocus_);
  f("DefaultTextColor", field.defaultTextColor_);
  f("GainFocusSound", field.gainFocusSound_)("LoseFocusSound", field.loseFocusSound_);
}

}  // namespace velkor::ui
