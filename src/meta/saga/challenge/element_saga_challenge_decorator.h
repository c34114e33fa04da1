#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/containers/ordered_map.h"
#include "base/reflect/enum_names.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "engine/templates/templates.h"
#include "framework/source.h"
#include "meta/saga/challenge/saga_challenge_starter.h"
#include "meta/saga/challenge/saga_result_decorators.h"
#include "sequencer/params/action_records.h"
#include "sequencer/params/event_params.h"
#include "sequencer/playback/raise_event.h"

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {
class GameObject;
class Logger;
}  // namespace velkor
namespace velkor::config {
class IAssetBundleLoader;
}
namespace velkor::player {
class ContentUnlockCheat;
class UnlockablesManager;
}  // namespace velkor::player
namespace velkor::sequencer {
class EventAction;
class IActionRouter;
class ViewLookup;
}  // namespace velkor::sequencer
namespace velkor::ui {
class IDialogQueueManager;
class ILegacyDialogFactory;
class ISlotsTutorialManager;
class ScalingButton;
}  // namespace velkor::ui

namespace velkor::meta {

class NodeLeaderboard;
class SagaBILogger;
class SagaMap;
class SagaMapMetaModel;
class SagaMetaModel;
class SagaQuestModel;
struct SagaChallengeDifficultyConfig;

enum class ChallengeButtonState : uint8_t { Finished, Normal, Locked };
ENUM_NAMES(ChallengeButtonState, Finished, Normal, Locked)

/// The dialog of a node: a tab for each difficulty, the selected one's tasks and limits, arrows to the neighbours, and
/// the play button. It raises events that the dialog's document draws.
class ElementSagaChallengeDecorator {
 public:
  using Dependencies =
      Uses<player::ContentUnlockCheat, ISource<sequencer::EventAction>, sequencer::EventServices,
           sequencer::IActionRouter, config::IAssetBundleLoader, ui::IDialogQueueManager, ui::ILegacyDialogFactory,
           ui::ISlotsTutorialManager, NodeLeaderboard, SagaBILogger, SagaMetaModel, SagaResultDecoratorsServices,
           player::UnlockablesManager, sequencer::ViewLookup>;

  INJECT(ElementSagaChallengeDecorator(CoroutineRunner& runner, Dependencies services, const SagaMapMetaModel& journey,
                                       const SagaQuestModel& playing, SagaChallengeStarter& starter,
                                       Named<Logger, "SAGA"> log));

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
  void DescribeSelection(sequencer::EventParams& params, const std::string& difficultyId) const;
  Task<> CoShowTasks(std::string difficultyId, SagaChallengeDifficultyConfig config);
  Task<> CoShowLimits(std::string difficultyId, SagaChallengeDifficultyConfig config);
  void ButtonPlayChallengeClicked();
  Task<> CoParticipate(SagaChallenge challenge);
  void AskToGiveUp(const SagaChallenge& challenge) const;
  void Close() const;

  ChallengeButtonState GetDifficultyState(const std::string& difficultyId) const;
  bool IsCurrentDifficulty(std::string_view difficultyId) const;
  std::optional<std::string> PathOfTab(std::string_view difficultyId) const;
  /// With the shown node, and the difficulty unless that is empty.
  TaskHandle Raise(std::string_view event, std::string_view difficultyId = {},
                   const sequencer::EventParamsOverlay& fill = {}) const;

  Dependencies services_;
  const SagaMapMetaModel& journey_;
  const SagaMap& map_;
  const SagaQuestModel& playing_;
  SagaChallengeStarter& starter_;
  Logger& log_;

  SagaNode location_;
  std::string source_;
  std::string selectedDifficultyId_;  // empty while a page is being built
  std::vector<std::string> difficultyIds_;
  std::vector<Shared<Template>> limitIcons_;  // kept loaded
  Ref<ui::ScalingButton> play_, left_, right_;
  OrderedMap<std::string, Tab> tabs_;
  TaskHandle building_, joining_;
  TaskScope tasks_;
  Subscriptions buttons_, arrows_;
};

}  // namespace velkor::meta
