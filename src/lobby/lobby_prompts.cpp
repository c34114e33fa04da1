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

bool MayOfferPunchCard(Services& services) {
  return !services.Get<platform::DeeplinkManager>().IsDeeplinkProcessing() &&
         services.Get<ILobbyPunchCards>().HasSomethingToShow() &&
         services.Get<PlayerPrefs>().GetInt(PlayerPrefsKey::app_start_count) >= 2;
}

Task<> CoOfferPunchCard(Services& services) {
  auto& cards = services.Get<ILobbyPunchCards>();
  if (!MayOfferPunchCard(services) || !cards.TryShowPellaqDialog()) co_return;
  co_await Until([&cards] { return !cards.IsShowing(); });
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
  if (isStartupToLobby || services.Get<ILobbyPunchCards>().HasNewCard()) {
    co_await CoOfferPunchCard(services);
    co_await services.Get<ui::IDialogQueueManager>().WaitForAllDialogsFinished();
  }

  const auto& presets = services.Get<sequencer::PresetEventActionLoader>();
  if (inbox.HasUnreadServerMessages()) {
    services.Get<sequencer::IActionRouter>().StartAction(
        presets.GetActionFromPreset(EventActionPreset::Inbox).WithStringTriggerOrigin("LobbyUnreadMessage"));
  } else {
    TriggerCampaigns(services, MatchesPreset(presets, EventActionPreset::Home, lobbyAction),
                     MatchesPreset(presets, EventActionPreset::Games, lobbyAction));
  }
  co_await CoOfferNewPunchCards(services);
}

Task<> CoShowSliderLobbyPrompts(Services& services, bool isHome, bool isGames, bool isStartupToLobby) {
  if (isStartupToLobby || services.Get<ILobbyPunchCards>().HasNewCard()) {
    if (!services.Get<ui::ISlotsTutorialManager>().PlayerIsLevelOne()) co_await CoOfferPunchCard(services);
    co_await services.Get<ui::IDialogQueueManager>().WaitForAllDialogsFinished();
  }
  TriggerCampaigns(services, isHome, isGames);
}

Task<> CoOfferNewPunchCards(Services& services) {
  const auto& cards = services.Get<ILobbyPunchCards>();
  const auto& dialogs = services.Get<ui::IDialogQueueManager>();
  if (services.Get<ui::ISlotsTutorialManager>().PlayerIsLevelOne()) co_return;
  while (true) {
    co_await Until([&] { return cards.HasNewCard() && dialogs.AreDialogsFinished() && MayOfferPunchCard(services); });
    co_await CoOfferPunchCard(services);
    co_await NextFrame();
  }
}

}  // namespace velkor::lobby
