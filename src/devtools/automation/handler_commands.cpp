/*
 * Carries out commands written as paths: one handler starts event actions, the other opens and
 * closes the cheat panel. Both parse the path with QueryPath, refuse what they don't know, call
 * the service and hold their reply back for one frame. Exceptions from here reach
 * AutomationServer::Find, which replies with 400.
 */
#include "devtools/automation/handler_commands.h"

#include "base/text/letter_case.h"
#include "devtools/automation/query_path.h"
#include "devtools/cheats/i_cheat_manager.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"

namespace velkor::devtools {

using Reply = AutomationServer::Reply;

Reply HandlerActionCommand::Execute(const AutomationServer::Request&, std::string_view path) const {
  const QueryPath command = QueryPath::Parse(path);
  if (!EqualIgnoringCase(command.selectors[0].name, "actionrouter")) {
    return AutomationServer::Text("Actions begin at /action/actionrouter.\n", 405);
  }
  if (command.arguments.empty()) return AutomationServer::Text("This needs an action in parentheses.\n", 400);
  // The arguments together are one JSON text, so they are joined with nothing between them.
  const Json action = Json::Parse(fmt::format("{}", fmt::join(command.arguments, "")));
  const auto config = Read<sequencer::EventActionConfig>(action);
  // An action that names a preset is built by the loader, any other directly from the
  // configuration.
  const sequencer::EventAction event = config.preset.empty()
                                           ? sequencer::EventAction(config)
                                           : root_.Get<sequencer::PresetEventActionLoader>().CreateEventAction(config);
  root_.Get<sequencer::IActionRouter>().StartAction(event);
  return AutomationServer::After(1, AutomationServer::Text(""));
}

Reply HandlerCheatCommand::Execute(const AutomationServer::Request&, std::string_view path) const {
  const QueryPath command = QueryPath::Parse(path);
  if (command.action == QueryPath::Action::None) return AutomationServer::Text("Open or close what?\n", 400);
  // `isOpening` is false for every other name, so "close" is checked below before the panel is
  // touched.
  const bool isOpening = EqualIgnoringCase(command.target.name, "open");
  if (!EqualIgnoringCase(command.selectors[0].name, "cheatmenu") ||
      !(isOpening || EqualIgnoringCase(command.target.name, "close"))) {
    return AutomationServer::Text("There are only /cheat/cheatmenu/open() and close().\n", 404);
  }
  auto& cheats = root_.Get<ICheatManager>();
  isOpening ? cheats.ShowCheatPanel() : cheats.ClearCheatPanel();
  // The reply leaves a frame later, so that a test that waits for it finds the panel changed.
  return AutomationServer::After(1, AutomationServer::Text(""));
}

}  // namespace velkor::devtools
