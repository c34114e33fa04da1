/*
 * Wires the controls of the settings dialog to the services behind them and shows one of its two
 * cards at a time. `OnCreated` connects the plain buttons; `OnFirstFrame` then sets the toggles,
 * the sign-in row and the info text from the services' present state and starts building the
 * language list. While the cards slide, all of them are visible, and when they stop,
 * `ShowCurrentCard` hides the rest. Returning to the general card drops a language that was picked
 * but not confirmed.
 */
#include "meta/settings/settings_dialog.h"

#include "base/log/static_logger.h"
#include "base/text/text.h"
#include "base/time/device_clock.h"
#include "config/assets/asset_manifest_model.h"
#include "config/localizer.h"
#include "engine/templates/templates.h"
#include "engine/text/text.h"
#include "framework/app_config.h"
#include "meta/settings/language_card.h"
#include "network/account/device_profile.h"
#include "platform/notifications/notification_manager.h"
#include "platform/quality_manager.h"
#include "player/player_progress_manager.h"
#include "social/auth/social_auth_flow_controller.h"
#include "social/auth/social_user.h"
#include "social/profile_pic_controller.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/sound/sound_manager.h"
#include "ui/sound/vibration_manager.h"
#include "ui/widgets/buttons/toggle_button.h"
#include "ui/widgets/text/tooltip.h"
#include "ui/widgets/widget_parts.h"

#include <string>
#include <utility>

