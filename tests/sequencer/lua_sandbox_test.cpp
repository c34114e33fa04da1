/*
 * Checks that scripts stay within their bounds: they reach no system libraries, can't run on or
 * grow without end, and get an error for a wrong argument. The tests feed handlers such code and
 * then look at the log, where both errors and prints arrive. Several then run another script in
 * the same Lua state, to see that a failure leaves it usable.
 */
#include "tests/sequencer/lua_fixture.h"

namespace velkor::sequencer {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

TEST_F(LuaTest, ScriptsReachNoFileProcessOrBinaryChunk) {
  // The chain prints its first value that is neither nil nor false, so a single name within reach
  // would replace the nil.
  Handle("print(io or os or package or require or debug or load or loadfile or dofile or ('').dump)");
  Load("\x1bLuaT");
  EXPECT_THAT(TakeLog(), ElementsAre("nil", HasSubstr("attempt to load a binary chunk")));
}

TEST_F(LuaTest, RunawayHandlersEndWithScriptAndLine) {
  // These globals serve the bodies below: closing is a metatable whose __close handler loops
  // forever, so that even ending a coroutine starts code that won't stop.
  Load("function spin() while true do end end closing = { __close = spin }");
  for (const std::string body : {
           "while true do end",
           "while true do pcall(function() while true do end end) end",
           "while true do xpcall(function() while true do end end, spin) end",
           "while true do coroutine.resume(coroutine.create(function() while true do end end)) end",
           "coroutine.wrap(function() local x <close> = setmetatable({}, closing) while true do end end)()",
           "local function f(n) for i = 1, n > 0 and 2 or 0 do coroutine.wrap(f)(n - 1) end end f(50)",
           "table.sort({ 1, 2 }, function() while true do end end)",
           "setmetatable({}, { __gc = spin })",
           "Ombr.DontWait(function() Ombr.Sleep(9000) end) while true do end",
           "local function f() Ombr.DontWait(f) end f()",
           "while true do Ombr.DontWait(9000, spin) end",
           "while true do Ombr.Wait(10) end",
           "local s = 'x' while true do s = s .. s end",
           "local t = {} while true do t[#t + 1] = ('x'):rep(1000) end",
           "while true do pcall(string.rep, ('x'):rep(9999), 9999) end",
           "local s = (' '):rep(7000000) while true do pcall(string.unpack, s, '') end",
           "local function f() return 1 + f() end f()",
           "local function f() ('x'):gsub('.', f) end f()",
           "string.rep('', 1 << 60)",
           "('a'):rep(99):find(('a-'):rep(30) .. 'b')",
           "('a'):rep(99):find('[]%b]?%[?' .. ('a-'):rep(30) .. 'b')",
           "table.move({}, 1, 1 << 60, 1)",
           "table.concat(setmetatable({}, { __index = table.concat }), '', 1, 1 << 60)",
           "table.insert(setmetatable({}, { __len = function() return 1 << 60 end }), 1, 0)",
           "local t = {} t[1] = t Ombr.SetActive(t, true)",
       }) {
    SCOPED_TRACE(body);
    // The sleep puts off the body to a later frame. So Handle returns a running event, and the
    // failure happens while the frame loop resumes the script.
    const TaskHandle run = Handle("Ombr.Sleep(1); " + body);
    EXPECT_TRUE(run.IsRunning());
    Run(0.2);
    // The failure is logged but does not reach the task, which ends like any other.
    EXPECT_EQ(run.Outcome(), TaskOutcome::Finished);
    EXPECT_THAT(TakeLog(), ElementsAre(HasSubstr("'Test' failed: Script:2: ")));
    Handle("print('usable')");
    EXPECT_THAT(TakeLog(), ElementsAre("usable"));
  }
}

TEST_F(LuaTest, AViewThatIsClonedIntoItselfStopsGrowing) {
  // Each copy contains the copies made before it, so the group doubles every round and would reach
  // 2 to the power of 14 = 16384 times its size.
  Handle("for i = 1, 14 do Ombr.CloneView('Panel/Group', 'Panel/Group', 'Copy') end");
  EXPECT_THAT(TakeLog(), testing::Contains(HasSubstr("too large to clone")));
}

TEST_F(LuaTest, ACoroutineThatWasEndedRunsNoMoreCode) {
  Handle(R"(co = coroutine.create(function()
              local x <close> = setmetatable({}, { __close = function() print("closing") end })
              while true do end
            end)
            coroutine.resume(co))");
  EXPECT_THAT(TakeLog(), ElementsAre(HasSubstr("Script:4: the script runs too long")));
  // The coroutine is a global so that this second script can close it. The log then holds no
  // "closing", so its __close handler did not run. The two false values show that scripts can't
  // get at these metatables.
  Handle("coroutine.close(co) print(getmetatable(event), getmetatable(Params.Vector2(1, 2)))");
  EXPECT_THAT(TakeLog(), ElementsAre("false\tfalse"));
}

