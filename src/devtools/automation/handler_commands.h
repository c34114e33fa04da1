/*
 * Declares two handlers that the server creates for each call, so they keep nothing between calls.
 */
#pragma once

#include "base/reflect/uses.h"
#include "devtools/automation/automation_server.h"
#include "devtools/forward.h"

#include <string_view>

namespace velkor::devtools {

/// Starts an event action, as configuration has it: "/action/actionrouter/start({"System": "Lobby2"})".
class HandlerActionCommand {
 public:
  using Dependencies = Uses<sequencer::IActionRouter, sequencer::PresetEventActionLoader>;

  explicit HandlerActionCommand(Dependencies root) : root_(root) {}
  // `path` is what follows "/action"; the request itself isn't read, so the whole command must be
  // in the path.
  AutomationServer::Reply Execute(const AutomationServer::Request& request, std::string_view path) const;

 private:
  Dependencies root_;
};

/// "/cheat/cheatmenu/open()" and "/cheat/cheatmenu/close()".
class HandlerCheatCommand {
 public:
  using Dependencies = Uses<ICheatManager>;

  explicit HandlerCheatCommand(Dependencies root) : root_(root) {}
  // Names are compared without regard to case, so "/CheatMenu/Open()" works, too.
  AutomationServer::Reply Execute(const AutomationServer::Request& request, std::string_view path) const;

 private:
  Dependencies root_;
};

}  // namespace velkor::devtools
