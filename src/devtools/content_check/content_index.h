#pragma once

#include "config/document_types.h"
#include "devtools/content_check/bundle_index.h"
#include "devtools/content_check/known_actions.h"
#include "devtools/content_check/mistakes.h"
#include "devtools/content_check/text_check.h"
#include "sequencer/lua/lua_script_names.h"

#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::devtools {

/// What code, documents, scripts and templates name. All parts of the content check look things up here.
class ContentIndex {
 public:
  ContentIndex(const Content& content, FeatureRegistry& features, MistakeList& mistakes);

  // Each is empty when there is such a thing.
  std::string FindDocumentProblem(const std::string& id) const;
  std::string FindPresetProblem(const std::string& id) const;
  /// Of an event that a sequence or a script waits for.
  std::string FindEventProblem(const std::string& event) const;
  /// Of an event that a document or a script raises itself.
  std::string FindRaisedEventProblem(const std::string& event) const;

  bool IsKnownName(std::string_view kind, std::string_view name) const;

  const Content& content;
  const config::DocumentTypes& types;
  const KnownActions actions;
  const BundleIndex bundles;
  const TextCheck texts;
  const std::vector<std::pair<std::string_view, std::string>>& knownNames;  // by kind: what only code defines

  OrderedMap<std::string, sequencer::LuaScriptNames> scripts;  // those that compile
  OrderedMap<std::string, Json> presets;
  std::set<std::string> usedPresets;
  OrderedMap<std::string, std::set<std::string>> calls;   // the actions of each document
  OrderedMap<std::string, std::set<std::string>> models;  // that documents name beside each one
  std::set<std::string, std::less<>> stoppedSounds;       // and other texts that may be the names of sounds

 private:
  void AddScript(const std::string& id, const Content::Document& document, MistakeList& mistakes);
  void AddDocument(const std::string& id, const Content::Document& document, MistakeList& mistakes);

  const std::vector<std::string>& events_;  // that the program raises
  std::set<std::string> named_;             // these, and all texts: documents can raise events of their own
  std::set<std::string> handled_;           // by sequences and scripts
};

/// Whether this member is the name of an event that a sequence, a campaign or a condition waits for.
bool IsHandledEvent(const JsonPlace& at);
bool IsSound(const JsonPlace& at);

}  // namespace velkor::devtools
