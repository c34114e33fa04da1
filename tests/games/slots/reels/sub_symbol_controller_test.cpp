/*
 * Puts sub-symbols on the reels and checks when their objects appear, where they sit and when they
 * are destroyed. The spin tests build the reels, add sub-symbols and let the next spin bring them
 * in; the tumble test moves one without a spin. Cells are written as {reel, row}. The last test
 * drives a single symbol view by hand.
 */
#include "games/slots/reels/sub_symbol_controller.h"

#include "tests/games/slots/reels/reels_fixture.h"

namespace velkor::slots {
namespace {

using enum SubSymbolAttachmentStrategy;

struct SubSymbolsTest : ReelsTest {
  SubSymbolController& SubSymbols() { return Slot<SubSymbolController>(); }
  void Add(const std::string& id, SubSymbolInfo info) {
    SubSymbols().AddSubSymbol(id, Shared(new Template(contextObject->GetScene().Create("Token"))), info);
  }
  Ref<GameObject> Object(std::string_view id) {
    const SlotSubSymbolState* state = SubSymbols().GetSubSymbol(id);
    return state ? &state->subSymbol->Object() : nullptr;
  }
  // The object is dereferenced at once, so the id must already have one; tests call this only
  // after a spin or a tumble.
  float DistanceFrom(std::string_view id, int reel, int row) {
    return Distance(Object(id)->Position(), Reels().GetGlobalVisibleSymbolPosition(reel, row));
  }
  bool Spin() { return ReelsTest::Spin({"A K Q J A", "A K Q J A", "A K Q J A"}); }
};

TEST_F(SubSymbolsTest, TokensArriveWithTheirReelOrSymbolAndLeaveWithTheNextSpin) {
  Build();
  std::vector<std::string> landed;
  const Subscription listener = SubSymbols().SubSymbolLandedSignal().AddListener([&](const auto& id, auto) {
    landed.push_back(id);
    return TaskHandle();
  });
  Add("marker", {{2, 0}, PreReel});
  Add("token", {{1, 2}, SymbolLand});
  // The second add under the same id is refused with a log entry and changes nothing: below, the
  // token is still found at {1, 2}, not at {0, 0}.
  Add("token", {{0, 0}, SymbolLand});
  EXPECT_THAT(Logged(), testing::HasSubstr("Duplicated Key: token"));
  ASSERT_TRUE(Spin());
  RunFrame();

  // The landing order isn't the order of adding: the token on reel 1 comes before the marker on
  // reel 2, which was added first.
  EXPECT_THAT(landed, testing::ElementsAre("token", "marker"));
  const Ref<GameObject> token = Object("token"), marker = Object("marker");
  ASSERT_TRUE(token && marker);
  EXPECT_TRUE(token->IsActive());
  EXPECT_LT(DistanceFrom("token", 1, 2), 0.1f);
  EXPECT_EQ(SubSymbols().GetSubSymbolCoordinate(*token), (SymbolCoordinate{1, 2}));

  ASSERT_TRUE(Spin());
  EXPECT_TRUE(token.IsGone());
  EXPECT_TRUE(marker.IsGone());
}

TEST_F(SubSymbolsTest, AStickySymbolStaysInPlaceUntilItsSpinsRunOut) {
  Build();
  Add("sticky", {{0, 1}, Sticky, 2});
  ASSERT_TRUE(Spin());
  const Ref<GameObject> first = Object("sticky");
  ASSERT_TRUE(first);
  EXPECT_FALSE(first->IsActive());
  // The object is still inactive after its first spin, so the test shows it and puts it on its
  // cell by hand. The distance check after the next spin then proves that it was left there.
  first->SetActive(true);
  first->SetPosition(Reels().GetGlobalVisibleSymbolPosition(0, 1));

  // An id that was never added must be tolerated. Of the two values for "sticky" the later one
  // counts, and the spin that follows doesn't lower it: it still reads 1.
  SubSymbols().SetSubSymbolSpinsRemaining("neverCreated", 1);
  SubSymbols().SetSubSymbolSpinsRemaining("sticky", 7);
  SubSymbols().SetSubSymbolSpinsRemaining("sticky", 1);
  ASSERT_TRUE(Spin());
  EXPECT_LT(DistanceFrom("sticky", 0, 1), 0.1f);
  EXPECT_EQ(SubSymbols().GetSubSymbol("sticky")->remainingSpins, 1);

  // Unlike the token above, this id may be added again. The next spin destroys the old object and
  // creates a new one, which with 0 spins remaining goes at the spin after that.
  Add("sticky", {{0, 1}, Sticky, 0});
  ASSERT_TRUE(Spin());
  EXPECT_TRUE(first.IsGone());
  EXPECT_TRUE(Object("sticky"));
  ASSERT_TRUE(Spin());
  EXPECT_FALSE(Object("sticky"));
}

TEST_F(SubSymbolsTest, ATumbleMovesASubSymbolOnce) {
  Build();
  Add("token", {{0, 0}, SymbolLand});
  Tumble tumble;
  // The second move starts where the first one ends. Applied one after the other to the same
  // token, they would carry it from row 0 through row 1 to row 2; it has to stop at row 1.
  tumble.tumbleUpdate.symbolTumbleUpdates = {{{0, 0}, {0, 1}, {}}, {{0, 1}, {0, 2}, {}}};
  Reels().UpdateForTumble(tumble);
  EXPECT_EQ(SubSymbols().GetSubSymbol("token")->location, (SymbolCoordinate{0, 1}));
  EXPECT_LT(DistanceFrom("token", 0, 1), 0.1f);
}

TEST_F(SubSymbolsTest, ANakedPositionHoldsOnlyTheSymbolThatItShows) {
  Build();
  GameObject& reel = Reels().GetReel(0).GetGameObject();
  Scene& scene = reel.GetScene();
  GameObject& container = scene.Create("naked", &reel);
  GameObject &fox = scene.Create("Fox", &container), &owl = scene.Create("Owl", &container);
  auto& view = container.AddComponent<NakedSlotSymbolView>();
  view.Init({{"Fox", fox}, {"Owl", owl}});
  view.SetSymbol("Fox", "Fox", false);
  // Scaling the symbol on show reveals whether the swap hands its scale on: the owl must end up
  // with (2, 2, 1) too.
  fox.SetLocalScale({2, 2, 1});
  view.SetSymbol("Owl", "A", true);

  EXPECT_THAT(container.Children(), testing::ElementsAre(&owl));
  // The replaced symbol isn't destroyed but moved out to the container's own parent.
  EXPECT_EQ(fox.Parent(), &reel);
  EXPECT_EQ(owl.LocalScale(), Vector3(2, 2, 1));
  EXPECT_EQ(view.UnmappedSymbolId(), "A");
}

}  // namespace
}  // namespace velkor::slots
