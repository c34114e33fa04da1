/*
 * Forces a machine's outcomes one after another and checks that client and server agree after
 * each. Machines finds the machines by their rule files, and each is tested once with skipping and
 * once without. The test opens the slot, takes the names from OutcomesOf and lets Play carry each
 * spin to WaitingForInput. All outcomes of one test share a running program, so each starts from
 * what the last one left.
 */
#include "games/slots/model/latest_slots_spin.h"
#include "tests/support/slot_fixture.h"
#include "tests/support/test_content.h"
#include "ui/sound/sound_manager.h"

#include <set>

namespace velkor::slots {
namespace {

// The set merges both folders: a name found in each gives one entry, and the order is sorted.
std::vector<std::string> Machines() {
  std::set<std::string> ids;
  for (const char* content : {"content", "tests/content"})
    for (const std::filesystem::path& file : FindSlotRules(content)) ids.insert(file.stem().string());
  return {ids.begin(), ids.end()};
}

/// The machine's own outcomes, and the shared ones that it can give. Faulty replies end in a restart, and have their
/// own tests.
std::vector<std::string> OutcomesOf(const std::string& machine, const server::World& world) {
  const Json rules = world.ReadRules("Slots/" + machine), shared = world.ReadRules("SlotOutcomes");
  std::vector<std::string> names;
  for (const auto& [name, outcome] : shared.Members()) {
    // Shared names that the machine defines itself are left to the next loop, or they would be
    // played twice.
    const bool needsTumbles = !outcome["Where"]["Tumbles"].IsMissing() && rules["Mechanisms"]["Tumble"].IsMissing();
    if (outcome["Fault"].IsMissing() && !needsTumbles && rules["Outcomes"][name].IsMissing()) names.emplace_back(name);
  }
  for (const auto& [name, outcome] : rules["Outcomes"].Members()) names.emplace_back(name);
  for (const auto& [id, bonusGame] : rules["Mechanisms"]["BonusGames"].Members()) names.emplace_back(id);
  return names;
}

struct EveryMachineTest : private TestContent, SlotTest, testing::WithParamInterface<std::tuple<std::string, bool>> {
  EveryMachineTest() : SlotTest(Folder()) {}

  /// Plays one paid spin and all that it leads to.
  testing::AssertionResult Play(bool skips) {
    if (testing::AssertionResult tapped = Tap("SpinButton"); !tapped) return tapped;
    if (testing::AssertionResult started = WaitFor(SpinState::Spinning, 1); !started) return started;
    const bool ends = RunUntil(
        [&] {
          if (IsIn(SpinState::WaitingForInput)) return true;
          TouchBonusGame();
          // The signal is reached through the slot's context, so it is sent only while there is
          // one.
          if (skips && SlotContext()) InSlot<BasicSlotsSignals>().inputSpinSignal.Dispatch();
          return false;
        },
        600);
    return testing::AssertionResult(ends) << "The spin doesn't end.";
  }
};

TEST_P(EveryMachineTest, EveryForcedOutcomeEndsOnTheReplyWithTheServersBalance) {
  const auto& [machine, skips] = GetParam();
  game = machine;
  frameTime = std::chrono::milliseconds(200);
  ASSERT_TRUE(OpenSlot());
  const std::string music = Get<ui::SoundManager>().Music().Clip()->Name();
  for (const std::string& outcome : OutcomesOf(machine, server.GetWorld())) {
    SCOPED_TRACE(outcome);
    const auto before = InSlot<LatestSpinSource>().Share();
    Force({outcome});
    ASSERT_TRUE(Play(skips));
    // Without this, a spin that never replaced the last reply could pass the checks below on old
    // data.
    EXPECT_NE(InSlot<LatestSpinSource>().Share(), before);
    EXPECT_TRUE(ShowsReply());
    EXPECT_EQ(ClientChips(), ServerChips());
    EXPECT_EQ(Get<ui::SoundManager>().Music().Clip()->Name(), music);  // not a bonus game's
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
  }
}

INSTANTIATE_TEST_SUITE_P(Content, EveryMachineTest, testing::Combine(testing::ValuesIn(Machines()), testing::Bool()),
                         [](const auto& row) {
                           return std::get<0>(row.param) + (std::get<1>(row.param) ? "Skipped" : "PlayedOut");
                         });

}  // namespace
}  // namespace velkor::slots
