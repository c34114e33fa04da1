#include "devtools/content_check/content.h"

#include "base/files.h"
#include "base/text/text.h"
#include "sequencer/params/event_param.h"

#include <fnmatch.h>

#include <set>

namespace velkor::devtools {
namespace {

void WalkFrom(const JsonPlace& place, const std::function<void(const JsonPlace&)>& visit) {
  if (place.value.IsArray()) {
    for (size_t i = 0; i < place.value.Size(); ++i) {
      const Json& item = place.value[i];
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

/// What to look for in the files of a merged document: the name that the message quotes, or else the id of the list's
/// entry, or else the innermost key.
std::string_view SubjectOf(std::string_view key, std::string_view message) {
  const size_t begin = message.find('"'), end = message.find('"', begin + 1);
  if (end != message.npos && end > begin + 1) {
    const std::string_view name = message.substr(begin + 1, end - begin - 1);
    if (!ParseInteger<int>(name)) return name;
  }
  if (const size_t bracket = key.find('['); bracket != key.npos) {
    const std::string_view id = key.substr(bracket + 1, key.find(']') - bracket - 1);
    if (!ParseInteger<int>(id)) return id;
  }
  if (const size_t colon = message.find(": "); colon != message.npos) key = message.substr(0, colon);
  key.remove_prefix(key.rfind('.') + 1);
  return key.substr(0, key.find('['));
}

}  // namespace

std::string NameFilesWith(const std::filesystem::path& folder, std::string_view text,
                          const std::vector<std::string>& files) {
  const std::string quoted = fmt::format("\"{}\"", text);
  std::vector<std::string> found = files;
  std::erase_if(found, [&](const std::string& file) {
    return ReadFile(folder / file).value_or("").find(quoted) == std::string::npos;
  });
  return fmt::to_string(fmt::join(found.empty() ? files : found, ", "));
}

std::string NameFilesOf(const std::filesystem::path& folder, const std::vector<std::string>& files,
                        std::string_view key, std::string_view message) {
  return NameFilesWith(folder, SubjectOf(key, message), files);
}

std::vector<std::pair<std::string_view, int>> FindRepeatedKeys(std::string_view json) {
  std::vector<std::pair<std::string_view, int>> repeated;
  std::vector<std::set<std::string_view>> objects;  // the keys of those that are open
  int line = 1;
  for (size_t i = 0; i < json.size(); ++i) {
    if (json[i] == '\n') ++line;
    if (json[i] == '{') objects.emplace_back();
    if (json[i] == '}') objects.pop_back();
    if (json[i] != '"') continue;
    const size_t begin = i + 1;
    while (json[++i] != '"') i += json[i] == '\\';
    const std::string_view text = json.substr(begin, i - begin);
    const size_t next = json.find_first_not_of(" \t\r\n", i + 1);
    const bool isKey = next != json.npos && json[next] == ':';
    if (isKey && !objects.back().insert(text).second) repeated.emplace_back(text, line);
  }
  return repeated;
}

std::vector<std::string> Content::GroupOf(std::string_view id) const {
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
  for (size_t begin = 0; (begin = text.find_first_of("@$")) != text.npos;) {
    pattern += text.substr(0, begin);
    text.remove_prefix(begin);
    const bool isClosed = text[0] == '$' || text.starts_with("@{");  // otherwise it goes on to the end
    const size_t end = isClosed ? text.find(text[0] == '$' ? '$' : '}', 1) : text.npos;
    const std::string_view name = text.substr(0, end).substr(text.starts_with("@{") ? 2 : 1);
    const auto* param = text[0] == '@' ? sequencer::EventParam::Find(name) : nullptr;
    const bool isNumber = param && param->IsPlain() && param->Read(sequencer::EventParams()).IsNumber();
    pattern += isNumber ? "[0-9]*" : "*";
    text.remove_prefix(end == text.npos ? text.size() : end + 1);
  }
  return pattern.append(text);
}

bool MatchesPattern(const std::string& pattern, const std::string& text) {
  return fnmatch(pattern.c_str(), text.c_str(), 0) == 0;
}

}  // namespace velkor::devtools
