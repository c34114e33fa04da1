#pragma once

#include "engine/input/input.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "tests/support/edited_documents.h"
#include "tests/support/hud_fixture.h"

#include <fmt/format.h>

#include <cstddef>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

/// The whole client and its saga map. A test edits documents first, and then calls `StartAtHome`.
struct SagaMapTest : HudTest {
  SagaMapTest() {
    bind = [this](TestModule& module) { documents.Bind(module); };
  }
  ~SagaMapTest() override { StopProgram(); }
  void SetUp() override {}
  void StartAtHome() { HudTest::SetUp(); }

  static Json ReadDocument(std::string_view id) { return server::ContentDocuments::Read("content").byId.At(id).json; }

  /// Replaces the map with that many copies of its first zone, between the filler zones.
  void UseLongMap(int zoneCount) {
    Json map = ReadDocument("SagaMapClient"), challenges = ReadDocument("SagaChallengesLanternMire");
    Json zones = Json::Array({map["Zones"][0]}), challengeNodes = Json::Object();
    for (int number = 1; number <= zoneCount; ++number) {
      Json zone = map["Zones"][1], nodes = Json::Array();
      for (size_t i = 0; i < zone["Nodes"].Size(); ++i) {
        const std::string id = fmt::format("z{}_n{}", number, i + 1);
        nodes.Append(Json::Object({{"NodeId", id}, {"OverridePreset", true}, {"Offset", zone["Nodes"][i]["Offset"]}}));
        challengeNodes.Set(id, challenges["Nodes"]["z1_n1"]);
      }
      zone.Set("ZoneId", fmt::format("z{}", number)).Set("Nodes", nodes);
      zones.Append(zone.Set("FirstNodeId", nodes[0]["NodeId"]).Set("LastNodeId", nodes[nodes.Size() - 1]["NodeId"]));
    }
    zones.Append(Json(map["Zones"][map["Zones"].Size() - 1]).Set("ZoneId", "top"));
    documents.edited["SagaMapClient"] = map.Set("Zones", zones).Set("TopDummyZoneId", "top");
    documents.edited["SagaChallengesLanternMire"] = challenges.Set("Nodes", challengeNodes);
  }

  sequencer::EventAction Preset(sequencer::EventActionPreset preset) {
    return Get<sequencer::PresetEventActionLoader>().GetActionFromPreset(preset);
  }
  /// Waits until the pages near the screen are complete.
  bool OpenMap(const sequencer::EventAction& action) {
    Get<sequencer::IActionRouter>().StartAction(action);
    const bool isOpen = RunUntil([this] { return FindActive("SagaMapFrame") && IsHome(); }, 20);
    RunFor(1);
    return isOpen;
  }
  bool OpenMap() { return OpenMap(Preset(sequencer::EventActionPreset::SagaMap)); }

  /// The zones whose pages have an element, from the top down.
  std::vector<std::string> LivePages() {
    std::vector<std::string> zones;
    for (const GameObject* page : FindActive("SagaMapFrame/Content")->Children()) {
      if (page->Find("Context")) zones.push_back(page->Name());
    }
    return zones;
  }

  /// Drags the map down by half the screen and lets go. `frame` runs a frame.
  void SwipeUpTheMap(const std::function<void()>& frame) {
    auto& input = engine->scene.System<Input>();
    input.PressFinger(0, {400, 800});
    for (int y = 740; y >= 260; y -= 60) {
      frame();
      input.MoveFinger(0, {400, static_cast<float>(y)});
    }
    frame();
    input.LiftFinger(0);
  }

  EditedDocuments documents{*this};
};

}  // namespace velkor
