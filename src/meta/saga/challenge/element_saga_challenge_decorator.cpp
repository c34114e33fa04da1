#include "meta/saga/challenge/element_saga_challenge_decorator.h"

#include "base/containers/collections.h"
#include "base/exceptions.h"
#include "base/log/log.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/gui/button.h"
#include "engine/input/box_collider.h"
#include "engine/scene/game_object.h"
#include "framework/source.h"
#include "meta/saga/challenge/challenge_params.h"
#include "meta/saga/challenge/node_leaderboard.h"
#include "meta/saga/challenge/saga_result_decorators.h"
#include "meta/saga/model/saga_bi_logger.h"
#include "meta/saga/model/saga_event_action_factory.h"
#include "meta/saga/model/saga_map.h"
#include "meta/saga/model/saga_map_meta_model.h"
#include "meta/saga/model/saga_meta_model.h"
#include "meta/saga/model/saga_quest_model.h"
#include "player/content_unlock_cheat.h"
#include "player/unlockables_manager.h"
#include "sequencer/params/action_params.h"
#include "sequencer/playback/raise_event.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "sequencer/views/view_lookup.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/widgets/buttons/scaling_button.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::meta {

using sequencer::ArgsParams;
using sequencer::EventAction;
using sequencer::EventParams;
using sequencer::ListParam;

namespace {

void SetButtonState(const Ref<ui::ScalingButton>& button, bool isEnabled) {
  if (!button) return;
  button->SetButtonEnabled(isEnabled);
  button->ColorButtonDeactivated(!isEnabled);
}

}  // namespace

ElementSagaChallengeDecorator::ElementSagaChallengeDecorator(CoroutineRunner& runner, Dependencies services,
                                                             const SagaMapMetaModel& journey,
                                                             const SagaQuestModel& playing,
                                                             SagaChallengeStarter& starter, Named<Logger, "SAGA"> log)
    : services_(services),
      journey_(journey),
      map_(journey.Map()),
      playing_(playing),
      starter_(starter),
      log_(log),
      tasks_(runner) {}

GameObject& ElementSagaChallengeDecorator::ViewAt(const ArgsParams& p, size_t index) const {
  if (index >= p.args.size()) throw ConfigException(fmt::format("\"Args\" needs {} entries.", index + 1));
  return sequencer::TargetGameObject(services_.Get<sequencer::ViewLookup>(), p.args[index]).Get();
}

void ElementSagaChallengeDecorator::SetupChallenge(const ArgsParams& p) {
  buttons_.Clear();
  play_ = ViewAt(p, 0).Require<ui::ScalingButton>();
  play_->ClearButtonPressedEvent();
  buttons_ += play_->ButtonPressedEvent().AddListener([this] { ButtonPlayChallengeClicked(); });
  if (p.args.size() < 2) return;
  auto& map = ViewAt(p, 1).Require<ui::BaseButton>();
  map.ClearButtonPressedEvent();
  buttons_ += map.ButtonPressedEvent().AddListener([this] { starter_.ShowMap(SagaBiEnum::nodedialog, location_); });
}

void ElementSagaChallengeDecorator::BindDifficultyButton(const ArgsParams& p) {
  GameObject& object = ViewAt(p, 1);
  const std::string& id = p.args[0];
  Tab& tab = tabs_[id] = {object, {}};
  auto* button = object.GetComponent<Button>();
  if (!button) return log_.Error("difficultyId:{}'s tab button has no Button component!", id);
  tab.clicks = button->Clicked().AddListener([this, id] { OnChallengeButtonClicked(id); });
}

void ElementSagaChallengeDecorator::SetAllButtonState(bool isEnabled) {
  for (const auto& button : {left_, right_, play_}) SetButtonState(button, isEnabled);
  for (const auto& [id, tab] : tabs_) {
    if (auto* button = tab.object ? tab.object->GetComponent<Button>() : nullptr) button->SetEnabled(isEnabled);
  }
}

void ElementSagaChallengeDecorator::DoSagaChallengeViewMapShroud(const ArgsParams& p) {
  services_.Get<ui::ISlotsTutorialManager>().DoSagaChallengeViewMapShroud(ViewAt(p, 0));
}

