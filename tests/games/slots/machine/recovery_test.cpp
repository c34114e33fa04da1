// Whatever becomes of a request, its reply or the client: a bet is charged at most once, and the player can play on.

#include "games/core/game_reloader.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/free_spins_model.h"
#include "server/slots/slot_machine.h"
#include "server/slots/slot_replies.h"
#include "tests/support/slot_fixture.h"

namespace velkor::slots {
namespace {

using server::Misbehaviour;
using server::Trouble;
using testing::AssertionResult;
using testing::IsEmpty;

constexpr int kBet = 1000;
constexpr const char* kSpinPath = "Velkor/LanternMoor/spin";
constexpr const char* kStatePath = "Velkor/LanternMoor/state";

struct SlotRecoveryTest : SlotTest {
  /// Waits until the player can act again, and opens the slot if that is in the lobby.
  AssertionResult ReturnToSlot() {
    int calmFrames = 0;
    // Calm means 21 frames in a row in which the player can act and no "Ok" is active. A single
    // other frame sets the count back to 0, so a short pause between two dialogs doesn't pass for
    // the end of the trouble.
    const auto isCalm = [&] {
      const bool canAct = SlotContext() ? IsIn(SpinState::WaitingForInput) : IsHome();
      calmFrames = canAct && !FindActive("Ok") ? calmFrames + 1 : 0;
      return calmFrames > 20;
    };
    if (!RunUntil(isCalm, 600)) return testing::AssertionFailure() << "The player is stuck.";
    // The trouble may have led back to the lobby, so a caller that gets a success here is in the
    // slot either way and can read its models.
    return SlotContext() ? testing::AssertionSuccess() : OpenSlot();
  }

  /// What the server replies to the last spin; missing before the first.
  Json LastRound() {
    // Reads the saved machine straight from the account instead of asking over the network, so the
    // result is there even while the client still waits for its reply.
    const Json* saved = ServerAccount().areas.Find("SlotMachines/" + game);
    if (!saved) return {};
    server::World& world = server.GetWorld();
    const auto rules = server::SlotRules::Parse(world.ReadRules("Slots/" + game));
    server::SlotMachine machine(rules, world.random);
    machine.Load((*saved)["Machine"]);
    return RoundReply(machine);
  }
  // Reads the visible symbols out of the padded reels. Rows are counted from the first visible
  // one, so with a padding of 1 row 0 is found at index 1. The number there is an index into the
  // round's symbol mapping. LastRound() must not be empty.
  std::vector<std::string> ServerSymbols() {
    const Json round = LastRound();
    std::vector<std::string> symbols;
    for (const auto [reel, row] : InSlot<BasicSlotsModel>().GetAllSymbolCoordinates()) {
      const int index = round["Reels"][reel][row + round["PaddingLengths"][reel].AsInt()].AsInt();
      symbols.emplace_back(round["SymbolsMapping"][index].AsText());
    }
    return symbols;
  }