TEST_F(LuaTest, OrdinaryUseOfTheLibrariesWorks) {
  // The script contains a bracket followed by a quote, which would end a plain raw string, hence
  // the longer delimiter.
  Handle(R"lua(local t = { "b", "c" }
    table.insert(t, 1, "d") table.sort(t)
    local next = coroutine.wrap(function(a) coroutine.yield(a + 1) end)
    print(table.concat(t), next(1), ("on 2031-04"):match("([%d]+)%-(%d+)"))
    print(xpcall(error, function(e) return e .. "!" end, "oh")))lua");
  EXPECT_THAT(TakeLog(), ElementsAre("bcd\t2\t2031\t04", "false\toh!"));
}

TEST_F(LuaTest, EveryFunctionSurvivesBadArguments) {
  // Each event takes one function off the list and reports in Index how many are left. Calls that
  // start with Panel/Icon get past the check of the target to the later arguments. No value may be
  // nil, since ipairs would stop there.
  Load(R"(
    local cycle = {} cycle.x = cycle
    local broken = Params.PositionProperty(1, 2, 3) broken.TargetValue = true
    local values = { true, -1, 1e17, 0 / 0, "", "Panel/Icon", "Panel/Gone", {}, { {} }, { a = 1, b = 2 }, cycle, type,
                     broken, Params.Vector3(1, 2, 3) }
    local functions = {}
    for _, library in ipairs { Ombr, Params } do for _, f in pairs(library) do functions[#functions + 1] = f end end
    function EVENT_Test_Instant(event)
      local f = table.remove(functions)
      event.Index = #functions
      pcall(f)
      pcall(f, event, event)
      for _, v in ipairs(values) do
        pcall(f, v, v, v, v, v, v, v, v)
        pcall(f, "Panel/Icon", v, v, v)
      end
    end)");
  const auto params = Params();
  params->index = 1;  // how many functions are left
  // The limit ends the loop if a handler stops counting down.
  for (int i = 0; i < 1000 && params->index > 0; ++i) {
    ResetScene();
    events.DoEvent("Test", params);
    Run(0.05);
  }
  EXPECT_EQ(params->index, 0);
  EXPECT_THAT(TakeLog(), testing::Not(testing::Contains(HasSubstr("The Lua handler of"))));
}

TEST_F(LuaTest, MistakesAreErrorsAtTheCall) {
  const std::pair<std::string, std::string> cases[] = {
      {"Ombr.SetActive(5, true)", "bad argument 'Targets'"},
      {"Ombr.SetActive('Panel', 'yes')", "bad argument 'Active'"},
      {"Ombr.ScaleTo('Panel', Params.Vector3(1, 1, 1))", "ScaleProperty expected"},
      {"Ombr.CreateView({ a = 'x', b = 'x' }, 'Panel', 'New')", "only a single item but contains 2"},
      {"Ombr.RemoveView('Panel/Icon') Ombr.SetActive('Panel/Icon', true)", "Could not find view 'Panel/Icon'."},
      {"Ombr.PositionTo('Panel', Params.PositionProperty(0, 0, 0, 0, nil, nil, nil, nil, nil, nil, 'Gone'), 99)",
       "Could not find view 'Gone'."},
      {"Ombr.StopMusic()", "this context has no action of that name"},
      {"event.Amunt = 1", "there is no event parameter 'Amunt'"},
  };
  // The print must not show up: it proves that the error is raised by the call itself and ends the
  // handler there.
  for (const auto& [body, message] : cases) {
    Handle(body + " print('not reached')");
    EXPECT_THAT(TakeLog(), ElementsAre(testing::AllOf(HasSubstr("Script:2: "), HasSubstr(message))));
  }
}

}  // namespace
}  // namespace velkor::sequencer