Task<> ElementSagaChallengeDecorator::CoChallengeDialogInit(ArgsParams p) {
  auto& bundles = services_.Get<config::IAssetBundleLoader>();
  for (const auto& [type, limit] : OrderedMap(map_.Config().limitTypes))
    limitIcons_.push_back(co_await bundles.GetAssetFromBundle<Template>(limit.iconPrefab));

  const EventAction action = services_.Get<ISource<EventAction>>().Get();
  const SagaChallenge first = ChooseFirstPage();
  const Json source = action.Param(EnumName(SagaParamKeys::Source));
  if (!source) log_.Error("Origin is not set in challenge dialog event action");
  source_ = source.AsText("");
  if (!first.location.IsValid()) {
    co_return log_.Error(
        "ElementSagaChallengeDecorator: Can not get current ZoneId and NodeId, Missing ZoneId or NodeId in "
        "EventAction");
  }
  if (const double delay = action.Param(EnumName(SagaParamKeys::DelaySeconds)).AsDouble(0); delay > 0)
    co_await Seconds(delay);

  location_ = first.location;
  left_ = ViewAt(p, 0).Require<ui::ScalingButton>();
  right_ = ViewAt(p, 1).Require<ui::ScalingButton>();
  arrows_.Clear();
  arrows_ += left_->ButtonPressedEvent().AddListener(
      [this] { Browse(map_.GetPreviousLocation(location_), "ChallengeDialogLeftButtonClicked"); });
  arrows_ += right_->ButtonPressedEvent().AddListener(
      [this] { Browse(map_.GetNextLocation(location_), "ChallengeDialogRightButtonClicked"); });
  building_ = tasks_.Start(CoSetupNode(first));
}

SagaChallenge ElementSagaChallengeDecorator::ChooseFirstPage() const {
  SagaChallenge named = ChallengeOf(services_.Get<ISource<EventAction>>().Get());
  if (map_.HasNode(named.location)) return named;
  if (const auto current = playing_.CurrentLocation(); current && map_.HasNode(*current)) {
    log_.Debug("Challenge Dialog : Use current quest's ZoneId and NodeId in Challenge Dialog");
    return {*current, {}};
  }
  log_.Debug("Challenge Dialog : Use current saga's furthest playable node");
  return {journey_.GetFurthestPlayableLocation(), {}};
}

/// A page that is still being built is dropped, so that no difficulty of the old node gets selected.
void ElementSagaChallengeDecorator::Browse(const std::optional<SagaNode>& neighbour, std::string_view event) {
  if (!neighbour || joining_.IsRunning()) return;
  building_.Stop();
  selectedDifficultyId_.clear();
  building_ = tasks_.Start(CoBrowse(*neighbour, event));
}

Task<> ElementSagaChallengeDecorator::CoBrowse(SagaNode neighbour, std::string_view event) {
  co_await Raise(event);
  co_await CoSetupNode({std::move(neighbour), {}});
}

Task<> ElementSagaChallengeDecorator::CoSetupNode(SagaChallenge target) {
  services_.Get<SagaBILogger>().LogChallengeDialogOpen(location_, source_);
  location_ = target.location;
  services_.Get<NodeLeaderboard>().Update(location_);
  log_.Info("ChallengeDialog -> {}", location_.ToString());
  difficultyIds_ = map_.GetAllDifficultyIds(location_);
  tabs_.Clear();
  const std::optional<SagaNode> next = map_.GetNextLocation(location_);
  if (left_) left_->Object().SetActive(map_.GetPreviousLocation(location_).has_value());
  if (right_) right_->Object().SetActive(next && !journey_.IsNodeLocked(*next));

  const bool hasLeaderboard = IsLeaderboardEnabled(services_, location_);
  co_await Raise("OnNodeSetupStart", {}, [&](EventParams& params) {
    params.leaderboardEnabled = hasLeaderboard;
    params.stringValue = map_.GetNodeDisplayString(location_);
  });
  for (const std::string& id : std::vector(difficultyIds_)) {
    co_await Raise("OnNodeSetup", id, [&](EventParams& params) {
      params.stateValue = EnumName(GetDifficultyState(id));
      params.isCurrentDifficulty = IsCurrentDifficulty(id);
      params.isPlayingChallenge = playing_.IsPlayingChallenge();
    });
  }
  co_await Raise("OnNodeSetupEnd", {}, [&](EventParams& params) { params.leaderboardEnabled = hasLeaderboard; });

  std::string id = target.difficultyId;
  if (!Contains(difficultyIds_, id) && playing_.CurrentNodeId() == location_.nodeId)
    id = playing_.CurrentDifficultyId();
  if (!Contains(difficultyIds_, id)) id = journey_.GetNodeMaxPlayableDifficultyId(location_);
  if (!id.empty()) co_await CoSelect(id);
}

void ElementSagaChallengeDecorator::OnChallengeButtonClicked(const std::string& difficultyId) {
  if (difficultyId == selectedDifficultyId_ || building_.IsRunning() || joining_.IsRunning()) return;
  building_ = tasks_.Start(CoSelect(difficultyId));
}

