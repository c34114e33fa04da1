#include "base/random.h"
#include "engine/scene/scene.h"
#include "framework/context.h"
#include "sequencer/actions/actions.h"
#include "sequencer/params/event_params.h"
#include "sequencer/params/expressions.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_sequencer.h"
#include "sequencer/views/view_lookup.h"

#include <benchmark/benchmark.h>

namespace velkor::sequencer {
namespace {

// Finds no object for any name, which is enough for the SetText handler, as it looks only at the
// text.
struct NoViews final : ViewLookup {
  GameObject* GetViewObjectByName(std::string_view) const override { return nullptr; }
  bool IsTop(const GameObject&) const override { return true; }
};

// Returns a copy of the text unchanged, so configuration variables cost no lookup.
struct NoVariables final : IConfigVariableReplacer {
  std::string ReplaceVariableIfValid(std::string_view text) const override { return std::string(text); }
};

struct TextParams : TargetsParams {
  std::string text;
  float duration = 0;
};
// The base's fields are described first, so "Target" and the like are read along with these two.
void Describe(Fields& f, TextParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("Text", p.text)("Duration", p.duration);
}

class SequencerBench {
 public:
  SequencerBench() {
    // Does nothing but keep the evaluated text from being optimized away.
    actions.AddInstant("SetText", [](const TextParams& p) { benchmark::DoNotOptimize(p.text.data()); });
  }

  // The order of the members matters: later ones are constructed from earlier ones, down to the
  // sequencer, and are destroyed before them.
  FrameLoop frames;
  Context::Pointer context = Context::Create(frames.Tasks());
  NoViews views;
  NoVariables variables;
  PassthroughParamsReplacer replacer{variables};
  RequirementPassChecker checker{replacer};
  EventSequencerActionMap actions;
  ItemActions itemActions{*context, actions, views, replacer, checker, nullptr, Logger::Get("OMBRANT")};
  EventCounter counter;
  EventSequenceSignals signals;
  // A fixed seed, so runs draw the same numbers.
  Random random{1};
  EventSequencer sequencer{context->Runner(), itemActions, counter, signals, random};
};

std::shared_ptr<EventParams> CardParams() {
  auto params = std::make_shared<EventParams>();
  params->target = "Panel/Cards/Card12";
  params->amount = 2500;
  return params;
}

/// An event with ten instant items, whose parameters are evaluated.
void TenItems(benchmark::State& state) {
  SequencerBench bench;
  auto sequence = std::make_shared<EventSequence>();
  sequence->rootItem = "0";
  for (int i = 0; i < 10; ++i) {
    EventSequenceItem& item = sequence->items[std::to_string(i)];
    item.method = "SetText";
    item.methodParams = MethodParams(Json::Parse(R"({"Target": "@Target", "Text": "Win @{Amount}", "Duration": 0})"));
    // Item 0 is the root and lists the other nine as its followers, so one event runs all ten.
    if (i > 0) sequence->items["0"].nextItems.push_back(std::to_string(i));
  }
  for (auto _ : state) bench.sequencer.DoEvent("CardWon", sequence, CardParams());
}
BENCHMARK(TenItems);

void NewBag(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(CardParams());
}
BENCHMARK(NewBag);

/// A frame in which 200 runs wait, and one of them goes on.
void RunsInProgress(benchmark::State& state) {
  SequencerBench bench;
  // The item names itself as its successor, so a run never ends and waits out its delay again and
  // again.
  const auto sequence = std::make_shared<EventSequence>(Read<EventSequence>(Json::Parse(R"({"Root": "a", "Items": [
    {"Id": "a", "DelayMS": 3333, "Method": "SetText", "MethodParams": {"Text": "@Target"}, "NextItems": ["a"]}]})")));
  // One start per frame, and 200 frames of 1/60 second last 3333 ms, the length of the delay. The
  // runs are thus spread evenly over it, and about one falls due in each timed frame.
  for (int i = 0; i < 200; ++i) {
    bench.frames.Run(1.0 / 60);
    bench.sequencer.DoEvent("Idle", sequence, CardParams());
  }
  for (auto _ : state) bench.frames.Run(1.0 / 60);
}
BENCHMARK(RunsInProgress);

struct OneView final : ViewLookup {
  explicit OneView(GameObject& v) : view(v) {}
  GameObject* GetViewObjectByName(std::string_view) const override { return &view; }
  bool IsTop(const GameObject&) const override { return true; }
  GameObject& view;
};

/// A frame in which 200 actions move, scale, turn and fade something.
void MovingActions(benchmark::State& state) {
  SequencerBench bench;
  AddBasicActions(bench.actions);
  Scene scene(bench.frames);
  const OneView views(scene.Create("Card"));
  // The huge duration keeps all actions running throughout the benchmark. The same object serves
  // as target for all 200.
  const ActionParams params(Json::Parse(R"({"Target": "Card", "Duration": 1e9, "Alpha": 0, "PositionProperty":
    {"TargetValue": {"y": 300}}, "ScaleProperty": {"TargetValue": {}}, "RotationProperty": {"TargetValue": {"z": 90}}})"),
                            views);
  // Declared before the task scope, so the actions outlive the coroutines that run in them.
  std::vector<std::unique_ptr<SequenceAction>> actions;
  TaskScope tasks(bench.context->Runner());
  for (int i = 0; i < 200; ++i) {
    tasks.Start(actions.emplace_back(bench.actions.Get("TransformTo", params, *bench.context))->CoExecute());
  }
  for (auto _ : state) bench.frames.Run(1.0 / 60);
  // Even a tiny step leaves y different from 0, so an exact 0 means that the actions never ran.
  if (views.view.LocalPosition().y == 0) state.SkipWithError("Nothing moves.");
}
BENCHMARK(MovingActions);

}  // namespace
}  // namespace velkor::sequencer
