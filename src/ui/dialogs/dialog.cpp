#include "ui/dialogs/dialog.h"

#include "config/localizer.h"
#include "engine/templates/fields.h"
#include "engine/text/text.h"

#include <optional>
#include <string>
#include <utility>

namespace velkor::ui {

void Dialog::Show(GenericDialog content) {
  content_ = std::move(content);
  ShowText(*title_, content_.title);
  ShowText(*message_, content_.message);
  constexpr float kBeside = 210;
  const bool isChoice = content_.ok && content_.cancel;
  ShowButton(ok_, content_.ok, isChoice ? kBeside : 0);
  ShowButton(cancel_, content_.cancel, isChoice ? -kBeside : 0);
  if (content_.shown) content_.shown(*this);
}

void Dialog::ShowText(GameObject& object, const std::string& text) {
  if (content_.useKeys) {
    texts_->SetLocalizeComponentAndKey(object, text, content_.messageParams);
  } else {
    object.GetComponent<Text>()->SetText(text);
  }
}

void Dialog::ShowButton(Ref<Button>& button, const std::optional<std::string>& text, float x) {
  GameObject& object = button->Object();
  object.SetActive(text.has_value());
  const Vector3 place = object.LocalPosition();
  object.SetLocalPosition({x, place.y, place.z});
  if (text) ShowText(*object.Find("Label"), *text);
}

void Dialog::PressOk() {
  const auto pressed = content_.okPressed;
  if (content_.isOkButtonDismissing) Close();
  if (pressed) pressed(*this);
}

void Dialog::PressCancel() {
  const auto pressed = content_.cancelPressed;
  Close();
  if (pressed) pressed(*this);
}

void Dialog::Close() {
  if (!IsAlive()) return;
  Object().Destroy();
  if (const auto dismissed = std::exchange(dismissed_, nullptr)) dismissed();
}

void Describe(Fields& f, Dialog& dialog) {
  f("Title", dialog.title_)("Message", dialog.message_)("Ok", dialog.ok_)("Cancel", dialog.cancel_);
  f.Message("PressOk", &Dialog::PressOk).Message("PressCancel", &Dialog::PressCancel);
}

}  // namespace velkor::ui
