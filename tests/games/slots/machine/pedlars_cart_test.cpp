/*
 * Tests the slot that can be played without a network, and how other slots lead to it when the
 * connection fails. LoseNetwork cuts both the device and the server off, and PlayOffline answers
 * the question that follows and plays a few spins. These spins are paid in local chips, apart from
 * the balance that the server keeps. Several tests then bring the network back with Behave and
 * SetOnline and check that the balances agree again.
 */
#include "base/files.h"
#include "config/localizer.h"
#include "engine/device/device.h"
#include "framework/event_manager.h"
#include "games/core/i_bet_model.h"
#include "games/slots/machine/slot_bet_controller.h"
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
    // With times = 0 the trouble has no end of its own and lasts until Behave is called.
    server.Misbehave({.trouble = server::Trouble::NoAnswer, .times = 0});
  }
  /// Answers the question about the missing network, which must be the only one.
  void PlayOffline() {
    // Otherwise the fixture would answer the question itself before the tap.
    dismissesMessages = false;
    RunFor(1);  // the dialog opens
    ASSERT_TRUE(Tap("NP-cancelButton"));
    ASSERT_TRUE(RunUntil([&] { return FindActive("Wagon"); }));
    ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForInput));
    for (int spin = 0; spin < 3; ++spin) ASSERT_TRUE(Spin());
  }
};

TEST_F(PedlarsCartTest, PlaysPreparedSpinsWithoutANetworkAndPaysInLocalChips) {
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  LoseNetwork();
  ASSERT_TRUE(TapCard("PedlarsCart"));
  ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForInput));
  EXPECT_FALSE(FindActive("LoyaltyAccumulator")) << "these spins bring no loyalty points";
  const Decimal chips = ClientChips();
  const auto localChips = [this] { return Get<player::PlayerProgressManager>().LocalCreditsBalance(); };

  std::set<std::vector<std::string>> results;
  bool hadFreeSpins = false;
  for (int spin = 0; spin < 60; ++spin) {
    const Decimal before = localChips();
    ASSERT_TRUE(Spin(120));
    EXPECT_TRUE(ShowsReply());
    results.insert(ShownSymbols());
    const slots::LatestSlotsSpin& last = InSlot<slots::LatestSpinSource>().Get();
    if (last.freeSpinStates.empty()) {
      // Every spin costs 1,000 local chips, so a loss leaves before - 1000 and a win of 1,500
      // leaves before + 500.
      EXPECT_EQ(localChips(), before - 1000 + last.totalWinnings);
    } else {
      hadFreeSpins = true;
      // Spin returns only after the whole round, so no free spin may be left over.
      EXPECT_EQ(last.freeSpinStates[0].numRemainingFreeSpins, 0);
      EXPECT_GT(localChips(), before + 5000);
    }
  }
  // Prepared spins may repeat, but 60 of them have to show at least 35 different results.
  EXPECT_GE(results.size(), 35);
  EXPECT_TRUE(hadFreeSpins);
  RunFor(4);
  std::string shown = TextOf("LocalChipMeter/Text");
  std::erase(shown, ',');
  EXPECT_EQ(shown, fmt::format("{}", localChips()));
  // The server's chips stay as they were, however the local ones changed.
  EXPECT_EQ(ClientChips(), chips);

  ASSERT_TRUE(Tap("HelpButton"));
  EXPECT_TRUE(Tap("PayTable/NP-closeButton"));
  RunFor(130);  // heartbeats fail meanwhile
  EXPECT_THAT(messages, testing::IsEmpty());
}

TEST_F(PedlarsCartTest, LeavesTheBetOfOtherSlotsAlone) {
  ASSERT_TRUE(OpenSlot());
  // Raises the bet to 2,000, which the visit to the other slot must not overwrite.
  ASSERT_TRUE(Tap("BetMaxButton"));
  ASSERT_TRUE(LeaveSlot());
  ASSERT_TRUE(TapCard("PedlarsCart"));
  ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForInput));
  ASSERT_TRUE(LeaveSlot());
  ASSERT_TRUE(OpenSlot());
  EXPECT_EQ(TextOf("BetAmount/Text"), "2,000");
}

TEST_F(PedlarsCartTest, GoesOnWithThePlayersBetAfterFreeSpinsOfAHigherOne) {
  const TemporaryFolder resources;
  const auto read = [](std::string_view name) {
    return Json::Parse(ReadFile(fmt::format("content/resources/Data/PedlarsCartSlots_{}.json", name)).value());
  };
  const auto write = [&](std::string_view name, const Json& json) {
    WriteFile(resources / fmt::format("Data/PedlarsCartSlots_{}.json", name), json.ToText());
  };
  // Two multipliers give two bets to choose from, 500 for 50 and 1,000 for 100.
  write("State", read("State").Set("ValidBetMultipliers", Json::Array({50, 100})));
  // Both files get the same single spin, one with free spins at the bet of 1,000, so it comes up
  // whichever file is used.
  for (const char* name : {"Spin_1", "Spin_2"}) write(name, Json::Array({read("Spin_2")[19]}));
  StartProgram();
  // Has to happen before the slot opens and reads its data, so that the changed copies are found
  // instead of the usual ones.
  engine->resources.AddFolder(resources.Path());
  game = "PedlarsCart";
  ASSERT_TRUE(OpenSlot());
  InSlot<slots::SlotBetController>().Choose(0);
  ASSERT_EQ(InSlot<games::IBetModel>().TotalBet(), 500);
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForFreeSpin));
  // The free spins show the bet they were won with, and the player's own 500 returns after them.
  EXPECT_EQ(InSlot<games::IBetModel>().TotalBet(), 1000);
  ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForInput, 200));
  EXPECT_EQ(InSlot<games::IBetModel>().TotalBet(), 500);
}

