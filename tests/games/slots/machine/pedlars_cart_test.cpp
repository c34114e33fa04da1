#include "engine/device/device.h"
#include "games/slots/model/latest_slots_spin.h"
#include "player/player_progress_manager.h"
#include "tests/support/slot_fixture.h"

#include <set>

namespace velkor {
namespace {

struct PedlarsCartTest : SlotTest {
  PedlarsCartTest() {
    // A server on this machine counts as reachable without a network.
    configure = [](AppConfig& config) { config.networkEndpoint = "https://example.invalid/"; };
  }
  void LoseNetwork() {
    // Long enough for the next change of screen to refresh the documents.
    const auto usual = std::exchange(frameTime, std::chrono::milliseconds(300));
    RunFor(310);
    frameTime = usual;
    Get<Device>().SetOnline(false);
    server.Misbehave({.trouble = server::Trouble::NoAnswer, .times = 0});
  }
};

TEST_F(PedlarsCartTest, PlaysBothSpinsWithoutANetworkAndPaysInLocalChips) {
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  LoseNetwork();
  ASSERT_TRUE(TapCard("PedlarsCart"));
  ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForInput));
  const Decimal chips = ClientChips();
  Decimal localChips = Get<player::PlayerProgressManager>().LocalCreditsBalance();

  std::set<Decimal> wins;
  for (int spin = 0; spin < 40 && wins.size() < 2; ++spin) {
    ASSERT_TRUE(Spin());
    EXPECT_TRUE(ShowsReply());
    const Decimal win = InSlot<slots::LatestSpinSource>().Get().totalWinnings;
    wins.insert(win);
    localChips += win - 1000;
  }
  EXPECT_THAT(wins, testing::ElementsAre(0, 2000));
  EXPECT_EQ(Get<player::PlayerProgressManager>().LocalCreditsBalance(), localChips);
  RunFor(4);
  std::string shown = TextOf("LocalChipMeter/Text");
  std::erase(shown, ',');
  EXPECT_EQ(shown, fmt::format("{}", localChips));
  EXPECT_EQ(ClientChips(), chips);

  ASSERT_TRUE(Tap("HelpButton"));
  EXPECT_TRUE(Tap("PayTable/NP-closeButton"));
  RunFor(130);  // heartbeats fail meanwhile
  EXPECT_THAT(messages, testing::IsEmpty());
}

TEST_F(PedlarsCartTest, LeavesTheBetOfOtherSlotsAlone) {
  ASSERT_TRUE(OpenSlot());
  ASSERT_TRUE(Tap("BetMaxButton"));
  ASSERT_TRUE(LeaveSlot());
  ASSERT_TRUE(TapCard("PedlarsCart"));
  ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForInput));
  ASSERT_TRUE(LeaveSlot());
  ASSERT_TRUE(OpenSlot());
  EXPECT_EQ(TextOf("BetAmount/Text"), "2,000");
}

TEST_F(PedlarsCartTest, FreeSpinsWaitForTheNetworkAndKeepTheirBet) {
  ASSERT_TRUE(OpenSlot());
  Force({"FreeSpins"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(RunUntil([&] { return FindActive("FreeSpinsBanner"); }));
  Get<Device>().SetOnline(false);
  ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForInput));
  Get<Device>().SetOnline(true);
  ASSERT_TRUE(Tap("BetMinusButton"));
  EXPECT_EQ(TextOf("BetAmount/Text"), "1,000");

  ASSERT_TRUE(Spin(300));
  EXPECT_FALSE(FindActive("FreeSpinsCounter"));
  EXPECT_EQ(ClientChips(), ServerChips());
}

TEST_F(PedlarsCartTest, IsOfferedWhenAnotherSlotLosesTheNetwork) {
  ASSERT_TRUE(OpenSlot());
  dismissesMessages = false;
  LoseNetwork();
  ASSERT_TRUE(Tap("SpinButton"));
  RunFor(1);  // the dialog opens
  ASSERT_TRUE(Tap("NP-cancelButton"));
  ASSERT_TRUE(RunUntil([&] { return FindActive("Wagon"); }));
  ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForInput));
  EXPECT_TRUE(Spin());

  server.Behave();
  Get<Device>().SetOnline(true);
  RunFor(3);
  EXPECT_EQ(ClientChips(), ServerChips()) << "the bet of the cancelled spin comes back";
}

}  // namespace
}  // namespace velkor
