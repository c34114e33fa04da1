/*
 * Registers the lobby with the program through AddLobby, which fills the tables of the feature
 * registry. These hold bindings, event names, components, actions and document types. Nothing of
 * the lobby is opened here; the entries are for other code to look up by type or by name.
 */
#include "lobby/lobby_feature.h"

#include "config/document_types.h"
#include "framework/feature_registry.h"
#include "lobby/cards/card_parallaxers.h"
#include "lobby/cards/game_snipes_model.h"
#include "lobby/cards/lobby_item_bindings.h"
#include "lobby/grid/lobby_context_view.h"
#include "lobby/grid/lobby_events_controller.h"
#include "lobby/grid/lobby_index_model.h"
#include "lobby/grid/momentum_snapping_scroller.h"
#include "lobby/grid/new_lobby_config.h"
#include "lobby/grid/scroll_arrows.h"
#include "lobby/level_up/slots_level_up_dialogs.h"
#include "lobby/level_up/ticket_education_dialog.h"
#include "lobby/lobby_prompts.h"
#include "player/content_unlock_cheat.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/playback/local_actions.h"
#include "ui/elements/configured_contexts.h"

namespace velkor::lobby {

namespace {

class LobbyBindings final : public ContextBindingModule {
  void OnBind() override {
    // The name tells this responder from others of the same interface. It is bound per context,
    // unlike the types below, which are shared across contexts.
    Bind<sequencer::IActionResponder>().To<LobbySystem>().ToName(sequencer::EventActionSystem::Lobby2).PerContext();
    BindShared<GameSnipesModel, LobbyIndices, LobbyPromptSettings, player::ContentUnlockCheat>();
  }
  template <class... Types>
  void BindShared() {
    (Bind<Types>().ToSelf().CrossContext(), ...);
  }
};

void AddDocuments(config::DocumentTypes& documents) {
  documents.Add<NewLobbyConfig>("*Lobby");
  documents.Add<GameSnipesConfig>("GameSnipes");
  // A reference gives a type to the document that the field at this path names, whatever that
  // document's own id is.
  documents.AddReference<ui::ElementConfig>("ListContents.Element");
  documents.AddReference<ui::ElementModelConfig>("ListContents.Model");
  documents.Add<ui::ElementModelConfig>("GameCard?*");  // also of games that no lobby shows for now
  documents.AddReference<ui::ElementConfig>("Snipes.ConfigId");
  documents.AddCodeView("ListView");
}

}  // namespace

// Strings in these calls are lookup keys, so renaming a class doesn't rename its key, and the
// compiler can't notice a misspelt one.
void AddLobby(FeatureRegistry& features) {
  features.AddRootModule<LobbyBindings>();
  features.Table<sequencer::EventNames>().Add<LobbyEvents>();
  // These events are plain strings, whereas those of LobbyEvents come from the type itself.
  features.Table<sequencer::EventNames>().Add(
      {"GameLocked", "GameReady", "GameLockPressed", "GameReadyPressed", "GameDownloadRequired", "GameDownloadStarted",
       "GameDownloadProgress", "GameDownloadSuccess", "GameDownloadFail", "WidgetButtonLocked", "WidgetButtonReady",
       "WidgetButtonLockPressed", "SetAppRequestCount", "CreateCollectionDecoration", "UpdateCollectionDecoration"});
  features.Table<sequencer::EventNames>().Add(
      {"LobbyDisplayed", "MainLobbyDisplayed", "GamesLobbyDisplayed", "RewardsLobbyDisplayed", "LobbyMessagesClosed"});
  // Both keys lead to the same module, so a "gamecard" and a "lobbyitem" get the same bindings.
  features.AddModule<LobbyItemBindingModule>("gamecard");
  features.AddModule<LobbyItemBindingModule>("lobbyitem");
  features.AddLoadable<GameSnipesModel>();
  features.AddComponent<GameCardParallaxer>("GameCardParallaxer");
  features.AddComponent<ScrollArrows>("ScrollArrows");
  features.AddComponent<SlotsLevelUpDialog>("SlotsLevelUpDialog");
  features.AddComponent<SlotsLevelUpEducationDialog>("SlotsLevelUpEducationDialog");
  features.AddComponent<TicketEducationDialog>("TicketEducationDialog");
  // The tables take the functions themselves, so the actions aren't added until the table's user
  // calls them.
  features.Table<sequencer::CommonActions>().Add(&AddInjectGameNameAction);
  features.Table<ui::ContextModules>().AddToElements<NavigationWidgetBindingModule>();
  features.Table<sequencer::CommonActions>().Add(&AddNavigationWidgetAction);
  features.Table<sequencer::LocalActions>().Add(&AddCardActions);
  features.Table<sequencer::LocalActions>().Add(&AddScrollListAction);
  // Document types come from one helper, which keeps the id patterns and the reference paths
  // together.
  AddDocuments(features.Table<config::DocumentTypes>());
}

}  // namespace velkor::lobby
