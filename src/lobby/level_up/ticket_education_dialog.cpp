/*
 * Sets up a dialog's button and unlock text from three facts: whether the dice game is on screen,
 * whether it is unlocked and whether its bundles are cached. A press closes the dialog and then
 * leads either into the game or to its card in the lobby.
 */
#include "lobby/level_up/ticket_education_dialog.h"

#include "config/i_asset_bundle_loader.h"
#include "framework/game_manager.h"
#include "lobby/slider/lobby_view.h"
#include "player/unlockables_manager.h"
#include "sequencer/routing/game_manifest_model.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/widget_parts.h"

#include <algorithm>

namespace velkor::lobby {

using sequencer::EventActionPreset;

namespace {

constexpr const char* kLuckyDiceGameName = "LuckyDice";

// A preset that isn't configured counts as not being on screen.
bool IsCurrentScreen(Uses<ui::IMainController, sequencer::PresetEventActionLoader> services, EventActionPreset preset) {
  const auto& presets = services.Get<sequencer::PresetEventActionLoader>();
  return presets.HasPreset(preset) &&
         services.Get<ui::IMainController>().SubViewCurrentlyLoaded(presets.GetActionFromPreset(preset));
}

bool IsDownloaded(Uses<sequencer::GameManifestModel, config::IAssetBundleLoader> services) {
  const auto game = services.Get<sequencer::GameManifestModel>().GetFromGameName(kLuckyDiceGameName);
  auto& bundles = services.Get<config::IAssetBundleLoader>();
  // A game missing from the manifest counts as not downloaded, while one that requires no bundles
  // counts as downloaded.
  return game && std::ranges::all_of(game->requiredBundles, [&](const auto& id) { return bundles.IsBundleCached(id); });
}

}  // namespace

void TicketEducationDialog::OnFirstFrame() {
  Dialog::OnFirstFrame();
  const auto& unlockables = services_.Get<player::UnlockablesManager>();
  const bool isInGame = IsCurrentScreen(services_, EventActionPreset::Tickets);
  const bool isUnlocked = unlockables.IsGameOrMetaFeatureUnlock(kLuckyDiceGameName);
  GameObject* object = FindBodyPart("NP-viewTicketsButton");
  // At most one of the two parts is visible: the button when unlocked, the text when locked, and
  // neither inside the game.
  ui::ShowPart(object, !isInGame && isUnlocked);
  ui::ShowPart(FindBodyPart("NP-unlockText"), !isInGame && !isUnlocked);
  ui::SetLabelKey(FindBodyPart("NP-unlockText"), "DIALOG/TICKET_POINTS_UNLOCK_AT_LEVEL",
                  {unlockables.GetUnlockLevelForGameOrMetaFeature(kLuckyDiceGameName)});

  auto* button = object ? object->GetComponent<ui::BaseButton>() : nullptr;
  if (!button) return;
  // Read once and captured, so the button's text and its destination agree even if a download ends
  // while the dialog is open.
  const bool isDownloaded = IsDownloaded(services_);
  if (!isDownloaded) button->SetButtonTextKey("DIALOG/LUCKY_DICE_DL_LOBBY");
  Keep(button->ButtonPressedEvent().AddListener([this, button, isDownloaded] {
    // Keeps a second press from closing the dialog twice.
    button->SetButtonEnabled(false);
    CloseWith([this, isDownloaded](Dialog&) { isDownloaded ? ShowTicketView() : OnGoToLobby(); });
  }));
}

void TicketEducationDialog::ShowTicketView() {
  // Set before the action starts, so that whatever the action runs already finds the dice game
  // here.
  services_.Get<GameManager>().gameId = kLuckyDiceGameName;
  services_.Get<sequencer::IActionRouter>().StartAction(EventActionPreset::Tickets);
}

void TicketEducationDialog::OnGoToLobby() {
  // Outside the lobby, the game's name is left in previousGameId before the lobby opens. In a
  // lobby that is already open, the view scrolls to the card; a subview of another type is left as
  // it is.
  if (!IsCurrentScreen(services_, EventActionPreset::Games)) {
    services_.Get<GameManager>().previousGameId = kLuckyDiceGameName;
    services_.Get<sequencer::IActionRouter>().StartAction(EventActionPreset::Games);
  } else if (auto* lobby = dynamic_cast<LobbyView*>(services_.Get<ui::IMainController>().GetSubview())) {
    lobby->GoToPageWithCardId(kLuckyDiceGameName, true);
  }
}

}  // namespace velkor::lobby
