/*
 * Builds the published documents from the files of a content folder, keyed by id. Base files come
 * first and are combined by Merge, which refuses contradictions; then come the documents made from
 * rules, and then the files of the wanted edition, which go through Override, where the later
 * value wins. Includes are resolved with Override as well, before a file joins its document. An
 * error in one file is recorded with its path, and reading goes on with the next.
 */
#include "server/documents.h"

#include "base/containers/collections.h"
#include "base/files.h"
#include "base/json/entry_id.h"
#include "base/text/text.h"
#include "server/documents_from_rules.h"
#include "server/translations.h"

namespace velkor::server {
namespace {

namespace fs = std::filesystem;

// Arrays are joined, objects merged key by key, and other values must be equal. {"A": [1]} and
// {"A": [2], "B": 3} give {"A": [1, 2], "B": 3}, but "B" as 3 and 4 throws.
Json Merge(Json first, const Json& second, std::string_view key = {}) {
  if (first.IsMissing()) return second;
  if (first.IsArray() && second.IsArray()) {
    for (const Json& item : second.Items()) first.Append(item);
  } else if (first.IsObject() && second.IsObject()) {
    for (const auto& [name, value] : second.Members()) first.Set(name, Merge(first[name], value, name));
  } else if (first != second) {
    throw std::runtime_error(fmt::format("another file of this name has another value for \"{}\"", key));
  }
  return first;
}

/// Called with the path of an array, and with what happens to an object of it.
using NoteLost = std::function<void(const std::string& path, std::string_view what, const Json& entry)>;

/// An array whose new entries have no ids replaces the old one; without `noteLost`, they are appended.
Json Override(Json base, const Json& changes, const NoteLost& noteLost, const std::string& path = {}) {
  if (base.IsObject() && changes.IsObject()) {
    for (const auto& [name, value] : changes.Members()) {
      const std::string place = path.empty() ? std::string(name) : JoinJsonPath(path, name);
      base.Set(name, Override(base[name], value, noteLost, place));
    }
    return base;
  }
  const auto hasId = [](const Json& item) { return !EntryId(item).IsMissing(); };
  // Also the case of a missing base, so a new key, or the first part of a document, is taken over
  // whole.
  if (!base.IsArray() || !changes.IsArray()) return changes;
  if (noteLost && !std::ranges::any_of(changes.Items(), hasId)) {
    for (const Json& entry : base.Items()) {
      // An entry that the new array repeats isn't lost, and an empty array clears the old one
      // without a note.
      if (entry.IsObject() && changes.Size() > 0 && !Contains(changes.Items(), entry))
        noteLost(path, "it replaces an earlier part's entry", entry);
    }
    return changes;
  }

  std::vector<Json> items(base.Items().begin(), base.Items().end());
  std::vector<Json> ids;  // of the changes
  // Entries are matched by id and merged in place; the rest are appended. A base of a and b with
  // changes to a and c gives a with its changes, b, c.
  for (const Json& change : changes.Items()) {
    const Json id = EntryId(change);
    // The second entry of the same id isn't dropped: it is merged over the first, and the note
    // tells of it.
    if (noteLost && !id.IsMissing() && Contains(ids, id)) noteLost(path, "there is more than one", id);
    ids.push_back(id);
    const auto same = id.IsMissing() ? items.end() : std::ranges::find(items, id, EntryId);
    if (same == items.end()) {
      items.push_back(change);
    } else {
      *same = Override(*same, change, noteLost, fmt::format("{}[{}]", path, EntryId(change).AsText("")));
    }
  }
  Json merged = Json::Array();
  for (const Json& item : items) merged.Append(item);
  return merged;
}

/// In a part that a document includes.
struct ErrorInPart : std::runtime_error {
  // Carries the part's path, so that Read reports the error there and not at the document that
  // includes it.
  ErrorInPart(fs::path part, const char* message) : std::runtime_error(message), file(std::move(part)) {}
  fs::path file;
};

/// Documents and parts are objects, or they couldn't be merged.
Json ParseObject(std::string_view text) {
  Json json = Json::Parse(text);
  if (!json.IsObject()) throw JsonError("expected an object, found " + json.Describe());
  return json;
}

/// Lists the parts in `files`, after the document itself.
Json ResolveIncludes(Json document, const fs::path& content, std::vector<fs::path>& files,
                     std::vector<ContentDocuments::Error>& lostEntries, int depth = 0) {
  constexpr int kMaxDepth = 8;
  if (document["Include"].IsMissing()) return document;
  // Circular includes are found by depth alone. A part at the eighth level is still accepted if it
  // includes nothing itself.
  if (depth == kMaxDepth) throw std::runtime_error("its parts include each other");
  const auto noteLostIn = [&](const fs::path& file) {
    return [&lostEntries, file](const std::string& path, std::string_view what, const Json& entry) {
      lostEntries.push_back({file, fmt::format("{}: {} {}", path, what, entry.ToText())});
    };
  };
  // The last path is the file being resolved. It is copied before the loop, because the parts are
  // appended to the same list.
  const fs::path file = files.back();
  const Json includes = document["Include"];
  Json base;
  for (const Json& name : includes.Items()) {
    const std::string part = fmt::format("parts/{}.json", name.AsText());
    const std::optional<std::string> text = ReadFile(content / part);
    if (!text) throw std::runtime_error(fmt::format("it includes {}, which doesn't exist", part));
    // Added before the recursion, which takes the last path as its own file.
    files.push_back(content / part);
    try {
      const Json changes = ResolveIncludes(ParseObject(*text), content, files, lostEntries, depth + 1);
      // A later part overrides an earlier one, and the document itself overrides them all in the
      // end.
      base = Override(base, changes, noteLostIn(content / part));
    } catch (const ErrorInPart&) {
      // Already names the innermost part; wrapping it again would blame the part that includes it.
      throw;
    } catch (const std::exception& error) {
      throw ErrorInPart(content / part, error.what());
    }
  }
  // Otherwise the key would end up in the published document.
  document.Remove("Include");
  return Override(base, document, noteLostIn(file));
}

void Add(ContentDocuments& documents, const std::string& id, const Json& part, const std::vector<fs::path>& files) {
  const auto* known = documents.byId.Find(id);
  // Merged before the entry is touched, so a contradiction throws with the known document
  // unchanged and no empty one created.
  Json merged = known ? Merge(known->json, part) : part;
  ContentDocuments::Document& document = documents.byId[id];
  document.json = std::move(merged);
  std::ranges::copy(files, std::back_inserter(document.files));
}

/// "Lobby.social.regional.json" has two.
std::vector<std::string> EditionsOf(const fs::path& file) {
  const std::string stem = file.stem().string();
  // The first word is the name of the document, so "Lobby.json" has no editions.
  const std::vector<std::string_view> words = Split(stem, '.');
  return {words.begin() + 1, words.end()};
}

/// Published as JSON within a text.
Json ReadScript(const fs::path& file) { return Json::Object({{"Lua", ReadFile(file).value_or("")}}).ToText(); }

void AddForEdition(ContentDocuments& documents, const fs::path& content, const fs::path& file) {
  if (file.extension() == ".lua") {
    // A script can't be merged, so the edition's file replaces the document along with its list of
    // files.
    documents.byId[ContentDocuments::IdOfFile(file)] = {ReadScript(file), {file}};
    return;
  }
  std::vector<fs::path> files{file};
  const Json changes = ResolveIncludes(ParseObject(ReadFile(file).value_or("")), content, files, documents.lostEntries);
  ContentDocuments::Document& document = documents.byId[ContentDocuments::IdOfFile(file)];
  // Without a note function, entries that have no id are added to the base document's array
  // instead of replacing it.
  document.json = Override(document.json, changes, nullptr);
  std::ranges::copy(files, std::back_inserter(document.files));
}

void AddTexts(ContentDocuments& documents, const Json& texts, const fs::path& file) {
  // The files list languages under each key, but a document holds one language, so the texts are
  // regrouped first.
  OrderedMap<std::string, Json> termsByLanguage;
  for (const auto& [key, translations] : texts.Members()) {
    for (const auto& [language, text] : AddSimplifiedChinese(translations).Members()) {
      if (language == "Desc") continue;
      Json& terms = termsByLanguage[std::string(language)];
      if (!terms.IsArray()) terms = Json::Array();
      terms.Append(Json::Object({{"Key", key}, {"Value", text}}));
    }
  }
  for (const auto& [language, terms] : termsByLanguage) {
    // Several files can feed one language: Add joins their "Data" arrays, and the "Language"
    // values agree.
    Add(documents, fmt::format("Localization_{}_default", language),
        Json::Object({{"Language", language}, {"LanguageSource", Json::Object({{"Data", terms}})}}), {file});
  }
}

}  // namespace

std::vector<fs::path> ContentDocuments::Files(const fs::path& content) {
  std::vector<fs::path> files;
  for (const char* folder : {"documents", "parts", "rules", "texts"}) {
    // Iterating over a folder that doesn't exist would throw.
    if (!fs::is_directory(content / folder)) continue;
    for (const auto& entry : fs::recursive_directory_iterator(content / folder)) {
      const fs::path extension = entry.path().extension();
      const bool isSource = extension == ".json" || extension == ".lua";
      if (isSource && entry.is_regular_file()) files.push_back(entry.path());  // rather than an editor's lock
    }
  }
  // Directories are listed in no fixed order, and the order of files decides how arrays are
  // joined.
  std::ranges::sort(files);
  return files;
}

std::string ContentDocuments::IdOfFile(const fs::path& file) {
  const std::string name = file.filename().string();
  // Cuts at the first dot, so an edition's file gets the id of its base document.
  return name.substr(0, name.find('.'));
}

ContentDocuments ContentDocuments::Read(const fs::path& content, std::string_view edition) {
  ContentDocuments documents;
  std::vector<fs::path> files = Files(content);
  const auto isOfEdition = [](const fs::path& file) { return !EditionsOf(file).empty(); };
  // False sorts before true, so files without an edition come first, each group in order of path.
  // The two passes below rely on this split.
  std::ranges::sort(files, {}, [&](const fs::path& file) { return std::pair(isOfEdition(file), file); });
  const auto firstOfEdition = std::ranges::find_if(files, isOfEdition);
  const auto add = [&](const fs::path& file) {
    const fs::path folder = *file.lexically_relative(content).begin();
    // Parts are read where they are included, and rules through AddDocumentsFromRules.
    if (folder == "parts" || folder == "rules") return;
    try {
      if (const std::vector<std::string> editions = EditionsOf(file); !editions.empty()) {
        if (std::ranges::find(editions, edition) != editions.end()) AddForEdition(documents, content, file);
        return;
      }
      if (file.extension() == ".lua") {
        Add(documents, file.stem().string(), ReadScript(file), {file});
        return;
      }
      const std::string text = ReadFile(file).value_or("");
      if (folder == "texts") {
        AddTexts(documents, Json::Parse(text), file);
      } else {
        // ResolveIncludes expects the document's own path to be in the list already.
        std::vector<fs::path> sources{file};
        const Json json = ResolveIncludes(ParseObject(text), content, sources, documents.lostEntries);
        Add(documents, file.stem().string(), json, sources);
      }
    } catch (const ErrorInPart& error) {
      documents.errors.push_back({error.file, error.what()});
    } catch (const std::exception& error) {
      documents.errors.push_back({file, error.what()});
    }
  };
  std::for_each(files.begin(), firstOfEdition, add);
  // Stands between the passes so that an edition can also change documents made from rules.
  AddDocumentsFromRules(documents, content);
  std::for_each(firstOfEdition, files.end(), add);
  // Runs last, when the edition's changes are in place.
  CompleteJackpots(documents, content);
  return documents;
}

Json ContentDocuments::MakeMap(const std::set<std::string>& ids) {
  Json configs = Json::Array();
  // The set gives each id once and in sorted order; the id also serves as the key.
  for (const std::string& id : ids) configs.Append(Json::Object({{"ConfigId", id}, {"ConfigKey", id}}));
  return Json::Object({{"Configs", configs}});
}

}  // namespace velkor::server
