/*
 * Picks the executor behind `IEventExecutor` from the configured type. JSON alone leaves the
 * present bindings untouched, Lua alone puts the Lua executor in their place, and any other type
 * binds both executors and puts a proxy in front.
 */
#include "sequencer/lua/lua_bindings.h"

#include "base/time/device_clock.h"
#include "config/config_loader.h"
#include "framework/config_manager.h"
#include "framework/context.h"
#include "sequencer/lua/lua_action_sequencer.h"
#include "sequencer/lua/lua_scripts.h"
#include "sequencer/lua/lua_utils.h"
#include "sequencer/lua/proxy_event_executor.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_sequencer.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/views/view_lookup.h"

namespace velkor::sequencer {

void LuaBindings::OnBind() {
  const EventExecutorType type = GetInstance<ConfigManager>().Config().eventExecutorType;
  if (type == EventExecutorType::JsonOnly) return;
  Bind<LuaScripts>().ToSelf();
  Bind<LuaUtils>().ToSelf();
  Bind<LuaActionSequencer>().ToSelf();
  // The Lua executor takes the interface itself, so neither the settings nor the proxy is bound.
  if (type == EventExecutorType::LuaOnly) {
    Rebind<IEventExecutor>().To<LuaEventExecutor>();
    return;
  }
  Bind<ZinthSettings>().To(std::make_unique<ZinthSettings>(type));
  // Both executors are bound as themselves, since the interface now belongs to the proxy.
  Bind<LuaEventExecutor>().ToSelf();
  Bind<EventSequenceExecutor>().ToSelf();
  Rebind<IEventExecutor>().To<ProxyEventExecutor>();
}

}  // namespace velkor::sequencer
