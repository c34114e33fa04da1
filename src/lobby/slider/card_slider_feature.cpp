/*
 * Registers the card-slider lobby with a feature registry: one root module for the action
 * responder, the component types under their string names, and entries in the tables for common
 * actions, screen describers and document types. The describer added here fills in analytics
 * details from whichever screen it is handed.
 */
#include "lobby/slider/card_slider_feature.h"

#include "analytics/events/bi_event_details.h"
#include "config/document_types.h"
#include "framework/feature_registry.h"
#include "lobby/lobby_config.h"
#include "lobby/menu_cards/game_card_button.h"
#include "lobby/menu_cards/home_card.h"
#include "lobby/menu_cards/menu_card_dynamic.h"
#include "lobby/menu_cards/slots_game_card.h"
#include "lobby/slider/legacy_lobby_system.h"
#include "lobby/slider/lobby_view.h"
#include "platform/sharing/screen_describers.h"
#include "sequencer/playback/common_actions.h"

namespace velkor::lobby {

namespace {

using analytics::AWSBIEventDetails;
using sequencer::EventActionSystem;

class CardSliderBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<sequencer::IActionResponder>().To<LegacyLobbySystem>().ToName(EventActionSystem::Lobby).PerContext();
  }
};

// Screens other than a LobbyView leave the details untouched. The page number is set for every
// menu of the lobby, the name only for the home and games menus, so in another menu lobbyName
// keeps what it held.
void DescribeLobby(const ui::ISubViewController& screen, AWSBIEventDetails& details) {
  const auto* lobby = dynamic_cast<const LobbyView*>(&screen);
  if (!lobby) return;
  details.lobbyCardPageNumber = lobby->GetPageNumber();
  if (lobby->CurrentMenu() == LobbyView::kHome) details.lobbyName = AWSBIEventDetails::kLobbyHome;
  if (lobby->CurrentMenu() == LobbyView::kGames) details.lobbyName = AWSBIEventDetails::kLobbyGames;
}

}  // namespace

void AddCardSlider(FeatureRegistry& features) {
  features.AddRootModule<CardSliderBindings>();
  features.AddComponent<HomeCardV2>("HomeCardV2");
  features.AddComponent<LobbyView>("LobbyView");
  features.AddComponent<MenuCardData>("MenuCardData");
  // Both names give the same component type.
  for (const char* name : {"MenuCardV2", "MenuCard"}) features.AddComponent<MenuCardV2>(name);
  features.AddComponent<SlotsGameCard>("SlotsGameCard");
  features.AddComponent<SlotsGameCardData>("SlotsGameCardData");
  features.AddComponent<WebImageCard>("WebImageCard");
  features.Table<sequencer::CommonActions>().Add(&AddInjectGameNameLegacyAction);
  features.Table<platform::ScreenDescribers>().lobbies.push_back(&DescribeLobby);
  features.Table<config::DocumentTypes>().Add<LobbyConfig>("LobbyCards");
}

}  // namespace velkor::lobby
