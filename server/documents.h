#pragma once

#include "base/containers/ordered_map.h"
#include "base/json/json.h"
#include "framework/editions.h"

#include <filesystem>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::server {

/// The configuration documents of a content folder, as the server publishes them.
///
/// - `documents/HudMeta.json` is the document "HudMeta", in whichever subfolder it lies. Files of the same name are
///   merged, so that each feature keeps its presets or manifest entries in its own folder: objects by key, arrays one
///   after the other, in the order of the files' paths.
/// - `"Include": ["Slots/Common/Wins"]` starts a document from `parts/Slots/Common/Wins.json`. Later parts override
///   earlier ones and the document overrides them all: objects by key, arrays of objects by "Id", "Key",
///   "GameObjectName", "Group" or "MenuText"; any other value is replaced. Parts may include parts.
/// - `documents/Lobby.social.regional.json` changes the document "Lobby" in those editions only, after all files
///   without an edition: objects by key; an entry of an array changes the one with the same "PresetId" or one of those
///   keys, or else is appended; any other value is replaced. A client names its edition in the header "X-Edition".
/// - `documents/Intro.lua` is the script "Intro". `documents/Intro.social.lua` replaces it in that edition.
/// - Each file of `texts/` holds a feature's texts, `{"META/PLAY": {"en": "Play", "de": "Spielen"}}`, with an optional
///   "Desc" for translators. Together they are the documents "Localization_<language>_default". A text without
///   "zh-Hans" has it made from "zh-Hant".
/// - `AddDocumentsFromRules` makes some from `rules/`.
struct ContentDocuments {
  struct Document {
    Json json;
    std::vector<std::filesystem::path> files;
  };
  struct Error {
    std::filesystem::path file;
    std::string message;
  };

  /// A file that can't be read or merged is left out and listed in `errors`.
  static ContentDocuments Read(const std::filesystem::path& content, std::string_view edition = kDefaultEdition);
  /// The files that `Read` reads, sorted.
  static std::vector<std::filesystem::path> Files(const std::filesystem::path& content);
  /// The document that a file belongs to.
  static std::string IdOfFile(const std::filesystem::path& file);

  /// The document "ConfigsMap" for these ids, in which each is its own key.
  static Json MakeMap(const std::set<std::string>& ids);

  OrderedMap<std::string, Document> byId;
  std::vector<Error> errors;
  /// What the rules say for a document, also where its own file says something else.
  struct FromRules {
    std::string id;
    Json json;
    std::filesystem::path file;
  };
  std::vector<FromRules> fromRules;
  /// Parts and documents that replace an array of objects without such a key, so that earlier entries are lost. An
  /// empty array does so on purpose.
  std::vector<Error> lostEntries;
};

}  // namespace velkor::server
