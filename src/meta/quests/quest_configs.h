#pragma once

#include "base/time/date_time.h"
#include "config/asset_data.h"
#include "config/lobby_widget_config.h"
#include "platform/notifications/local_notification_config.h"
#include "sequencer/ombr_config.h"
#include "sequencer/playback/event_sequence.h"
#include "sequencer/routing/event_action.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace velkor::meta {

/// The document "QuestsClientMeta": which documents describe which quest.
struct QuestsMetaConfig {
  struct QuestIdMapping {
    std::string questId, questCampaignId;  // the quest's id counts first
    std::string questDefinitionId;
  };
  struct Definition {
    std::string questDefinitionId;
    // Ids of `QuestConfig` documents, one for each facet. One document may serve several.
    std::string widgetConfig, progressionConfig, slotGameConfig, milestonesConfig;
    std::string lobbyConfig, notificationsConfig, timeBasedStylesConfig, tasksConfig;  // optional
    std::vector<std::string> games;  // whose cards have the badge; the widget shows in all if there are none
    bool autoOptIn = false, autoReplay = false;
    std::optional<int> minimumLevel;
    std::optional<sequencer::EventActionConfig> widgetButtonAction;
    int celebrationPriority = 0;  // within one spin the lowest comes first
  };

  std::string sagaDefaultMapping;  // the definition of all saga quests
  std::vector<QuestIdMapping> questMappings;
  std::vector<Definition> questDefinitions;
};
void Describe(Fields& f, QuestsMetaConfig& c);

struct QuestMilestoneConfig {
  std::string milestoneId;
  config::AssetData iconPrefab;
  std::string titleKey, descriptionKey;  // accepted only
};

struct QuestWidgetConfig {
  /// The root element that shows the widget; an empty id when there is none.
  sequencer::ElementDefinitionConfig GetElement() const;

  Vector3 milestoneOffset, milestoneScale;
  // The meter's rotation and the angle of its wedge, in degrees, when it is empty and when it is full.
  float meterStartRotation = 0, meterEndRotation = 0, meterAngleStart = 0, meterAngleEnd = 0;
  float subMeterStartRotation = 0, subMeterEndRotation = 0, subMeterAngleStart = 0, subMeterAngleEnd = 0;  // unused
  std::optional<std::string> rootElement;  // obsolete, but it counts first
  std::string rootElementModel;
  std::optional<sequencer::ElementDefinitionConfig> rootElementDefinition;
};

/// A quest symbol on the reels.
struct QuestSubsymbolConfig {
  std::string type;     // of the delta
  std::string subType;  // the delta's symbol; empty for any
  config::AssetData prefab;
};

struct QuestInSlotGameConfig {
  std::optional<std::vector<std::string>> slotGames;  // action ids of the games that count; all without a list
  std::vector<QuestSubsymbolConfig> subSymbols;
  sequencer::EventSequences eventSequences;
};

struct QuestProgressionNode {
  Vector3 milestoneLocation, milestoneScale;
  Vector3 meterScale, meterRotation, meterPosition;  // of the segment that leads to the milestone
  std::string milestoneId;
  config::AssetData meterPrefab;
};

struct StartNodeInfo {
  config::AssetData startPrefab;
  Vector3 startLocation, startScale;
};

/// The path of milestones in the quest dialog.
struct QuestProgressionConfig {
  std::string progressionStyle;  // accepted only
  std::vector<QuestProgressionNode> nodes;
  StartNodeInfo startNode;
};

struct QuestInLobbyConfig {
  std::optional<config::LobbyWidgetConfig> lobbyCardWidget;
};

/// The moment from which a notification or a style is measured.
enum class QuestThresholdType : int32_t {
  QuestNotStartedButAboutToEnd,
  QuestAboutToBeAvailable,
  QuestParticipatingButAboutToExpire,
  QuestAboutToBeAvailableTooLowLevel,
  QuestNotStartedButAboutToEndTooLowLevel,
};
ENUM_NAMES(QuestThresholdType, QuestNotStartedButAboutToEnd, QuestAboutToBeAvailable,
           QuestParticipatingButAboutToExpire, QuestAboutToBeAvailableTooLowLevel,
           QuestNotStartedButAboutToEndTooLowLevel)

struct QuestNotificationConfig {
  QuestThresholdType type = {};
  TimeSpan notifyIntervalPrior{0};
  platform::NotificationMessages randomOptions;
};

struct QuestTimeBasedStyleConfig {
  QuestThresholdType thresholdType = {};
  TimeSpan modeStartIntervalPrior{0};
  std::string styleName;
};

/// A facet document. It needs only the sections of the facets that it serves.
struct QuestConfig {
  std::optional<config::AssetData> replayIconPrefab;  // with `milestones`
  std::vector<QuestMilestoneConfig> milestones;
  QuestWidgetConfig widget;
  QuestProgressionConfig progression;
  QuestInSlotGameConfig slotGame;
  QuestInLobbyConfig lobby;
  std::vector<QuestNotificationConfig> notifications;
  std::vector<QuestTimeBasedStyleConfig> timeBasedStatuses;
};
void Describe(Fields& f, QuestConfig& c);

}  // namespace velkor::meta
