#pragma once

#include "engine/forward.h"
#include "engine/text/font.h"

#include <string_view>

namespace velkor {

/// Templates then know "Text".
void AddTextComponents(Components& components);

/// Lets resources load fonts by their names. "Names" is described in the file Fonts/Names.font:
///
///   { "File": "LeckerliOne-Regular.ttf", "Fallbacks": ["Sentences", "Japanese"] }
///
/// The font file lies beside it. "Face" picks one of a collection.
void AddTextResources(Resources& resources);
/// Null when there is none.
Shared<Font> ReadFont(Resources& resources, std::string_view name);

}  // namespace velkor