  // Plays one more spin and compares client and server. A failed ASSERT leaves this helper but not
  // the test that calls it.
  void ExpectToPlayOn() {
    Force({"NoWin"});
    ASSERT_TRUE(Tap("SpinButton"));
    ASSERT_TRUE(WaitFor(SpinState::Spinning, 1));
    ASSERT_TRUE(ReturnToSlot());
    EXPECT_EQ(ShownSymbols(), ServerSymbols());
    EXPECT_EQ(ClientChips(), ServerChips());
  }
};

// One row of the table below. Without a message the spin has to end with no dialog at all.
struct TroubledSpin {
  const char* name;
  Misbehaviour misbehaviour;
  int bets;                       // that the server charges
  const char* message = nullptr;  // the only one that the player reads
};
// GoogleTest finds this overload by its parameter type and prints the case by its name instead of
// its bytes.
void PrintTo(const TroubledSpin& spin, std::ostream* stream) { *stream << spin.name; }

struct TroubledSpinTest : SlotRecoveryTest, testing::WithParamInterface<TroubledSpin> {};

TEST_P(TroubledSpinTest, TheBetIsChargedAtMostOnceAndThePlayerPlaysOn) {
  // The parameter is copied, because the path is filled in below and GetParam() returns a
  // constant.
  auto [name, misbehaviour, bets, message] = GetParam();
  ASSERT_TRUE(OpenSlot());
  const Decimal before = ServerChips();
  // Without a win the balance moves by the bet alone, so the balance check below counts how often
  // the bet was charged.
  Force({"NoWin", "NoWin"});
  misbehaviour.path = kSpinPath;
  server.Misbehave(misbehaviour);
  // The server recovers as soon as a dialog appears. Otherwise trouble that doesn't run out would
  // also meet whatever the client sends after the dialog.
  onMessage = [this](const std::string&) { server.GetWorld().misbehaviours.Clear(); };

  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(ReturnToSlot());
  EXPECT_EQ(messages, message ? std::vector<std::string>{message} : std::vector<std::string>());
  // With one charged bet the account is 1000 lower, with none it is unchanged.
  EXPECT_EQ(ServerChips(), before - bets * kBet);
  EXPECT_EQ(ClientChips(), ServerChips());
  // A spin that wasn't charged adds no round to the server, so there may be nothing to compare the
  // reels with.
  if (bets > 0) EXPECT_EQ(ShownSymbols(), ServerSymbols());
  ExpectToPlayOn();
}

Misbehaviour Status(int status, int times = 1, Json body = Json::Object()) {
  return {.trouble = Trouble::Status, .times = times, .status = status, .body = std::move(body)};
}

constexpr const char* kTimeout = "DIALOG/CONNECTION_TIMEOUT_TITLE";
constexpr const char* kConnectionError = "DIALOG/CONNECTION_ERROR_TITLE";

// The same trouble differs by how long it lasts and what it says: a single 500 is overcome unseen
// with one charge, a lasting one ends in a dialog with none. A single 503 already ends in the
// dialog. A plain 401 is overcome, while one that names another device is not.
INSTANTIATE_TEST_SUITE_P(
    All, TroubledSpinTest,
    testing::Values(TroubledSpin{"Slow", {.trouble = Trouble::Delay, .seconds = 4}, 1},
                    TroubledSpin{"NoAnswer", {.trouble = Trouble::NoAnswer}, 1, kTimeout},
                    TroubledSpin{"Stalled", {.trouble = Trouble::Stall}, 1, kTimeout},
                    TroubledSpin{"HalfOfTheJson", {.trouble = Trouble::BrokenJson}, 1, kTimeout},
                    TroubledSpin{"AWebPage", {.trouble = Trouble::Html}, 1, kTimeout},
                    TroubledSpin{"SessionExpired", Status(401), 1}, TroubledSpin{"ServerErrorOnce", Status(500), 1},
                    TroubledSpin{"ServerErrorForGood", Status(500, 0), 0, kConnectionError},
                    TroubledSpin{"Unavailable", Status(503), 0, kConnectionError},
                    TroubledSpin{"Maintenance", Status(418), 0, "DIALOG/SERVER_MAINTENANCE_TITLE"},
                    TroubledSpin{"OtherDevice", Status(401, 1, Json::Object({{"SessionAcquiredElsewhere", true}})), 0,
                                 "DIALOG/MULTIPLE_DEVICE_TITLE"},
                    TroubledSpin{"EmptyReply", Status(200), 1, kTimeout}),
    [](const auto& info) { return info.param.name; });

// Each seed first spoils the reply to a spin and then the state that a reload asks for. Inside the
// loop it is enough that the player gets back to the slot; whether client and server agree is
// checked by the clean spin at the end.
TEST_F(SlotRecoveryTest, NoCorruptReplyLeavesThePlayerStuck) {
  ASSERT_TRUE(OpenSlot());
  for (uint32_t seed = 0; seed < 8; ++seed) {
    SCOPED_TRACE(seed);
    Force({"MediumWin"});
    server.Misbehave({.path = kSpinPath, .trouble = Trouble::WrongJson, .seed = seed});
    ASSERT_TRUE(Tap("SpinButton"));
    ASSERT_TRUE(ReturnToSlot());

    server.Misbehave({.path = kStatePath, .trouble = Trouble::WrongJson, .seed = seed});
    InSlot<games::GameReloader>().Reload();
    ASSERT_TRUE(ReturnToSlot());
  }
  ExpectToPlayOn();
}

TEST_F(SlotRecoveryTest, AClientKilledAtAnyStageOfASpinFindsItsResult) {
  ASSERT_TRUE(OpenSlot());
  // The first stage has to stay first: LastRound() is filled from the first round on, so later it
  // would be true before the new spin is answered.
  const std::pair<const char*, std::function<bool()>> kStages[] = {
      {"the reply is on its way", [&] { return bool(LastRound()); }},
      {"the reels are stopping", [&] { return InSlot<BasicSlotsModel>().numSpinsThisSession > 0; }},
      {"the win is celebrated", [&] { return IsIn(SpinState::WinCelebration); }},
      {"the balance rolls up", [&] { return IsIn(SpinState::WaitingForInput); }},
  };
  // The delay leaves time in which the server has saved the round and the client has no reply yet,
  // which is the first stage.
  server.Misbehave({.path = kSpinPath, .trouble = Trouble::Delay, .seconds = 2});
  bool isReplyLost = false;
  for (const auto& [stage, isReached] : kStages) {
    SCOPED_TRACE(stage);
    const Decimal before = ServerChips();
    Force({"BigWin"});
    ASSERT_TRUE(Tap("SpinButton"));
    ASSERT_TRUE(WaitFor(SpinState::Spinning, 1));
    ASSERT_TRUE(RunUntil(isReached));
    const Decimal paid = ServerChips();
    // The exchange returns whether the previous stage lost its reply and notes it for this one.
    // The first stage expects a payment and sets the flag. The second gets the lost round again,
    // so the balance stays, and clears the flag. The third and fourth are paid as usual.
    ASSERT_EQ(paid > before, !std::exchange(isReplyLost, stage == kStages[0].first))
        << "the next tap gets a lost reply";

    StartProgram();
    ASSERT_TRUE(OpenSlot());
    EXPECT_EQ(ShownSymbols(), ServerSymbols());
    EXPECT_EQ(ServerChips(), paid);
    EXPECT_EQ(ClientChips(), paid);
  }
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(SlotRecoveryTest, FreeSpinsSurviveAKillAtTheirStartInTheMiddleAndInTheLastOne) {
  ASSERT_TRUE(OpenSlot());
  const Decimal before = ServerChips();
  // One trigger and ten free spins without a win, so the balance after the trigger must hold to
  // the end of the set.
  Force({"FreeSpins", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin", "NoWin"});
  const auto spinsLeft = [&] { return LastRound()["FreeSpinStates"][0]["NumRemainingFreeSpins"].AsInt(0); };
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(RunUntil([&] { return spinsLeft() == 10; }));
  const Decimal afterTrigger = ServerChips();
  // The bet of 1000 is taken and 2000 are paid, so the account ends 1000 above its start.
  EXPECT_EQ(afterTrigger, before - kBet + 2 * kBet) << "three scatters pay twice the bet";

  // The counts must fall, because the same set runs on through all four restarts.
  for (const int left : {10, 6, 1, 0}) {
    SCOPED_TRACE(left);
    ASSERT_TRUE(RunUntil([&] { return spinsLeft() == left; }, 120));
    StartProgram();
    ASSERT_TRUE(EnterSlot());
    EXPECT_EQ(InSlot<FreeSpinsModel>().CurrentState().freeSpinsRemaining, left);
    EXPECT_EQ(ShownSymbols(), ServerSymbols());
  }
  ASSERT_TRUE(WaitFor(SpinState::WaitingForInput));
  EXPECT_EQ(ServerChips(), afterTrigger);
  EXPECT_EQ(ClientChips(), afterTrigger);
  ExpectToPlayOn();
  // The spin after the set costs a bet again, so the slot is back to paid spins.
  EXPECT_EQ(ServerChips(), afterTrigger - kBet);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(SlotRecoveryTest, AnEmptyObjectIsNoReplyToAFreeSpin) {
  ASSERT_TRUE(OpenSlot());
  Force({"FreeSpins", "SmallWin"});
  ASSERT_TRUE(Tap("SpinButton"));
  // Once the round is saved the trigger has been answered, so the trouble set next meets the free
  // spin and not the paid one.
  ASSERT_TRUE(RunUntil([this] { return bool(LastRound()); }));
  server.Misbehave({.path = kSpinPath, .trouble = Trouble::Status, .status = 200});
  ASSERT_TRUE(ReturnToSlot());
  EXPECT_THAT(messages, testing::ElementsAre(kTimeout));
  EXPECT_EQ(ClientChips(), ServerChips());
  ExpectToPlayOn();
}

}  // namespace
}  // namespace velkor::slots
