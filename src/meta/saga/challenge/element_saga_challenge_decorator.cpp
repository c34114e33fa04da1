/*
 * Handles the buttons of a node's challenge dialog and runs the coroutines that build its page.
 * CoChallengeDialogInit picks the first challenge and starts CoSetupNode, which shows the node and
 * ends in CoSelect; an arrow goes the same way through Browse, and a tab goes straight to
 * CoSelect. `building_` holds the page task under way and `joining_` the join that the dialog
 * waits for, and the handlers check them before they act. `selectedDifficultyId_` is set only at
 * the end of CoSelect, so the play button does nothing until a page is complete.
 */
#include "meta/saga/challenge/element_saga_challenge_decorator.h"

#include "base/containers/collections.h"
#include "base/exceptions.h"
#include "base/log/log.h"
#include "engine/gui/button.h"
#include "engine/input/box_collider.h"
#include "engine/scene/game_object.h"
#include "framework/source.h"
#include "meta/quests/quest_model.h"
#include "meta/saga/challenge/i_challenge_slot.h"
#include "meta/saga/challenge/node_leaderboard.h"
#include "meta/saga/challenge/saga_challenge_page.h"
#include "meta/saga/challenge/saga_result_decorators.h"
#include "meta/saga/model/saga_bi_logger.h"
#include "meta/saga/model/saga_event_action_factory.h"
#include "meta/saga/model/saga_map.h"
#include "meta/saga/model/saga_map_meta_model.h"
#include "meta/saga/model/saga_quest_model.h"
#include "sequencer/params/action_params.h"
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

namespace {

void SetButtonState(const Ref<ui::ScalingButton>& button, bool isEnabled) {
  // SetAllButtonState may be called before the play button or the arrows have been looked up.
  if (!button) return;
  button->SetButtonEnabled(isEnabled);
  button->ColorButtonDeactivated(!isEnabled);
}

}  // namespace

ElementSagaChallengeDecorator::ElementSagaChallengeDecorator(CoroutineRunner& runner, Dependencies services,
                                                             const SagaMapMetaModel& journey,
                                                             const SagaQuestModel& playing,
                                                             SagaChallengeStarter& starter, SagaChallengePage& page,
                                                             Named<Logger, "SAGA"> log)
    : services_(services),
      journey_(journey),
      map_(journey.Map()),
      playing_(playing),
      starter_(starter),
      page_(page),
      log_(log),
      tasks_(runner) {}

GameObject& ElementSagaChallengeDecorator::ViewAt(const ArgsParams& p, size_t index) const {
  // The message gives the length needed, not the index: index 1 in a list of one entry reports
  // that 2 are needed.
  if (index >= p.args.size()) throw ConfigException(fmt::format("\"Args\" needs {} entries.", index + 1));
  return sequencer::TargetGameObject(services_.Get<sequencer::ViewLookup>(), p.args[index]).Get();
}

void ElementSagaChallengeDecorator::SetupChallenge(const ArgsParams& p) {
  buttons_.Clear();
  play_ = ViewAt(p, 0).GetOrAddComponent<ui::ScalingButton>();
  // The component may have been on the object already, with listeners of its own, and a tap must
  // not run those as well.
  play_->ClearButtonPressedEvent();
  buttons_ += play_->ButtonPressedEvent().AddListener([this] { ButtonPlayChallengeClicked(); });
  if (p.args.size() < 2) return;
  auto& map = ViewAt(p, 1).GetOrAddComponent<ui::BaseButton>();
  map.ClearButtonPressedEvent();
  // The location is read at the time of the tap, so the map opens at the node the player has
  // browsed to since.
  buttons_ +=
      map.ButtonPressedEvent().AddListener([this] { starter_.ShowMap(SagaBiEnum::nodedialog, page_.Location()); });
}

