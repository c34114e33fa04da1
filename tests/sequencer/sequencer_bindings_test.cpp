/*
 * Starts the real binding modules in a root context and two dialog contexts and plays events
 * through them. Modules and services of the root are shared, while each dialog gets its own views,
 * event libraries and executor from its own module. The tests look at what one dialog sees of the
 * other, at a context that is destroyed by an action it is running, and at the replacing of
 * variables in texts.
 */
#include "sequencer/sequencer_bindings.h"

#include "framework/framework_bindings.h"
#include "sequencer/params/element_model_variable_replacer.h"
#include "sequencer/playback/event_sequence_executor.h"
#include "sequencer/views/i_view_container.h"
#include "tests/sequencer/actions_fixture.h"
#include "tests/support/test_context.h"

namespace velkor::sequencer {
namespace {

using testing::IsEmpty;
using testing::SizeIs;

/// Two dialogs, each with a context of its own.
class SequencerBindingsTest : public ActionsTest {
 protected:
  // The root is started first, with the scene, localizer and bundles bound across contexts,
  // because the dialogs are its children. std::ref keeps copies of the context pointers out of the
  // list.
  SequencerBindingsTest() {
    root->AddModule<FrameworkBindings>();
    root->AddModule<SharedSequencerBindings>();
    Start(*root, [this](TestModule& module) {
      module.Bind<Scene>().To(scene).CrossContext();
      module.Bind<config::Localizer>().To(localizer).CrossContext();
      module.Bind<config::IAssetBundleLoader>().To(bundles).CrossContext();
    });
    for (const Context::Pointer& dialog : {std::ref(gift), std::ref(shop)}) {
      dialog->AddModule<SequencerBindings>();
      Start(*dialog);
    }
  }

  Context::Pointer root = Context::Create(frames.Tasks());
  // Declared after root, so they are destroyed before the parent they were created from.
  Context::Pointer gift = Context::Create(*root), shop = Context::Create(*root);
};

TEST_F(SequencerBindingsTest, AContextPlaysEventsOnItsOwnViews) {
  EXPECT_THAT(gift->CheckBindings(), IsEmpty());
  auto sequences = std::make_shared<EventSequences>();
  (*sequences)["Open"] = *Item("CloneView", R"({"Target": "Prize", "Parent": "Prize", "GameObjectName": "Copy"})");
  gift->Get<EventSequenceLibraries>().AddEventSequenceLibrary(sequences, EventSequenceSource::Events);
  GameObject& prize = gift->Get<IViewContainer>().InstantiateEmptyWithName("Prize", scene.Create("Dialog"));
  // The sequence ends within the call: the result is false, and the copy is there without a frame
  // having run.
  EXPECT_FALSE(gift->Get<IEventExecutor>().DoEvent("Open"));
  EXPECT_TRUE(prize.Find("Copy"));

  EXPECT_EQ(gift->Get<ViewLookup>().GetView("Prize"), &prize);
  EXPECT_EQ(shop->Get<ViewLookup>().GetView("Prize"), nullptr);
  // A plain name is looked up in the dialog's own context only; with "^" in front the shop also
  // finds the gift's view, until the gift is gone.
  EXPECT_EQ(shop->Get<ViewLookup>().GetView("^Prize"), &prize);
  gift.reset();
  frames.Run(0.01);
  EXPECT_EQ(shop->Get<ViewLookup>().GetView("^Prize"), nullptr);
}

TEST_F(SequencerBindingsTest, AnActionMayCloseItsOwnContext) {
  // The action destroys the context whose executor is still busy with it.
  gift->Get<EventSequencerActionMap>().AddInstant("Close", [this] { gift.reset(); });
  auto sequences = std::make_shared<EventSequences>();
  for (const char* delay : {"0", "100"}) {
    (*sequences)[delay] = *Sequence(fmt::format(R"({{"Root": "a", "Items": [
      {{"Id": "a", "DelayMS": {}, "Method": "Close", "NextItems": ["b", "c"]}},
      {{"Id": "b", "Method": "Wait", "MethodParams": {{"Duration": 100}}}}, {{"Id": "c", "DelayMS": 50}}]}})",
                                                delay));
  }
  gift->Get<EventSequenceLibraries>().AddEventSequenceLibrary(sequences, EventSequenceSource::Events);
  auto& executor = gift->Get<IEventExecutor>();
  // A braced list is evaluated from left to right, so "100" is waiting out its delay when "0" gets
  // to close the context. The other way round, the second call could go through a destroyed
  // executor. The waiter runs on the root and has to end although its sequences were cut off.
  const TaskHandle waiter = root->Runner().RunInParallel({executor.DoEvent("100"), executor.DoEvent("0")});
  frames.Run(0.01);
  EXPECT_FALSE(waiter.IsRunning());
  EXPECT_FALSE(gift);
}

TEST_F(SequencerBindingsTest, VariablesOfTheElementAreFilledIn) {
  auto& model = gift->Get<ElementModelVariableReplacer>();
  model.SetVariables(std::make_shared<ElementModelVariableReplacer::Variables>(
      std::initializer_list<std::pair<std::string, std::string>>{
          {"theme", "gold"}, {"card", "$theme$_king"}, {"a", "$b$"}, {"b", "$a$"}, {"self", "x$self$"}}));
  // Values are replaced in turn: $card$ gives $theme$_king, and that gives gold_king.
  EXPECT_EQ(model.ReplaceVariableIfValid("bg_$card$_main"), "bg_gold_king_main");
  EXPECT_EQ(model.ReplaceVariableIfValid("bg_$theme"), "bg_gold");
  // A dollar sign that belongs to no variable stays as it is, and nothing is logged.
  for (const std::string price : {"$1.99", "US$1.99", "1,99 $"}) EXPECT_EQ(model.ReplaceVariableIfValid(price), price);
  EXPECT_THAT(log.Take(), IsEmpty());
  // One unknown name leaves the whole text untouched, even the known $theme$. The circle of a and
  // b and the self-reference end the same way, with one log line for each of the three calls.
  EXPECT_EQ(model.ReplaceVariableIfValid("$none$ $theme$"), "$none$ $theme$");
  EXPECT_EQ(model.ReplaceVariableIfValid("$a$"), "$a$");
  EXPECT_EQ(model.ReplaceVariableIfValid("$self$"), "$self$");
  EXPECT_THAT(log.Take(), SizeIs(3));
}

}  // namespace
}  // namespace velkor::sequencer
