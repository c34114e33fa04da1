/*
 * Picks the member that identifies an object, trying six keys in order; the first present wins,
 * even a null.
 */
#include "base/json/entry_id.h"

namespace velkor {

const Json& EntryId(const Json& entry) {
  static const Json kNone;
  for (const char* key : {"Id", "Key", "GameObjectName", "PresetId", "Group", "MenuText"}) {
    if (entry.IsObject() && !entry[key].IsMissing()) return entry[key];
  }
  return kNone;
}

}  // namespace velkor
