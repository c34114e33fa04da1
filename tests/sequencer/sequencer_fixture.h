#pragma once

#include "base/log/log_capture.h"
#include "base/random.h"
#include "engine/scene/scene.h"
#include "framework/context.h"
#include "sequencer/params/event_params.h"
#include "sequencer/params/expressions.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_sequencer.h"
#include "sequencer/views/view_lookup.h"

#include <gmock/gmock.h>

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::sequencer {

/// Names objects of a scene from their roots.
class SceneLookup final : public ViewLookup {
 public:
  explicit SceneLookup(Scene& scene) : scene_(scene) {}

 private:
  // Compares the names of root objects only, so a child isn't found by its bare name here.
  GameObject* GetViewObjectByName(std::string_view name) const override {
    for (GameObject* root : scene_.Roots()) {
      if (root->Name() == name) return root;
    }
    return nullptr;
  }
  bool IsTop(const GameObject& object) const override { return !object.Parent(); }
  Scene& scene_;
};

/// Variables by name, as an element's model has them.
struct TestVariables final : IConfigVariableReplacer {
  // Replaces the first occurrence of each name, one variable after the other, on the text as
  // changed so far. With a = "b" followed by b = "c", the text "a" becomes "c".
  std::string ReplaceVariableIfValid(std::string_view text) const override {
    std::string result(text);
    for (const auto& [name, value] : values) {
      if (const size_t place = result.find(name); place != result.npos) result.replace(place, name.size(), value);
    }
    return result;
  }
  OrderedMap<std::string, std::string> values;
};

/// Plays sequences whose actions note what they do.
class SequencerTest : public testing::Test {
 protected:
  SequencerTest();

  static std::shared_ptr<const EventSequence> Sequence(std::string_view json) {
    return std::make_shared<EventSequence>(Read<EventSequence>(Json::Parse(json)));
  }
  static std::shared_ptr<EventParams> Params() { return std::make_shared<EventParams>(); }
  void Note(std::string text) { notes.push_back(std::move(text)); }
  // Leaves the list empty, so the next call returns only what was noted since.
  std::vector<std::string> TakeNotes() { return std::exchange(notes, {}); }

  LogCapture log;
  // The order of the members matters: each one is built from those above it, and the sequencer, as
  // the last, is destroyed before everything it refers to.
  FrameLoop frames;
  Scene scene{frames};
  Context::Pointer context = Context::Create(frames.Tasks());
  SceneLookup views{scene};
  TestVariables variables;
  PassthroughParamsReplacer replacer{variables};
  RequirementPassChecker checker{replacer};
  EventSequencerActionMap actions;
  ItemActions itemActions{*context, actions, views, replacer, checker, nullptr, Logger::Get("OMBRANT")};
  EventCounter counter;
  EventSequenceSignals signals;
  // A fixed seed makes random choices the same in every run.
  Random random{1};
  std::vector<std::string> notes;
  EventSequencer sequencer{context->Runner(), itemActions, counter, signals, random};
};

}  // namespace velkor::sequencer
