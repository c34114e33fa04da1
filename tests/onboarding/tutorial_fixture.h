/*
 * Gives tutorial tests a way to replace the tutorial configuration, start events and watch for the
 * shroud and callout they put on screen. SetEvents and Step build the JSON, StartInLobby brings
 * the program up, and Run sends the event through the action router. The Shows helpers then let
 * time pass until the expected state appears. Configuration is edited before the program starts,
 * as RunInAutoPlay does.
 */
#pragma once

#include "engine/draw/sprite_renderer.h"
#include "sequencer/routing/i_action_router.h"
#include "tests/onboarding/onboarding_fixture.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/view_locker_manager.h"

#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::onboarding {

inline constexpr std::string_view kShroud = "TutorialShroud";

struct TutorialTest : OnboardingTest {
  /// Replaces the edition's events. Each is its name and the JSON of its steps.
  void SetEvents(std::initializer_list<std::pair<std::string_view, std::string>> events,
                 std::string_view shroud = "Onboarding/Shroud") {
    std::vector<std::string> entries;
    // Doubled braces come out as single ones. The name "A" gives "A": {"Name": "A",
    // "TutorialEventMappings": [...]}, and the caller separates several steps with commas.
    for (const auto& [name, steps] : events)
      entries.push_back(fmt::format(R"("{0}": {{"Name": "{0}", "TutorialEventMappings": [{1}]}})", name, steps));
    Edit("TutorialMeta", fmt::format(R"({{"TutorialEvents": {{{}}},
      "TutorialPrefabs": {{"TutorialShroud": {{"Bundle": "dunmarrow/onboarding", "Asset": "{}"}}}}}})",
                                     fmt::join(entries, ","), shroud));
  }
  /// Shrouds are told apart by their darkness.
  static std::string Step(std::string_view target, float alpha, std::string_view more = R"("Delay": 0)") {
    // The last argument is spliced in as raw JSON members. It must not be empty, or a trailing
    // comma remains, and passing one drops the default delay of 0.
    return fmt::format(R"({{"TargetId": "{}", "Alpha": {}, "AlphaDuration": 0.3, "Scale": {{"x": 1, "y": 1}}, {}}})",
                       target, alpha, more);
  }
  bool ShowsShroud(float alpha, double seconds = 3) {
    // The alpha must equal the asked value exactly in three checks, which need not be consecutive.
    int seen = 0;  // a fade passes through other values
    return RunUntil(
        [&] {
          const GameObject* circle = FindActive("TutorialShroud/circle");
          return circle && circle->Require<SpriteRenderer>().GetColor().a == alpha && ++seen == 3;
        },
        seconds);
  }
  bool ShowsCallout(std::string_view words) {
    const bool isShown = RunUntil(
        [&] {
          return FindActive("TutorialCallout/Text") && TextOf("TutorialCallout/Text").find(words) != std::string::npos;
        },
        30);
    // The result is already fixed here, so a callout that vanishes during this half second still
    // counts as shown.
    RunFor(0.5);
    return isShown;
  }
  void Start(const sequencer::EventAction& action) { Get<sequencer::IActionRouter>().StartAction(action); }
  void Run(std::string event) {
    Start(sequencer::EventAction(sequencer::EventActionSystem::Tutorial, "StartTutorialEvent", std::move(event)));
  }
  // A failed ASSERT returns from this helper only, and the calling test goes on.
  void StartInLobby(int level = 2) {
    StartAtLevel(level);
    ASSERT_TRUE(ArriveHome());
    RunFor(1);
  }
  /// Asks for a hint while the reels turn.
  void RunInAutoPlay(float shade) {
    SetEvents({{"A", Step("BetPlusButton", shade)}});
    StartInLobby();
    ASSERT_TRUE(OpenSlot());
    // The second outcome serves the spin that auto play makes once the hint is gone.
    Force({"NoWin", "NoWin"});
    ASSERT_TRUE(Tap("TurboButton"));
    ASSERT_TRUE(WaitFor(slots::SpinState::Spinning));
    Run("A");
  }
  bool IsLocked() { return Get<ui::ViewLockerManager>().IsLocked(); }
  ui::ISlotsTutorialManager& Tutorials() { return Get<ui::ISlotsTutorialManager>(); }
};

}  // namespace velkor::onboarding
