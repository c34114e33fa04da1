/*
 * Registers what the saga map adds to the program: the screen's action responder, the element
 * modules, a component, and the names of events, actions and features. A module binds its
 * decorator in OnBind and then adds the matching actions to its context's action map in
 * OnPostBind. AddSagaMapScreen also enters the functions that add those actions in the
 * LocalActions table, next to the module names they belong to.
 */
#include "meta/saga/map/saga_map_feature.h"

#include "config/document_types.h"
#include "config/known_names.h"
#include "engine/draw/drawing.h"
#include "engine/gui/anchored_rectangle.h"
#include "engine/scene/scene.h"
#include "framework/feature_registry.h"
#include "meta/saga/challenge/saga_challenges_feature.h"
#include "meta/saga/map/element_lunet_saga_map_decorator.h"
#include "meta/saga/map/element_saga_map_page_decorator.h"
#include "meta/saga/map/element_saga_map_widget_decorator.h"
#include "meta/saga/map/saga_lobby_card_decorator.h"
#include "meta/saga/map/saga_map_system.h"
#include "meta/saga/map/zone_leaderboard_binding_module.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/playback/local_actions.h"
#include "ui/dialogs/lunet_dialog_config.h"

#include <algorithm>

namespace velkor::meta {
namespace {

using sequencer::EventSequencerActionMap;

/// Lets scroll content move sideways only as far as the design is wider than the screen.
class ScrollViewEdgeController final : public Component {
 public:
  // Content 300 wider than the screen may move from -150 to 150. On a screen at least as wide as
  // the content the range shrinks to nothing and x is held at 0; y is left as it is.
  void OnUpdate() override {
    auto* content = GetComponent<AnchoredRectangle>();
    if (!content) return;
    const float hidden = Screen().Size().x - GetScene().System<Drawing>().GetScreen().Size().x;
    const float free = std::max(hidden / 2, 0.0f);
    const Vector2 position = content->AnchoredPosition();
    content->SetAnchoredPosition({std::clamp(position.x, -free, free), position.y});
  }
};

// SagaMapSystem is bound as a responder under the SagaMap system's name and across contexts, so
// that it can be found for an action from outside the root module.
class SagaMapScreenBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<sequencer::IActionResponder>()
        .To<SagaMapSystem>()
        .ToName(sequencer::EventActionSystem::SagaMap)
        .CrossContext();
  }
};

class SagaMiniMapBindingModule final : public ContextBindingModule {
  void OnBind() override { Bind<ElementLunetSagaMapDecorator>().ToSelf(); }
  void OnPostBind() override {
    AddSagaMiniMapActions(GetInstance<EventSequencerActionMap>());
    AddSagaFailedDialogAction(GetInstance<EventSequencerActionMap>());
  }
};

// The action takes its decorator as a parameter, so it needs a context in which
// SagaLobbyCardDecorator is bound, as the module below does.
void AddSagaLobbyCardAction(EventSequencerActionMap& actions) {
  actions.AddInstant("CheckSagaLobbyCardInit", [](SagaLobbyCardDecorator& card) { card.SagaLobbyCardInit(); });
}

class SagaLobbyCardBindingModule final : public ContextBindingModule {
  void OnBind() override { Bind<SagaLobbyCardDecorator>().ToSelf(); }
  void OnPostBind() override { AddSagaLobbyCardAction(GetInstance<EventSequencerActionMap>()); }
};

}  // namespace

void AddSagaMapScreen(FeatureRegistry& features) {
  features.AddRootModule<SagaMapScreenBindings>();
  features.Table<config::KnownNames>().Add("SagaMap action", {"OpenSagaMap"});
  features.Table<config::KnownNames>().Add("feature", {"Saga", "SagaGems", "SagaLeaderboard"});
  // Event names are plain text here and where they are raised, for example in
  // ZoneLeaderboardBindingModule, so a name must change in both places at once.
  features.Table<sequencer::EventNames>().Add(
      {"SagaAvatarAnimationStart", "OnMapBgWillStartDownloading", "OnSagaMapBgLoaded", "OnMapInitComplete",
       "OnSagaMapPageNodeSetup", "OnNodeClicked", "OnBuildSagaStatsWidget", "OnMapWidgetUpate", "OnZoneLeaderboardItem",
       "SagaLobbyCardInit", "ShowPlayerSagaProfile", "PlayerSagaProfileLoaded", "HidePlayerSagaProfile"});
  features.AddModule<SagaMiniMapBindingModule>("sagamap");
  features.AddModule<SagaLobbyCardBindingModule>("sagalobbycard");
  features.AddModule<ZoneLeaderboardBindingModule>("zoneleaderboard");
  features.AddComponent<ScrollViewEdgeController>("ScrollViewEdgeController");
  // The module names given here must be the ones used with AddModule above. The page and widget
  // actions name no module, since code adds their modules to the element's context directly rather
  // than by name.
  auto& actions = features.Table<sequencer::LocalActions>();
  actions.Add(&AddSagaPageActions);
  actions.Add(&AddSagaMapWidgetActions);
  actions.Add(&AddSagaMiniMapActions, {"sagamap"});
  actions.Add(&AddSagaLobbyCardAction, {"sagalobbycard"});
  actions.AddNames({"CreateShowPlayerSagaProfileButton"});
  features.Table<config::DocumentTypes>().Add<ui::LunetDialogConfig>("SagaStaticMiniMapDialog");
}

}  // namespace velkor::meta
