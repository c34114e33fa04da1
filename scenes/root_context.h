#pragma once

#include "framework/context.h"

namespace velkor::scenes {

class Stage;

/// The services of the framework and the user interface, for scenes that need them, with the viewport and its cameras
/// in place of the stage's own. They end with the stage.
Context& StartRootContext(Stage& stage);

}  // namespace velkor::scenes
