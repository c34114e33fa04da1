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

/// Of these files of the folder those that have this key or value; all of them when none has.
std::string NameFilesWith(const std::filesystem::path& folder, std::string_view text,
                          const std::vector<std::string>& files);
/// Those that this mistake may be in.
std::string NameFilesOf(const std::filesystem::path& folder, const std::vector<std::string>& files,
                        std::string_view key, std::string_view message);

/// The keys that an object has twice, of which only the last counts, with the line in this well-formed JSON.
std::vector<std::pair<std::string_view, int>> FindRepeatedKeys(std::string_view json);

/// What the content check reads.
struct Content {
  struct Document {
    Json json;
    std::vector<std::string> files;  // that it is merged from, relative to the folder
  };

  /// The ids of this document and of those that "OmbrantMeta" adds to its context.
  std::vector<std::string> GroupOf(std::string_view id) const;

  OrderedMap<std::string, Document> documents;  // by id
  std::filesystem::path folder;                 // with `bundles/`, `resources/`, `art/` and `sound/`
  Resources& resources;                         // loads the templates of that folder

  std::string NameFilesWith(std::string_view text, const std::vector<std::string>& files) const {
    return devtools::NameFilesWith(folder, text, files);
  }
};

struct ContentMistake {
  std::string file, key, message;

  std::string ToText() const { return file + ": " + (key.empty() ? "" : key + ": ") + message; }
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
