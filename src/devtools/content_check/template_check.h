#pragma once

#include "devtools/content_check/content_index.h"

#include <set>
#include <string>

namespace velkor::devtools {

/// Finds unknown texts and presets in templates, children that would only change one of another template, but for a
/// misspelt name, and texts whose animation undoes that they shrink. Returns the presets that buttons there start.
std::set<std::string> CheckTemplates(const ContentIndex& index, const Components& components, MistakeList& mistakes);

}  // namespace velkor::devtools
