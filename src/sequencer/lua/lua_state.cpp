/*
 * Runs Lua coroutines on a budget of steps, memory and CPU time. `Resume` switches the limits on;
 * meanwhile `Allocate` charges growth, the hook `CountSteps` charges instructions and `Charge` the
 * work of host functions, all to the same `steps_`. The outermost `Resume` resets that sum and
 * nested ones share it. Once it is used up, allocations fail and the hook raises errors, so the
 * script unwinds to `Resume`, which reports the place that was noted first.
 */
#include "sequencer/lua/lua_state.h"

#include "base/text/utf8.h"
#include "sequencer/lua/lua_libraries.h"

#include <fmt/format.h>
#include <lauxlib.h>

#include <cstdlib>
#include <ctime>

namespace velkor::sequencer {
namespace {

constexpr int kHookInterval = 1000;
// Growth is charged even if the memory is soon freed: 2,000,000 steps pay for 128,000,000 bytes in
// one resume.
constexpr double kBytesPerStep = 64;
constexpr double kMaxCpuSeconds = 2;  // for instructions that are slow, such as comparing huge strings
constexpr const char* kTooLong = "the script runs too long";

/// The coroutine in a host function, of any state. Nested resumes continue its count of C stack levels.
thread_local lua_State* caller = nullptr;

class CallerScope {
 public:
  explicit CallerScope(lua_State* lua) : outer_(std::exchange(caller, lua)) {}
  CallerScope(const CallerScope&) = delete;
  CallerScope& operator=(const CallerScope&) = delete;
  ~CallerScope() { caller = outer_; }