Task<> ElementSagaChallengeDecorator::CoSelect(std::string difficultyId) {
  const SagaChallengeDifficultyConfig* found = journey_.GetChallengeDifficultyConfig(location_, difficultyId);
  if (!found) co_return log_.Error("{} has no challenge for the difficulty '{}'.", location_.ToString(), difficultyId);
  const SagaChallengeDifficultyConfig config = *found;
  const std::string previous = std::exchange(selectedDifficultyId_, {});
  log_.Debug("Difficulty id selected：{} {} {}", location_.zoneId, location_.nodeId, difficultyId);
  RememberPage(difficultyId);
  for (const auto& [id, tab] : tabs_) {
    if (auto* collider = ui::ComponentOf<BoxCollider>(tab.object.Get())) collider->SetEnabled(id != difficultyId);
  }
  services_.Get<SagaBILogger>().LogViewChallengeDifficulty(location_, difficultyId);

  co_await Raise("OnChallengeButtonSelected", difficultyId,
                 [&](EventParams& params) { DescribeSelection(params, difficultyId); });
  if (!previous.empty()) {
    co_await Raise("OnChallengeButtonUnselected", previous,
                   [&](EventParams& params) { params.target = PathOfTab(previous); });
  }
  co_await Raise("StartSetupChallengePanel", difficultyId);
  co_await CoShowTasks(difficultyId, config);
  co_await CoShowLimits(difficultyId, config);
  selectedDifficultyId_ = std::move(difficultyId);
}

/// A dialog that a more urgent one has pushed back opens again from this action.
void ElementSagaChallengeDecorator::RememberPage(const std::string& difficultyId) const {
  auto& source = services_.Get<ISource<EventAction>>();
  EventAction action = source.Get();
  action.actionParams[EnumName(SagaParamKeys::NodeId)] = location_.nodeId;
  action.actionParams[EnumName(SagaParamKeys::ZoneId)] = location_.zoneId;
  action.actionParams[EnumName(SagaParamKeys::DifficultyId)] = difficultyId;
  source.Set(std::move(action));
}

void ElementSagaChallengeDecorator::DescribeSelection(EventParams& params, const std::string& difficultyId) const {
  params.stateValue = EnumName(GetDifficultyState(difficultyId));
  params.isCurrentDifficulty = IsCurrentDifficulty(difficultyId);
  params.starRatting = services_.Get<SagaMetaModel>().GetNodeStarRatting(location_.nodeId, difficultyId);
  params.isPlayingChallenge = playing_.CurrentLocation().has_value();  // unlike "OnNodeSetup", even without a node id
  params.target = PathOfTab(difficultyId);
  params.awardItemType = GetAwardItemType(services_, {location_, difficultyId});
  const std::optional<std::string> game = journey_.GetRequiredGame(location_, difficultyId);
  params.isGameLevelLocked = game && !services_.Get<player::ContentUnlockCheat>().IsOn() &&
                             !services_.Get<player::UnlockablesManager>().IsGameOrMetaFeatureUnlock(*game);
}

Task<> ElementSagaChallengeDecorator::CoShowTasks(std::string difficultyId, SagaChallengeDifficultyConfig config) {
  const int count = static_cast<int>(config.tasks.size());
  co_await Raise("StartSetupChallengeTask", difficultyId, [count](EventParams& params) { params.count = count; });
  for (int index = 0; const SagaChallengeDiffcultyTaskConfig& task : config.tasks) {
    const config::AssetData icon = map_.GetSagaTaskTypeConfig(task.type).iconPrefab;
    // Other challenges may have tasks of the same id.
    const bool isRunning = IsCurrentDifficulty(difficultyId);
    const int current = isRunning ? playing_.GetSagaTaskCurrentPoint(task.taskId) : 0;
    const int goal = isRunning ? playing_.GetSagaTaskGoalPoint(task.taskId) : 0;
    co_await Raise("SetupChallengeTask", difficultyId, [&](EventParams& params) {
      AddTaskParams(params, task, icon, current);
      params.index = index++;
      params.count = count;
      if (goal > 0) params.progressPercent = std::min(static_cast<float>(current) / static_cast<float>(goal), 1.f);
    });
  }
  co_await Raise("EndSetupChallengeTask", difficultyId);
}

