#pragma once

#include "devtools/forward.h"
#include "engine/math.h"

namespace velkor::devtools {

/// The screen point at which a player would tap the object. Throws a `std::runtime_error` that says why when the object
/// is inactive, off the screen or covered.
Vector2 FindTouchPoint(Scene& scene, const GameObject& object);

}  // namespace velkor::devtools
