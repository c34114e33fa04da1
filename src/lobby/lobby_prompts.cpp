/*
 * Plays out what a lobby offers after it opens, as coroutines that wait for one dialog to close
 * before the next step. The main path gives the letters a few seconds to arrive, offers the punch
 * card, then opens the inbox or else triggers campaigns, and ends in a loop that watches for new
 * punch cards. The slider path neither waits for the letters nor enters that loop. Both share the
 * punch card checks and the campaign triggers.
 */
#include "lobby/lobby_prompts.h"

#include "base/async/wait_at_most.h"
#include "framework/prefs/player_prefs.h"
#include "meta/punch_cards/pellaq_controller.h"
#include "platform/deep_links/deeplink_manager.h"
#include "sequencer/campaigns/i_tessivar_controller.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/matches_preset.h"
#include "social/inbox/inbox_api_controller.h"
#include "social/partner/i_cross_promo_controller.h"
#include "ui/client_config_loader.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/i_slots_tutorial_manager.h"

namespace velkor::lobby {

namespace {

using meta::PellaqController;
using sequencer::EventActionPreset;

constexpr double kLongestWaitSeconds = 3;  // for the letters

bool MayOfferAnything(LobbyPromptsServices services) {
  return services.Get<LobbyPromptSettings>().areShown && !services.Get<ui::ISlotsTutorialManager>().PlayerIsLevelOne();
}

bool MayOfferPunchCard(LobbyPromptsServices services) {
  const auto& cards = services.Get<PellaqController>();
  // An unclaimed award is reason enough when no card is available today. With app_start_count at 1
  // neither counts; 2 is the first value that passes.
  return !services.Get<platform::DeeplinkManager>().IsDeeplinkProcessing() &&
         (cards.IsAvailableToday() || cards.HasUnclaimedAward()) &&
         services.Get<PlayerPrefs>().GetInt(PlayerPrefsKey::app_start_count) >= 2;
}

Task<> CoOfferPunchCard(LobbyPromptsServices services) {
  auto& cards = services.Get<PellaqController>();
  if (!MayOfferPunchCard(services) || !cards.TryShowPellaqDialog(false, {}, true)) co_return;
  co_await Until([&cards] { return !cards.IsShowing(); });
}

/// A reply that comes late still counts.
TaskHandle GetLetters(LobbyPromptsServices services) {
  if (!services.Get<ui::ClientConfigLoader>().ClientMetaConfig().inboxEnabled) return {};
  return services.Get<social::InboxApiController>().GetServerMessages().Detach();
}

void TriggerCampaigns(LobbyPromptsServices services, bool isHome, bool isGames) {
  auto& campaigns = services.Get<sequencer::ITessivarController>();
  campaigns.TriggerEvent("LobbyDisplayed");
  if (isHome) campaigns.TriggerEvent("MainLobbyDisplayed");
  if (isGames) campaigns.TriggerEvent("GamesLobbyDisplayed");
}

}  // namespace

Task<> CoShowLobbyPrompts(LobbyPromptsServices services, sequencer::EventAction lobbyAction, bool isStartupToLobby) {
  services.Get<social::ICrossPromoController>().BackToLobby();
  // The letters should be in before the unread check below, yet a slow server holds the lobby up
  // for 3 seconds at most.
  co_await CoWaitAtMost(services.Get<CoroutineRunner>(), GetLetters(services), kLongestWaitSeconds);
  // A level-one player gets none of the steps below, though the letters have been requested by
  // now.
  if (!MayOfferAnything(services)) co_return;
  if (isStartupToLobby || services.Get<PellaqController>().HasNewCard()) {
    co_await CoOfferPunchCard(services);
    co_await services.Get<ui::IDialogQueueManager>().WaitForAllDialogsFinished();
  }

  const auto& presets = services.Get<sequencer::PresetEventActionLoader>();
  if (!services.Get<social::InboxMetaModel>().UnReadsServerMessages().empty()) {
    sequencer::EventAction inbox =
        presets.GetActionFromPreset(EventActionPreset::Inbox).WithStringTriggerOrigin("LobbyUnreadMessage");
    inbox.isUnasked = true;
    services.Get<sequencer::IActionRouter>().StartAction(inbox);
    co_await services.Get<ui::IDialogQueueManager>().WaitForAllDialogsFinished();
    // After the inbox only this event is triggered; LobbyDisplayed and its siblings belong to the
    // other branch.
    services.Get<sequencer::ITessivarController>().TriggerEvent("LobbyMessagesClosed");
  } else {
    TriggerCampaigns(services, MatchesPreset(presets, EventActionPreset::Home, lobbyAction),
                     MatchesPreset(presets, EventActionPreset::Games, lobbyAction));
  }
  co_await CoOfferNewPunchCards(services);
}

Task<> CoShowSliderLobbyPrompts(LobbyPromptsServices services, bool isHome, bool isGames, bool isStartupToLobby) {
  GetLetters(services);
  if (isStartupToLobby || services.Get<PellaqController>().HasNewCard()) {
    // The settings and the level hold back just the punch card here; the campaigns below are
    // triggered either way.
    if (MayOfferAnything(services)) co_await CoOfferPunchCard(services);
    co_await services.Get<ui::IDialogQueueManager>().WaitForAllDialogsFinished();
  }
  TriggerCampaigns(services, isHome, isGames);
}

Task<> CoOfferNewPunchCards(LobbyPromptsServices services) {
  const auto& cards = services.Get<PellaqController>();
  const auto& dialogs = services.Get<ui::IDialogQueueManager>();
  if (!MayOfferAnything(services)) co_return;
  while (true) {
    // All three must hold at once, so a new card waits until open dialogs and deep links are done.
    co_await Until([&] { return cards.HasNewCard() && dialogs.AreDialogsFinished() && MayOfferPunchCard(services); });
    co_await CoOfferPunchCard(services);
    // When the dialog refuses to show, the offer returns at once and the condition may still hold.
    // Without this pause the loop could then spin within one frame.
    co_await NextFrame();
  }
}

}  // namespace velkor::lobby
