#pragma once

#include "base/containers/ordered_map.h"
#include "base/json/json.h"
#include "devtools/forward.h"

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::devtools {

/// The keys that an object has twice, of which only the last counts, with the line in this well-formed JSON.
std::vector<std::pair<std::string_view, int>> FindRepeatedKeys(std::string_view json);

/// What the content check reads.
struct Content {
  struct File {
    std::string name;  // relative to the folder
    Json json;         // missing for a script
  };
  struct Document {
    /// The file that has what is at this path, "Views[2].Parent", or the last object on the way to it. Several when all
    /// of them have a part of it; the document's own when none has any.
    std::string FileOf(std::string_view path) const;

    Json json;
    std::vector<File> files;  // that it is merged from, its own first
  };

  /// The ids of this document and of those that "OmbrantMeta" adds to its context.
  std::vector<std::string> GroupOf(std::string_view id) const;

  OrderedMap<std::string, Document> documents;  // by id
  std::filesystem::path folder;                 // with `bundles/`, `resources/`, `art/` and `sound/`
  Resources& resources;                         // loads the templates of that folder
  bool isComplete = true;                       // all files can be read
};

/// A value in a document.
struct JsonPlace {
  const Json& value;
  std::string path;        // "Views[2].Parent"
  std::string_view key;    // for an item of an array, the array's key
  const JsonPlace* outer;  // the object that has the key; null at the top

  /// "ConfigId" for any member of that key, "Elements.ConfigId" for one within "Elements".
  bool Is(std::string_view keys) const;
  bool IsWithin(std::string_view outerKey) const;
};

/// Visits the document and every object and scalar in it, outer ones first.
void Walk(const Json& document, const std::function<void(const JsonPlace& place)>& visit);

/// Whether it has a variable or an event parameter in it, so that its value is only known at run time.
bool IsDynamic(std::string_view text);
/// With `*` in the place of each variable or parameter.
std::string PatternOf(std::string_view text);
/// `*` matches any characters.
bool MatchesPattern(const std::string& pattern, const std::string& text);

}  // namespace velkor::devtools
