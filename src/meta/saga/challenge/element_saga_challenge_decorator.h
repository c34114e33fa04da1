#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/containers/ordered_map.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "framework/source.h"
#include "meta/forward.h"
#include "meta/saga/challenge/saga_challenge_starter.h"
#include "meta/saga/challenge/saga_result_decorators.h"
#include "sequencer/params/action_records.h"

#include <cstddef>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::meta {

class SagaChallengePage;

/// The dialog of a node: a tab for each difficulty, the selected one's tasks and limits, arrows to the neighbours, and
/// the play button. `SagaChallengePage` shows the node; this handles the buttons. The dialog's document calls the
/// public methods as sequence actions.
class ElementSagaChallengeDecorator {
 public:
  using Dependencies =
      Uses<ISource<sequencer::EventAction>, sequencer::IActionRouter, ui::IDialogQueueManager, ui::ILegacyDialogFactory,
           ui::ISlotsTutorialManager, IChallengeSlot, NodeLeaderboard, SagaBILogger, sequencer::ViewLookup>;

  INJECT(ElementSagaChallengeDecorator(CoroutineRunner& runner, Dependencies services, const SagaMapMetaModel& journey,
                                       const SagaQuestModel& playing, SagaChallengeStarter& starter,
                                       SagaChallengePage& page, Named<Logger, "SAGA"> log));

  /// The arguments name the play button and, perhaps, the map button.
  void SetupChallenge(const sequencer::ArgsParams& p);
  /// A difficulty id and its tab. The set-up events of each node have to bind its tabs.
  void BindDifficultyButton(const sequencer::ArgsParams& p);
  void SetAllButtonState(bool isEnabled);
  void DoSagaChallengeViewMapShroud(const sequencer::ArgsParams& p);
  /// The arguments name the two arrows.
  Task<> CoChallengeDialogInit(sequencer::ArgsParams p);

 private:
  struct Tab {
    Ref<GameObject> object;
    Subscription clicks;
  };

  GameObject& ViewAt(const sequencer::ArgsParams& p, size_t index) const;
  SagaChallenge ChooseFirstPage() const;
  void Browse(const std::optional<SagaNode>& neighbour, std::string_view event);
  Task<> CoBrowse(SagaNode neighbour, std::string_view event);
  Task<> CoSetupNode(SagaChallenge target);
  void OnChallengeButtonClicked(const std::string& difficultyId);
  Task<> CoSelect(std::string difficultyId);
  void RememberPage(const std::string& difficultyId) const;
  void ButtonPlayChallengeClicked();
  Task<> CoParticipate(SagaChallenge challenge);
  void AskToGiveUp(const SagaChallenge& challenge) const;
  void Close() const;

  std::optional<std::string> PathOfTab(std::string_view difficultyId) const;

  Dependencies services_;
  const SagaMapMetaModel& journey_;
  const SagaMap& map_;
  const SagaQuestModel& playing_;
  SagaChallengeStarter& starter_;
  SagaChallengePage& page_;
  Logger& log_;

  std::shared_ptr<const QuestModel> running_;  // when the dialog opened
  std::string source_;
  std::string selectedDifficultyId_;  // empty while a page is being built
  Ref<ui::ScalingButton> play_, left_, right_;
  OrderedMap<std::string, Tab> tabs_;
  TaskHandle building_, joining_;
  TaskScope tasks_;
  Subscriptions buttons_, arrows_;
};

}  // namespace velkor::meta
