#pragma once

#include "base/color.h"
#include "config/asset_data.h"
#include "config/yendra_config.h"
#include "engine/math.h"
#include "engine/scene/anchor_location.h"
#include "sequencer/playback/event_sequence.h"
#include "sequencer/routing/event_action.h"

#include <optional>
#include <set>
#include <string>
#include <vector>

/// The documents that describe pieces of the screen: what they are made of, and what happens on them.
namespace velkor::sequencer {

/// A template that views can be made from.
struct InstantiatableConfig {
  std::string id;
  std::optional<config::AssetData> prefab;
};
void Describe(Fields& f, InstantiatableConfig& c);

/// An element within another one.
struct InstantiatableElementConfig {
  std::string id, configId, modelId;
  std::vector<std::string> bindingModules;
};
void Describe(Fields& f, InstantiatableElementConfig& c);

struct SortingLayerInfo {
  std::string layer;
  int index = 0;
};
void Describe(Fields& f, SortingLayerInfo& i);

/// Where a view is placed, and what it is made from.
struct ViewConfig {
  std::string id, parent, gameObjectName, instantiatableId;
  bool active = true;
  AnchorLocation anchor{};
  Vector3 offset, rotation, scale{1, 1, 1};
  std::optional<SortingLayerInfo> sortingLayer;
  std::optional<Color> color;
};
void Describe(Fields& f, ViewConfig& c);

struct ViewPoolConfig {
  config::AssetData prefab;
  int poolSize = 0;
  bool autoExpand = false;
};
void Describe(Fields& f, ViewPoolConfig& c);

struct BIEventInfo {
  std::string buttonName;
};
void Describe(Fields& f, BIEventInfo& i);

struct QuestionBIevent {
  std::string questionValue, questionAnswer;
};
void Describe(Fields& f, QuestionBIevent& e);

/// What a button does when it is pressed.
struct ButtonActionConfig {
  bool respondsToLock = false, once = false;
  std::string gameObjectPath, eventSequenceIdToPlay;
  std::vector<std::string> eventSequenceIdsToPlay, eventSequenceArgs;
  std::vector<EventActionConfig> actions;
  std::optional<BIEventInfo> buttonBiEvent;
  std::optional<QuestionBIevent> questionBiEvent;
};
void Describe(Fields& f, ButtonActionConfig& c);

/// What all these documents have in common.
struct OmbrConfig : config::YendraConfig {
  std::vector<std::string> luaScriptIds;
  std::vector<InstantiatableConfig> decorations;
  EventSequences eventSequences;
  std::vector<InstantiatableElementConfig> elements;
  std::vector<ButtonActionConfig> buttonsActions;
  std::vector<ViewConfig> views;
  std::vector<ViewPoolConfig> viewPools;

  /// Those of decorations and sequences; not those that only an event can name.
  std::set<std::string> GetRequiredBundles() const override;
};
void Describe(Fields& f, OmbrConfig& c);

struct ScreenConfig {
  std::vector<ViewConfig> views;
};
void Describe(Fields& f, ScreenConfig& c);

/// Screens to build at the start, and the sequence that begins them.
struct InitSettingConfig {
  std::vector<std::string> screenIds;
  std::string initSequence;
};
void Describe(Fields& f, InitSettingConfig& c);

/// The document of one feature.
struct OmbrantConfig : OmbrConfig {
  OrderedMap<std::string, InitSettingConfig> initSettings;
  EventSequences initSequences;
};
void Describe(Fields& f, OmbrantConfig& c);

struct OmbrantGroupConfig {
  std::string mainConfigId;
  std::vector<std::string> configIds;
};
void Describe(Fields& f, OmbrantGroupConfig& c);

/// Which documents add to which.
struct OmbrantMetaConfig {
  std::vector<OmbrantGroupConfig> configs;
};
void Describe(Fields& f, OmbrantMetaConfig& c);

/// An element that other documents name.
struct ElementDefinitionConfig {
  std::string configId, modelId;
  std::vector<std::string> bindingModules;
};
void Describe(Fields& f, ElementDefinitionConfig& c);

struct DialogMetaConfig {
  std::vector<std::string> dialogFirstTimeOpenWatchList;
};
void Describe(Fields& f, DialogMetaConfig& c);

struct GdprVersionConfig {
  std::string termsAndConditionsVersion;
  EventActionConfig onTermsAndConditionVersionMismatch;
};
void Describe(Fields& f, GdprVersionConfig& c);

}  // namespace velkor::sequencer
