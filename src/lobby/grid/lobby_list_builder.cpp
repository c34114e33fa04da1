/*
 * Builds the lobby's grid from its document. `CoBuild` creates the list's root, sets up the
 * layout, fills the list through `CoRebuild`, and only then attaches the collider and the
 * scroller. `CoRebuild` can run again later, but needs that setup to have happened. It filters the
 * entries, loads their documents in one batch, waits a limited time for the collections' state,
 * makes the cells in document order and restores the scroll position.
 */
#include "lobby/grid/lobby_list_builder.h"

#include "base/async/wait_at_most.h"
#include "base/containers/collections.h"
#include "base/log/log.h"
#include "config/config_loader.h"
#include "engine/input/box_collider.h"
#include "engine/scene/scene.h"
#include "framework/context_view.h"
#include "lobby/cards/game_snipes_model.h"
#include "lobby/grid/grid_list_view_controller.h"
#include "lobby/grid/lobby_animations_controller.h"
#include "lobby/grid/lobby_index_model.h"
#include "lobby/grid/momentum_snapping_scroller.h"
#include "lobby/grid/new_lobby_config.h"
#include "meta/collections/collections_api_controller.h"
#include "meta/saga/model/saga_map.h"
#include "sequencer/campaigns/tessivar_context_validator.h"
#include "sequencer/init_data.h"
#include "ui/elements/views/view_container.h"

