#pragma once

namespace velkor {

/// Puts the heap into pages of 2 MB. A window's textures pass through some 150 MB, and the first touch of each small
/// page costs more than what is written there: without this, a start with software rendering takes a third longer.
/// Call it before other threads start.
void UseLargePages();

}  // namespace velkor
