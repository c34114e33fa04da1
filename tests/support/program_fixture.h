#pragma once

#include "tests/support/simulated_program.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor {

/// The whole client and the local server on a virtual clock, for the tests of any module:
///
///   StartProgram();
///   ASSERT_TRUE(ArriveHome());
///   ASSERT_TRUE(Tap("LanternMoor"));
///   ASSERT_TRUE(RunUntil([&] { return FindActive("SpinButton"); }));
///
/// The simulated player reads each message dialog and taps its "Ok", unless `dismissesMessages` is off.
struct ProgramTest : testing::Test, SimulatedProgram {
  /// `content` is the folder from which the server takes its documents and rules.
  explicit ProgramTest(std::filesystem::path content = "content", std::filesystem::path bundles = {})
      : SimulatedProgram({.content = std::move(content), .bundles = std::move(bundles), .seed = 1}) {
    // Enough for bets of 1,000 and some draws, whatever the rules give.
    server.GetWorld().levels.firstCredits = 1'000'000;
    server.GetWorld().levels.firstPremium = 20;
  }
  ~ProgramTest() override;
  /// Every service that the contexts still open bind, or that one of their objects may look up, can be had.
  void TearDown() override;

  void RunFrame();
  void RunFor(double seconds);
  /// False when the condition still doesn't hold after that much virtual time.
  bool RunUntil(const std::function<bool()>& condition, double seconds = 60);
  /// A screen is loaded and nothing locks it.
  bool IsHome();
  bool ArriveHome();
  /// What so many usual bets are for a player of the first level: the server's rules measure prizes in them.
  Decimal InChips(const Json& bets) { return bets.AsDecimal() * server.GetWorld().levels.At(1).bet; }

  /// The first active object of that name; "Settings/Ok" is an "Ok" anywhere below a "Settings". Null if there is none.
  GameObject* FindActive(std::string_view names);
  /// Waits until that object is on the screen and not covered, then taps it through the engine's input. Fails with the
  /// reason after `seconds`.
  testing::AssertionResult Tap(std::string_view names, double seconds = 10);
  /// Pages the grid lobby until that game's card is on the screen, and taps it.
  testing::AssertionResult TapCard(std::string_view gameId);
  void PressBackKey();

  std::chrono::milliseconds frameTime{50};
  bool dismissesMessages = true;
  std::function<void(const std::string& title)> onMessage;
  std::function<void()> onFrame;      // after each
  std::vector<std::string> messages;  // titles that the player has read

 private:
  void TapAt(Vector2 screenPoint);
  void DismissMessage();

  Ref<GameObject> lastMessage_;
};

}  // namespace velkor