TEST_F(PedlarsCartTest, FreeSpinsWaitForTheNetworkAndKeepTheirBet) {
  ASSERT_TRUE(OpenSlot());
  Force({"FreeSpins"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(RunUntil([&] { return FindActive("FreeSpinsBanner"); }));
  Get<Device>().SetOnline(false);
  ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForInput));
  Get<Device>().SetOnline(true);
  // Free spins are still waiting, so the button must not change the bet they were won with.
  ASSERT_TRUE(Tap("BetMinusButton"));
  EXPECT_EQ(TextOf("BetAmount/Text"), "1,000");

  ASSERT_TRUE(Spin(300));
  EXPECT_FALSE(FindActive("FreeSpinsCounter"));
  EXPECT_EQ(ClientChips(), ServerChips());
}

TEST_F(PedlarsCartTest, IsOfferedWhenAnotherSlotLosesTheNetwork) {
  ASSERT_TRUE(OpenSlot());
  LoseNetwork();
  ASSERT_TRUE(Tap("SpinButton"));
  PlayOffline();

  server.Behave();
  Get<Device>().SetOnline(true);
  // Time for the client to fetch the balance from the server again.
  RunFor(3);
  EXPECT_EQ(ClientChips(), ServerChips()) << "the bet of the cancelled spin comes back";
}

TEST_F(PedlarsCartTest, IsNotInterruptedByTheRecoveryOfASpinThatFailedBefore) {
  ASSERT_TRUE(OpenSlot());
  // The server answers with a failure while the device is still online, so a recovery is already
  // under way when the network goes.
  server.Misbehave({.trouble = server::Trouble::Status, .times = 0});
  ASSERT_TRUE(Tap("SpinButton"));
  RunFor(2);
  dismissesMessages = false;
  Get<Device>().SetOnline(false);
  RunFor(4);  // until it is tried again
  PlayOffline();

  server.Behave();
  Get<Device>().SetOnline(true);
  // From here a late message would be dismissed and listed, so the empty list below shows that
  // none came.
  dismissesMessages = true;
  RunFor(30);
  EXPECT_THAT(messages, testing::IsEmpty());
  EXPECT_TRUE(FindActive("Wagon"));
  EXPECT_EQ(ClientChips(), ServerChips());
}

TEST_F(PedlarsCartTest, DoesWithoutTextsThatTheDeviceLacksUntilTheNextScreen) {
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  server.Misbehave({.path = "yendraconfig/Localization_de_default", .trouble = server::Trouble::Status, .times = 0});
  Get<EventManager>().restartAppWithLoadAndStartup.Dispatch([this] {
    // The language changes in the middle of the restart, so the texts loaded after it are the
    // German ones, which the server refuses.
    Get<config::Localizer>().SetCurrentLanguageCode("de");
    return TaskHandle();
  });
  ASSERT_TRUE(ArriveHome());
  LoseNetwork();
  ASSERT_TRUE(TapCard("LanternMoor"));
  PlayOffline();

  const auto title = [this] { return Get<config::Localizer>().GetTranslation("COLLECTIONS/TITLE"); };
  // The English text stands in for the missing German one.
  EXPECT_EQ(title(), "Collections");
  server.Behave();
  Get<Device>().SetOnline(true);
  // The return of the network alone isn't enough: the texts are fetched with the next change of
  // screen.
  ASSERT_TRUE(LeaveSlot());
  EXPECT_EQ(title(), "Sammlungen");
}

TEST_F(PedlarsCartTest, IsNotOfferedDuringARestartWhichOnlyTheNetworkCanEnd) {
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  Get<Device>().SetOnline(false);
  ASSERT_TRUE(TapCard("PedlarsCart"));
  ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForInput));
  Get<EventManager>().restartAppWithStartup.Dispatch();
  RunFor(20);
  EXPECT_THAT(messages, testing::Contains("DIALOG/CONNECTION_MISSING_TITLE"));
  // Each also holds for an empty list, so the line above is needed to show that the message came
  // at all.
  EXPECT_THAT(messages, testing::Each("DIALOG/CONNECTION_MISSING_TITLE"));
  Get<Device>().SetOnline(true);
  EXPECT_TRUE(ArriveHome());
}

}  // namespace
}  // namespace velkor
