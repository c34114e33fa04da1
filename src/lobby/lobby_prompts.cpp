#include "lobby/lobby_prompts.h"

#include "framework/prefs/player_prefs.h"
#include "lobby/lobby_hooks.h"
#include "platform/deep_links/deeplink_manager.h"
#include "sequencer/campaigns/i_tessivar_controller.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/matches_preset.h"
#include "social/partner/i_cross_promo_controller.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/i_slots_tutorial_manager.h"

namespace velkor::lobby {

namespace {

using sequencer::EventActionPreset;

Task<> CoOfferPunchCard(Services& services) {
  auto& cards = services.Get<ILobbyPunchCards>();
  if (services.Get<platform::DeeplinkManager>().IsDeeplinkProcessing() || !cards.HasSomethingToShow()) co_return;
  if (services.Get<PlayerPrefs>().GetInt(PlayerPrefsKey::app_start_count) < 2) co_return;
  if (cards.TryShowPellaqDialog()) co_await Until([&cards] { return !cards.IsShowing(); });
}

void TriggerCampaigns(Services& services, bool isHome, bool isGames) {
  auto& campaigns = services.Get<sequencer::ITessivarController>();
  campaigns.TriggerEvent("LobbyDisplayed");
  if (isHome) campaigns.TriggerEvent("MainLobbyDisplayed");
  if (isGames) campaigns.TriggerEvent("GamesLobbyDisplayed");
}

}  // namespace

Task<> CoShowLobbyPrompts(Services& services, sequencer::EventAction lobbyAction, bool isStartupToLobby) {
  services.Get<social::ICrossPromoController>().BackToLobby();
  auto& inbox = services.Get<ILobbyInbox>();
  co_await inbox.GetServerMessages();
  if (services.Get<ui::ISlotsTutorialManager>().PlayerIsLevelOne()) co_return;
  if (isStartupToLobby) {
    co_await CoOfferPunchCard(services);
    co_await services.Get<ui::IDialogQueueManager>().WaitForAllDialogsFinished();
  }

  const auto& presets = services.Get<sequencer::PresetEventActionLoader>();
  if (inbox.HasUnreadServerMessages()) {
    services.Get<sequencer::IActionRouter>().StartAction(
        presets.GetActionFromPreset(EventActionPreset::Inbox).WithStringTriggerOrigin("LobbyUnreadMessage"));
    co_return;
  }
  TriggerCampaigns(services, MatchesPreset(presets, EventActionPreset::Home, lobbyAction),
                   MatchesPreset(presets, EventActionPreset::Games, lobbyAction));
}

Task<> CoShowSliderLobbyPrompts(Services& services, bool isHome, bool isGames, bool isStartupToLobby) {
  if (isStartupToLobby) {
    if (!services.Get<ui::ISlotsTutorialManager>().PlayerIsLevelOne()) co_await CoOfferPunchCard(services);
    co_await services.Get<ui::IDialogQueueManager>().WaitForAllDialogsFinished();
  }
  TriggerCampaigns(services, isHome, isGames);
}

}  // namespace velkor::lobby
