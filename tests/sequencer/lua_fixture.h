/*
 * Puts the Lua side of the sequencer on top of the base fixture, so that a test can load a script,
 * raise its event and read back what was printed or logged.
 */
#pragma once

#include "base/time/device_clock.h"
#include "sequencer/lua/lua_action_sequencer.h"
#include "sequencer/lua/lua_event_executor.h"
#include "sequencer/lua/lua_scripts.h"
#include "sequencer/lua/lua_utils.h"
#include "sequencer/params/event_params_factory.h"
#include "tests/sequencer/actions_fixture.h"
#include "tests/support/given_configs.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::sequencer {

/// Runs scripts on the panel. They report through `print`.
class LuaTest : public ActionsTest {
 protected:
  // Error messages show the name Script with the line. Globals stay defined for scripts loaded
  // later in the same test.
  void Load(std::string_view source) { scripts.Run("Script", source); }
  /// Raises an event whose handler has this body, on line 2 of the script.
  TaskHandle Handle(const std::string& body) {
    Load("function EVENT_Test(event)\n" + body + "\nend");
    return events.DoEvent("Test");
  }
  std::vector<std::string> TakeLog() {
    std::vector<std::string> texts;
    for (const LogCapture::Line& line : log.Take()) texts.push_back(line.text);
    return texts;
  }

  // The order matters: the executor comes after the scripts, sequencer, utilities and factory that
  // its constructor takes.
  config::GivenConfigs configs;
  LuaScripts scripts{configs};
  LuaUtils utils{context->Get<DeviceClock>(), Logger::Get("ZINTH")};
  EmptyCommonEventParamsFactory factory;
  LuaActionSequencer luaActions{
      context->Runner(), *context, actions, views, signals, utils, context->Get<ContextDestroyedSignal>()};
  LuaEventExecutor lua{context->Runner(), scripts, luaActions, utils, counter, signals, factory, nullptr};
  IEventExecutor& events = lua;
};

}  // namespace velkor::sequencer
