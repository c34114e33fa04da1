#pragma once

#include "base/reflect/record_check.h"
#include "devtools/content_check/content.h"

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::devtools {

/// Whether each name that a record uses is defined, in the same document or for all: see base/reflect/field_rules.h.
class NameCheck {
 public:
  /// Takes the names of one document, or of one file of rules.
  void Add(const std::vector<std::string>& files, const std::vector<RecordCheck::Name>& names);
  /// Once all have been added: those that are defined nowhere. Documents of different editions count together.
  std::vector<ContentMistake> FindMistakes(const std::filesystem::path& folder) const;

 private:
  using Names = std::map<std::string_view, std::set<std::string>>;  // by kind
  struct Use {
    std::vector<std::string> files;
    RecordCheck::Name name;
    std::set<std::string> defined;  // in its document
  };

  Names global_;
  std::vector<Use> uses_;
};

}  // namespace velkor::devtools
