/*
 * Builds a button for each configured language and tracks one picked code. A press goes through
 * `Pick`, which redraws the buttons, previews the texts and unlocks the confirm button if the pick
 * differs from the current language; `Confirm` then closes the dialog and restarts with that code.
 * `CoCreateLanguageButtons` has to run before any pick, since it sets the dialog that the preview
 * writes to.
 */
#include "meta/settings/language_card.h"

#include "config/configs_map.h"
#include "config/localizer.h"
#include "config/texts/localization_config.h"
#include "engine/input/box_collider.h"
#include "engine/resources.h"
#include "engine/scene/scene.h"
#include "engine/text/text.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/sound/sound_manager.h"
#include "ui/widgets/buttons/toggle_button.h"
#include "ui/widgets/widget_parts.h"

#include <utility>

namespace velkor::meta {
namespace {

// Look and pressability are separate: the picked language looks active but can't be pressed again.
void SetState(ui::ToggleButton& button, bool isOn, bool isPressable) {
  button.SetButtonActive(isOn, false);
  if (auto* collider = button.GetComponent<BoxCollider>()) collider->SetEnabled(isPressable);
}

}  // namespace

void LanguageCard::Inject(Dependencies services, config::Localizer& texts) {
  services_ = services;
  texts_ = &texts;
}

Task<> LanguageCard::CoCreateLanguageButtons(GameObject& dialog) {
  dialog_ = dialog;
  if (const GameObject* confirm = Object().Find("Confirm/Button")) confirm_ = confirm->GetComponent<ui::ToggleButton>();
  if (confirm_) Keep(confirm_->ButtonToggledEvent().AddListener([this](bool) { Confirm(); }));
  // No buttons exist yet, so this just sets the pick and locks the confirm button while the
  // languages load.
  RestoreCurrentLanguage();

  const Ref<GameObject> original = Object().Find("Group/TemplateButton");
  // The template is hidden and serves as the source of the copies, which `AddButton` switches on
  // again.
  if (original) original->SetActive(false);
  auto& configs = services_.Get<config::ConfigsMap>();
  const auto languages = co_await configs.GetYendraConfig<config::LanguageConfig>(config::ConfigKeys::Languages);
  if (!languages || !original) co_return;
  for (const config::LanguageData& language : languages->availableLanguages) AddButton(*original, language);
  // Repeated now that there are buttons, to mark the current language among them.
  RestoreCurrentLanguage();
}

void LanguageCard::AddButton(const GameObject& original, const config::LanguageData& language) {
  GameObject& object = GetScene().Instantiate(original, original.Parent());
  // `Pick` finds the chosen button by this name.
  object.SetName(language.code);
  object.SetActive(true);
  if (auto* text = ui::FindComponent<Text>(object, "Text")) {
    // If the font can't be loaded, the copy keeps the template's.
    if (Shared<Font> font = services_.Get<Resources>().Load<Font>(language.font)) text->SetFont(std::move(font));
    text->SetText(language.name);
  }
  auto* button = object.GetComponent<ui::ToggleButton>();
  if (!button) return;
  buttons_.emplace_back(button);
  // The code is copied because `language` refers to config data that the listener may outlive.
  Keep(button->ButtonToggledEvent().AddListener([this, code = language.code](bool) {
    PlayClick();
    Pick(code);
  }));
}

void LanguageCard::RestoreCurrentLanguage() { Pick(texts_->CurrentLanguageCode()); }

// With "en" current, picking "de" locks "de" as active, frees "en" and unlocks the confirm button;
// picking "en" again reverses all three.
void LanguageCard::Pick(std::string code) {
  activeLanguage_ = std::move(code);
  for (const Ref<ui::ToggleButton>& button : buttons_) {
    const bool isPicked = button->Object().Name() == activeLanguage_;
    SetState(*button, isPicked, !isPicked);
  }
  texts_->PreviewLanguage(*dialog_, activeLanguage_);
  const bool isChange = activeLanguage_ != texts_->CurrentLanguageCode();
  if (confirm_) SetState(*confirm_, isChange, isChange);
}

void LanguageCard::Confirm() {
  PlayClick();
  // Stays lit but locked, so a second press can't request another restart.
  SetState(*confirm_, true, false);
  services_.Get<ui::IDialogQueueManager>().CloseCurrentDialog(false);
  // Behind the loading screen: until the restart has fetched the new texts, the screen would mix two languages.
  services_.Get<EventManager>().restartAppWithLoadAndStartup.Dispatch(
      [&texts = *texts_, &prefs = services_.Get<PlayerPrefs>(), code = activeLanguage_] {
        // The task holds a copy of the code and no `this`, since the dialog with this card is
        // already told to close.
        texts.SetCurrentLanguageCode(code);
        prefs.Save();
        return TaskHandle();
      });
}

void LanguageCard::PlayClick() const {
  services_.Get<ui::SoundManager>().PlaySoundEffect({"main", ui::SoundList::SFX_settings_button_toggle},
                                                    {.volume = 0.5f});
}

}  // namespace velkor::meta
