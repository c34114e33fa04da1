/*
 * Edits a line of text with typed characters while it has the focus. A press gives it the focus;
 * each update then looks for a touch elsewhere, takes what was typed and blinks the caret. SetText
 * stores a new text, shows it and tells listeners, and a line break ends the input and submits it.
 */
#include "engine/gui/input_text.h"

#include "base/text/utf8.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"

#include <algorithm>
#include <cmath>

namespace velkor {
namespace {

constexpr double kBlink = 0.5;  // seconds that the caret shows, and hides

// Counts characters, not bytes: "é" has two bytes in UTF-8 and counts once.
int CountCharacters(std::string_view text) {
  int count = 0;
  for (; !text.empty(); ++count) TakeCharacter(text);
  return count;
}

}  // namespace

void InputText::OnCreated() {
  // Typed text is shown as it is, not read as markup.
  if (label_) label_->SetMarkup(false);
  Show();
}

void InputText::SetParts(Text& label, GameObject* placeholder, GameObject* caret) {
  label_ = label;
  placeholder_ = placeholder;
  caret_ = caret;
  OnCreated();
}

void InputText::SetText(std::string text) {
  if (text == text_) return;
  text_ = std::move(text);
  Show();
  changed_.Dispatch(text_);
}

void InputText::SetFocus(bool hasFocus) {
  // A field without focus doesn't switch text input off, since another one may be using it.
  if (hasFocus || hasFocus_) GetScene().System<Input>().WantText(hasFocus);
  hasFocus_ = hasFocus;
  focusTime_ = GetScene().Clock().UnscaledTime();
  Show();
}

void InputText::OnPress(const Pointer&) {
  wasPressed_ = true;
  SetFocus(true);
}

void InputText::OnUpdate() {
  if (!hasFocus_) return;
  const auto& input = GetScene().System<Input>();
  // The flag is cleared first, at each update with focus, so a press on this field excuses only
  // the touches of one update.
  const bool isPressedElsewhere =
      !std::exchange(wasPressed_, false) &&
      std::ranges::any_of(input.Touches(), [](const Touch& touch) { return touch.phase == TouchPhase::Began; });
  if (isPressedElsewhere) return SetFocus(false);
  const std::string typed = input.TypedText();
  if (!typed.empty()) Take(typed);
  if (caret_) {
    const double time = GetScene().Clock().UnscaledTime() - focusTime_;
    // Take may have ended the focus just now. After 1.2 seconds the remainder is 0.2 and the caret
    // shows; after 0.7 it is hidden.
    caret_->SetActive(hasFocus_ && std::fmod(time, 2 * kBlink) < kBlink);
  }
}

void InputText::Take(std::string_view typed) {
  std::string text = text_;
  bool isEnded = false;
  while (!typed.empty() && !isEnded) {
    const std::string_view before = typed;
    const char32_t letter = TakeCharacter(typed);
    if (letter == '\b') {
      DropLastCharacter(text);
    } else if (letter == '\n') {
      isEnded = true;
    } else if (mostLetters_ == 0 || CountCharacters(text) < mostLetters_) {
      // Appends the bytes that TakeCharacter has just removed: if 3 were left before and 1 is now,
      // the first 2.
      text += before.substr(0, before.size() - typed.size());
    }
  }
  // A listener to the change may destroy the field. All edits are made on a copy, so listeners
  // hear of them once.
  const Ref<InputText> self(*this);
  SetText(std::move(text));
  if (!isEnded || !self) return;
  // The focus goes first, so that a listener to the submission can give it back.
  SetFocus(false);
  submitted_.Dispatch(text_);
}

void InputText::Show() {
  if (placeholder_) placeholder_->SetActive(text_.empty() && !hasFocus_);
  if (!label_) return;
  label_->SetText(text_);
  if (!caret_) return;
  caret_->SetActive(hasFocus_);
  const size_t letters = label_->Layout().Letters().size();
  // The caret stands at the right edge of the last letter, or of the label's bounds when there is
  // none.
  const Rectangle last = letters > 0 ? label_->LetterBox(letters - 1) : label_->LocalBounds().XY();
  const Vector3 end = label_->Object().ToWorld().Point({last.Right(), last.Center().y});
  caret_->SetPosition({end.XY(), caret_->Position().z});
}

void Describe(Fields& f, InputText& input) {
  f("Label", input.label_)("Placeholder", input.placeholder_)("Caret", input.caret_);
  f("MostLetters", input.mostLetters_)("Text", input.text_);
}

}  // namespace velkor
