/*
 * Checks Lua scripts in two ways: by the names that the index holds for them, and by a trial of
 * all scripts of a document together. Check looks at one script alone, CheckIn at a document's
 * scripts with its views, and CheckUnusedGlobals at what the CheckIn calls have left in
 * readGlobals_. wrongLines_ carries the lines with known mistakes over to the trial, so that one
 * cause isn't reported twice. The trial also yields the names that NamesOf hands out.
 */
#include "devtools/content_check/script_check.h"

#include "base/files.h"
#include "base/text/nearest_name.h"
#include "devtools/content_check/name_check.h"
#include "sequencer/lua/lua_event_executor.h"
#include "sequencer/lua/lua_libraries.h"
#include "sequencer/lua/lua_script_trial.h"
#include "sequencer/lua/lua_scripts.h"
#include "sequencer/playback/sequence_check.h"

namespace velkor::devtools {
namespace {

/// "EVENT_EXECUTOR_TYPE" of the folder's AppConfig.json.
EventExecutorType ReadExecutorType(const std::filesystem::path& folder) {
  // A missing file counts as an empty object, while one that can't be parsed or has an unfit value
  // gives JsonOnly.
  try {
    const Json config = Json::Parse(ReadFile(folder / "AppConfig.json").value_or("{}"));
    return Read<EventExecutorType>(config["EVENT_EXECUTOR_TYPE"]);
  } catch (const JsonError&) {
    return EventExecutorType::JsonOnly;  // reported with the file
  }
}

std::string SuggestWord(const std::string& unknown, const sequencer::LuaScriptNames& script) {
  std::vector<std::string_view> words(script.words.begin(), script.words.end());
  // The script's own words can include the unknown one, which would then be its own nearest match.
  std::erase(words, unknown);
  return SuggestName(unknown, words);
}

}  // namespace

// The part before the first slash decides. With a view "Board", "Board/Icn" is checked as a path,
// while "and/or" is left alone if no view fits "and". A text without a slash, or with one at its
// start, gives no problem.
std::string FindPathProblem(const std::string& text, const ViewPaths& views) {
  const size_t slash = text.find('/');
  const bool isPath = slash != text.npos && slash > 0 && views.FindProblem(text.substr(0, slash)).empty();
  return isPath ? views.FindProblem(text) : "";
}

ScriptCheck::ScriptCheck(const ContentIndex& index, const ActionCheck& actions, MistakeList& mistakes, NameCheck& names)
    : index_(index),
      actions_(actions),
      mistakes_(mistakes),
      allNames_(names),
      executorType_(ReadExecutorType(index.content.folder)) {
  // These lines are known from the start, so that TryFunctions is silent about them even if Check
  // has not run for the script yet.
  for (const auto& [id, script] : index.scripts) {
    for (const auto& [message, line] : script.mistakes) wrongLines_.emplace(id, line);
  }
}

void ScriptCheck::Check(const std::string& id) {
  if (!index_.scripts.Contains(id)) return;
  const DocumentReport report = ReportOf(id);
  const sequencer::LuaScriptNames& script = index_.scripts.At(id);
  for (const auto& [message, line] : script.mistakes) report.Add(PlaceOfLine(line), message);
  for (const auto& [event, line] : script.events) report.AddProblem(PlaceOfLine(line), index_.FindEventProblem(event));
  for (const auto& [text, line] : script.otherTexts) {
    if (LooksLikeTextKey(text)) report.AddProblem(PlaceOfLine(line), index_.texts.FindProblem(text));
  }
}

void ScriptCheck::CheckIn(const std::string& documentId, const Json& scriptIds, const ViewPaths& views) {
  Sources sources;
  for (const Json& id : scriptIds.Items()) {
    if (!index_.scripts.Contains(id.AsText(""))) continue;  // reported as a missing document, or with the script
    sources.emplace_back(id.AsText(), index_.content.documents.At(id.AsText()).json["Lua"].AsText());
  }
  for (const auto& [id, source] : sources) {
    if (!views.HasViews()) continue;
    CheckViews(id, views);
    CheckSequences(documentId, id);
  }
  // This comes before TryFunctions, as it adds the lines that read undefined globals to
  // wrongLines_. In the other order, the trial could report an error on such a line as well.
  CheckGlobals(sources);
  TryFunctions(documentId, sources, views);
}

void ScriptCheck::CheckViews(const std::string& id, const ViewPaths& views) {
  const sequencer::LuaScriptNames& script = index_.scripts.At(id);
  const DocumentReport report = ReportOf(id);
  for (const auto& [path, line] : script.views) report.AddProblem(PlaceOfLine(line), views.FindProblem(path));
  for (const auto& [text, line] : script.otherTexts) report.AddProblem(PlaceOfLine(line), FindPathProblem(text, views));
}

/// An event that a sequence of the same context has, too.
void ScriptCheck::CheckSequences(const std::string& documentId, const std::string& id) {
  // With LuaPreferred, having an event in both places is no mistake. With JsonPreferred the
  // sequence wins and the function is idle; with the remaining types the message says that neither
  // runs.
  if (executorType_ == EventExecutorType::LuaPreferred) return;
  const bool isIgnored = executorType_ == EventExecutorType::JsonPreferred;
  for (const std::string& owner : index_.content.GroupOf(documentId)) {
    const Content::Document* document = index_.content.documents.Find(owner);
    for (const Json& sequence : (document ? document->json["EventSequences"] : Json()).Items()) {
      for (const auto& [event, line] : index_.scripts.At(id).events) {
        if (sequence["Id"].AsText("") != event) continue;
        ReportOf(id).Add(
            PlaceOfLine(line),
            fmt::format("EventSequences of {} has \"{}\", too; with the EVENT_EXECUTOR_TYPE {}, {}", owner, event,
                        EnumName(executorType_), isIgnored ? "this function never runs" : "neither of them runs"));
      }
    }
  }
}

/// The scripts of one context share their global variables.
void ScriptCheck::CheckGlobals(const Sources& sources) {
  // Names are gathered from all scripts of the group before any is judged, since one script may
  // read what a later one in the list assigns.
  std::set<std::string_view> assigned, read;
  for (const auto& [id, source] : sources) {
    const sequencer::LuaScriptNames& script = index_.scripts.At(id);
    // One such script ends the check for the whole group, not just for itself: a name that seems
    // undefined could be set through the table.
    if (script.usesGlobalTable) return;
    for (const auto& global : script.globals) (global.isAssigned ? assigned : read).insert(global.text);
  }
  for (const auto& [id, source] : sources) {
    const sequencer::LuaScriptNames& script = index_.scripts.At(id);
    for (const auto& global : script.globals) {
      if (global.isAssigned) {
        // Noted under the script that assigns the global, whichever script of the group reads it.
        // CheckUnusedGlobals looks it up by that same pair.
        if (read.contains(global.text)) readGlobals_.emplace(id, global.text);
      } else if (!assigned.contains(global.text)) {
        wrongLines_.emplace(id, global.line);
        ReportOf(id).AddProblem(PlaceOfLine(global.line),
                                fmt::format("nothing defines \"{}\"{}", global.text, SuggestWord(global.text, script)));
      }
    }
  }
}

// Must follow the CheckIn calls, which fill readGlobals_, and come before NameCheck::FindMistakes,
// which does the reporting. Nothing is reported here: a global that one edition leaves unread is
// passed on with its flag, and a reader in another edition can still clear it.
void ScriptCheck::CheckUnusedGlobals() {
  for (const auto& [id, script] : index_.scripts) {
    if (script.usesGlobalTable) continue;
    for (const auto& global : script.globals) {
      // A global that is named as an event's handler needs no reader in Lua.
      const bool isRead =
          readGlobals_.contains({id, global.text}) || !sequencer::EventOfLuaHandler(global.text).empty();
      if (!global.isAssigned) continue;
      allNames_.NoteUse({index_.content.documents.At(id).FileOf(""), PlaceOfLine(global.line),
                         fmt::format("nothing reads \"{}\"{}", global.text, SuggestWord(global.text, script))},
                        isRead);
    }
  }
}

void ScriptCheck::TryFunctions(const std::string& documentId, const Sources& sources, const ViewPaths& views) {
  const sequencer::LuaTrial trial = sequencer::TryLuaScripts(sources);
  // The names are appended, so checking the same document twice would list them twice.
  auto& names = names_[documentId];
  for (const auto& [line, group] : trial.groups)
    names[line.script].push_back({PlaceOfLine(line.number), "symbol group", group, RecordCheck::Name::Use});
  for (const auto& [id, source] : sources) {
    for (const auto& [param, text, line] : index_.scripts.At(id).comparisons) {
      // Comparisons with a parameter that has no kind are left out, as there is no set of names to
      // look their text up in.
      if (const std::string_view kind = sequencer::KindOfEventParam(param); !kind.empty())
        names[id].push_back({PlaceOfLine(line), kind, text, RecordCheck::Name::Use});
    }
  }
  for (const auto& [line, error] : trial.errors) {
    if (!wrongLines_.contains({line.script, line.number}))
      ReportOf(line.script).AddProblem(PlaceOfLine(line.number), error);
  }

  using Place = std::pair<std::string_view, sequencer::LuaTrial::Line>;
  // The lines that took part in at least one call without a problem, by function. A line may be
  // reached with several events, and parameters that fit one of them are enough to acquit it.
  std::set<Place> working;
  std::vector<std::pair<const sequencer::LuaTrial::Call*, std::string>> problems;
  for (const auto& call : trial.calls) {
    std::string problem = actions_.FindProblem(call.function, call.params, views);
    if (!problem.empty()) {
      problems.emplace_back(&call, std::move(problem));
      continue;
    }
    for (const auto& line : call.lines) working.emplace(call.function, line);
  }
  for (auto& [call, problem] : problems) {
    const auto line = std::ranges::find_if(
        call->lines, [&, name = call->function](const auto& at) { return !working.contains({name, at}); });
    if (line != call->lines.end()) ReportOf(line->script).AddProblem(PlaceOfLine(line->number), std::move(problem));
  }
}

const std::map<std::string, std::vector<RecordCheck::Name>>& ScriptCheck::NamesOf(const std::string& documentId) const {
  // Static, because the method returns a reference, which has to outlast the call for a document
  // without names, too.
  static const std::map<std::string, std::vector<RecordCheck::Name>> kNone;
  const auto* names = names_.Find(documentId);
  return names ? *names : kNone;
}

}  // namespace velkor::devtools
