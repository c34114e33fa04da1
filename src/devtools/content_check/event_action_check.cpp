/*
 * Follows the names in an event action to what they stand for. Names of documents become
 * references in `DocumentRecords`, so this has to run before the records are checked. Other names
 * go to the `NameCheck`, and missing binding modules are reported at once. A preset can supply the
 * system and further modules, while the ids are read from the action itself.
 */
#include "devtools/content_check/event_action_check.h"

#include "base/text/text.h"
#include "devtools/content_check/name_check.h"

#include <map>

namespace velkor::devtools {
namespace {

using config::DocumentTypes;

/// What the "ActionId" of an event action names, where that isn't a document.
struct ActionIdKind {
  std::string_view system, systemType, kind;
  RecordCheck::Name::Role role = RecordCheck::Name::Use;
};
// An empty system type matches only an action without one; it doesn't stand for any type.
// "StartTutorialEvent" is listed twice on purpose of its two roles: one id is a use of the first
// kind and a definition of the second.
constexpr ActionIdKind kActionIdKinds[] = {
    {"Dravio", "Trigger", "timer"},
    {"TriggeredOffer", "", "triggered award"},
    {"Tutorial", "StartTutorialEvent", "tutorial event"},
    {"Tutorial", "StartTutorialEvent", "start of the tutorial event", RecordCheck::Name::GlobalDefinition},
    {"Tessivar", "CountOccurrence", "occurrence", RecordCheck::Name::GlobalDefinition},
};

}  // namespace

void EventActionCheck::Check(const JsonPlace& at, const DocumentReport& report) {
  const std::string kind = fmt::format("{} action", at.value["System"].AsText(""));
  // For the system "Tutorial" this looks for the kind "Tutorial action". If code defines no names
  // of that kind, the system type isn't checked, as there is nothing to compare it with.
  const auto system = std::ranges::find(index_.knownNames, kind, &std::pair<std::string_view, std::string>::first);
  const std::string systemType(at.value["SystemType"].AsText(""));
  if (system != index_.knownNames.end() && !systemType.empty())
    names_.Add(report.Document(),
               {{JoinJsonPath(at.path, "SystemType"), system->first, systemType, RecordCheck::Name::Use}});
  CheckActionId(at, report);
  CheckModules(at, report);
  if (at.Is("PartialBonusGames")) CheckPartialBonusGame(at, report);
}

void EventActionCheck::CheckActionId(const JsonPlace& at, const DocumentReport& report) {
  const std::string actionId(at.value["ActionId"].AsText(""));
  // An id that is dynamic isn't a fixed name, so it can't be looked up here.
  if (actionId.empty() || IsDynamic(actionId)) return;
  const Json* preset = index_.presets.Find(at.value["Preset"].AsText(""));
  // When the preset is found, its system and type decide and the action's own are ignored. With an
  // unknown preset the action's own are used.
  const Json& action = preset ? *preset : at.value;
  const std::string path = JoinJsonPath(at.path, "ActionId");
  // The loop doesn't stop at a match: each rule that fits adds its reader, and the kinds below are
  // tried as well.
  for (const DocumentTypes::Rule& rule : index_.types.byAction) {
    if (action["System"].AsText("") == rule.name && action["SystemType"].AsText("") == rule.systemType)
      records_.AddReference(path, actionId, rule, report);
  }
  for (const auto& [system, systemType, kind, role] : kActionIdKinds) {
    if (action["System"].AsText("") == system && action["SystemType"].AsText("") == systemType)
      names_.Add(report.Document(), {{path, kind, actionId, role}});
  }
}

/// Whoever opens a document with a module's actions names the module.
void EventActionCheck::CheckModules(const JsonPlace& at, const DocumentReport& report) const {
  const Json* preset = index_.presets.Find(at.value["Preset"].AsText(""));
  const auto names = [](const Json& action, std::string_view module) {
    return std::ranges::any_of(action["BindingModules"].Items(),
                               [&](const Json& name) { return EqualIgnoringCase(name.AsText(""), module); });
  };
  // A module counts whether the action or its preset names it, in any letter case.
  const auto isNamed = [&](const std::string& module) {
    return names(at.value, module) || (preset && names(*preset, module));
  };
  for (const std::string_view key : {"ActionId", "ConfigId", "Element", "ElementConfigId"}) {
    const std::string id(at.value[key].AsText(""));
    // Keyed by the list of modules, so there is one report for each list. If actions "A" and "B"
    // both need "M", `emplace` keeps "A" and the message names only that one.
    std::map<std::vector<std::string>, std::string> missing;  // with one of their actions
    // An id without known calls gives an empty set. The conditional makes a temporary, which the
    // range-based loop keeps alive until it ends.
    for (const auto* actions = index_.calls.Find(id);
         const std::string& action : actions ? *actions : std::set<std::string>()) {
      const std::vector<std::string>& modules = index_.actions.ModulesOf(action);
      // One module of the list is enough, and an action without modules needs nothing here.
      if (!modules.empty() && std::ranges::none_of(modules, isNamed)) missing.emplace(modules, action);
    }
    for (const auto& [modules, action] : missing) {
      report.Add(JoinJsonPath(at.path, "BindingModules"),
                 fmt::format("\"{}\" needs \"{}\" here for {}", id, fmt::join(modules, "\" or \""), action));
    }
  }
}

/// A part of a combined bonus game has the document of its kind of game.
void EventActionCheck::CheckPartialBonusGame(const JsonPlace& at, const DocumentReport& report) {
  for (const DocumentTypes::Rule& rule : index_.types.byAction) {
    // The part's own "System" isn't looked at; its type is compared with the rules for
    // "AdditiveGame" alone.
    if (rule.name != "AdditiveGame" || rule.systemType != at.value["SystemType"].AsText("")) continue;
    records_.AddReference(JoinJsonPath(at.path, "ConfigId"), std::string(at.value["ConfigId"].AsText("")), rule,
                          report);
  }
}

}  // namespace velkor::devtools
