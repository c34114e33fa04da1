/*
 * Gathers the names that documents and code define and the names that are used, then reports the
 * uses that match nothing. Add stores a use together with the names of its own document, while
 * Define and Add share the global names. NoteUse keeps a flag for a possible mistake. Nothing is
 * judged before FindMistakes, so documents can be added in any order.
 */
#include "devtools/content_check/name_check.h"

#include "base/text/nearest_name.h"

namespace velkor::devtools {

using Role = RecordCheck::Name::Role;

void NameCheck::Add(const Content::Document& document, const std::vector<RecordCheck::Name>& names) {
  const auto owner = std::make_shared<const Content::Document>(document);
  Names local;
  for (const RecordCheck::Name& name : names) {
    if (name.role == Role::Definition) local[name.kind].insert(name.text);
    if (name.role == Role::GlobalDefinition) global_[name.kind].insert(name.text);
  }
  // A second pass over the same list, so that a use can stand before its definition. The use gets
  // its own copy of the document's names of that kind, as `local` ends with this call.
  for (const RecordCheck::Name& name : names) {
    if (name.role == Role::Use && !IsDynamic(name.text)) uses_.push_back({owner, name, local[name.kind]});
  }
}

void NameCheck::NoteUse(ContentMistake ifUnused, bool isUsed) {
  const std::string text = ifUnused.ToText();
  // An entry with the same text stays as it is, and its flag can only turn from false to true. One
  // call with isUsed set is enough, whether it comes first or last.
  mayBeUnused_.try_emplace(text, std::move(ifUnused), false).first->second.second |= isUsed;
}

std::vector<ContentMistake> NameCheck::FindMistakes() const {
  std::vector<ContentMistake> mistakes;
  for (const auto& [text, part] : mayBeUnused_) {
    if (!part.second) mistakes.push_back(part.first);
  }
  for (const auto& [document, name, local] : uses_) {
    std::vector<std::string_view> known(local.begin(), local.end());
    if (const auto global = global_.find(name.kind); global != global_.end())
      known.insert(known.end(), global->second.begin(), global->second.end());
    const bool isUnknownKind = known.empty();  // such as the reels, in a document that is added to a machine's
    if (isUnknownKind || std::ranges::find(known, name.text) != known.end()) continue;
    std::string message = fmt::format("there is no {} \"{}\"{}", name.kind, name.text, SuggestName(name.text, known));
    mistakes.push_back({document->FileOf(name.path), name.path, std::move(message)});
  }
  return mistakes;
}

}  // namespace velkor::devtools
