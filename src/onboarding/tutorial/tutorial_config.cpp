/*
 * Maps the tutorial documents' JSON keys to the config structs and attaches the rules their values
 * must meet. Beyond single fields, it ties names together across documents: events define names
 * that survey steps refer to, and an event that no screen starts must be started by something
 * else. The names known to the code itself are registered in AddTutorials.
 */
#include "onboarding/tutorial/tutorial_config.h"

#include "base/reflect/field_rules.h"
#include "engine/templates/fields.h"

namespace velkor::onboarding {

void Describe(Fields& f, TutorialMaskTargetConfig& c) {
  f("Id", c.id)("Prefab", c.prefab)("Anchor", c.anchor)("Scale", c.scale)("OffSet", c.offset);
}

void Describe(Fields& f, ShroudDataConfig& c) {
  f("Prefab", c.prefab)("Layer", c.layer)("Anchor", c.anchor);
  f("Position", c.position)("Rotation", c.rotation)("Scale", c.scale);
}

void Describe(Fields& f, TutorialDialogConfig& c) { f("Prefab", c.prefab)("Name", c.name); }

void Describe(Fields& f, TutorialEventMappingConfig& c) {
  // The target must be one of the names that AddTutorials lists, so a new target needs an entry
  // there too.
  f("TargetId", c.targetId, Names<"tutorial target">)("MaskTargets", c.maskTargets)("Delay", c.delay)("UseParentLayer",
                                                                                                      c.useParentLayer);
  f("AllowShroudInLunetDialog", c.allowShroudInLunetDialog)("ShroudLayer", c.shroudLayer);
  f("LockInterface", c.lockInterface)("LockSpinButtonDuration", c.lockSpinButtonDuration);
  f("ShroudSortingLayer", c.shroudSortingLayer)("ShroudOrderInLayer", c.shroudOrderInLayer);
  f("Effect", c.effect)("Dialog", c.dialog)("Scale", c.scale)("OffSet", c.offset);
  f("Alpha", c.alpha, Share)("AlphaDuration", c.alphaDuration);
  f("AllowEarlyExit", c.allowEarlyExit)("EarlyExitDuration", c.earlyExitDuration);
  f("EventAction", c.eventAction)("TutorialDialog", c.tutorialDialog);
}

void Describe(Fields& f, TutorialEventConfig& c) {
  f("Name", c.name)("SystemType", c.systemType)("TutorialEventMappings", c.steps);
}

void Describe(Fields& f, TutorialPrefabConfig& c) { f("TutorialShroud", c.tutorialShroud); }

void Describe(Fields& f, TutorialSoundConfig& c) {
  f("StarFlourish", c.starFlourish)("StarFlourishLoop", c.starFlourishLoop)("StarDisappear", c.starDisappear);
}

namespace {

// Looks at the events as a whole, because a single event can't see the key it is stored under.
struct EventsRule {
  void Check(const Json& events, RecordCheck& check) const {
    for (const auto& [id, event] : events.Members()) {
      // The manager finds an event by its key, but the runner tells events apart by name, so the
      // two must agree. A missing name reads as empty and is a mistake too.
      if (event["Name"].AsText("") != id)
        check.mistakes.push_back({JoinJsonPath(id, "Name"), fmt::format("must be \"{}\", the event's key", id)});
      // An event without a screen type runs when something asks for it by id. Its id is therefore
      // noted as a use, to be matched by a start that the code or a survey step defines.
      const bool startsWithScreen = !event["SystemType"].AsText("").empty();
      if (!startsWithScreen)
        check.names.push_back(
            {std::string(id), "start of the tutorial event", std::string(id), RecordCheck::Name::Use});
    }
  }
};
constexpr velkor::detail::RuledForm<void, EventsRule{}> Started;

}  // namespace

void Describe(Fields& f, TutorialConfig& c) {
  f("TutorialPrefabs", c.prefabs)("TutorialSounds", c.sounds)("TutorialEvents", c.events,
                                                              DefinesForAll<"tutorial event"> & Started);
}

void Describe(Fields& f, TutorialSurveyStepConfig& c) {
  // A survey step works both ways: it must name an existing event, and it counts as that event's
  // start, so the event needs no SystemType.
  f("Id", c.id)("TutorialEventId", c.tutorialEventId,
                Names<"tutorial event"> & DefinesForAll<"start of the tutorial event">);
  f("SpinNumber", c.spinNumber, NotNegative);
}

void Describe(Fields& f, TutorialSurvey& c) {
  f("Enable", c.enable)("SlotGameId", c.slotGameId, Names<"game">)("Steps", c.steps);
}

}  // namespace velkor::onboarding
