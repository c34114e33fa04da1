#pragma once

#include "devtools/cheats/i_cheat_manager.h"
#include "engine/gui/input_text.h"
#include "engine/input/input.h"
#include "engine/scene/game_object.h"
#include "tests/support/hud_fixture.h"

#include <gmock/gmock.h>

#include <initializer_list>
#include <ranges>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::devtools {

/// The whole client at its home screen, used through its cheat panel.
struct CheatTest : HudTest {
  using Inputs = std::initializer_list<std::pair<std::string_view, std::string_view>>;

  CheatTest() {
    interceptor = [this](const server::HttpRequest& request) {
      requests.push_back(fmt::format("{} {} {}", request.method, request.path, request.body));
      return server.Answer(request);
    };
  }

  bool IsOpen() { return FindActive("CheatPanel"); }

  void OpenTab(std::string_view tab) {
    Get<ICheatManager>().ShowCheatPanel();
    RunFor(0.4);
    ASSERT_TRUE(Tap(fmt::format("CheatPanel/Tabs/{}", tab)));
  }

  /// Fills in the fields and taps the button, then waits for the server.
  void Use(std::string_view tab, std::string_view button, Inputs inputs = {}) {
    ASSERT_NO_FATAL_FAILURE(OpenTab(tab));
    for (const auto& [path, text] : inputs) {
      const GameObject* field = FindActive(fmt::format("CheatPanel/Panels/{}", path));
      ASSERT_TRUE(field) << path;
      field->Require<InputText>().SetText(std::string(text));
    }
    requests.clear();
    ASSERT_TRUE(Tap(fmt::format("CheatPanel/Panels/{}", button)));
    RunFor(0.5);
  }

  void PressKeys(std::initializer_list<Key> keys) {
    Input& input = engine->scene.System<Input>();
    for (Key key : keys) input.PressKey(key);
    for (Key key : keys | std::views::reverse) {
      RunFrame();
      input.ReleaseKey(key);
    }
    RunFrame();
  }

  /// Since the last button, those that contain the text.
  std::vector<std::string> Sent(std::string_view part) {
    std::vector<std::string> found;
    std::ranges::copy_if(requests, std::back_inserter(found), [&](auto& line) { return line.find(part) != line.npos; });
    return found;
  }

  /// All lines since the last call.
  std::string TakeLog() {
    std::string text;
    for (const LogCapture::Line& line : log.Take()) text += line.text + "\n";
    return text;
  }

  std::vector<std::string> requests;
};

}  // namespace velkor::devtools
