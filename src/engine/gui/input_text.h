#pragma once

#include "base/async/signal.h"
#include "engine/input/pointers.h"
#include "engine/scene/component.h"
#include "engine/templates/fields.h"
#include "engine/text/text.h"

#include <string>
#include <string_view>

namespace velkor {

/// A line that the player writes. Its object, or one below, needs a collider: a press there begins, one elsewhere ends.
class InputText final : public Component, public PressTarget {
 public:
  const std::string& GetText() const { return text_; }
  void SetText(std::string text);
  /// For one that no template describes.
  void SetParts(Text& label, GameObject* placeholder, GameObject* caret);

  bool HasFocus() const { return hasFocus_; }
  void SetFocus(bool hasFocus);

  ReadOnlySignal<std::string>& Changed() { return changed_; }
  /// The player has ended the line.
  ReadOnlySignal<std::string>& Submitted() { return submitted_; }

  void OnCreated() override;
  void OnUpdate() override;
  void OnDisabled() override { SetFocus(false); }
  void OnPress(const Pointer&) override;

 private:
  friend void Describe(Fields& f, InputText& input);
  void Take(std::string_view typed);
  void Show();

  Ref<Text> label_;
  Ref<GameObject> placeholder_;  // active while there is no text
  Ref<GameObject> caret_;        // is after the last character
  int mostLetters_ = 0;          // 0: no limit
  std::string text_;
  Signal<std::string> changed_, submitted_;
  bool hasFocus_ = false;
  bool wasPressed_ = false;  // in this frame
  double focusTime_ = 0;
};

}  // namespace velkor
