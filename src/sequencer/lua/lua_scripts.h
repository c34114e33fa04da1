#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "sequencer/forward.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::sequencer {

class LuaState;

/// The scripts of a context, all in one state. A context without scripts has none.
class LuaScripts {
 public:
  INJECT(LuaScripts(config::IYendraConfigLoader& loader));
  ~LuaScripts();

  /// Fetches and runs the scripts in their order; a missing or faulty one is logged and skipped. Each runs only once,
  /// also when its document is loaded again.
  Task<> CoLoad(std::vector<std::string> scriptIds);
  void Run(const std::string& scriptId, std::string_view source);
  /// Null before the first script.
  LuaState* State() const { return state_.get(); }

 private:
  config::IYendraConfigLoader& loader_;
  std::unique_ptr<LuaState> state_;
  std::vector<std::string> requested_;
};

/// Loads them where the context has `LuaScripts`; logs that they are ignored where it hasn't.
Task<> CoLoadLuaScripts(Uses<LuaScripts*> context, std::string configId, std::vector<std::string> scriptIds);

/// Compiles a script without running it.
std::optional<std::string> FindSyntaxError(const std::string& scriptId, std::string_view source);

}  // namespace velkor::sequencer