void ElementSagaChallengeDecorator::BindDifficultyButton(const ArgsParams& p) {
  GameObject& object = ViewAt(p, 1);
  const std::string& id = p.args[0];
  // The tab is stored before the check for its button. Without a Button it takes no taps, but
  // PathOfTab can still find it as an event's target.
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
  // The quest is kept from this moment on, so that a tap on play can tell whether it has ended
  // while the dialog was open.
  running_ = playing_.GetActiveSagaQuest();
  co_await page_.CoLoadIcons();

  const EventAction action = services_.Get<ISource<EventAction>>().Get();
  const SagaChallenge first = ChooseFirstPage();
  const Json source = action.Param(EnumName(SagaParamKeys::Source));
  if (!source) log_.Error("Origin is not set in challenge dialog event action");
  source_ = source.AsText("");
  // Without a valid node the arrows get no listeners and no page is built, whereas a missing
  // source is only logged and becomes an empty text.
  if (!first.location.IsValid()) {
    co_return log_.Error(
        "ElementSagaChallengeDecorator: Can not get current ZoneId and NodeId, Missing ZoneId or NodeId in "
        "EventAction");
  }
  if (const double delay = action.Param(EnumName(SagaParamKeys::DelaySeconds)).AsDouble(0); delay > 0)
    co_await Seconds(delay);

  // CoSetupNode logs the page's location before it changes it. Setting it here makes the first log
  // entry name the node that the dialog opens on.
  page_.SetLocation(first.location);
  left_ = ViewAt(p, 0).GetOrAddComponent<ui::ScalingButton>();
  right_ = ViewAt(p, 1).GetOrAddComponent<ui::ScalingButton>();
  arrows_.Clear();
  arrows_ += left_->ButtonPressedEvent().AddListener(
      [this] { Browse(map_.GetPreviousLocation(page_.Location()), "ChallengeDialogLeftButtonClicked"); });
  arrows_ += right_->ButtonPressedEvent().AddListener(
      [this] { Browse(map_.GetNextLocation(page_.Location()), "ChallengeDialogRightButtonClicked"); });
  // The page is built in a task of its own, so this coroutine ends without waiting for it and an
  // arrow can stop it halfway.
  building_ = tasks_.Start(CoSetupNode(first));
}

// Tries the node named in the action, then that of the quest being played, then an unfinished one
// found from the furthest playable node. Only the first keeps a difficulty; the other two leave it
// empty for CoSetupNode to choose.
SagaChallenge ElementSagaChallengeDecorator::ChooseFirstPage() const {
  SagaChallenge named = ChallengeOf(services_.Get<ISource<EventAction>>().Get());
  if (map_.HasNode(named.location)) return named;
  if (const auto current = playing_.CurrentLocation(); current && map_.HasNode(*current)) {
    log_.Debug("Challenge Dialog : Use current quest's ZoneId and NodeId in Challenge Dialog");
    return {*current, {}};
  }
  log_.Debug("Challenge Dialog : Use current saga's furthest playable node");
  return {journey_.FindUnfinishedLocation(journey_.GetFurthestPlayableLocation()), {}};
}

/// A page that is still being built is dropped, so that no difficulty of the old node gets selected.
void ElementSagaChallengeDecorator::Browse(const std::optional<SagaNode>& neighbour, std::string_view event) {
  // The page has to stay where it is during a join, because CoParticipate asks it afterwards
  // whether the challenge is being played.
  if (!neighbour || joining_.IsRunning()) return;
  building_.Stop();
  // With the selection empty, CoSelect won't raise "OnChallengeButtonUnselected" for a tab of the
  // old node.
  selectedDifficultyId_.clear();
  building_ = tasks_.Start(CoBrowse(*neighbour, event));
}

// The node is taken by value, since the optional it comes from may be gone once Browse returns.
// The event can stay a view only because the callers pass string literals.
Task<> ElementSagaChallengeDecorator::CoBrowse(SagaNode neighbour, std::string_view event) {
  co_await page_.Raise(event);
  co_await CoSetupNode({std::move(neighbour), {}});
}

