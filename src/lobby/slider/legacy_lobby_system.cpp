/*
 * Routes actions to the card-slider lobby and builds its view. StartAction either pages within the
 * menu that is already open or starts a transition. CoInitSubView then loads the catalogue,
 * creates the view from the configured prefab and hands it the cards of the menu named by the
 * action's system type.
 */
#include "lobby/slider/legacy_lobby_system.h"

#include "base/log/log.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/scene/scene.h"
#include "engine/templates/templates.h"
#include "framework/source.h"
#include "lobby/lobby_catalogue.h"
#include "lobby/slider/lobby_view.h"
#include "meta/quests/quest_meta_model.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/navigation/legacy_sub_view_binding_module.h"
#include "ui/navigation/transitions.h"

namespace velkor::lobby {

using sequencer::EventAction;

Task<CardSliderView*> CoCreateCardSliderView(LegacyLobbySystemServices services, config::AssetData prefab,
                                             EventAction action) {
  const auto original = co_await services.Get<config::IAssetBundleLoader>().GetAssetFromBundle<Template>(prefab);
  // Checked on the template, before anything is instantiated, so a wrong prefab leaves no object
  // behind.
  if (!original || !original->Root().GetComponent<CardSliderView>()) co_return nullptr;
  auto& view = services.Get<Scene>().Instantiate(*original, nullptr, &services.Container()).Require<CardSliderView>();
  Context::Pointer context = Context::Create(services.Get<Context>());
  context->AddModule<ui::LegacySubViewBindingModule>();
  context->Start();
  // The action is in the context before the view receives it, so the view can't find the context
  // without it.
  context->Get<ISource<EventAction>>().Set(std::move(action));
  view.SetContext(std::move(context));
  co_return &view;
}

TaskHandle LegacyLobbySystem::StartAction(const EventAction& action) {
  EventAction next = action;
  // Older documents name the menu in the action id.
  if (next.actionId == LobbyView::kHome || next.actionId.find(LobbyView::kGames) != std::string::npos) {
    // The exchange also empties the action id, or else the menu's name would later be looked up as
    // a card.
    next.systemType = std::exchange(next.actionId, {});
  }
  auto* shown = dynamic_cast<LobbyView*>(services_.Get<ui::IMainController>().GetSubview());
  if (next.isReroute) {
    // A reroute skips the test for the current menu, so it starts a transition even when Home is
    // already shown.
    next.systemType = LobbyView::kHome;
  } else if (shown && shown->CurrentMenu() == next.systemType) {
    // The menu is already open, so at most the page changes. Without a card id nothing happens.
    if (!next.actionId.empty()) shown->GoToPageWithCardId(next.actionId, true);
    return {};
  }
  services_.Get<meta::QuestMetaModel>().CheckQuestEligibility();
  ui::StartTransition(services_, next);
  return {};
}

Task<GameObject*> LegacyLobbySystem::CoInitSubView(EventAction action) {
  const LobbyCatalogue catalogue = co_await LobbyCatalogue::CoLoad(services_);
  if (!catalogue.config || !catalogue.config->lobbyPrefab) co_return nullptr;
  Logger::Get("LOBBY").Info("Required bundle name: {}", catalogue.config->lobbyPrefab->bundle);
  CardSliderView* view = co_await CoCreateCardSliderView(services_, *catalogue.config->lobbyPrefab, action);
  // Another kind of CardSliderView is returned as it is, without cards or music.
  if (auto* lobby = dynamic_cast<LobbyView*>(view)) {
    lobby->LoadYendraConfig(action.systemType, catalogue.GetLobbyCardsForLobbyId(action.systemType),
                            catalogue.config->music);
    lobby->SetCardRedirection(action.actionId);
  }
  co_return view ? &view->Object() : nullptr;
}

}  // namespace velkor::lobby