namespace velkor::meta {
namespace {

void ShowState(ui::ToggleButton& toggle) {
  toggle.SetButtonTextKey(toggle.IsButtonActive() ? "META/UI_ON_BUTTON" : "META/UI_OFF_BUTTON");
}

}  // namespace

void SettingsDialog::OnCreated() {
  // Set before the base class runs, so that it already holds while the slider is created.
  shouldCreateLeftRightButtons_ = false;
  SliderDialog::OnCreated();
  languageCard_ = Object().GetComponentInChildren<LanguageCard>(true);
  // This button lies outside the cards, so it stays in reach on both of them.
  SetUpButton(Object().Find("Body/Groups/Language/Button"), [this] { OnLanguageButtonPressed(); });
  SetUpButton(FindControl("Help/Button"), [this] { ShowSharedDialog(Config().edition.helpDialog); });
  SetUpButton(FindControl("Clear/Button"), [this] { ShowSharedDialog("ClearCacheDialog"); });
}

void SettingsDialog::OnFirstFrame() {
  SliderDialog::OnFirstFrame();
  SetUpToggles();
  SetUpSignIn();
  // The task is started on the dialog, not on the card, which `ShowCurrentCard` may hide while the
  // languages still load.
  if (languageCard_) StartTask(languageCard_->CoCreateLanguageButtons(Object()));
  SetupInfoText();
  // The row's toggle is wired in any case; the edition decides just whether the player sees it.
  if (GameObject* row = FindControl("Notification")) row->SetActive(Config().edition.hasNotificationSwitch);
  ShowCurrentCard();
}

GameObject* SettingsDialog::FindControl(std::string_view path) const {
  return Object().Find("Body/Cards/anchor/ui/GeneralCard/" + std::string(path));
}

void SettingsDialog::SetUpToggles() {
  auto& vibration = services_.Get<ui::VibrationManager>();
  auto& quality = services_.Get<platform::QualityManager>();
  auto& notifications = services_.Get<platform::NotificationManager>();
  SetUpToggle("Sound", Sounds().IsSoundEnabled(), [this] { Sounds().ToggleSound(); });
  SetUpToggle("Music", Sounds().IsMusicEnabled(), [this] { Sounds().ToggleMusic(); });
  SetUpToggle("Vibrate", vibration.IsVibrationEnabled(), [&vibration] { vibration.ToggleVibration(); });
  SetUpToggle("PowerSaving", quality.IsPowerSavingEnabled(), [&quality] { quality.TogglePowerSaving(); });
  // The state is read again after the switch, so the tooltip tells the new one.
  SetUpToggle("Notification", notifications.IsNotifEnabled(), [this, &notifications] {
    notifications.ToggleNotif();
    ShowNotificationTooltip(notifications.IsNotifEnabled());
  });
}

void SettingsDialog::SetUpToggle(std::string_view row, bool isOn, std::function<void()> toggle) {
  auto* button = ui::ComponentOf<ui::ToggleButton>(FindControl(std::string(row) + "/ToggleButton"));
  if (!button) return;
  // The initial state is set before the listener is added, so showing it can't switch the setting.
  button->SetButtonActive(isOn, false);
  ShowState(*button);
  // The label follows the button's own state and the bool is ignored. Button and service agree
  // because the button started from the service's value.
  Keep(button->ButtonToggledEvent().AddListener([this, button, toggle = std::move(toggle)](bool) {
    toggle();
    PlayClick();
    ShowState(*button);
  }));
}

void SettingsDialog::SetUpButton(GameObject* button, std::function<void()> pressed) {
  auto* widget = ui::ComponentOf<ui::BaseButton>(button);
  if (!widget) return;
  Keep(widget->ButtonPressedEvent().AddListener([this, pressed = std::move(pressed)] {
    if (IsClosing()) return;  // what it opens would cover the next screen
    PlayClick();
    pressed();
  }));
}

// Sets up the login button first and the player's name, picture and level after it. `isLoggedIn`
// describes the moment of the setup; the listener asks the service anew at each press.
void SettingsDialog::SetUpSignIn() {
  auto& signIn = services_.Get<network::ISignInFlow>();
  const bool isLoggedIn = signIn.IsLoggedIn();
  if (auto* toggle = ui::ComponentOf<ui::ToggleButton>(FindControl("Facebook/ToggleButton"))) {
    // Active means that a login is on offer: a guest sees an active button with the login text, a
    // signed-in player an inactive one with the logout text.
    toggle->SetButtonActive(!isLoggedIn, false);
    toggle->SetButtonTextKey(isLoggedIn ? "META/UI_LOGOUT_BUTTON" : "META/UI_LOGIN_BUTTON");
    toggle->Object().SetActive(Config().socialAuthStrategy != SocialAuthStrategy::AlwaysConnected);
    Keep(toggle->ButtonToggledEvent().AddListener([this, toggle, &signIn](bool) {
      if (IsClosing()) return;  // a restart may have begun, which signs the player in
      PlayClick();
      // A press doesn't settle anything yet, since a login takes time and a sign-out can still be
      // cancelled. The button is therefore set back to the actual state.
      toggle->SetButtonActive(!signIn.IsLoggedIn(), false);
      if (!signIn.IsLoggedIn()) {
        signIn.Login(network::sign_in_origin::kSettings);
      } else {
        OfferToSignOut();
      }
    }));
  }
  const bool asksGuests = Config().edition.asksGuestsToSignIn;
  // Guests see this label just in editions that ask them to sign in.
  if (GameObject* label = FindControl("Facebook/Label")) label->SetActive(!isLoggedIn && asksGuests);
  const GameObject* imageObject = FindControl("Facebook/ProfilePicture");
  // Without a picture, the name and the level are left as the template has them.
  if (!imageObject) return;
  auto* image = imageObject->GetComponent<social::ProfilePicController>();
  // A missing picture is accepted as the template's choice, but a picture without its controller
  // is a mistake in the template and is logged.
  if (!image)
    return QvLog::LogError(this, "Couldn't find profile pic controller. Check that component is not missing!");
  const auto* flow = services_.TryGet<social::ISocialAuthFlowController>();
  // Null without a social flow, without a login or when the flow has no user. The three cases look
  // the same below: a guest with the default picture.
  const social::SocialUser* user = flow && isLoggedIn ? flow->GetCurrentUser() : nullptr;
  if (GameObject* name = FindControl("Facebook/Name")) {
    // In editions that ask guests to sign in, a guest gets the label above instead of a name.
    name->SetActive(user || !asksGuests);
    // Markup goes off before the text is set, so a name that contains tags is shown letter by
    // letter.
    name->Require<Text>().SetMarkup(false);
    name->Require<Text>().SetText(user ? user->name : Texts().GetTranslation("META/GUEST"));
  }
  const int level = services_.Get<player::PlayerProgressManager>().CurrentLevel();
  // The profile call takes the level along; a guest's level has to be set on its own.
  if (user) return image->SetPlayerProfileInfo(*user, level);
  image->SetLevel(level);
  image->ShowDefaultUserImage();
}

void SettingsDialog::OfferToSignOut() const {
  ui::GenericDialog dialog;
  dialog.title = "DIALOG/SIGN_OUT_TITLE";
  dialog.message = "DIALOG/SIGN_OUT_CONTENT";
  dialog.ok = "META/UI_LOGOUT_BUTTON";
  dialog.cancel = "META/UI_CANCEL_BUTTON";
  dialog.hideCloseButton = true;
  // Captures the service rather than `this`, so the callback doesn't depend on the settings dialog
  // still being there.
  dialog.okPressed = [&signIn = services_.Get<network::ISignInFlow>()](ui::Dialog&) { signIn.Logout(); };
  services_.Get<ui::ILegacyDialogFactory>().ShowDialog(ui::DialogPriority::WARNING, dialog);
}

void SettingsDialog::SetupInfoText() {
  GameObject* info = FindControl("Info/infoText");
  if (!info) return;
  const auto& device = services_.Get<network::DeviceProfile>();
  // The order of the values has to match the placeholders in the translation. Trimming the joined
  // version and environment leaves no stray blank at the ends when the environment is empty.
  Texts().SetLocalizeComponentAndKey(*info, "DIALOG/SETTINGS_VERSION",
                                     {std::string(Trim(device.ClientVersion() + device.ClientEnvironment())),
                                      services_.Get<player::PlayerProgressManager>().GetAccountSupportCode(),
                                      services_.Get<config::AssetManifestModel>().ContentKey()});
}

void SettingsDialog::ShowNotificationTooltip(bool isOn) {
  GameObject* label = FindControl("Notification/Label");
  // The tooltip is created at the first switch and reused afterwards. If its template fails to
  // load, nothing is shown and the next switch tries again.
  if (!tooltip_ && label) {
    const Shared<Template> prefab = services_.Get<Resources>().Load<Template>("Prefabs/Widgets/Tooltip");
    if (!prefab) return;
    GameObject& object = GetScene().Instantiate(*prefab, label);
    object.SetLayerRecursively(RenderLayer::DialogEffects);
    object.SetLocalPosition({0, 20, -10});
    tooltip_ = object.GetComponent<ui::Tooltip>();
  }
  if (!tooltip_) return;
  // The date is that of the device in its local zone, not the server's.
  const DateTime today = services_.Get<DeviceClock>().UtcNow().ToLocal();
  tooltip_->ShowLocalized(isOn ? "DIALOG/SETTINGS_NOTIFICATION_ON_TOOLTIP" : "DIALOG/SETTINGS_NOTIFICATION_OFF_TOOLTIP",
                          0, 2, {std::to_string(today.Year()), today.Month(), today.Day()});
  tooltip_->SetUpArrow(false);
}

void SettingsDialog::ShowSharedDialog(std::string_view name) const {
  services_.Get<ui::ILegacyDialogFactory>().ShowDialogInAssetBundle(ui::DialogPriority::WARNING,
                                                                    ui::MainDialogBundle(Config()), std::string(name));
}

// One button serves both directions: from card 0 it slides to the languages, from there back to
// the general settings.
void SettingsDialog::OnLanguageButtonPressed() {
  if (CardIndex() == 0) return RightButtonPressed();
  if (languageCard_) languageCard_->RestoreCurrentLanguage();  // before the card leaves
  LeftButtonPressed();
}

// Cards that are hidden at rest have to be visible while they move; `OnSlideToEnd` hides them
// again.
void SettingsDialog::OnSlideToStart() {
  SliderDialog::OnSlideToStart();
  ShowAllCards();
}

void SettingsDialog::ShowAllCards() {
  for (const Ref<GameObject>& card : cards_) card->SetActive(true);
}

void SettingsDialog::OnSlideToEnd() {
  // Covers a return by dragging, which bypasses the language button. After a press of that button
  // it merely repeats the reset.
  if (CardIndex() == 0 && languageCard_) languageCard_->RestoreCurrentLanguage();
  ShowCurrentCard();
  SliderDialog::OnSlideToEnd();
}

// With card 1 in front, card 0 is hidden and the button reads "back"; with card 0 it reads
// "language". The text names where the button leads, not where the player is.
void SettingsDialog::ShowCurrentCard() {
  for (size_t i = 0; i < cards_.size(); ++i) cards_[i]->SetActive(static_cast<int>(i) == CardIndex());
  ui::SetLabelKey(Object().Find("Body/Groups/Language/Button/Text"),
                  CardIndex() == 0 ? "DIALOG/SETTINGS_LANGUAGE" : "DIALOG/SETTINGS_BACK");
}

void SettingsDialog::PlayClick() const {
  Sounds().PlaySoundEffect({"main", ui::SoundList::SFX_settings_button_toggle}, {.volume = 0.5f});
}

}  // namespace velkor::meta
