#pragma once

#include "base/containers/ordered_map.h"
#include "config/asset_data.h"
#include "engine/math.h"
#include "sequencer/routing/event_action.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::onboarding {

/// A template at a point of the screen, while the shroud is shown.
struct TutorialMaskTargetConfig {
  std::string id;  // the instance's name
  config::AssetData prefab;
  std::string anchor = "MiddleCenter";
  Vector3 scale, offset;
};
void Describe(Fields& f, TutorialMaskTargetConfig& c);

/// An effect or a callout. It is a child of the target, unless it is a callout with an anchor.
struct ShroudDataConfig {
  config::AssetData prefab;
  std::string layer;  // accepted only
  std::optional<std::string> anchor;
  Vector3 position, rotation;
  Vector3 scale;  // x counts for all axes
};
void Describe(Fields& f, ShroudDataConfig& c);

struct TutorialDialogConfig {
  config::AssetData prefab;
  std::string name;  // "FacebookBenefitsDialog" is the offer to sign in, which has its own template
};
void Describe(Fields& f, TutorialDialogConfig& c);

/// One step: an element dialog, or else a template dialog, or else a shroud. Times are in real seconds.
struct TutorialEventMappingConfig {
  std::optional<sequencer::EventActionConfig> eventAction;
  std::optional<TutorialDialogConfig> tutorialDialog;

  std::string targetId;
  std::vector<TutorialMaskTargetConfig> maskTargets;
  float delay = 0;
  bool useParentLayer = false;            // for the effect and the callout
  bool allowShroudInLunetDialog = false;  // or else it waits until all dialogs have gone
  std::optional<std::string> shroudLayer;
  bool lockInterface = false;
  float lockSpinButtonDuration = 0;
  std::string shroudSortingLayer;
  std::optional<int> shroudOrderInLayer;
  std::optional<ShroudDataConfig> effect, dialog;
  Vector3 scale, offset;
  float alpha = 0, alphaDuration = 0;
  bool allowEarlyExit = false;
  float earlyExitDuration = 0;
};
void Describe(Fields& f, TutorialEventMappingConfig& c);

struct TutorialEventConfig {
  std::string name;        // the same as its key
  std::string systemType;  // of the screen whose first opening runs it
  std::vector<TutorialEventMappingConfig> steps;
};
void Describe(Fields& f, TutorialEventConfig& c);

struct TutorialPrefabConfig {
  config::AssetData tutorialShroud;  // has a sprite "circle", whose alpha is the darkness
};
void Describe(Fields& f, TutorialPrefabConfig& c);

struct TutorialSoundConfig {
  config::AssetData starFlourish, starFlourishLoop, starDisappear;  // before, during and after a shroud
};
void Describe(Fields& f, TutorialSoundConfig& c);

/// The document "TutorialMeta".
struct TutorialConfig {
  TutorialPrefabConfig prefabs;
  TutorialSoundConfig sounds;
  OrderedMap<std::string, TutorialEventConfig> events;
};
void Describe(Fields& f, TutorialConfig& c);

struct TutorialSurveyStepConfig {
  std::string id, tutorialEventId;
  int spinNumber = 0;  // it shows after so many spins
};
void Describe(Fields& f, TutorialSurveyStepConfig& c);

/// The document "TutorialSurvey".
struct TutorialSurvey {
  bool enable = false;  // accepted only
  std::string slotGameId;
  std::vector<TutorialSurveyStepConfig> steps;
};
void Describe(Fields& f, TutorialSurvey& c);

}  // namespace velkor::onboarding