Task<> ElementSagaChallengeDecorator::CoShowLimits(std::string difficultyId, SagaChallengeDifficultyConfig config) {
  const int count = static_cast<int>(config.limits.size());
  co_await Raise("StartSetupChallengeLimit", difficultyId, [count](EventParams& params) { params.count = count; });
  for (int index = 0; const SagaChallengeDiffcultyLimitConfig& limit : config.limits) {
    const config::AssetData& icon = map_.GetSagaLimitTypeConfig(limit.type).iconPrefab;
    std::vector<std::string> bundles{icon.bundle}, assets{icon.asset};
    if (limit.type == "Game" && !limit.values.empty()) {
      if (const config::AssetData* game = map_.Config().gameIcons.Find(limit.values[0])) {
        bundles.push_back(game->bundle);
        assets.push_back(game->asset);
      } else {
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
  co_await Raise("EndSetupChallengeLimit", difficultyId, [&](EventParams& params) {
    params.awardItemType = GetAwardItemType(services_, {location_, difficultyId});
  });
}

void ElementSagaChallengeDecorator::ButtonPlayChallengeClicked() {
  if (selectedDifficultyId_.empty() || joining_.IsRunning()) return;
  const SagaChallenge shown{location_, selectedDifficultyId_};
  if (playing_.IsPlayingChallenge() && !IsCurrentDifficulty(shown.difficultyId)) return AskToGiveUp(shown);
  tasks_.Start(CoParticipate(shown));
}

Task<> ElementSagaChallengeDecorator::CoParticipate(SagaChallenge challenge) {
  if (IsCurrentDifficulty(challenge.difficultyId)) {
    starter_.PlayGame(challenge);
  } else {
    SetButtonState(play_, false);
    co_await (joining_ = starter_.JoinAndPlay(challenge, source_));
    if (!IsCurrentDifficulty(challenge.difficultyId)) co_return SetButtonState(play_, true);
  }
  Close();
}

/// The question pushes this dialog back into the queue, which destroys the decorator.
void ElementSagaChallengeDecorator::AskToGiveUp(const SagaChallenge& challenge) const {
  ui::GenericDialog question;
  question.title = "DIALOG/CURRENT_PROGRESS_TITLE";
  question.message = "DIALOG/CURRENT_PROGRESS_CONTENT";
  question.ok = "DIALOG/CURRENT_PROGRESS_BUTTON_L";
  question.cancel = "DIALOG/CURRENT_PROGRESS_BUTTON_R";
  question.hideCloseButton = true;
  question.okPressed = [&starter = starter_, &queue = services_.Get<ui::IDialogQueueManager>(), challenge,
                        source = source_](ui::Dialog&) {
    starter.JoinAndPlay(challenge, source);
    queue.CleanQueue();
  };
  services_.Get<ui::ILegacyDialogFactory>().ShowCustomGenericDialog(ui::DialogPriority::WARNING,
                                                                    "Prefabs/Dialogs/RainbowGenericDialog", question);
}

void ElementSagaChallengeDecorator::Close() const {
  services_.Get<sequencer::IActionRouter>().StartAction(sequencer::EventActionPreset::CloseCurrentDialog);
}

ChallengeButtonState ElementSagaChallengeDecorator::GetDifficultyState(const std::string& difficultyId) const {
  if (Contains(journey_.GetNodeCompletedDifficultyIds(location_), difficultyId)) return ChallengeButtonState::Finished;
  const auto lastPlayable = std::ranges::find(difficultyIds_, journey_.GetNodeMaxPlayableDifficultyId(location_));
  const bool isLocked = std::ranges::find(difficultyIds_, difficultyId) > lastPlayable;
  return isLocked ? ChallengeButtonState::Locked : ChallengeButtonState::Normal;
}

bool ElementSagaChallengeDecorator::IsCurrentDifficulty(std::string_view difficultyId) const {
  return playing_.CurrentNodeId() == location_.nodeId && playing_.CurrentDifficultyId() == difficultyId;
}

std::optional<std::string> ElementSagaChallengeDecorator::PathOfTab(std::string_view difficultyId) const {
  const Tab* tab = tabs_.Find(difficultyId);
  if (!tab || !tab->object) return {};
  return services_.Get<sequencer::ViewLookup>().GetFullNameOfObject(*tab->object);
}

TaskHandle ElementSagaChallengeDecorator::Raise(std::string_view event, std::string_view difficultyId,
                                                const sequencer::EventParamsOverlay& fill) const {
  return sequencer::RaiseEvent(services_, event, [&](EventParams& params) {
    params.zoneId = location_.zoneId;
    params.nodeId = location_.nodeId;
    if (!difficultyId.empty()) params.difficultyId = difficultyId;
    if (fill) fill(params);
  });
}

}  // namespace velkor::meta
