#pragma once

#include "engine/templates/templates.h"

#include <string_view>
#include <vector>

namespace velkor {

/// Mistakes that no single field shows: animations that don't fit the template's objects, and objects that a finger
/// hits first although another is drawn in front. It lays out the template's rectangles first.
std::vector<TemplateMistake> CheckTemplate(std::string_view path, const Template& checked);

}  // namespace velkor