Task<> ElementSagaChallengeDecorator::CoSetupNode(SagaChallenge target) {
  // Analytics want the node that the player leaves.
  services_.Get<SagaBILogger>().LogChallengeDialogOpen(page_.Location(), source_);
  const SagaNode location = target.location;
  page_.SetLocation(location);
  services_.Get<NodeLeaderboard>().Update(location);
  log_.Info("ChallengeDialog -> {}", location.ToString());
  // The old tabs go before CoShowNode, because the new node's set-up events bind its tabs;
  // clearing later would drop those.
  tabs_.Clear();
  const std::optional<SagaNode> next = map_.GetNextLocation(location);
  if (left_) left_->Object().SetActive(map_.GetPreviousLocation(location).has_value());
  // The way forward needs an unlocked node, while the way back needs only a node that exists.
  if (right_) right_->Object().SetActive(next && !journey_.IsNodeLocked(*next));

  co_await page_.CoShowNode();

  // The wanted difficulty counts only if this node offers it. Next comes the one being played, if
  // it is on this node, and then the highest playable one. An arrow names no difficulty, so a node
  // that isn't being played opens at its highest playable one. If the id is still empty, nothing
  // gets selected.
  std::string id = target.difficultyId;
  if (!Contains(page_.DifficultyIds(), id) && playing_.CurrentNodeId() == location.nodeId)
    id = playing_.CurrentDifficultyId();
  if (!Contains(page_.DifficultyIds(), id)) id = journey_.GetNodeMaxPlayableDifficultyId(location);
  if (!id.empty()) co_await CoSelect(id);
}

void ElementSagaChallengeDecorator::OnChallengeButtonClicked(const std::string& difficultyId) {
  if (difficultyId == selectedDifficultyId_ || building_.IsRunning() || joining_.IsRunning()) return;
  building_ = tasks_.Start(CoSelect(difficultyId));
}

Task<> ElementSagaChallengeDecorator::CoSelect(std::string difficultyId) {
  const SagaChallengeDifficultyConfig* found = journey_.GetChallengeDifficultyConfig(page_.Location(), difficultyId);
  if (!found)
    co_return log_.Error("{} has no challenge for the difficulty '{}'.", page_.Location().ToString(), difficultyId);
  // A copy is used after the awaits below, so it doesn't matter whether the model's entry is still
  // there by then.
  const SagaChallengeDifficultyConfig config = *found;
  // The selection stays empty until the last line, which keeps the play button idle meanwhile. An
  // unknown difficulty has returned above and leaves the old selection in place.
  const std::string previous = std::exchange(selectedDifficultyId_, {});
  log_.Debug("Difficulty id selected：{} {} {}", page_.Location().zoneId, page_.Location().nodeId, difficultyId);
  RememberPage(difficultyId);
  for (const auto& [id, tab] : tabs_) {
    // The selected tab's collider is switched off and the others are switched on again.
    if (auto* collider = ui::ComponentOf<BoxCollider>(tab.object.Get())) collider->SetEnabled(id != difficultyId);
  }
  services_.Get<SagaBILogger>().LogViewChallengeDifficulty(page_.Location(), difficultyId);

  co_await page_.Raise("OnChallengeButtonSelected", difficultyId, [&](EventParams& params) {
    page_.DescribeSelection(params, difficultyId);
    const auto& slot = services_.Get<IChallengeSlot>();  // playing may lead out of it
    // Both parts must hold: free spins or a bonus game in the current slot, and a challenge that
    // opens another screen. Free spins alone give false.
    params.boolValue = (slot.HasFreeSpinsLeft() || slot.IsInBonusGame()) &&
                       starter_.FindScreenToOpen({page_.Location(), difficultyId}).has_value();
    params.target = PathOfTab(difficultyId);
  });
  if (!previous.empty()) {
    co_await page_.Raise("OnChallengeButtonUnselected", previous,
                         [&](EventParams& params) { params.target = PathOfTab(previous); });
  }
  co_await page_.CoShowChallenge(difficultyId, config);
  selectedDifficultyId_ = std::move(difficultyId);
}

