/*
 * Turns one node of the saga map into the ordered events from which the challenge dialog is drawn.
 * `SetLocation` comes first, then `CoShowNode`, which also stores the difficulty ids that the lock
 * states are worked out from. `CoShowChallenge` then describes one difficulty, its tasks before
 * its limits. All events go through `Raise`, which adds the shown zone and node, and the
 * coroutines await each one, so the dialog gets them in order.
 */
#include "meta/saga/challenge/saga_challenge_page.h"

#include "base/containers/collections.h"
#include "base/containers/ordered_map.h"
#include "base/log/log.h"
#include "config/i_asset_bundle_loader.h"
#include "meta/saga/challenge/challenge_params.h"
#include "meta/saga/model/saga_map.h"
#include "meta/saga/model/saga_map_meta_model.h"
#include "meta/saga/model/saga_meta_model.h"
#include "meta/saga/model/saga_quest_model.h"
#include "player/content_unlock_cheat.h"
#include "player/unlockables_manager.h"

namespace velkor::meta {

using sequencer::EventParams;
using sequencer::ListParam;

Task<> SagaChallengePage::CoLoadIcons() {
  auto& bundles = services_.Get<config::IAssetBundleLoader>();
  // The bundles are awaited one after another. The handles stay in the member, so the icons remain
  // referenced for as long as the page lives.
  for (const auto& [type, limit] : OrderedMap(journey_.Map().Config().limitTypes))
    limitIcons_.push_back(co_await bundles.GetAssetFromBundle<Template>(limit.iconPrefab));
}

// Both ids have to match, since the same difficulty id can occur at other nodes.
bool SagaChallengePage::IsPlaying(std::string_view difficultyId) const {
  return playing_.CurrentNodeId() == location_.nodeId && playing_.CurrentDifficultyId() == difficultyId;
}

Task<> SagaChallengePage::CoShowNode() {
  // Stored before the loop, because `GetDifficultyState` looks up positions in this list.
  difficultyIds_ = journey_.Map().GetAllDifficultyIds(location_);
  // Asked once, so that the start and end events agree even if the answer changes between them.
  const bool hasLeaderboard = IsLeaderboardEnabled(services_, location_);
  co_await Raise("OnNodeSetupStart", {}, [&](EventParams& params) {
    params.leaderboardEnabled = hasLeaderboard;
    params.stringValue = journey_.Map().GetNodeDisplayString(location_);
  });
  // Loops over a copy: the coroutine is suspended at each event, and another `CoShowNode` could
  // replace the member meanwhile.
  for (const std::string& id : std::vector(difficultyIds_)) {
    co_await Raise("OnNodeSetup", id, [&](EventParams& params) {
      params.stateValue = EnumName(GetDifficultyState(id));
      params.isCurrentDifficulty = IsPlaying(id);
      params.isPlayingChallenge = playing_.IsPlayingChallenge();
    });
  }
  co_await Raise("OnNodeSetupEnd", {}, [&](EventParams& params) { params.leaderboardEnabled = hasLeaderboard; });
}

// The arguments are taken by value, since the coroutine goes on after the caller's own objects may
// be gone.
Task<> SagaChallengePage::CoShowChallenge(std::string difficultyId, SagaChallengeDifficultyConfig config) {
  co_await Raise("StartSetupChallengePanel", difficultyId);
  co_await CoShowTasks(difficultyId, config);
  co_await CoShowLimits(difficultyId, config);
}

void SagaChallengePage::DescribeSelection(EventParams& params, const std::string& difficultyId) const {
  params.stateValue = EnumName(GetDifficultyState(difficultyId));
  params.isCurrentDifficulty = IsPlaying(difficultyId);
  params.starRatting = services_.Get<SagaMetaModel>().GetNodeStarRatting(location_.nodeId, difficultyId);
  params.isPlayingChallenge = playing_.CurrentLocation().has_value();  // unlike "OnNodeSetup", even without a node id
  params.awardItemType = GetAwardItemType(services_, {location_, difficultyId});
  const std::optional<std::string> game = journey_.GetRequiredGame(location_, difficultyId);
  // Locked only if the challenge names a game, the cheat is off and the player hasn't unlocked
  // that game. A challenge for any game is never locked this way.
  params.isGameLevelLocked = game && !services_.Get<player::ContentUnlockCheat>().IsOn() &&
                             !services_.Get<player::UnlockablesManager>().IsGameOrMetaFeatureUnlock(*game);
}

// Completion is tested first, so a finished difficulty is never shown as locked. The rest goes by
// position: with the ids easy, medium and hard and medium as the highest playable, easy (0) and
// medium (1) are Normal and hard (2 > 1) is Locked. If the highest playable id isn't in the list,
// the search gives its end, and no difficulty counts as locked.
ChallengeButtonState SagaChallengePage::GetDifficultyState(const std::string& difficultyId) const {
  if (Contains(journey_.GetNodeCompletedDifficultyIds(location_), difficultyId)) return ChallengeButtonState::Finished;
  const auto lastPlayable = std::ranges::find(difficultyIds_, journey_.GetNodeMaxPlayableDifficultyId(location_));
  const bool isLocked = std::ranges::find(difficultyIds_, difficultyId) > lastPlayable;
  return isLocked ? ChallengeButtonState::Locked : ChallengeButtonState::Normal;
}

Task<> SagaChallengePage::CoShowTasks(std::string difficultyId, SagaChallengeDifficultyConfig config) {
  const int count = static_cast<int>(config.tasks.size());
  co_await Raise("StartSetupChallengeTask", difficultyId, [count](EventParams& params) { params.count = count; });
  for (int index = 0; const SagaChallengeDiffcultyTaskConfig& task : config.tasks) {
    const config::AssetData icon = journey_.Map().GetSagaTaskTypeConfig(task.type).iconPrefab;
    // Other challenges may have tasks of the same id.
    const bool isRunning = IsPlaying(difficultyId);
    // A challenge that isn't running shows 0 points, and its goal of 0 leaves the progress out
    // below.
    const int current = isRunning ? playing_.GetSagaTaskCurrentPoint(task.taskId) : 0;
    const int goal = isRunning ? playing_.GetSagaTaskGoalPoint(task.taskId) : 0;
    co_await Raise("SetupChallengeTask", difficultyId, [&](EventParams& params) {
      AddTaskParams(params, task, icon, current);
      // Counts from 0, so the last task has the index `count` - 1.
      params.index = index++;
      params.count = count;
      // The test also keeps the division from a zero goal. With a goal of 10, 5 points give 0.5,
      // and 12 points are capped at 1.
      if (goal > 0) params.progressPercent = std::min(static_cast<float>(current) / static_cast<float>(goal), 1.f);
    });
  }
  co_await Raise("EndSetupChallengeTask", difficultyId);
}

Task<> SagaChallengePage::CoShowLimits(std::string difficultyId, SagaChallengeDifficultyConfig config) {
  const int count = static_cast<int>(config.limits.size());
  co_await Raise("StartSetupChallengeLimit", difficultyId, [count](EventParams& params) { params.count = count; });
  for (int index = 0; const SagaChallengeDiffcultyLimitConfig& limit : config.limits) {
    const config::AssetData& icon = journey_.Map().GetSagaLimitTypeConfig(limit.type).iconPrefab;
    // Two parallel lists: entry i of one belongs to entry i of the other. The icon of the limit's
    // type is the first, and a game's own icon may follow as the second.
    std::vector<std::string> bundles{icon.bundle}, assets{icon.asset};
    // Only the first value is looked up, so a limit that names several games shows the icon of the
    // first.
    if (limit.type == "Game" && !limit.values.empty()) {
      if (const config::AssetData* game = journey_.Map().Config().gameIcons.Find(limit.values[0])) {
        bundles.push_back(game->bundle);
        assets.push_back(game->asset);
      } else {
        // The limit is still raised, with the icon of its type alone.
        log_.Error("Missing game icon in SagaMapClient. {}", limit.values[0]);
      }
    }
    co_await Raise("SetupChallengeLimit", difficultyId, [&](EventParams& params) {
      params.index = index++;
      params.type = limit.type;
      params.count = count;
      params.bundles = std::make_shared<ListParam>(bundles);
      params.assets = std::make_shared<ListParam>(assets);
      params.gameId = limit.gameId;
      params.key = limit.key;
      params.points = AsTextArguments(limit.values);
    });
  }
  // The closing event also carries the kind of award, which belongs to the whole challenge and not
  // to one limit.
  co_await Raise("EndSetupChallengeLimit", difficultyId, [&](EventParams& params) {
    params.awardItemType = GetAwardItemType(services_, {location_, difficultyId});
  });
}

TaskHandle SagaChallengePage::Raise(std::string_view event, std::string_view difficultyId,
                                    const sequencer::EventParamsOverlay& fill) const {
  return sequencer::RaiseEvent(services_, event, [&](EventParams& params) {
    params.zoneId = location_.zoneId;
    params.nodeId = location_.nodeId;
    if (!difficultyId.empty()) params.difficultyId = difficultyId;
    // Runs last, so a caller's overlay can add to the common parameters or replace them.
    if (fill) fill(params);
  });
}

}  // namespace velkor::meta
