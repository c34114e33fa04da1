#pragma once

#include "engine/forward.h"

namespace velkor {

/// Templates then know "Text".
void AddTextComponents(Components& components);

/// Lets resources load fonts by their names. "Names" is described in the file Fonts/Names.font:
///
///   { "File": "LeckerliOne-Regular.ttf", "Fallbacks": ["Sentences", "Japanese"] }
///
/// The font file lies beside it. "Face" picks one of a collection.
void AddTextResources(Resources& resources);

}  // namespace velkor
