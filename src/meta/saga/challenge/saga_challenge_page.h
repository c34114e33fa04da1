#pragma once

#include "base/reflect/enum_names.h"
#include "base/reflect/inject.h"
#include "engine/templates/templates.h"
#include "meta/forward.h"
#include "meta/saga/challenge/saga_result_decorators.h"
#include "meta/saga/model/saga_node.h"
#include "sequencer/playback/raise_event.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::meta {

struct SagaChallengeDifficultyConfig;

enum class ChallengeButtonState : uint8_t { Finished, Normal, Locked };
ENUM_NAMES(ChallengeButtonState, Finished, Normal, Locked)

/// What the challenge dialog shows of a node: its difficulties, and the tasks and limits of the selected one. It raises
/// the events that the dialog's document draws.
class SagaChallengePage {
 public:
  using Dependencies = Uses<player::ContentUnlockCheat, sequencer::EventServices, config::IAssetBundleLoader,
                            SagaMetaModel, SagaResultDecoratorsServices, player::UnlockablesManager>;

  INJECT(SagaChallengePage(Dependencies services, const SagaMapMetaModel& journey, const SagaQuestModel& playing,
                           Named<Logger, "SAGA"> log))
      : services_(services), journey_(journey), playing_(playing), log_(log) {}

  /// Keeps the icons of all limits loaded.
  Task<> CoLoadIcons();

  void SetLocation(SagaNode location) { location_ = std::move(location); }
  const SagaNode& Location() const { return location_; }
  /// As `CoShowNode` has found them.
  const std::vector<std::string>& DifficultyIds() const { return difficultyIds_; }
  /// Whether it is the running challenge.
  bool IsPlaying(std::string_view difficultyId) const;

  /// "OnNodeSetupStart", "OnNodeSetup" for each difficulty, and "OnNodeSetupEnd".
  Task<> CoShowNode();
  /// "StartSetupChallengePanel", then the events of the tasks and of the limits.
  Task<> CoShowChallenge(std::string difficultyId, SagaChallengeDifficultyConfig config);
  /// The parameters of the event that selects a difficulty.
  void DescribeSelection(sequencer::EventParams& params, const std::string& difficultyId) const;
  /// With the shown node, and the difficulty unless that is empty.
  TaskHandle Raise(std::string_view event, std::string_view difficultyId = {},
                   const sequencer::EventParamsOverlay& fill = {}) const;

 private:
  Task<> CoShowTasks(std::string difficultyId, SagaChallengeDifficultyConfig config);
  Task<> CoShowLimits(std::string difficultyId, SagaChallengeDifficultyConfig config);
  ChallengeButtonState GetDifficultyState(const std::string& difficultyId) const;

  Dependencies services_;
  const SagaMapMetaModel& journey_;
  const SagaQuestModel& playing_;
  Logger& log_;
  SagaNode location_;
  std::vector<std::string> difficultyIds_;
  std::vector<Shared<Template>> limitIcons_;
};

}  // namespace velkor::meta
