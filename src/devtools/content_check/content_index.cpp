/*
 * Gathers in one pass over the content what the later checks look up, then answers their questions
 * from it. A document whose "Lua" member is a text is searched as a script, and other documents
 * are walked member by member. Both fill the same sets of event and sound names. The lookups are
 * complete only once the constructor has finished, since a document may use a name that a later
 * one brings.
 */
#include "devtools/content_check/content_index.h"

#include "base/containers/collections.h"
#include "base/text/nearest_name.h"
#include "config/known_names.h"
#include "engine/templates/templates.h"
#include "framework/feature_registry.h"
#include "sequencer/lua/lua_scripts.h"
#include "sequencer/playback/event_names.h"

namespace velkor::devtools {

bool IsHandledEvent(const JsonPlace& at) {
  const bool isCounted = at.Is("EventCountConditions.EventId") || at.Is("EventDayPassedCountConditions.EventId");
  return at.Is("EventSequences.Id") || (at.Is("Triggers") && at.IsWithin("Campaigns")) || isCounted;
}

bool IsSound(const JsonPlace& at) { return at.Is("AudioClipName") || at.Is("AudioClipNames"); }

// `named_` starts as a copy of `events_`, so `events_` has to stay declared before it.
// `knownNames` and `events_` refer to the tables of `features`, which must outlive the index.
ContentIndex::ContentIndex(const Content& all, FeatureRegistry& features, MistakeList& mistakes)
    : content(all),
      types(features.Table<config::DocumentTypes>()),
      actions(features),
      bundles(all.folder, mistakes),
      texts(all, mistakes),
      knownNames(features.Table<config::KnownNames>().names),
      events_(features.Table<sequencer::EventNames>().names),
      named_(events_.begin(), events_.end()) {
  for (const auto& [id, document] : content.documents) {
    if (document.json["Lua"].IsText()) {
      AddScript(id, document, mistakes);
    } else {
      AddDocument(id, document, mistakes);
    }
  }
}

void ContentIndex::AddScript(const std::string& id, const Content::Document& document, MistakeList& mistakes) {
  const std::string_view source = document.json["Lua"].AsText();
  // A script with a syntax error gets no entry in `scripts`, and the list then counts as
  // incomplete, so problems added later through `AddProblem` are dropped.
  if (const auto error = sequencer::FindSyntaxError(id, source))
    return mistakes.AddUnreadable(document.files[0].name, *error);
  const sequencer::LuaScriptNames& script = scripts[id] = sequencer::FindNamesInLua(source);
  for (const auto& [event, line] : script.events) handled_.insert(event);
  // Nothing tells here whether such a text is an event or a sound, so it counts as both.
  for (const auto& [text, line] : script.otherTexts) {
    named_.insert(text);
    stoppedSounds.insert(text);
  }
}

void ContentIndex::AddDocument(const std::string& id, const Content::Document& document, MistakeList& mistakes) {
  Walk(document.json, [&](const JsonPlace& at) {
    // A text goes into one set only. An id in "EventSequences.Id" is handled but not named, so a
    // sequence doesn't vouch for the event that it waits for itself.
    if (at.value.IsText()) (IsHandledEvent(at) ? handled_ : named_).emplace(at.value.AsText());
    if (IsSound(at)) stoppedSounds.emplace(at.value.AsText(""));
    if (at.Is("Preset")) usedPresets.emplace(at.value.AsText(""));
    if (at.Is("Items.Method")) calls[id].emplace(at.value.AsText(""));
    if (id == "EventActionPresets" && at.Is("Presets")) {
      const std::string_view preset = at.value["PresetId"].AsText("");
      // A repeated preset is reported, and its action then replaces the earlier one.
      if (presets.Contains(preset))
        DocumentReport(document, mistakes).Add(at.path, fmt::format("there is more than one preset \"{}\"", preset));
      presets[preset] = at.value["Action"];
    }
    // A text that is the id of a document with "Variables" is taken as a model for the texts
    // beside it. With {"Config": "a", "Model": "b"}, where b has variables, `models["a"]` gets
    // "b", and so does `models["b"]`, as the member itself is among the siblings.
    const Content::Document* named =
        at.value.IsText() && at.outer ? content.documents.Find(at.value.AsText()) : nullptr;
    if (!named || !named->json["Variables"].IsObject()) return;
    for (const auto& [key, sibling] : at.outer->value.Members()) {
      if (sibling.IsText()) models[sibling.AsText()].emplace(at.value.AsText());
    }
  });
}

std::string ContentIndex::FindDocumentProblem(const std::string& id) const {
  if (content.documents.Contains(id)) return "";
  return fmt::format("there is no document \"{}\"{}", id, SuggestKey(id, content.documents));
}

std::string ContentIndex::FindPresetProblem(const std::string& id) const {
  return presets.Contains(id) ? "" : fmt::format("there is no preset \"{}\"{}", id, SuggestKey(id, presets));
}

// Accepts any text in `named_`, but suggests only events that the program raises, since most other
// texts there needn't be events.
std::string ContentIndex::FindEventProblem(const std::string& event) const {
  if (named_.contains(event)) return "";
  return fmt::format("nothing raises the event \"{}\"{}", event, SuggestName(event, {events_.begin(), events_.end()}));
}

// An empty name passes, as there is no event to handle.
std::string ContentIndex::FindRaisedEventProblem(const std::string& event) const {
  if (event.empty() || handled_.contains(event)) return "";
  return fmt::format("nothing handles the event \"{}\"{}", event,
                     SuggestName(event, {handled_.begin(), handled_.end()}));
}

bool ContentIndex::IsKnownName(std::string_view kind, std::string_view name) const {
  return std::ranges::any_of(knownNames,
                             [&](const auto& known) { return known.first == kind && known.second == name; });
}

}  // namespace velkor::devtools
