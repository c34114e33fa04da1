#pragma once

#include "engine/math.h"
#include "ui/forward.h"

#include <span>
#include <string>

namespace velkor::ui {

/// What can be seen of an object and all below it, in its own space; z is 0. The paths lead to children that don't
/// count. An object that shows nothing is an error in the log, and has no size.
Bounds RenderedBounds(const GameObject& object, std::span<const std::string> ignoredChildren = {});

/// Whether any of that is on the screen.
bool IsVisible(const GameObject& object, const Camera& camera);

}  // namespace velkor::ui