namespace velkor::lobby {

namespace {

using sequencer::TessivarConditionSet;
using sequencer::TessivarContextValidator;

constexpr double kLongestWaitSeconds = 3;  // for the player's finds

bool IsShown(const NewLobbyConfig& config, size_t index, const TessivarContextValidator& conditions, Logger& log) {
  const LobbyItem& item = config.listContents[index];
  if (!item.tessivarConditions) return true;
  if (item.tessivarConditions->empty()) return false;
  if (!config.tessivarConditions) {
    log.Error(
        "Lobby has Tessivar Condition string but no defined TessivarConditions object item with Element Id: {} on "
        "index {}",
        item.element, index);
    return false;
  }
  // Stops at the first name that fails, so an unknown name further along the list isn't logged.
  return std::ranges::all_of(*item.tessivarConditions, [&](const std::string& name) {
    if (const Json* set = config.tessivarConditions->Find(name))
      return conditions.IsContextValid(Read<TessivarConditionSet>(*set));
    log.Error("Lobby missing Tessivar Condition key: {} for item with Element Id: {} on index {}", name, item.element,
              index);
    return false;
  });
}

/// Those whose conditions hold. An entry that names an unknown condition is logged and left out.
std::vector<LobbyItem> GetFilteredLobbyItems(const NewLobbyConfig& config, const TessivarContextValidator& conditions,
                                             Logger& log) {
  std::vector<LobbyItem> items;
  for (size_t i = 0; i < config.listContents.size(); ++i) {
    // The index is the entry's place in the document, not in the filtered result, so the logged
    // one can be looked up there.
    if (IsShown(config, i, conditions, log)) items.push_back(config.listContents[i]);
  }
  return items;
}

bool IsSagaCard(const LobbyItem& item) {
  return std::ranges::find(item.bindingModules, "sagalobbycard") != item.bindingModules.end();
}

}  // namespace

Task<> LobbyListBuilder::CoBuild() {
  // Holds on to this document across the suspensions below, so the collider's rectangle comes from
  // the same one as the layout.
  const std::shared_ptr<const NewLobbyConfig> config = config_.Share();
  auto& views = services_.Get<ui::ViewContainer>();
  GameObject& root = views.InstantiateEmptyWithName("ListView", services_.Get<ContextView>().Object());
  views.AnchorGameObject(root, AnchorLocation::MiddleCenter, config->baseOffset);
  list_.Setup(root, {.itemSize = config->itemSize,
                     .visibleColumns = config->visibleGridSize.x,
                     .rows = config->visibleGridSize.y,
                     .padding = config->padding});
  services_.Get<LobbyAnimationsController>().Hide();
  co_await CoRebuild();

  auto& collider = list_.Parent().AddComponent<BoxCollider>();
  collider.SetCenter(config->scrollColliderRect.ToRect().Center());
  collider.SetSize(config->scrollColliderRect.ToRect().Size());
  // Last, so that drags are taken only once the cells and the offset are in place. Until then the
  // scroller's snaps do nothing and return an empty tween.
  services_.Get<MomentumSnappingScroller>().Setup(collider);
}

Task<> LobbyListBuilder::CoRebuild() {
  std::vector<LobbyItem> items = GetFilteredLobbyItems(config_.Get(), services_.Get<TessivarContextValidator>(), log_);
  if (!services_.Get<meta::SagaMap>().IsAvailable()) std::erase_if(items, IsSagaCard);
  std::vector<std::string> ids;
  for (const LobbyItem& item : items) AddRangeDistinct(ids, std::vector{item.element, item.model});
  // An entry without an element or a model has contributed an empty id, which must not reach the
  // loader.
  std::erase(ids, "");
  co_await services_.Get<config::IYendraConfigLoader>().BatchLoadConfigs(std::move(ids));
  // Checked after filtering, so a hidden collection entry doesn't make the player wait.
  if (std::ranges::any_of(items, [](const LobbyItem& item) { return !item.collection.empty(); })) {
    auto& runner = services_.Get<CoroutineRunner>();
    // The update runs as a task of its own. When the time is up, the build goes on with the
    // collections known so far.
    co_await CoWaitAtMost(runner, runner.Start(CoUpdateCollections()), kLongestWaitSeconds);
  }

  auto cells = std::make_shared<std::vector<ListItemData>>();
  for (const LobbyItem& item : items) {
    // Growing the vector appends blank cells: an entry with 1 space before and 2 after takes up 4
    // cells. Without the clamp to 0, a negative count would cut off cells already made.
    cells->resize(cells->size() + std::max(item.emptySpacesBefore, 0));
    cells->push_back(co_await CoMakeCell(item));
    cells->resize(cells->size() + std::max(item.emptySpacesAfter, 0));
  }
  // Read before the build, so that a scroll tracked during it can't replace the position to return
  // to.
  const int index = services_.Get<LobbyIndexModel>().GetLobbyIndex();
  co_await list_.CoBuild(std::move(cells));
  // Bounded, because the remembered index may lie beyond the end of a list that has since become
  // shorter.
  list_.SetScrollOffset(list_.Layout().Bound(list_.Layout().GetOffsetFromScrollIndex(index)));
}

/// A reply that comes late still counts.
Task<> LobbyListBuilder::CoUpdateCollections() {
  co_await services_.Get<meta::CollectionsApiController>().CoGetCollectionsState(network::CallKind::Background);
}

// Takes the item by value, so the coroutine owns its copy while it is suspended.
Task<ListItemData> LobbyListBuilder::CoMakeCell(LobbyItem item) {
  ListItemData cell;
  sequencer::EventAction action(sequencer::EventActionSystem::None, "", item.element);
  action.modelId = item.model;
  action.bindingModules = item.bindingModules;
  // An unknown collection leaves the field empty, and the events controller then announces no
  // award for this cell.
  if (services_.Get<meta::CollectionDataModel>().HasCollection(item.collection)) cell.collection = item.collection;
  if (!item.gameName.empty()) {
    cell.game = services_.Get<sequencer::GameManifestModel>().GetFromGameName(item.gameName);
    if (!cell.game) {
      log_.Error("The lobby lists the game '{}', which the game manifest lacks.", item.gameName);
      // The cell is returned without an element rather than dropped, so the entries after it keep
      // their places in the grid.
      co_return cell;
    }
    action.initData = services_.Get<GameSnipesModel>().CreateInitData(item.gameName);
  }
  if (!item.element.empty()) cell.element = co_await services_.Get<ui::ElementFactory>().CoLoad(std::move(action));
  co_return cell;
}

}  // namespace velkor::lobby
