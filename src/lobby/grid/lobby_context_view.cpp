/*
 * Hosts a grid lobby in its own context and takes it from loading to closing. The steps build on
 * each other: StartContext creates the services, CoLoadData fills the action and the document, and
 * CoInitSubView loads bundles and builds the cards from them. The opening animation then shows the
 * cards and the prompts follow it, unless the view is already closing. LobbySystem creates the
 * object that carries this view and starts transitions to it.
 */
#include "lobby/grid/lobby_context_view.h"

#include "base/exceptions.h"
#include "engine/scene/scene.h"
#include "games/jackpots/pools/progressives_meta_model.h"
#include "lobby/grid/grid_list_view_controller.h"
#include "lobby/grid/lobby_animations_controller.h"
#include "lobby/grid/lobby_dialogs_controller.h"
#include "lobby/grid/lobby_events_controller.h"
#include "lobby/grid/lobby_index_model.h"
#include "lobby/grid/lobby_list_builder.h"
#include "lobby/grid/momentum_snapping_scroller.h"
#include "lobby/grid/new_lobby_config.h"
#include "lobby/lobby_bi_logger.h"
#include "lobby/lobby_prompts.h"
#include "meta/offers/purchase_bonus_controller.h"
#include "sequencer/campaigns/tessivar_view_state_model.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/routing/matches_preset.h"
#include "ui/elements/configured_contexts.h"
#include "ui/elements/context_builder.h"
#include "ui/elements/context_configs.h"
#include "ui/elements/element_event_executor.h"
#include "ui/hud/i_main_view.h"
#include "ui/navigation/transitions.h"

