// Opening and closing a game in the whole client.

#include "games/core/game_cheat_resolver.h"
#include "games/core/game_reloader.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/i_action_router.h"
#include "tests/support/edited_documents.h"
#include "tests/support/memory_in_use.h"
#include "tests/support/slot_fixture.h"
#include "tests/support/steady_server.h"

namespace velkor::games {
namespace {

using testing::IsEmpty;

using GameContextTest = SlotTest;

TEST_F(GameContextTest, AHundredOpeningsLeaveNothingBehind) {
  frameTime = std::chrono::milliseconds(250);
  KeepServerFromGrowing(*this);
  // The least of ten visits each, as workers may still hold something, and after a hundred that fill malloc's lists.
  size_t before = SIZE_MAX, after = SIZE_MAX;
  // Visits 101 to 110 are compared with 201 to 210, a hundred openings apart. A leak of 500 bytes
  // for each opening adds up to 100 * 500 = 50,000 bytes, which is already too much.
  for (int visit = 1; visit <= 210; ++visit) {
    ASSERT_TRUE(OpenSlot());
    ASSERT_TRUE(LeaveSlot());
    ASSERT_THAT(TakeErrors(), IsEmpty());
    if (visit > 100 && visit <= 110) before = std::min(before, MemoryInUse());
    if (visit > 200) after = std::min(after, MemoryInUse());
  }
  // malloc keeps some freed blocks for each thread, and counts them as used.
  EXPECT_LT(after, before + 50'000);
}

TEST_F(GameContextTest, TheDocumentsCheatsAreOfferedWhileTheGameIsOpen) {
  ASSERT_TRUE(OpenSlot());
  // Kept as a reference to the live list, so that the last check sees it emptied when the game
  // closes.
  const std::vector<ViewSpecificCheat>& offered = Get<ViewSpecificCheats>().All();
  ASSERT_EQ(offered.size(), 1);
  const std::string* call = offered[0].cheats.Find("Big win");
  ASSERT_TRUE(call);
  // The resolver holds the call for the next spin, in the same way as a choice from the menu would
  // leave it there.
  offered[0].resolver->upcomingCheat = *call;
  const Decimal before = ServerChips();
  ASSERT_TRUE(Spin());
  // The bet has been paid by then, so the win must exceed it by more than 9000.
  EXPECT_GT(ServerChips(), before + 9000);

  ASSERT_TRUE(LeaveSlot());
  EXPECT_THAT(offered, IsEmpty());
}

TEST_F(GameContextTest, AnActionThatNamesTheKindOfGameNeedntNameItsModules) {
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  // Starts the game by the action itself, which gives the kind of game and the game's name but no
  // modules.
  Get<sequencer::IActionRouter>().StartAction(
      sequencer::EventAction(sequencer::EventActionSystem::Game, "BasicSlots", "OwlHours"));
  ASSERT_TRUE(RunUntil([this] { return SlotContext() != nullptr; }));
  EXPECT_TRUE(WaitFor(slots::SpinState::WaitingForInput));
  EXPECT_THAT(messages, testing::IsEmpty());
}

TEST_F(GameContextTest, AGameOpensWithoutADecorationThatCannotBeBuilt) {
  EditedDocuments documents{*this};
  bind = [&documents](TestModule& module) { documents.Bind(module); };
  // The misspelt id matches nothing that can be built. The game must open and spin all the same,
  // and the failure must show up among the errors.
  documents.EditText("BoosterInventory", R"("InstantiatableId":"Widget")", R"("InstantiatableId":"Wigdet")");
  ASSERT_TRUE(OpenSlot());
  EXPECT_TRUE(Spin());
  EXPECT_THAT(TakeErrors(), testing::Not(IsEmpty()));
  StopProgram();
}

TEST_F(GameContextTest, TheRestartDialogIsTranslated) {
  ASSERT_TRUE(OpenSlot());
  // The dialog has to stay open, since its texts are read below.
  dismissesMessages = false;
  InSlot<GameReloader>().Reload();
  ASSERT_TRUE(RunUntil([&] { return FindActive("Ok"); }));
  // Both texts must contain the English word, which a bare translation key is not expected to do.
  for (const char* text : {"NP-titleText", "NP-messageText"})
    EXPECT_THAT(TextOf(text), testing::HasSubstr("game")) << text;
}

TEST_F(GameContextTest, AStateRequestThatFailsForGoodEndsInOneMessageAndTheLobby) {
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  // Even status 200 is a failure here, because its body is an empty object and holds no state.
  for (const int status : {200, 404, 418, 503}) {
    SCOPED_TRACE(status);
    messages.clear();
    server.Misbehave({.path = "Velkor/LanternMoor/state",
                      .trouble = server::Trouble::Status,
                      .times = 0,
                      .status = status,
                      .body = Json::Object()});
    Get<sequencer::IActionRouter>().StartAction(sequencer::EventAction(sequencer::EventActionSystem::Game, "", game));
    ASSERT_TRUE(RunUntil([&] { return !messages.empty(); }));
    server.GetWorld().misbehaviours.Clear();
    // Leaves time for a second message to turn up, as the count below must be exactly one.
    RunFor(10);
    ASSERT_TRUE(ArriveHome());
    EXPECT_THAT(messages, testing::SizeIs(1));
    EXPECT_FALSE(FindActive("GameContext"));
  }
  // After four failed attempts the same program must still be able to open the game.
  EXPECT_TRUE(OpenSlot());
}

}  // namespace
}  // namespace velkor::games
