// Documents that leave something out, or misspell an asset: the player plays on without it.

#include "tests/support/edited_documents.h"
#include "tests/support/slot_fixture.h"

namespace velkor {
namespace {

struct LeftOutMembersTest : SlotTest {
  LeftOutMembersTest() {
    bind = [this](TestModule& module) { documents.Bind(module); };
  }
  ~LeftOutMembersTest() override { StopProgram(); }

  EditedDocuments documents{*this};
};

TEST_F(LeftOutMembersTest, TheLobbyOpensAndItsButtonsWork) {
  documents.EditText("Lobby", "Lobby/Logo", "Lobby/Lgo");
  documents.edited["Lobby"].Remove("VisibleGridSize");
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  EXPECT_TRUE(HasLogged("Could not create view 'Logo'"));
  EXPECT_TRUE(Tap("Arrows/Next"));
  EXPECT_TRUE(TapCard("Belfry"));
}

TEST_F(LeftOutMembersTest, ASlotAndItsBonusGamePlayOn) {
  game = "OwlHours";
  documents.EditText(game, R"("Key":"OwlBottom","Value":)", R"("Key":"OwlBottom","NoValue":)");
  documents.EditText("NightMail", R"("BackDistance":50,)", "");
  ASSERT_TRUE(OpenSlot());
  Force({"NightMailTimesFifty"});
  EXPECT_TRUE(Spin(120));
  EXPECT_TRUE(LeaveSlot());
}

/// Its art may be newer than the manifest that this client has.
TEST_F(LeftOutMembersTest, ASlotWithoutItsBundleStaysClosed) {
  documents.EditText(game, "dunmarrow/lanternmoor", "dunmarrow/none");
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  messages.clear();
  ASSERT_TRUE(TapCard(game));
  EXPECT_TRUE(RunUntil([this] { return !messages.empty(); })) << "the player isn't told";
  EXPECT_FALSE(SlotContext());
}

}  // namespace
}  // namespace velkor
