#pragma once

#include "base/reflect/record_check.h"
#include "devtools/content_check/action_check.h"
#include "framework/app_config.h"

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::devtools {

class NameCheck;

/// The names in scripts, and what their event handlers do.
class ScriptCheck {
 public:
  ScriptCheck(const ContentIndex& index, const ActionCheck& actions, MistakeList& mistakes, NameCheck& names);

  /// What a script shows alone.
  void Check(const std::string& id);
  /// The names in the scripts of a document, and what their functions do with its views. What depends on the event is
  /// wrong only if it always is.
  void CheckIn(const std::string& documentId, const Json& scriptIds, const ViewPaths& views);
  /// Once all documents have been checked: the variables that none of them uses.
  void CheckUnusedGlobals();

  /// What the scripts of a document compare with the values of events, by script.
  const std::map<std::string, std::vector<RecordCheck::Name>>& NamesOf(const std::string& documentId) const;

 private:
  using Sources = std::vector<std::pair<std::string, std::string_view>>;  // by id

  DocumentReport ReportOf(const std::string& id) const { return {index_.content.documents.At(id), mistakes_}; }
  void CheckViews(const std::string& id, const ViewPaths& views);
  void CheckSequences(const std::string& documentId, const std::string& id);
  void CheckGlobals(const Sources& sources);
  void TryFunctions(const std::string& documentId, const Sources& sources, const ViewPaths& views);

  const ContentIndex& index_;
  const ActionCheck& actions_;
  MistakeList& mistakes_;
  NameCheck& allNames_;
  const EventExecutorType executorType_;
  std::set<std::pair<std::string, std::string>> readGlobals_;  // by script
  std::set<std::pair<std::string, int>> wrongLines_;           // by script: those whose mistakes are reported
  OrderedMap<std::string, std::map<std::string, std::vector<RecordCheck::Name>>> names_;  // by document
};

/// For a text that is a path only if it begins with a view.
std::string FindPathProblem(const std::string& text, const ViewPaths& views);

}  // namespace velkor::devtools