/// A dialog that a more urgent one has pushed back opens again from this action.
void ElementSagaChallengeDecorator::RememberPage(const std::string& difficultyId) const {
  auto& source = services_.Get<ISource<EventAction>>();
  // The action is copied and only its three ids are replaced, so other parameters, such as the
  // source, survive. AskToGiveUp hands this updated action to the queue to name the dialog.
  EventAction action = source.Get();
  action.actionParams[EnumName(SagaParamKeys::NodeId)] = page_.Location().nodeId;
  action.actionParams[EnumName(SagaParamKeys::ZoneId)] = page_.Location().zoneId;
  action.actionParams[EnumName(SagaParamKeys::DifficultyId)] = difficultyId;
  source.Set(std::move(action));
}

void ElementSagaChallengeDecorator::ButtonPlayChallengeClicked() {
  if (selectedDifficultyId_.empty() || joining_.IsRunning()) return;
  // A tap that comes so early was meant for the dialog before, whose button was in the same place.
  const ui::IActiveDialog* dialog = services_.Get<ui::IDialogQueueManager>().CurrentDialog();
  if (dialog && dialog->IsOpening()) return;
  if (running_ && running_->Mode() != QuestMode::Active) return Close();  // the result waits behind this dialog
  const SagaChallenge shown{page_.Location(), selectedDifficultyId_};
  // Progress in the challenge on display needs no question, since playing on doesn't give it up.
  if (playing_.HasProgress() && !page_.IsPlaying(shown.difficultyId)) return AskToGiveUp(shown);
  tasks_.Start(CoParticipate(shown));
}

Task<> ElementSagaChallengeDecorator::CoParticipate(SagaChallenge challenge) {
  // There are three ways on: a challenge already being played just opens its game, a pending
  // result lets the dialog close without waiting for the join, and otherwise the dialog stays
  // until the join is over.
  if (page_.IsPlaying(challenge.difficultyId)) {
    starter_.PlayGame(challenge);
  } else if (running_ && running_->IsResultPending()) {  // the result waits behind this dialog
    starter_.JoinAndPlay(challenge, source_);
  } else {
    SetButtonState(play_, false);
    // Holding the task in `joining_` makes the arrows, the tabs and the play button ignore taps
    // until it ends.
    co_await (joining_ = starter_.JoinAndPlay(challenge, source_));
    // Whether the join worked is read from the page. If the challenge isn't being played now, the
    // button comes back and the dialog stays open for another try.
    if (!page_.IsPlaying(challenge.difficultyId)) co_return SetButtonState(play_, true);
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
  // The callback must not capture `this`, as it runs after the decorator is gone. It refers to the
  // starter and the queue, and holds copies of the challenge, the source and the action.
  question.okPressed = [&starter = starter_, &queue = services_.Get<ui::IDialogQueueManager>(), challenge,
                        source = source_, dialog = services_.Get<ISource<EventAction>>().Get()](ui::Dialog&) {
    starter.JoinAndPlay(challenge, source);
    // Without this the old dialog would open again after the player has agreed. Cancel has no
    // handler here, so it leaves the dialog in the queue.
    queue.RemoveQueuedDialog(dialog);
  };
  services_.Get<ui::ILegacyDialogFactory>().ShowCustomGenericDialog(ui::DialogPriority::WARNING,
                                                                    "Prefabs/Dialogs/RainbowGenericDialog", question);
}

void ElementSagaChallengeDecorator::Close() const {
  services_.Get<sequencer::IActionRouter>().StartAction(sequencer::EventActionPreset::CloseCurrentDialog);
}

std::optional<std::string> ElementSagaChallengeDecorator::PathOfTab(std::string_view difficultyId) const {
  const Tab* tab = tabs_.Find(difficultyId);
  // A tab that was never bound, or whose object is gone, gives no path, and the event then has no
  // target.
  if (!tab || !tab->object) return {};
  return services_.Get<sequencer::ViewLookup>().GetFullNameOfObject(*tab->object);
}

}  // namespace velkor::meta
