#pragma once

#include "base/reflect/record_check.h"
#include "devtools/content_check/mistakes.h"

#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::devtools {

/// Whether each name that a record uses is defined, in the same document or for all: see base/reflect/field_rules.h.
class NameCheck {
 public:
  /// Takes the names of one document, or of one file of rules.
  void Add(const Content::Document& document, const std::vector<RecordCheck::Name>& names);
  /// What only code defines.
  void Define(std::string_view kind, std::string name) { global_[kind].insert(std::move(name)); }
  /// Of what one edition may lack a use for: `ifUnused` is a mistake when no call says that there is one.
  void NoteUse(ContentMistake ifUnused, bool isUsed);
  /// Once all have been added: names that are defined nowhere, and what is used nowhere. All editions count together.
  std::vector<ContentMistake> FindMistakes() const;

 private:
  using Names = std::map<std::string_view, std::set<std::string>>;  // by kind
  struct Use {
    std::shared_ptr<const Content::Document> document;
    RecordCheck::Name name;
    std::set<std::string> defined;  // in the document
  };

  Names global_;
  std::vector<Use> uses_;
  std::map<std::string, std::pair<ContentMistake, bool>> mayBeUnused_;  // by the mistake's text
};

}  // namespace velkor::devtools