 private:
  lua_State* outer_;
};

double CpuSeconds() {
  timespec now{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) / 1e9;
}

/// "Intro:12: " for the innermost function of a script.
std::string LocationOf(lua_State* lua) {
  lua_Debug frame;
  for (int level = 0; level < 20 && lua_getstack(lua, level, &frame); ++level) {
    lua_getinfo(lua, "Sl", &frame);
    // Scripts are loaded under a name that begins with '@'; C functions have the source "=[C]" and
    // are passed over.
    if (frame.source[0] == '@') return fmt::format("{}:{}: ", frame.short_src, frame.currentline);
  }
  return {};
}

}  // namespace

void LuaState::Unref::operator()(lua_State*) const {
  const HostAccess access(Of(main));
  luaL_unref(main, LUA_REGISTRYINDEX, reference);
}

// `main_` is declared last, so the counters are initialized before `lua_newstate` makes its first
// call to `Allocate`.
LuaState::LuaState() : main_(lua_newstate(&Allocate, this)) {
  if (!main_) throw std::bad_alloc();
  // `lua_resume` creates these outside any protected call, where running out of memory would abort the program.
  for (const char* message : {"cannot resume dead coroutine", "cannot resume non-suspended coroutine",
                              "C stack overflow", "error in error handling"}) {
    // Strings this short are interned, so `lua_resume` finds the one kept here and allocates
    // nothing.
    lua_pushstring(main_, message);
    luaL_ref(main_, LUA_REGISTRYINDEX);
  }
  OpenSandboxedLibraries(main_);
  lua_sethook(main_, &CountSteps, LUA_MASKCOUNT, kHookInterval);  // coroutines inherit it
}

LuaState::~LuaState() { lua_close(main_); }

LuaState& LuaState::Of(lua_State* lua) {
  void* self = nullptr;
  // All coroutines share the allocator's user data, so this works from any of them.
  lua_getallocf(lua, &self);
  return *static_cast<LuaState*>(self);
}

void* LuaState::Allocate(void* self, void* block, size_t oldSize, size_t newSize) {
  auto& state = *static_cast<LuaState*>(self);
  const bool isThread = !block && oldSize == LUA_TTHREAD;  // without a block, the old size is the type
  if (!block) oldSize = 0;
  if (newSize == 0) {
    state.memory_ -= oldSize;
    std::free(block);
    return nullptr;
  }
  // Only growth is refused, so freeing and shrinking still work past the limit. `growth` is also
  // tested by itself, because a huge value could wrap the sum around.
  if (state.isLimited_ && newSize > oldSize) {
    const size_t growth = newSize - oldSize;
    if (state.steps_ > kMaxSteps || growth > kMaxMemory || state.memory_ + growth > kMaxMemory) return nullptr;
    // A short coroutine ends before its first hook.
    state.steps_ += isThread ? kHookInterval : static_cast<double>(growth) / kBytesPerStep;
  }
  void* resized = std::realloc(block, newSize);
  // Counted without limits too, so what the host and the libraries hold takes its part of the 16
  // MiB.
  if (resized) state.memory_ = state.memory_ - oldSize + newSize;
  return resized;
}

void LuaState::CountSteps(lua_State* lua, lua_Debug*) {
  LuaState& state = Of(lua);
  state.steps_ += lua_gethookcount(lua);
  const double now = CpuSeconds();
  // The clock starts at the first hook, so short resumes never read it.
  if (!state.cpuStart_) state.cpuStart_ = now;
  // Adding the whole budget to a sum that is already above zero puts it over the limit.
  if (now - *state.cpuStart_ > kMaxCpuSeconds) state.steps_ += kMaxSteps;

  // Over the limit every instruction fails, so that no `pcall` can go on.
  const bool isOver = state.steps_ > kMaxSteps;
  lua_sethook(lua, &CountSteps, LUA_MASKCOUNT, isOver ? 1 : kHookInterval);
  if (!isOver) return;
  if (state.limitLocation_.empty()) state.limitLocation_ = LocationOf(lua);
  // The error is nil because a message would need memory; `Resume` supplies the text.
  lua_pushnil(lua);
  lua_error(lua);
}

void LuaState::Charge(double steps) {
  if (!isLimited_) return;
  steps_ += steps;
  if (steps_ <= kMaxSteps) return;
  if (limitLocation_.empty() && caller) limitLocation_ = LocationOf(caller);
  // `CallHost` makes this a Lua error. A `pcall` can catch it, but `steps_` stays over the limit,
  // so the next hook fails the script again.
  throw std::runtime_error(kTooLong);
}

int LuaState::CallHost(lua_State* lua, int (*function)(lua_State*)) {
  std::string message;
  try {
    const CallerScope scope(lua);
    return function(lua);
  } catch (const std::exception& error) {
    message = error.what();
  }
  // However much the function has pushed, this leaves room for the message.
  lua_settop(lua, 0);
  return luaL_error(lua, "%s", message.c_str());
}

LuaState::Thread LuaState::NewThread() {
  const HostAccess access(*this);
  lua_State* thread = lua_newthread(main_);
  // `luaL_ref` pops the thread, so the main stack stays balanced.
  return {thread, Unref{main_, luaL_ref(main_, LUA_REGISTRYINDEX)}};
}

int LuaState::PushGlobal(lua_State* lua, std::string_view name) {
  const HostAccess access(*this);
  lua_pushglobaltable(lua);
  lua_pushlstring(lua, name.data(), name.size());
  const int type = lua_rawget(lua, -2);
  lua_remove(lua, -2);
  return type;
}

std::optional<std::string> LuaState::Compile(const Thread& thread, const std::string& scriptId,
                                             std::string_view source) {
  source = WithoutByteOrderMark(source);
  // On success the function stays on the thread's stack, where `Run` resumes it.
  if (luaL_loadbufferx(thread.get(), source.data(), source.size(), ("@" + scriptId).c_str(), "t") == LUA_OK) return {};
  return lua_tostring(thread.get(), -1);
}

std::optional<std::string> LuaState::Run(const std::string& scriptId, std::string_view source) {
  const Thread thread = NewThread();
  if (auto error = Compile(thread, scriptId, source)) return error;
  const Result result = Resume(thread, 0, nullptr);
  if (result.status == Status::Returned) return {};
  return result.status == Status::Yielded ? LocationOf(thread.get()) + "attempt to yield while loading" : result.error;
}

LuaState::Result LuaState::Resume(const Thread& thread, int argumentCount, LuaEventRunner* runner) {
  lua_State* lua = thread.get();
  if (depth_++ == 0) {
    steps_ = 0;
    cpuStart_.reset();
    limitLocation_.clear();
  }
  // On return this restores the limit of an outer resume, which the assignments below overwrite.
  const HostAccess access(*this);
  LuaEventRunner* outer = std::exchange(runner_, runner);
  int resultCount = 0;
  isLimited_ = true;
  const int status = lua_resume(lua, caller, argumentCount, &resultCount);
  isLimited_ = false;
  runner_ = outer;
  --depth_;

  // Checked before the status, since a script can go over the limit and still return normally
  // before its next hook.
  if (steps_ > kMaxSteps) {
    return {Status::OverLimit, (limitLocation_.empty() ? LocationOf(lua) : limitLocation_) + kTooLong};
  }
  if (status == LUA_OK || status == LUA_YIELD) {
    // Yielded values are dropped, so the next resume finds only its own arguments.
    lua_pop(lua, resultCount);
    return {status == LUA_OK ? Status::Returned : Status::Yielded};
  }
  // A failed coroutine keeps its call stack, so the place can still be read. `error("x")` already
  // yields "Intro:12: x", which stays as it is; `error({})` becomes "Intro:12: an error without a
  // message".
  const std::string location = LocationOf(lua);
  const std::string message = lua_type(lua, -1) == LUA_TSTRING ? lua_tostring(lua, -1) : "an error without a message";
  return {status == LUA_ERRMEM ? Status::OverLimit : Status::Failed,
          message.starts_with(location) ? message : location + message};
}

}  // namespace velkor::sequencer
