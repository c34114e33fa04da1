#pragma once

#include "devtools/automation/automation_server.h"

#include <string_view>

namespace velkor::devtools {

/// Starts an event action, as configuration has it: "/action/actionrouter/start({"System": "Lobby2"})".
class HandlerActionCommand {
 public:
  explicit HandlerActionCommand(Services& root) : root_(root) {}
  AutomationServer::Reply Execute(const AutomationServer::Request& request, std::string_view path) const;

 private:
  Services& root_;
};

/// "/cheat/cheatmenu/open()" and "/cheat/cheatmenu/close()".
class HandlerCheatCommand {
 public:
  explicit HandlerCheatCommand(Services& root) : root_(root) {}
  AutomationServer::Reply Execute(const AutomationServer::Request& request, std::string_view path) const;

 private:
  Services& root_;
};

}  // namespace velkor::devtools
