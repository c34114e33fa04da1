#pragma once

#include "base/reflect/record_check.h"
#include "devtools/content_check/mistakes.h"
#include "engine/text/font.h"

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::devtools {

/// "META/PLAY". Anything else is shown as it is.
bool LooksLikeTextKey(std::string_view text);

/// The keys of all texts, built in and published. Reports those that a language lacks or fills in with other items, and
/// unknown ones in templates.
class TextCheck {
 public:
  TextCheck(const Content& content, MistakeList& mistakes);

  /// Empty when there is such a text.
  std::string FindProblem(const std::string& key) const;
  /// How many values the text needs. It can be a key or the text itself.
  int CountItems(const std::string& text) const;
  /// Their definitions, for records that name a "text".
  std::vector<RecordCheck::Name> Names() const;

 private:
  struct Term {
    std::map<std::string, std::set<std::string>> items;    // such as "{0:L}", by language
    std::string emptyIn = {};                              // a language without words
    std::map<std::string, std::string> missingCharacters;  // one for each language whose font lacks any
    std::string file;                                      // that defines it
  };

  void FindFiles(const Content& content, MistakeList& mistakes);
  void AddTexts(const std::string& language, const Json& texts, const std::string& file);

  std::map<std::string, std::string> files_;   // of texts/, by key
  std::map<std::string, Term> terms_;          // by key
  std::map<std::string, Shared<Font>> fonts_;  // by language
};

}  // namespace velkor::devtools
