/*
 * Walks a document and what was written from its record side by side, and collects the paths of
 * keys that the written side lacks. The walk follows the document that was read, so keys that
 * exist only in the written one aren't noticed.
 */
#include "devtools/content_check/record_check.h"

namespace velkor::devtools {
namespace {

void Compare(const Json& read, const Json& written, const std::string& path, std::vector<std::string>& unknown) {
  if (read.IsArray()) {
    for (size_t i = 0; i < read.Size(); ++i) {
      Json item = read[i];
      const std::string id(item["Id"].AsText(""));
      // For example, [{"Id": "A", "X": 1}] is compared with {"A": {"X": 1}}: the item is looked up
      // by "A" and gets the path "[A]". Its "Id" is removed from the copy first, or it would count
      // as lost where the map holds it only as the key.
      const bool isKeyed = written.IsObject() && !id.empty();  // a map that was given as an array
      if (isKeyed) item.Remove("Id");
      // Items without a key are paired by index, which says nothing once the sizes differ.
      if (!isKeyed && written.Size() != read.Size()) continue;
      const std::string itemPath = fmt::format("{}[{}]", path, id.empty() ? std::to_string(i) : id);
      Compare(item, isKeyed ? written[id] : written[i], itemPath, unknown);
    }
  } else if (read.IsObject() && written.IsObject()) {
    for (const auto& [key, value] : read.Members()) {
      const bool isSequenceList = value.IsArray() && (key == "EventSequences" || key == "InitSequences");
      const std::string memberPath = path.empty() ? std::string(key) : fmt::format("{}.{}", path, key);
      if (written[key].IsMissing()) {
        unknown.push_back(memberPath);
      } else if (!isSequenceList) {  // they have a check of their own
        Compare(value, written[key], memberPath, unknown);
      }
    }
  }
}

}  // namespace

std::vector<std::string> FindUnknownKeys(const Json& document, const Json& written) {
  std::vector<std::string> unknown;
  Compare(document, written, "", unknown);
  return unknown;
}

}  // namespace velkor::devtools
