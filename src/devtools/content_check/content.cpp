/*
 * Finds its way around JSON documents that are merged from several files. `Walk` gives each object
 * and scalar a path and a link to the object around it, which visitors use to tell what a value is
 * for. `FileOf` goes the other way: it splits such a path into steps and follows them in each file
 * to see where a value comes from. The remaining functions find repeated keys in raw JSON and turn
 * texts with variables into patterns that can be matched.
 */
#include "devtools/content_check/content.h"

#include "base/json/entry_id.h"
#include "base/text/text.h"
#include "sequencer/params/event_param.h"

#include <fnmatch.h>

#include <set>

namespace velkor::devtools {
namespace {

// An array isn't visited itself. Its items take over its key and its outer object, which is why
// "Views.Parent" fits the parent of an item of "Views". The places live on the stack of this
// recursion, so a visitor must not keep a pointer to one after it returns.
void WalkFrom(const JsonPlace& place, const std::function<void(const JsonPlace&)>& visit) {
  if (place.value.IsArray()) {
    for (size_t i = 0; i < place.value.Size(); ++i) {
      const Json& item = place.value[i];
      // An item without a text in "Id" or "Key" goes by its index, so the second one is
      // "Views[1]".
      const Json& id = item[item["Id"] ? "Id" : "Key"];
      const std::string index = id.IsText() ? std::string(id.AsText()) : std::to_string(i);
      WalkFrom({item, fmt::format("{}[{}]", place.path, index), place.key, place.outer}, visit);
    }
    return;
  }
  visit(place);
  if (!place.value.IsObject()) return;
  for (const auto& [key, value] : place.value.Members()) {
    WalkFrom({value, place.path.empty() ? std::string(key) : fmt::format("{}.{}", place.path, key), key, &place},
             visit);
  }
}

/// "Views[2].Parent": "Views", "2", "Parent".
std::vector<std::string_view> StepsOf(std::string_view path) {
  // In "Views[2].Parent" the first step ends before "[", the second is what lies between the
  // brackets, and the third drops its leading dot. Within brackets only "]" ends a step, so an id
  // may have dots in it. The steps point into `path`, which must outlive them.
  std::vector<std::string_view> steps;
  while (!path.empty()) {
    const bool isEntry = path[0] == '[';
    const size_t end = std::min(path.find_first_of(isEntry ? "]" : ".[", 1), path.size());
    if (const std::string_view step = path.substr(isEntry || path[0] == '.', end - (isEntry || path[0] == '.'));
        !step.empty())
      steps.push_back(step);
    path.remove_prefix(std::min(end + isEntry, path.size()));
  }
  return steps;
}

/// The entry of a list by its id, or another name that it has, or by its index in the merged list.
const Json* FindEntry(const Json& list, const Json& merged, std::string_view step) {
  // Ids are tried on the whole list first, so that an entry's id wins over an equal text in an
  // earlier entry.
  for (const Json& entry : list.Items()) {
    if (EntryId(entry).AsText("") == step) return &entry;
  }
  for (const Json& entry : list.Items()) {
    for (const auto& [key, value] : (entry.IsObject() ? entry : Json::Object()).Members()) {
      if (value.IsText() && value.AsText() == step) return &entry;
    }
  }
  // A file may have only some entries of the merged list, so an index can't be used on the file's
  // own list. It picks the merged entry, and the file's entry is the one equal to it or with the
  // same id.
  const Json& wanted = merged[ParseInteger<size_t>(step).value_or(merged.Size())];
  for (const Json& entry : list.Items()) {
    if (entry == wanted || (EntryId(entry) && EntryId(entry) == EntryId(wanted))) return &entry;
  }
  return nullptr;
}

/// What is at the path, or the last value on the way to it.
struct Reached {
  const Json* value;
  size_t steps;
};

// Goes down the file's JSON and the merged one side by side, because `FindEntry` needs the merged
// list at the same depth to make sense of an index. It stops where either of them has nothing
// more, and the count tells how far the file got.
Reached Follow(const std::vector<std::string_view>& steps, const Json& json, const Json& merged) {
  Reached reached{&json, 0};
  const Json* whole = &merged;
  for (const std::string_view step : steps) {
    const Json* next = nullptr;
    if (reached.value->IsArray()) {
      next = FindEntry(*reached.value, *whole, step);
      whole = FindEntry(*whole, *whole, step);
    } else if (reached.value->IsObject()) {
      // Dictionaries can be lists of keys and values, which a path leaves out.
      const bool isPair = (*reached.value)[step].IsMissing() && (*reached.value)["Value"].IsObject();
      next = &(isPair ? (*reached.value)["Value"] : *reached.value)[step];
      whole = &(isPair ? (*whole)["Value"] : *whole)[step];
    }
    if (!next || next->IsMissing() || !whole) break;
    reached = {next, reached.steps + 1};
  }
  return reached;
}

}  // namespace

std::vector<std::pair<std::string_view, int>> FindRepeatedKeys(std::string_view json) {
  std::vector<std::pair<std::string_view, int>> repeated;
  // A stack, as an inner object may use the same keys as the one around it.
  std::vector<std::set<std::string_view>> objects;  // the keys of those that are open
  int line = 1;
  for (size_t i = 0; i < json.size(); ++i) {
    if (json[i] == '\n') ++line;
    if (json[i] == '{') objects.emplace_back();
    if (json[i] == '}') objects.pop_back();
    if (json[i] != '"') continue;
    // Jumps to the closing quote, passing over escaped characters, so braces and quotes inside of
    // texts don't count. Only a text followed by a colon is a key, and that implies an open
    // object, so `back()` has one to return.
    const size_t begin = i + 1;
    while (json[++i] != '"') i += json[i] == '\\';
    const std::string_view text = json.substr(begin, i - begin);
    const size_t next = json.find_first_not_of(" \t\r\n", i + 1);
    const bool isKey = next != json.npos && json[next] == ':';
    if (isKey && !objects.back().insert(text).second) repeated.emplace_back(text, line);
  }
  return repeated;
}

std::string Content::Document::FileOf(std::string_view path) const {
  if (files.size() == 1) return files[0].name;
  const std::vector<std::string_view> steps = StepsOf(path);
  const Json& wanted = *Follow(steps, json, json).value;
  // Starting at 1 leaves out files that lack even the first step. For "Views[2].Parent", a file
  // with the view but no parent gets 2 steps and one with both gets 3, so only the latter is
  // named.
  size_t most = 1;
  for (const File& file : files) most = std::max(most, Follow(steps, file.json, json).steps);
  std::vector<std::string_view> parts, wholes;  // those that have some of what is there, and those that have all
  for (const File& file : files) {
    const auto [value, count] = Follow(steps, file.json, json);
    // A file with the complete merged value is preferred to those that add a part of it.
    if (count == most) (*value == wanted ? wholes : parts).push_back(file.name);
  }
  const auto& names = wholes.empty() ? parts : wholes;
  return names.empty() ? files[0].name : fmt::to_string(fmt::join(names, ", "));
}

std::vector<std::string> Content::GroupOf(std::string_view id) const {
  // The document itself comes first, even without any metadata. Groups are not followed further:
  // what an added document has as its own group is left out.
  std::vector<std::string> ids{std::string(id)};
  const Document* meta = documents.Find("OmbrantMeta");
  for (const Json& group : (meta ? meta->json["Configs"] : Json()).Items()) {
    if (group["MainConfigId"].AsText("") != id) continue;
    for (const Json& added : group["ConfigIds"].Items()) ids.emplace_back(added.AsText(""));
  }
  return ids;
}

bool JsonPlace::Is(std::string_view keys) const {
  const size_t dot = keys.rfind('.');
  if (dot == keys.npos) return key == keys;
  // Compares from the last key outwards, and each further key must belong to the very next object.
  // `IsWithin` accepts any distance.
  return key == keys.substr(dot + 1) && outer && outer->Is(keys.substr(0, dot));
}

bool JsonPlace::IsWithin(std::string_view outerKey) const {
  return outer && (outer->key == outerKey || outer->IsWithin(outerKey));
}

void Walk(const Json& document, const std::function<void(const JsonPlace&)>& visit) {
  WalkFrom({document, "", "", nullptr}, visit);
}

bool IsDynamic(std::string_view text) { return text.find_first_of("@$") != text.npos; }

std::string PatternOf(std::string_view text) {
  std::string pattern;
  // "win_$tier$_fx" becomes "win_*_fx": the text before the variable is copied, the variable up to
  // its second "$" is replaced, and the loop goes on with "_fx". A variable that is never closed
  // takes the rest of the text.
  for (size_t begin = 0; (begin = text.find_first_of("@$")) != text.npos;) {
    pattern += text.substr(0, begin);
    text.remove_prefix(begin);
    const bool isClosed = text[0] == '$' || text.starts_with("@{");  // otherwise it goes on to the end
    const size_t end = isClosed ? text.find(text[0] == '$' ? '$' : '}', 1) : text.npos;
    const std::string_view name = text.substr(0, end).substr(text.starts_with("@{") ? 2 : 1);
    const auto* param = text[0] == '@' ? sequencer::EventParam::Find(name) : nullptr;
    // The parameter is read from default event parameters just to learn its type. For a number the
    // pattern asks for a digit first, which rules out names that go on with a letter.
    const bool isNumber = param && param->IsPlain() && param->Read(sequencer::EventParams()).IsNumber();
    pattern += isNumber ? "[0-9]*" : "*";
    text.remove_prefix(end == text.npos ? text.size() : end + 1);
  }
  return pattern.append(text);
}

bool MatchesPattern(const std::string& pattern, const std::string& text) {
  // Without flags `*` matches slashes too, so "*" fits a file in any folder. Sets like "[0-9]"
  // from `PatternOf` work as well.
  return fnmatch(pattern.c_str(), text.c_str(), 0) == 0;
}

}  // namespace velkor::devtools
