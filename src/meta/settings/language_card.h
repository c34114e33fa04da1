#pragma once

#include "engine/scene/component.h"
#include "meta/forward.h"

#include <string>
#include <vector>

namespace velkor::meta {

/// The settings' list of languages: a copy of "Group/TemplateButton" for each. Picking one previews it in the dialog;
/// "Confirm/Button" switches to it and restarts the app.
class LanguageCard final : public Component {
 public:
  using Dependencies =
      Uses<config::ConfigsMap, EventManager, ui::IDialogQueueManager, PlayerPrefs, Resources, ui::SoundManager>;

  void Inject(Dependencies services, config::Localizer& texts);

  /// `dialog` is the object whose texts show the preview.
  Task<> CoCreateLanguageButtons(GameObject& dialog);
  void RestoreCurrentLanguage();

 private:
  void AddButton(const GameObject& original, const config::LanguageData& language);
  void Pick(std::string code);
  void Confirm();
  void PlayClick() const;

  Dependencies services_;
  config::Localizer* texts_ = nullptr;
  Ref<GameObject> dialog_;
  std::vector<Ref<ui::ToggleButton>> buttons_;  // named after their language codes
  Ref<ui::ToggleButton> confirm_;
  std::string activeLanguage_;
};

}  // namespace velkor::meta
