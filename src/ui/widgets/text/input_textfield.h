#pragma once

#include "base/async/signal.h"
#include "base/color.h"
#include "engine/audio/audio_clip.h"
#include "engine/text/text.h"
#include "ui/widgets/gui_widget_base.h"

#include <optional>
#include <string>
#include <string_view>

namespace velkor::ui {

/// A one-line text field with the children "text", "caret" and "fill". A tap gives it the focus; a touch elsewhere or
/// the return key removes it. What the text child shows at first is the placeholder. Owners validate the text.
class InputTextfield final : public GuiWidgetBase {
 public:
  /// What has been entered; empty while the placeholder shows.
  const std::string& GetText() const { return actualText_; }
  void SetText(std::string text);
  const std::string& DefaultText() const { return defaultText_; }
  /// The placeholder: a text key, or a text.
  void SetDefaultText(bool useKeys, std::string text);

  bool HasFocus() const { return hasFocus_; }
  void TextfieldGainFocus(bool isPlayingSound, bool isFiringEvent);
  void TextfieldLoseFocus(bool isPlayingSound, bool isFiringEvent);
  void SetHasCaret(bool hasCaret) { hasCaret_ = hasCaret; }

  Color GetTextColor() const { return textColor_.value_or(Color()); }
  void SetTextColor(Color color);
  void SetBackgroundFillColor(Color color);

  ReadOnlySignal<>& TextfieldGainFocusEvent() { return gainFocusEvent_; }
  ReadOnlySignal<>& TextfieldLoseFocusEvent() { return loseFocusEvent_; }
  ReadOnlySignal<>& TextfieldTextModifiedEvent() { return textModifiedEvent_; }

  void OnCreated() override;
  void OnDisabled() override;
  bool UpdateWidget() override;
  void NotBeingPressed() override { TextfieldLoseFocus(true, true); }

 private:
  friend void Describe(Fields& f, InputTextfield& field);
  void OnTapped() override { TextfieldGainFocus(true, true); }
  void TakeTypedText(std::string_view typed);
  void Show();

  bool isTextHidden_ = false, isTextClearedOnFocus_ = true;
  std::optional<Color> defaultTextColor_;
  Shared<AudioClip> gainFocusSound_, loseFocusSound_;

  Ref<Text> label_;
  Ref<GameObject> caret_;
  std::string actualText_, defaultText_;
  bool isDefaultTextKey_ = false;
  std::optional<Color> textColor_;
  bool hasFocus_ = false, hasCaret_ = true;
  double caretStart_ = 0;
  Signal<> gainFocusEvent_, loseFocusEvent_, textModifiedEvent_;
};

}  // namespace velkor::ui
