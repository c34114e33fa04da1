#pragma once

#include "devtools/content_check/content.h"

#include <map>
#include <set>
#include <string>
#include <vector>

namespace velkor::devtools {

/// The keys of all texts, built in and published. Reports those that a language lacks, and unknown ones in templates.
class TextCheck {
 public:
  TextCheck(const Content& content, std::vector<ContentMistake>& mistakes);

  bool Has(const std::string& key) const { return languagesByKey_.contains(key); }

 private:
  void AddTexts(const std::string& language, const Json& document);

  std::map<std::string, std::set<std::string>> languagesByKey_;
};

}  // namespace velkor::devtools
