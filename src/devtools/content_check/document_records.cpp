/*
 * Works out which records each document must read as, tries them and reports what doesn't fit.
 * Readers come from references in other documents and from patterns on the id, so `AddReference`
 * and `AddNames` have to be done before `Check` runs for that document. The names met on the way
 * go to the `NameCheck`, both for the document and for its scripts.
 */
#include "devtools/content_check/document_records.h"

#include "base/text/letter_case.h"
#include "commerce/store/purchase_decoration_config.h"
#include "devtools/content_check/name_check.h"

namespace velkor::devtools {
namespace {

/// The document's member that the path leads through; empty when it has none.
std::string FindMember(const Json& document, std::string_view path) {
  if (!document.IsObject()) return "";
  for (const auto& [key, value] : document.Members()) {
    // The key must end where the path does or before a "." or "[". For "Items[3].DelayMS", the key
    // "Items" leaves "[3].DelayMS" and matches, while "Item" leaves "s[3].DelayMS" and doesn't.
    // `std::min` keeps `substr` from throwing when the key is longer than the path.
    const std::string_view rest = path.substr(std::min(key.size(), path.size()));
    const bool endsHere = rest.empty() || rest.starts_with('.') || rest.starts_with('[');
    if (endsHere && EqualIgnoringCase(path.substr(0, path.size() - rest.size()), key)) return std::string(key);
  }
  return "";
}

}  // namespace

using config::DocumentTypes;

void DocumentRecords::AddReference(const std::string& path, const std::string& id, const DocumentTypes::Rule& rule,
                                   const DocumentReport& report) {
  report.AddProblem(path, index_.FindDocumentProblem(id));
  // The set holds a reader once, however many references ask for it, so its mistakes aren't found
  // again for each of them.
  readers_[id].insert(rule.read);
}

void DocumentRecords::AddNames(const std::string& id, std::vector<RecordCheck::Name> names) {
  std::ranges::move(names, std::back_inserter(sequenceNames_[id]));
}

void DocumentRecords::Check(const std::string& id, const NamesByScript& ofScripts, const DocumentReport& report) {
  std::set<Reader>& readers = readers_[id];
  for (const DocumentTypes::Rule& rule : index_.types.byId) {
    if (MatchesPattern(rule.name, id)) readers.insert(rule.read);
  }
  // Without readers the loop below does nothing, but the walk for decorations still runs.
  names_.NoteUse({report.Document().FileOf(""), "",
                  "nothing names this document, and no feature lists it in config::DocumentTypes"},
                 !readers.empty());
  for (const Reader read : readers) CheckAs(read, id, ofScripts, report);
  Walk(report.Document().json, [&](const JsonPlace& at) {
    if (!at.Is("PurchasePackageDecorations") || !at.value.IsObject()) return;
    // `Read` isn't handed `check`: it has to exist beforehand to receive the mistakes and names.
    // Their paths start at the decoration, hence the join with `at.path`.
    RecordCheck check;  // elements keep them as JSON
    Read<commerce::PurchaseDecorationConfig>(at.value);
    for (const RecordCheck::Mistake& mistake : check.mistakes)
      report.Add(JoinJsonPath(at.path, mistake.path), mistake.message);
    names_.Add(report.Document(), check.names);
  });
}

/// Reading stops at the first wrong member, so it is repeated without that one.
void DocumentRecords::CheckAs(Reader read, const std::string& id, const NamesByScript& ofScripts,
                              const DocumentReport& report) {
  Json json = report.Document().json;
  for (bool isFirst = true;; isFirst = false) {
    // A new one for each round, so what a failed reading had gathered is dropped and only the
    // round that gets through counts.
    RecordCheck check;
    try {
      const std::vector<JsonError> mistakes = read(json);
      for (size_t i = 0; isFirst && i < mistakes.size(); ++i) report.Add(mistakes[i]);
    } catch (const JsonError& error) {
      const std::string member = FindMember(json, SplitError(error).first);
      // If "Items[3].DelayMS" is wrong, all of "Items" is removed before the next round. An error
      // that leads to no member ends the loop. After the first round it isn't reported, because
      // the removal may have caused it. Each repeat takes one member away, so the rounds come to
      // an end.
      if (isFirst || !member.empty()) report.Add(error);
      if (member.empty()) return;
      json.Remove(member);
      continue;
    }
    for (const RecordCheck::Mistake& mistake : check.mistakes) {
      const bool isInSequence = mistake.path.find("Sequences[") != mistake.path.npos;  // reported with its sequence
      if (!isInSequence) report.Add(mistake.path, mistake.message);
    }
    // Copied, not moved, because this runs once for each reader. It comes before the scripts get
    // their names, so that definitions in sequences reach them too.
    std::ranges::copy(sequenceNames_[id], std::back_inserter(check.names));
    names_.Add(report.Document(), check.names);
    for (const auto& [script, names] : ofScripts) AddScriptNames(script, names, check.names);
    return;
  }
}

/// What a script compares with the values of events, which its document defines.
void DocumentRecords::AddScriptNames(const std::string& script, std::vector<RecordCheck::Name> names,
                                     const std::vector<RecordCheck::Name>& ofDocument) {
  // Only definitions are passed on. The document's uses would otherwise be put down to the script
  // as well.
  std::ranges::copy_if(ofDocument, std::back_inserter(names),
                       [](const RecordCheck::Name& name) { return name.role == RecordCheck::Name::Definition; });
  names_.Add(index_.content.documents.At(script), names);
}

}  // namespace velkor::devtools
