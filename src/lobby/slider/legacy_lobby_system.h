#pragma once

#include "base/reflect/inject.h"
#include "config/asset_data.h"
#include "lobby/forward.h"
#include "lobby/lobby_catalogue.h"
#include "sequencer/routing/i_action_responder.h"

namespace velkor::lobby {

class CardSliderView;

using LegacyLobbySystemServices = Uses<Context, config::IAssetBundleLoader, Scene>;

/// Creates a card slider from its template, with a context for the action that opened it. Null when that fails.
Task<CardSliderView*> CoCreateCardSliderView(LegacyLobbySystemServices services, config::AssetData prefab,
                                             sequencer::EventAction action);

/// Opens the card-slider lobby. An action's system type names the menu, and its action id a card to page to.
class LegacyLobbySystem final : public sequencer::ISubViewResponder {
 public:
  using Dependencies = Uses<EventManager, ui::IMainController, ui::ITransitions, LegacyLobbySystemServices,
                            LobbyCatalogueServices, meta::QuestMetaModel>;

  INJECT(LegacyLobbySystem(Dependencies services)) : services_(services) {}

  TaskHandle StartAction(const sequencer::EventAction& action) override;
  Task<GameObject*> CoInitSubView(sequencer::EventAction action) override;

 private:
  Dependencies services_;
};

}  // namespace velkor::lobby
