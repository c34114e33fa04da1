/*
 * Fills in and wires the dialogs around signing in. Cancelling the login dialog leads to the
 * benefits dialog. The synced dialog picks its content from the sign-in response: it compares two
 * games in rows if the account's progress is known, and otherwise shows a message. The new-device
 * dialog either logs in again or opens the dialog for managing saved data, both started by
 * messages that `Describe` ties to its methods.
 */
#include "social/widgets/sign_in_dialogs.h"

#include "commerce/purchases/purchase_flow_controller.h"
#include "config/localizer.h"
#include "engine/templates/fields.h"
#include "engine/text/text.h"
#include "network/account/sign_in_controllers.h"
#include "player/player_progress_manager.h"
#include "social/auth/social_auth_flow_controller.h"
#include "social/auth/social_user.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/sound/sound_manager.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::social {

void FacebookLoginDialog::OnCreated() {
  Dialog::OnCreated();
  SetCancelCallback([this](Dialog&) {
    services_.Get<ui::ILegacyDialogFactory>().ShowDialogInAssetBundle(
        ui::DialogPriority::NONE, ui::MainDialogBundle(Config()), "FacebookBenefitsDialog");
  });
}

// Does nothing in a template without the anchor.
void FacebookBenefitsDialog::ShowCharacter(bool isShown) {
  if (GameObject* character = Object().FindDeep("CharacterAnchor")) character->SetActive(isShown);
}

void FacebookDeviceSyncedDialog::OnCreated() {
  Dialog::OnCreated();
  SetOkCallback([this](Dialog&) {
    Sounds().PlaySoundEffect({"main", ui::SoundList::SFX_message_click_vanish_generic_V2_flourish});
  });
  const auto& signIn = services_.Get<ISocialAuthFlowController>();
  // Without a current user the template's title stays.
  if (const SocialUser* user = signIn.GetCurrentUser())
    SetTitle(false, Texts().GetTranslation("DIALOG/FACEBOOK_SYNCED_TITLE", {user->name}));
  const network::AuthResponse* response = signIn.GetAuthResponse();
  // If the account is the same as before, there are no two games to compare, and the rest of the
  // template stays as it is.
  if (!response || !response->hasChangedAccount) return;
  GameObject* games = FindBodyPart("Games");
  const bool isPackageWaiting = services_.Get<commerce::PurchaseFlowController>().IsPackageOnItsWay();
  // Both are needed for the comparison: the account's progress from the response and a "Games"
  // part in the template. If either is missing, the message in the other branch stands in for it.
  if (const auto& own = response->facebookProgress; own && games) {
    const auto& guest = services_.Get<player::PlayerProgressManager>();
    ShowGame(games->Find("Own"), own->level, own->balances.credits);
    // The guest's figures come from the progress manager, not from the response, so they are what
    // this device holds at the moment the dialog is created.
    ShowGame(games->Find("Guest"), guest.ActualLevel(), guest.CreditsBalance());
    if (GameObject* explanation = games->Find("Guest/Explanation"); explanation && isPackageWaiting)
      Texts().SetLocalizeComponentAndKey(*explanation, "DIALOG/GUESTS_PACKAGE_WAITS", {});
    // A template that has "Games" must have these three parts as well, since they are used without
    // a check.
    for (const char* part : {"Rays", "Player", "NP-messageText"}) FindBodyPart(part)->SetActive(false);
    games->SetActive(true);
  } else {
    SetMessage(true, isPackageWaiting ? "DIALOG/GUESTS_PACKAGE_WAITS" : "DIALOG/SIGNED_IN_ELSEWHERE");
  }
  // Runs after either branch, on the pictures of both layouts, for instance
  // "Games/Own/ProfilePicture/LevelPlacard". A path that isn't in the template is skipped.
  for (const char* picture : {"Games/Own", "Player"}) {
    GameObject* guestsLevel = FindBodyPart(fmt::format("{}/ProfilePicture/LevelPlacard", picture));
    if (guestsLevel) guestsLevel->Destroy();
  }
}

// A missing row is skipped, but a row that exists must have both texts. Level 12 appears as plain
// "12", while the chips are formatted by the localizer.
void FacebookDeviceSyncedDialog::ShowGame(GameObject* row, int level, const Decimal& chips) const {
  if (!row) return;
  row->Require<Text>("Level/Text").SetText(std::to_string(level));
  row->Require<Text>("Chips").SetText(Texts().GetFormattedNumber(chips));
}

void FacebookNewDeviceDialog::ContinueProgress() { StartTask(CoReconnect()); }

Task<> FacebookNewDeviceDialog::CoReconnect() {
  // Keeps a second press from starting another login while this one is awaited. After a failed
  // login the buttons come back, so the player can try again.
  SetAllButtonsEnabled(false);
  co_await services_.Get<network::ISignInFlow>().Login("reconnect");
  SetAllButtonsEnabled(true);  // a login that succeeds has dismissed the dialog by now
}

void FacebookNewDeviceDialog::ManageSavedData() {
  services_.Get<ui::ILegacyDialogFactory>().ShowDialogInAssetBundle(ui::DialogPriority::NONE, "main",
                                                                    "prefabs/Dialogs/FacebookManageDataDialog");
  CloseWith();  // or else the other would wait behind it
}

void FacebookNewDeviceDialog::SetAllButtonsEnabled(bool isEnabled) {
  // Sets every button below the dialog alike and remembers no earlier state, so a button that was
  // disabled for another reason is enabled too once the login returns.
  for (ui::BaseButton* button : Object().GetComponentsInChildren<ui::BaseButton>()) button->SetButtonEnabled(isEnabled);
}

void Describe(Fields& f, FacebookNewDeviceDialog& dialog) {
  // The base class goes first, so that the dialog keeps the fields and messages of a plain one.
  Describe(f, static_cast<ui::Dialog&>(dialog));
  f.Message("ContinueProgress", &FacebookNewDeviceDialog::ContinueProgress);
  f.Message("ManageSavedData", &FacebookNewDeviceDialog::ManageSavedData);
}

}  // namespace velkor::social
