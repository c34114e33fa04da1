/*
 * Works on the saga in two ways. Completing a difficulty or a challenge asks the server for the
 * change and then reads the resulting state back, so that the client follows the server. The
 * animation debug and the zone dialogs stay in the client: the first writes prepared states into
 * SagaMapMetaModel, and both dialogs go through ShowZoneDialog, which starts an event action with
 * the zone's logo as its data.
 */
#include "devtools/cheats/saga_cheats.h"

#include "devtools/cheats/cheat_api_controllers.h"
#include "devtools/cheats/cheat_log.h"
#include "meta/quests/quest_meta_model.h"
#include "meta/saga/model/saga_api_controller.h"
#include "meta/saga/model/saga_event_action_factory.h"
#include "meta/saga/model/saga_map_meta_model.h"
#include "sequencer/init_data.h"
#include "sequencer/params/event_params_overlays.h"
#include "sequencer/routing/i_action_router.h"

namespace velkor::devtools {

using meta::SagaApiController;
using meta::SagaMap;

namespace {

std::string DifficultyId(int number) { return fmt::format("d{}", number); }

meta::SagaMapNodeClientState StateBefore(const meta::SagaMapMetaModel& journey, const SagaNodeChange& change) {
  meta::SagaMapNodeClientState state = journey.GetNodeClientState(change.location);
  const int before = change.oldDifficulty;
  // The rest of the node's live state is kept, and only the prefab goes back to the old
  // difficulty. -1 asks for the locked prefab, 0 for the unlocked one without a difficulty, and 2
  // for the unlocked one of "d2".
  state.currentPrefab = journey.Map().GetNodePrefab(before < 0, before > 0 ? DifficultyId(before) : "", {});
  return state;
}

}  // namespace

// The parameters are taken by value, so the coroutine owns them for as long as the requests run.
Task<> SagaCheats::CoCompleteDifficulty(meta::SagaNode location, std::string difficultyId) {
  const auto& map = services_.Get<SagaMap>();
  // The node is looked up only if there is a node id, since an empty one means the whole zone.
  if (!map.FindZone(location.zoneId) || (!location.nodeId.empty() && !map.HasNode(location))) {
    CheatLog().Error("The saga map has no {}.", location.ToString());
    co_return;
  }
  auto& api = services_.Get<SagaApiController>();
  co_await (location.nodeId.empty() ? api.GetCheatCompleteZoneDifficulty(location.zoneId, difficultyId)
                                    : api.GetCheatCompleteNodeDifficulty(location, difficultyId));
  co_await api.FetchAllZoneState();
}

void SagaCheats::CheatChallenge() {
  if (services_.Get<SagaMap>().IsAvailable()) tasks_.Start(CoCheatChallenge());
}

Task<> SagaCheats::CoCheatChallenge() {
  if (!co_await services_.Get<SagaApiController>().CheatChallenge()) co_return;
  // The challenge's effect is read back as quest states, of which the active ones are updated. If
  // the query brings nothing, the model stays as it was.
  if (const auto state = co_await services_.Get<QuestsCheatApiController>().QueryQuestState()) {
    services_.Get<meta::QuestMetaModel>().UpdateQuestStates(Read<meta::QuestStateModel>(*state).actives,
                                                            meta::QuestMode::Active);
  }
}

bool SagaCheats::SetAnimationDebug(SagaNodeChange a, SagaNodeChange b) {
  auto& journey = services_.Get<meta::SagaMapMetaModel>();
  const SagaMap& map = journey.Map();
  if (!map.IsAvailable()) return false;
  // One unknown node replaces both locations, while the difficulties asked for are kept. On a map
  // with a single node, both changes end up on that node.
  if (!map.HasNode(a.location) || !map.HasNode(b.location)) {
    a.location = map.GetFirstNode();
    b.location = map.GetNextLocation(a.location).value_or(a.location);
  }
  journey.nodeStateA = StateBefore(journey, a);
  journey.nodeStateB = StateBefore(journey, b);
  // The flags tell which node changes: from 1 to 2 gives "d2" and true, from 2 to 2 gives "d2" and
  // false.
  journey.animationDebug = {DifficultyId(a.newDifficulty), DifficultyId(b.newDifficulty),
                            a.oldDifficulty != a.newDifficulty, b.oldDifficulty != b.newDifficulty};
  return true;
}

void SagaCheats::ShowZoneUnlockDialog(const std::string& zoneId) {
  ShowZoneDialog(services_.Get<meta::SagaEventActionFactory>().GetSagaZoneUnlockDialogEventAction(), zoneId);
}

void SagaCheats::ShowZoneCompleteDialog(const std::string& zoneId) {
  ShowZoneDialog(services_.Get<meta::SagaEventActionFactory>().GetSagaZoneCompleteDialogEventAction(), zoneId);
}

void SagaCheats::ShowZoneDialog(const sequencer::EventAction& action, const std::string& zoneId) {
  const config::AssetData& logo = services_.Get<SagaMap>().GetZoneConfig(zoneId).zoneLogo;
  auto data = std::make_shared<sequencer::InitData>();
  data->baseData = sequencer::ZoneCompleteEventParamsOverlay{logo.bundle, logo.asset, zoneId, DifficultyId(1)};
  services_.Get<sequencer::IActionRouter>().StartAction(action.WithInitData(std::move(data)));
}

}  // namespace velkor::devtools
