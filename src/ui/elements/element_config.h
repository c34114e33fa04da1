#pragma once

#include "sequencer/ombr_config.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace velkor::ui {

/// Which feature supplies the parameters of an element's events; see `ILunetInitParamsCreator`.
enum class InitParamsCreatorInfo : int32_t {
  Empty,
  QuestMainDialog,
  ProgressivesHelpDialog,
  SagaChallengeDialog,
  PellaqDialog,
  AwardDialog,
  BoosterInventory,
  CollectionDialog
};
ENUM_NAMES(InitParamsCreatorInfo, Empty, QuestMainDialog, ProgressivesHelpDialog, SagaChallengeDialog, PellaqDialog,
           AwardDialog, BoosterInventory, CollectionDialog)

struct ProgressiveDataInfo {
  std::string progressiveGameId;
};
void Describe(Fields& f, ProgressiveDataInfo& i);

struct ElementDataInfo {
  std::optional<ProgressiveDataInfo> progressiveData;
  InitParamsCreatorInfo initParamsCreator = InitParamsCreatorInfo::Empty;
};
void Describe(Fields& f, ElementDataInfo& i);

/// The document of a card, dialog, widget, overlay or page.
struct ElementConfig : sequencer::OmbrConfig {
  bool usesAnchors = false;  // top-level views are anchored to the screen instead of to the element's own object
  ElementDataInfo elementData;
  std::optional<std::vector<Json>> purchasePackageDecorations;  // their record belongs to the `commerce` module
};
void Describe(Fields& f, ElementConfig& c);

/// The document that places an element at the root of the screen.
struct ElementRootConfig {
  std::shared_ptr<const ElementConfig> element;
  AnchorLocation anchor{};
  bool active = true;
  std::string gameObjectName;
  Vector3 offset, rotation, scale{1, 1, 1};
};
void Describe(Fields& f, ElementRootConfig& c);

/// The document with the values of an element's `$variables$`.
struct ElementModelConfig {
  std::optional<OrderedMap<std::string, std::string>> variables;
};
void Describe(Fields& f, ElementModelConfig& c);

}  // namespace velkor::ui
