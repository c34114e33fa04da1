#pragma once

#include "devtools/forward.h"

namespace velkor::devtools {

/// What can be seen and touched: "/picture", "/scene", "/q" and "/touch".
void AddSceneRoutes(AutomationServer& server, startup::Engine& engine);

}  // namespace velkor::devtools
