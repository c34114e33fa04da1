/*
 * Maps the quest documents to their types, one Describe per type, and picks the root element of a
 * quest's widget. The meta config leads from a quest to its definition, and the definition to the
 * separate configs for widget, progression, slot game, lobby and so on. The quoted keys are the
 * documents' format: a member can be renamed freely, but a changed key no longer matches existing
 * documents.
 */
#include "meta/quests/quest_configs.h"

#include "base/reflect/field_rules.h"
#include "base/reflect/member_forms.h"
#include "engine/templates/fields.h"

namespace velkor::meta {

void Describe(Fields& f, QuestsMetaConfig::QuestIdMapping& m) {
  f("QuestId", m.questId)("QuestCampaignId", m.questCampaignId);
  // Refers by id to an entry of QuestDefinitions, which are declared under the same "quest
  // definition" label.
  f("QuestDefinitionId", m.questDefinitionId, Names<"quest definition">);
}

void Describe(Fields& f, QuestsMetaConfig::Definition& d) {
  f("QuestDefinitionId", d.questDefinitionId)("WidgetConfig", d.widgetConfig)("ProgressionConfig", d.progressionConfig);
  f("SlotGameConfig", d.slotGameConfig)("LobbyConfig", d.lobbyConfig)("MilestonesConfig", d.milestonesConfig);
  f("NotificationsConfig", d.notificationsConfig)("TimeBasedStylesConfig", d.timeBasedStylesConfig);
  f("TasksConfig", d.tasksConfig)("Games", d.games, Names<"game">)("AutoOptIn", d.autoOptIn)("AutoReplay",
                                                                                             d.autoReplay);
  // Zero is accepted, and a negative level breaks the rule.
  f("MinimumLevel", d.minimumLevel, NotNegative)("WidgetButtonAction", d.widgetButtonAction);
  f("CelebrationPriority", d.celebrationPriority);
}

void Describe(Fields& f, QuestsMetaConfig& c) {
  // The saga default is tied to the same label as the mappings, so removing a definition affects
  // both.
  f("SagaDefaultMapping", c.sagaDefaultMapping, Names<"quest definition">)("QuestMappings", c.questMappings);
  f("QuestDefinitions", c.questDefinitions, Defines<"quest definition", "QuestDefinitionId">);
}

void Describe(Fields& f, QuestMilestoneConfig& m) {
  // All four fields are mandatory, unlike those of most types here, so a new milestone has to
  // supply each of them.
  f.Required("MilestoneId", m.milestoneId).Required("IconPrefab", m.iconPrefab);
  f.Required("TitleKey", m.titleKey).Required("DescriptionKey", m.descriptionKey);
}

void Describe(Fields& f, QuestWidgetConfig& w) {
  f("MilestoneOffset", w.milestoneOffset)("MilestoneScale", w.milestoneScale);
  f("MeterStartRotation", w.meterStartRotation)("MeterEndRotation", w.meterEndRotation);
  // The angles are separate fields from the rotations above, and the sub-meter repeats the same
  // four, so a change to one set usually concerns the other.
  f("MeterAngleStart", w.meterAngleStart)("MeterAngleEnd", w.meterAngleEnd);
  f("SubMeterStartRotation", w.subMeterStartRotation)("SubMeterEndRotation", w.subMeterEndRotation);
  f("SubMeterAngleStart", w.subMeterAngleStart)("SubMeterAngleEnd", w.subMeterAngleEnd);
  f("RootElement", w.rootElement)("RootElementModel", w.rootElementModel);
  f("RootElementDefinition", w.rootElementDefinition);
}

void Describe(Fields& f, QuestSubsymbolConfig& s) { f("Type", s.type)("SubType", s.subType)("Prefab", s.prefab); }

void Describe(Fields& f, QuestInSlotGameConfig& c) {
  // Each subsymbol is declared under its Type, which therefore serves as its id.
  f("SlotGames", c.slotGames)("SubSymbols", c.subSymbols, DefinesForAll<"quest symbol", "Type">)(
      "EventSequences", c.eventSequences, AsIdArray);
}

void Describe(Fields& f, QuestProgressionNode& n) {
  f("MilestoneLocation", n.milestoneLocation)("MilestoneScale", n.milestoneScale)("MeterScale", n.meterScale);
  // Carries the same "milestone" label as the list in QuestConfig, which ties a node to its
  // milestone by id.
  f("MeterRotation", n.meterRotation)("MeterPosition", n.meterPosition)("MilestoneId", n.milestoneId,
                                                                        Names<"milestone">);
  f("MeterPrefab", n.meterPrefab);
}

void Describe(Fields& f, StartNodeInfo& s) {
  f("StartPrefab", s.startPrefab)("StartLocation", s.startLocation)("StartScale", s.startScale);
}

void Describe(Fields& f, QuestProgressionConfig& p) {
  f("ProgressionStyle", p.progressionStyle)("Nodes", p.nodes)("StartNode", p.startNode);
}

void Describe(Fields& f, QuestInLobbyConfig& l) { f("LobbyCardWidget", l.lobbyCardWidget); }

void Describe(Fields& f, QuestNotificationConfig& n) {
  // A notification needs its type and interval, while the random options may be left out.
  f.Required("Type", n.type).Required("NotifyIntervalPrior", n.notifyIntervalPrior);
  f("RandomOptions", n.randomOptions);
}

void Describe(Fields& f, QuestTimeBasedStyleConfig& s) {
  f("ThresholdType", s.thresholdType)("ModeStartIntervalPrior", s.modeStartIntervalPrior)("StyleName", s.styleName);
}

void Describe(Fields& f, QuestConfig& c) {
  // The second argument names the field that holds the id, because these entries are whole objects
  // and not plain ids.
  f("ReplayIconPrefab", c.replayIconPrefab)("Milestones", c.milestones, Names<"milestone", "MilestoneId">);
  f("Widget", c.widget);
  f("Progression", c.progression)("SlotGame", c.slotGame)("Lobby", c.lobby)("Notifications", c.notifications);
  // The key differs from the definition's "TimeBasedStylesConfig", so the two can't be swapped.
  f("TimeBasedStatuses", c.timeBasedStatuses);
}

// There are two ways to give the element, and the order of the checks decides between them.
sequencer::ElementDefinitionConfig QuestWidgetConfig::GetElement() const {
  // A root element wins over a full definition when both are present. Its model goes along with it
  // and is ignored otherwise.
  if (rootElement) return {*rootElement, rootElementModel, {}};
  // With neither given, the caller gets a default definition and no error.
  return rootElementDefinition.value_or(sequencer::ElementDefinitionConfig());
}

}  // namespace velkor::meta