namespace velkor::lobby {

namespace {

using sequencer::EventAction;

// These services are bound in the lobby's own context, so the list, its scroller and its
// animations work on the same instances and end with that context.
class LobbyBindingModule final : public ContextBindingModule {
  void OnBind() override {
    Bind<Source<NewLobbyConfig>>().ToSelf();
    Bind<GridListViewController>().ToSelf();
    Bind<LobbyIndexModel>().ToSelf();
    Bind<LobbyEventsController>().ToSelf();
    Bind<MomentumSnappingScroller>().ToSelf();
    Bind<LobbyAnimationsController>().ToSelf();
    Bind<LobbyDialogsController>().ToSelf();
    Bind<LobbyListBuilder>().ToSelf();
    Bind<LobbyBILogger>().ToSelf();
  }
  void OnPostBind() override { AddScrollListAction(GetInstance<sequencer::EventSequencerActionMap>()); }
  // The dialogs controller subscribes in its constructor and nobody here calls it, so it has to be
  // created explicitly to react to dialogs.
  void OnInit() override { GetInstance<LobbyDialogsController>(); }
};

}  // namespace

void LobbyContextView::StartContext() {
  auto& contexts = services_.Get<ui::ConfiguredContexts>();
  context_ = &contexts.Create("Lobby", &Component::Object(), ui::ViewPlacement::Anchored, {}).GetContext();
  // The module is added before the context starts, so that its bindings are in place when the
  // services are first requested.
  context_->AddModule<LobbyBindingModule>();
  context_->Start();
}

Task<> LobbyContextView::CoLoadData(EventAction action) {
  action_ = action;
  // Kept in a member, because it is needed again for the prompts, long after loading.
  isStartupToLobby_ = context_->Get<sequencer::TessivarViewStateModel>().IsFirstView();
  context_->Get<LobbyBILogger>().LogLoadingStart(action);
  // Puts the action into the context, where its services can read it, before the document is
  // loaded.
  context_->Get<Source<EventAction>>().Set(action);
  auto& config = context_->Get<Source<NewLobbyConfig>>();
  // The action's system type names the document. Failure throws instead of going on, since the
  // cards are built from this configuration.
  if (!co_await context_->Get<ui::ContextConfigs>().CoLoad(action.systemType, config)) {
    throw ConfigException(fmt::format("The lobby's document '{}' can't be loaded.", action.systemType));
  }
  // Checked before the cards are built, so a bad document surfaces during loading.
  config.Get().Validate();
  // Skipped when the lobby is the first view of the session.
  if (!isStartupToLobby_) context_->Get<meta::PurchaseBonusController>().Refresh();
}

Task<> LobbyContextView::CoInitSubView() {
  auto& builder = context_->Get<ui::ContextBuilder>();
  // Without its bundles the cards fail too, and an empty lobby would leave the player no way forward.
  if (!co_await builder.CoLoadBundles(config::AssetBundleLoadPriority::ViewLoad)) {
    throw ConfigException(fmt::format("The bundles of the lobby '{}' can't be loaded.", action_.systemType));
  }
  // The player can do without some of its views.
  co_await builder.CoBuild(config::AssetBundleLoadPriority::ViewLoad);
  // The list is built after the views of the context. Loading is logged as complete, and the base
  // class told so, only once this has ended.
  co_await context_->Get<LobbyListBuilder>().CoBuild();
  context_->Get<LobbyBILogger>().LogLoadingComplete();
  InitializationHasCompleted();
}

bool LobbyContextView::IsHome() const {
  return MatchesPreset(services_.Get<sequencer::PresetEventActionLoader>(), sequencer::EventActionPreset::Home,
                       action_);
}

bool LobbyContextView::IsMainViewHudItemVisible(ui::MainViewHudItemType type) const {
  // Home has nothing to go back to, so its back button is hidden. Items of the slot HUD stay
  // hidden in every lobby.
  if (type == ui::MainViewHudItemType::BACKBUTTON) return !IsHome();
  return !ui::IsSlotHudItem(type);
}

GameObject* LobbyContextView::GetGameCard(std::string_view configId) const {
  const std::vector<ListItemData>& cells = context_->Get<GridListViewController>().Cells();
  const auto found = std::ranges::find_if(cells, [configId](const ListItemData& cell) {
    return cell.game && cell.game->eventAction && cell.game->eventAction->actionId == configId;
  });
  // Without a match, the distance equals the number of cells, which ShowElement turns into null.
  return ShowElement(found - cells.begin());
}

GameObject* LobbyContextView::ShowElement(size_t cell) const {
  const auto& list = context_->Get<GridListViewController>();
  const auto cards = list.GetAllElements();
  // Covers an empty list, an index past the end and an element that is gone.
  if (cell >= cards.size() || !cards[cell]) return nullptr;
  // Cells fill columns from the top, so the division gives the column: with 2 rows, cell 7 is in
  // column 3.
  context_->Get<MomentumSnappingScroller>().SnapToAbsoluteIndex(static_cast<int>(cell) / list.Layout().rows);
  return &cards[cell]->Object();
}

void LobbyContextView::OnViewDidAppear() {
  context_->Get<jackpots::ProgressivesMetaModel>().ProgressiveDisplayUpdate();
}

TaskHandle LobbyContextView::PlayOpeningAnimation() {
  CoroutineRunner& runner = context_->Runner();
  // The context's elements and the cards play their intros at the same time, and the returned
  // handle covers both.
  return runner.RunInParallel({context_->Get<ui::ElementEventExecutor>().Intro(), runner.Start(CoShowCards())});
}

Task<> LobbyContextView::CoShowCards() {
  const TaskOutcome outcome = co_await context_->Get<LobbyAnimationsController>().Intro();
  // An outro stops a running intro, and an interrupted intro doesn't count as a view of the lobby.
  if (outcome == TaskOutcome::Finished) context_->Get<LobbyBILogger>().LogViewed(IsHome());
}

void LobbyContextView::OnViewOpeningAnimationPlayComplete() {
  // The opening can complete after closing has begun, and prompts must not start then.
  if (!isClosing_) prompts_ = context_->Runner().Start(CoShowLobbyPrompts(*context_, action_, isStartupToLobby_));
}

void LobbyContextView::OnViewWillDisappear() {
  // Set before the prompts are stopped, so a late end of the opening can't start them again.
  isClosing_ = true;
  prompts_.Stop();
}

TaskHandle LobbyContextView::PlayClosingAnimation() {
  // The cards' outro may return an empty handle when the list is hidden at once; the elements'
  // outro still runs beside it.
  return context_->Runner().RunInParallel(
      {context_->Get<ui::ElementEventExecutor>().Outro(), context_->Get<LobbyAnimationsController>().Outro()});
}

TaskHandle LobbySystem::StartAction(const EventAction& action) {
  ui::StartTransition(services_, action);
  // The transition goes its own way, so the caller gets an empty handle and nothing to wait for.
  return {};
}

Task<GameObject*> LobbySystem::CoInitSubView(EventAction) {
  GameObject& object = services_.Get<Scene>().Create("LobbyContextView", nullptr, &services_.Container());
  // Deactivated before the component is added, so the view is not active while it still has to be
  // loaded.
  object.SetActive(false);
  object.AddComponent<LobbyContextView>();
  co_return &object;
}

}  // namespace velkor::lobby
