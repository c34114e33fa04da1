#pragma once

#include "base/json/json.h"

namespace velkor {

/// What tells an object from the others of its list in a document: its "Id", "Key", "GameObjectName", "PresetId",
/// "Group" or "MenuText". Missing when it has none of them.
const Json& EntryId(const Json& entry [[clang::lifetimebound]]);

}  // namespace velkor
