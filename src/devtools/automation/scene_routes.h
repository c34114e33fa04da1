#pragma once

namespace velkor::startup {
class Engine;
}

namespace velkor::devtools {

class AutomationServer;

/// What can be seen and touched: "/picture", "/scene", "/q" and "/touch".
void AddSceneRoutes(AutomationServer& server, startup::Engine& engine);

}  // namespace velkor::devtools
