/*
 * Tells whether a machine shows what its rules do. HandledEvents gathers the events that the
 * machine's sequences and scripts handle; CheckMechanisms holds them against the rows of
 * Presentations with FindMissing, then has the symbol groups and the bound modules checked.
 * CheckChoreography works apart from this and compares the moments with the feature definitions in
 * both directions. Nothing is returned: each mistake goes out through the slot, to the manifest,
 * the rules or the machine's document.
 */
#include "base/containers/collections.h"
#include "base/text/letter_case.h"
#include "base/text/nearest_name.h"
#include "games/slots/features/default_feature_definitions.h"
#include "sequencer/lua/lua_script_names.h"
#include "tools/content/checked_slot.h"

#include <map>
#include <set>
#include <tuple>

using namespace velkor;

namespace {

/// By event: the actions of its sequences.
using Handlers = std::map<std::string, std::set<std::string_view>>;

/// By sequences and scripts, also those of documents that are added to the machine's.
Handlers HandledEvents(const CheckedSlot& slot) {
  Handlers events;
  for (const devtools::Content::Document* document : slot.Group()) {
    for (const Json& sequence : document->json["EventSequences"].Items()) {
      // The entry is created even when the sequence has no items, so an empty sequence still
      // counts as handling its event. The actions are views into the documents' JSON, so the
      // result must not outlive the content.
      std::set<std::string_view>& actions = events[std::string(sequence["Id"].AsText(""))];
      for (const Json& item : sequence["Items"].Items()) actions.insert(item["Method"].AsText(""));
    }
    for (const Json& script : document->json["LuaScriptIds"].Items()) {
      const auto* lua = slot.content.documents.Find(script.AsText(""));
      if (!lua) continue;
      // A script adds its events without any action. It satisfies a row that only wants the event
      // handled, but not one that names an action, which has to come from a sequence.
      for (const auto& event : sequencer::FindNamesInLua(lua->json["Lua"].AsText("")).events) events[event.text];
    }
  }
  return events;
}

/// How a machine shows a mechanism. Each mechanism has a row, also one that needs nothing.
struct Presentation {
  // Compared exactly with the keys of the rules' Mechanisms. Rows may share a mechanism, as the
  // two of "Counter" do, and then each of them must be satisfied.
  std::string_view mechanism;
  // Without one, FindMissing has nothing to look for, and only the announcements count.
  std::optional<slots::SlotsFeatureType> feature = {};  // whose events need a sequence
  std::string_view action = {};                         // in that sequence, which changes the reels
  // All of them must be handled, whereas one handled event is enough for a feature.
  std::vector<std::string> announcements = {};
};

// A mechanism without a row is reported by CheckMechanisms, so a new one needs a row here. The row
// {"Nudge", NudgingReel, "NudgeReel"} asks that some event of the NudgingReel feature has a
// sequence with the method NudgeReel.
const std::vector<Presentation>& Presentations() {
  using enum slots::SlotsFeatureType;
  static const std::vector<Presentation> kPresentations{
      {"Accumulator", Accumulator},
      {.mechanism = "BonusGames", .announcements = {"TransitionToBonusGameStarted"}},
      {"ConnectSymbols", ConnectSymbol, "RemoveSymbolOverlay"},
      {"Counter", VelkorCounter},
      {"Counter", ReelStripSwapper, "SwapAllSymbols"},
      {"ExpandingWilds", ExpandingSymbol, "RemoveSymbolOverlay"},
      {.mechanism = "FreeSpins", .announcements = {"InitialFreeSpinCelebration", "FinalFreeSpinCelebration"}},
      {"Jackpots"},
      {"MysterySymbol", TransformSymbol, "RemoveSymbolOverlay"},
      {"Nudge", NudgingReel, "NudgeReel"},
      {"OverlayReel", OverlayingReel, "RemoveSymbolOverlay"},
      {"RandomWilds", RandomSymbol, "RemoveSymbolOverlay"},
      {"ScatterMultiplier", ScatterWinMultiplier},
      {"StickySymbols", StickySymbol, "CreateStickySymbol"},
      {"SymbolParts"},
      {"Tumble", TumblingReel},
      {"WildMultipliers", WinLineMultiplier},
  };
  return kPresentations;
}

/// Empty when the machine shows the mechanism so.
std::string FindMissing(const Presentation& needed, const slots::BasicSlotsConfig& config, const Handlers& handlers) {
  if (!needed.feature) return "";
  // The events depend on the machine's own choreography, so the same row can ask for different
  // events on different machines.
  const std::vector<std::string> events = slots::EventsOfFeature(config.featuresChoreography, *needed.feature);
  const auto isHandled = [&](const std::string& event) {
    const auto handler = handlers.find(event);
    // Both must hold for the same event: a sequence that calls the action under some unrelated
    // event doesn't help.
    return handler != handlers.end() && (needed.action.empty() || handler->second.contains(needed.action));
  };
  if (std::ranges::any_of(events, isHandled)) return "";
  // any_of is false for an empty list too, so this case is told apart before the events are joined
  // into a message that would have no subject.
  if (events.empty()) return "FeaturesChoreography has no step for it";
  return fmt::format("{} needs a sequence{}{}", fmt::join(events, ", "), needed.action.empty() ? "" : " that calls ",
                     needed.action);
}

/// The client finds a mechanism's symbols by their group.
void CheckGroups(const CheckedSlot& slot, const slots::BasicSlotsConfig& config, const server::SlotRules& rules) {
  const auto require = [&](std::string_view group, const Json& settings) {
    const std::string symbol(settings["Symbol"].AsText(""));
    // Settings that name no symbol need nothing from the group.
    if (symbol.empty() || Contains(config.GetSymbolsForGroup(group), symbol)) return;
    slot.AddInDocument("SymbolGroupBindings",
                       fmt::format("the group \"{}\" lacks {} of {}", group, symbol, slot.rulesFile));
  };
  if (const Json* accumulator = rules.mechanisms.Find("Accumulator")) require("Accumulator", *accumulator);
  const Json* games = rules.mechanisms.Find("BonusGames");
  for (const auto& [id, game] : (games ? *games : Json::Object()).Members()) require("BonusGame", game);
}

/// The modules that show the wins of the pay model and turn the reels.
void CheckModules(const CheckedSlot& slot, const server::SlotRules& rules, const Handlers& handlers) {
  const JsonItems modules = slot.game["EventAction"]["BindingModules"].Items();
  // Case is ignored, so the manifest may write "FallingReels" for "fallingreels".
  const auto isBoundHere = [&](std::string_view module) {
    return std::ranges::any_of(modules, [&](const Json& name) { return EqualIgnoringCase(name.AsText(""), module); });
  };
  for (const auto& [isNeeded, reason, module] :
       {std::tuple(rules.mechanisms.Contains("Tumble"), "Tumble of " + slot.rulesFile, "fallingreels"),
        {rules.mechanisms.Contains("Counter"), "Counter of " + slot.rulesFile, "dynamicreels"},
        {handlers.contains("SymbolAppear"), "event SymbolAppear of " + slot.id, "configurableanimationreels"}}) {
    // Only a lack is reported here; a module that nothing asks for may stay, unlike the pay
    // model's below.
    if (isNeeded && !isBoundHere(module))
      slot.AddInManifest("EventAction.BindingModules", fmt::format("the {} needs \"{}\" here", reason, module));
  }
  for (const auto& [model, module] :
       {std::pair(server::PayModel::Ways, "ways"), {server::PayModel::Adjacent, "adjacent"}}) {
    const bool isBound = isBoundHere(module);
    // Each of the two modules must be bound exactly when its pay model is the one in use. With
    // Ways, a missing "ways" is reported and so is a bound "adjacent"; any other pay model wants
    // neither.
    if (isBound == (rules.payModel == model)) continue;
    slot.AddInManifest("EventAction.BindingModules",
                       fmt::format("the PayModel of {} is {}, which needs {}\"{}\" here", slot.rulesFile,
                                   EnumName(rules.payModel), isBound ? "no " : "", module));
  }
}

}  // namespace

