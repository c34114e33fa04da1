/*
 * Loads the Lua scripts of a context into one interpreter, which is created along with its two
 * host libraries when the first script runs. `CoLoad` fetches each document by its id and hands
 * the text to `Run`, so globals set by one script are there for the next.
 */
#include "sequencer/lua/lua_scripts.h"

#include "base/containers/collections.h"
#include "base/log/log.h"
#include "config/config_loader.h"
#include "config/yendra_config.h"
#include "sequencer/lua/lua_libraries.h"
#include "sequencer/lua/lua_state.h"

namespace velkor::sequencer {

LuaScripts::LuaScripts(config::IYendraConfigLoader& loader) : loader_(loader) {}

LuaScripts::~LuaScripts() = default;

Task<> LuaScripts::CoLoad(std::vector<std::string> scriptIds) {
  for (const std::string& id : scriptIds) {
    // The id is noted before the wait, so another `CoLoad` that starts during the fetch skips it
    // too.
    if (!AddDistinct(requested_, id)) continue;
    if (const auto script = co_await loader_.GetYendraConfig<config::YendraLuaConfig>(id)) Run(id, script->lua);
  }
}

void LuaScripts::Run(const std::string& scriptId, std::string_view source) {
  if (!state_) {
    state_ = std::make_unique<LuaState>();
    OpenParamsLibrary(state_->Main());
    OpenOmbrLibrary(state_->Main());
  }
  if (const auto error = state_->Run(scriptId, source)) {
    Logger::Get("ZINTH").Error("Could not load the script '{}': {}", scriptId, *error);
  }
}

Task<> CoLoadLuaScripts(Uses<LuaScripts*> context, std::string configId, std::vector<std::string> scriptIds) {
  if (auto* scripts = context.TryGet<LuaScripts>()) {
    co_await scripts->CoLoad(std::move(scriptIds));
  } else if (!scriptIds.empty()) {
    Logger::Get("YENDRA").Error(
        "The LuaScriptIds array in the {} config is ignored when AppConfig.EVENT_EXECUTOR_TYPE is 'Json Only'",
        configId);
  }
}

std::optional<std::string> FindSyntaxError(const std::string& scriptId, std::string_view source) {
  LuaState state;
  // The temporary thread is released at the end of this statement, before `state` closes.
  return state.Compile(state.NewThread(), scriptId, source);
}

}  // namespace velkor::sequencer
