/*
 * Registers actions under names in an action map, fetches them with JSON parameters and a context,
 * and runs them by hand without a sequencer. Functions, member functions, coroutines and classes
 * all come back as actions that are either instant or run as a task. What they did is read from a
 * wallet, which actions get from the context, and from a builder, which is passed in at
 * registration.
 */
#include "sequencer/playback/action_map.h"

#include "base/exceptions.h"
#include "engine/scene/scene.h"
#include "framework/context.h"
#include "tests/sequencer/sequencer_fixture.h"

#include <gmock/gmock.h>

namespace velkor::sequencer {
namespace {

using testing::ElementsAre;

struct Wallet {
  int chips = 0;
  void Claim(int amount) { chips += amount; }
};

struct ClaimParams : TargetsParams {
  int amount = 0;
};
// The base goes first, so Target and Targets are read along with Amount. The cast picks the
// overload for the base; without it this function would call itself forever.
void Describe(Fields& f, ClaimParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("Amount", p.amount);
}

// Offers the same work in both styles. BuildNow may take a reference because it is done when it
// returns.
struct Builder {
  std::vector<std::string> built;
  void BuildNow(const ClaimParams& params) { built.push_back(std::to_string(params.amount)); }
  // Takes the record by value, so the coroutine keeps its own copy across the wait for the next
  // frame, when the caller's record may be gone.
  Task<> CoBuild(ClaimParams params) {
    co_await NextFrame();
    built.push_back("later " + std::to_string(params.amount));
  }
};

// An action written as a class: the constructor receives the record read from the JSON and the
// wallet bound in the context. It claims double, so its share shows in the sum.
class ClaimTwice final : public SequenceAction {
 public:
  INJECT(ClaimTwice(ClaimParams params, Wallet& wallet)) : params_(std::move(params)), wallet_(wallet) {}
  bool IsInstant() const override { return true; }
  void ExecuteInstant() override { wallet_.Claim(2 * params_.amount); }

 private:
  ClaimParams params_;
  Wallet& wallet_;
};

// The order of the members matters: the scene and the context are built from the frames, and the
// lookup from the scene.
class ActionMapTest : public testing::Test {
 protected:
  ActionMapTest() { context->AddValueBinding(wallet); }
  ActionParams Params(std::string_view json) { return {Json::Parse(json), views}; }

  FrameLoop frames;
  Scene scene{frames};
  Context::Pointer context = Context::Create(frames.Tasks());
  SceneLookup views{scene};
  EventSequencerActionMap actions;
  Wallet wallet;
  Builder builder;
};

// Amount is given as the string "5" and still read as the number 5. Each of the three ways to
// register must yield an instant action.
TEST_F(ActionMapTest, FunctionsAndClassesGetRecordsAndServices) {
  actions.AddInstant("Claim", [](Wallet& w, const ClaimParams& p) { w.Claim(p.amount); });
  actions.AddInstant("BuildNow", builder, &Builder::BuildNow);
  actions.Add<ClaimTwice>("ClaimTwice");
  for (const char* name : {"Claim", "BuildNow", "ClaimTwice"}) {
    const auto action = actions.Get(name, Params(R"({"Amount": "5"})"), *context);
    EXPECT_TRUE(action->IsInstant());
    action->ExecuteInstant();
  }
  // Claim adds 5 and ClaimTwice 10; BuildNow leaves the wallet alone.
  EXPECT_EQ(wallet.chips, 15);
  EXPECT_THAT(builder.built, ElementsAre("5"));
}

// An interrupt does not cut the task short but lasts as long as the task does. The execution must
// be started first, because CoInterrupt needs its handle to wait for it.
TEST_F(ActionMapTest, TasksRunToTheirEndWhenInterrupted) {
  actions.AddCoroutine("Build", builder, &Builder::CoBuild);
  const auto action = actions.Get("Build", Params(R"({"Amount": 3})"), *context);
  EXPECT_FALSE(action->IsInstant());
  CoroutineRunner& runner = context->Runner();
  const TaskHandle execution = runner.Start(action->CoExecute());
  const TaskHandle interrupt = runner.Start(action->CoInterrupt(execution));
  // CoBuild is still waiting for its next frame here, so the interrupt has to wait too.
  EXPECT_TRUE(interrupt.IsRunning());
  frames.Run(0.1);
  EXPECT_FALSE(interrupt.IsRunning());
  EXPECT_THAT(builder.built, ElementsAre("later 3"));
}

// Target comes first in the list, followed by Targets in their order. Reading finds nothing yet: a
// target is looked up when it is asked for, so Get throws until the object exists and TryGet gives
// null.
TEST_F(ActionMapTest, TargetsComeFromBothKeysAndAreFoundWhenTheyAreThere) {
  const auto targets = Params(R"({"Target": "Panel/Title", "Targets": ["Panel", "Gone"]})").Read<ClaimParams>().targets;
  ASSERT_EQ(targets.size(), 3);
  EXPECT_THROW(targets[0].Get(), ViewNotFoundException);
  GameObject& panel = scene.Create("Panel");
  GameObject& title = scene.Create("Title", &panel);
  EXPECT_EQ(&targets[0].Get(), &title);
  EXPECT_EQ(&targets[1].Get(), &panel);
  EXPECT_EQ(targets[2].TryGet(), nullptr);
}

// Names are case-sensitive, and a name that is taken cannot be registered again.
TEST_F(ActionMapTest, UnknownNamesAreErrors) {
  actions.AddInstant("Claim", [] {});
  EXPECT_THROW(actions.Get("claim", Params("{}"), *context), ConfigException);
  EXPECT_THROW(actions.AddInstant("Claim", [] {}), std::logic_error);
}

}  // namespace
}  // namespace velkor::sequencer