void CheckMechanisms(const CheckedSlot& slot, const slots::BasicSlotsConfig& config, const server::SlotRules& rules) {
  const Handlers handlers = HandledEvents(slot);
  for (const auto& [mechanism, settings] : rules.mechanisms) {
    bool isKnown = false;
    // Runs through all rows instead of stopping at the first match, because a mechanism can have
    // several.
    for (const Presentation& needed : Presentations()) {
      if (needed.mechanism != mechanism) continue;
      isKnown = true;
      if (const std::string missing = FindMissing(needed, config, handlers); !missing.empty())
        slot.AddMissing("EventSequences",
                        fmt::format("nothing shows the {} of {}: {}", mechanism, slot.rulesFile, missing));
      // True for a row without announcements, which thus reports nothing here.
      if (!std::ranges::all_of(needed.announcements, [&](const auto& event) { return handlers.contains(event); }))
        slot.AddMissing("EventSequences", fmt::format("nothing announces the {0} of {1}: include Slots/Common/{0}",
                                                      mechanism, slot.rulesFile));
    }
    if (!isKnown)
      slot.AddInRules("Mechanisms." + mechanism, "tools/content/mechanism_check.cpp doesn't say how machines show it");
  }
  CheckGroups(slot, config, rules);
  CheckModules(slot, rules, handlers);
}

void CheckChoreography(const CheckedSlot& slot, const slots::SlotsFeaturesChoreographyConfig& choreography) {
  for (const auto& [moment, ids] : choreography.featureDefinitionIds) {
    const std::string path = "FeaturesChoreography.FeatureDefinitionIds." + moment;
    // An unknown moment is reported once, and its ids are still checked below.
    if (!ParseEnum<slots::SlotsMoment>(moment)) slot.AddInDocument(path, "there is no such moment");
    for (const std::string& id : ids) {
      // An id may name a definition of this document or a default one.
      if (choreography.featureDefinitions.Contains(id) || slots::HasDefaultFeatureDefinition(id)) continue;
      slot.AddInDocument(
          path, fmt::format("there is no feature \"{}\"{}", id, SuggestKey(id, choreography.featureDefinitions)));
    }
  }
  for (const auto& [id, definition] : choreography.featureDefinitions) {
    const auto isRun = [&id](const auto& moment) { return Contains(moment.second, id); };
    // A definition whose id also belongs to a default one is let through, even if no moment here
    // lists it.
    if (!slots::HasDefaultFeatureDefinition(id) && std::ranges::none_of(choreography.featureDefinitionIds, isRun))
      slot.AddInDocument("FeaturesChoreography.FeatureDefinitions." + id, "no moment of FeatureDefinitionIds has it");
  }
}
