#pragma once

#include "sequencer/forward.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

struct lua_State;
struct lua_Debug;

namespace velkor::sequencer {

/// A sandboxed interpreter. Scripts only run inside `Resume`, which limits their steps and their memory.
///
/// Lua is linked in its C++ build, where errors and yields are exceptions, so destructors run. Code that calls the Lua
/// API from a script's call must never `catch (...)`.
class LuaState {
 public:
  static constexpr size_t kMaxMemory = size_t{16} << 20;
  static constexpr double kMaxSteps = 2'000'000;  // of one resume, with those nested in it

  /// Keeps a coroutine from being collected. Must not outlive the state.
  struct Unref {
    lua_State* main;
    int reference;
    void operator()(lua_State* thread) const;
  };
  using Thread = std::unique_ptr<lua_State, Unref>;

  /// Lifts the limits while the host works on a stack that isn't running, where nothing would catch an error.
  class HostAccess {
   public:
    explicit HostAccess(LuaState& state) : state_(state), wasLimited_(std::exchange(state.isLimited_, false)) {}
    HostAccess(const HostAccess&) = delete;
    HostAccess& operator=(const HostAccess&) = delete;
    ~HostAccess() { state_.isLimited_ = wasLimited_; }

   private:
    LuaState& state_;
    bool wasLimited_;
  };

  enum class Status : uint8_t { Returned, Yielded, Failed, OverLimit };
  struct Result {
    Status status;
    std::string error = {};  // begins with the script and the line
  };

  LuaState();
  LuaState(const LuaState&) = delete;
  LuaState& operator=(const LuaState&) = delete;
  ~LuaState();

  static LuaState& Of(lua_State* lua);
  /// The form in which scripts get a host function: its C++ exceptions become Lua errors.
  template <int (*kFunction)(lua_State*)>
  static int Export(lua_State* lua) {
    return CallHost(lua, kFunction);
  }

  /// Never runs anything itself.
  lua_State* Main() const { return main_; }
  Thread NewThread();
  /// Pushes the global without metamethods and returns its Lua type.
  int PushGlobal(lua_State* lua, std::string_view name);

  /// These return the error, if any. Precompiled chunks are refused.
  std::optional<std::string> Compile(const Thread& thread, const std::string& scriptId, std::string_view source);
  std::optional<std::string> Run(const std::string& scriptId, std::string_view source);
  /// Starts or continues a coroutine on behalf of `runner`.
  Result Resume(const Thread& thread, int argumentCount, LuaEventRunner* runner);
  /// Of the innermost `Resume`; null while a script loads.
  LuaEventRunner* CurrentRunner() const { return runner_; }

  /// Counts work that the interpreter doesn't see. Throws when the steps are used up.
  void Charge(double steps);

 private:
  static int CallHost(lua_State* lua, int (*function)(lua_State*));
  static void* Allocate(void* self, void* block, size_t oldSize, size_t newSize);
  static void CountSteps(lua_State* lua, lua_Debug*);

  size_t memory_ = 0;
  double steps_ = 0;
  std::optional<double> cpuStart_;
  std::string limitLocation_;
  bool isLimited_ = false;
  int depth_ = 0;
  LuaEventRunner* runner_ = nullptr;
  lua_State* main_;
};

}  // namespace velkor::sequencer
