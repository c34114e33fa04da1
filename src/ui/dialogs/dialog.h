#pragma once

#include "engine/gui/button.h"
#include "engine/scene/component.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"

#include <functional>
#include <optional>
#include <string>
#include <utility>

namespace velkor::config {
class Localizer;
}

namespace velkor::ui {

/// A message to the player, with a button or two.
class Dialog final : public Component {
 public:
  void Inject(config::Localizer& texts) { texts_ = &texts; }
  void Show(GenericDialog content);
  void Close();

  const GenericDialog& Content() const { return content_; }
  /// It has gone, whichever button was pressed.
  void SetDismissed(std::function<void()> dismissed) { dismissed_ = std::move(dismissed); }

  void PressOk();
  void PressCancel();

 private:
  friend void Describe(Fields& f, Dialog& dialog);
  void ShowButton(Ref<Button>& button, const std::optional<std::string>& text, float x);
  void ShowText(GameObject& object, const std::string& text);

  config::Localizer* texts_ = nullptr;
  GenericDialog content_;
  Ref<GameObject> title_, message_;
  Ref<Button> ok_, cancel_;
  std::function<void()> dismissed_;
};

}  // namespace velkor::ui
