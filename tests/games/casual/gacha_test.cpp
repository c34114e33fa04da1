#include "meta/draws/basic_gacha_api_controller.h"
#include "tests/games/casual/premium_game_fixture.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::casual {
namespace {

using testing::ElementsAre;
using testing::EndsWith;

struct GachaTest : PremiumGameTest {
  void SetUp() override { ASSERT_TRUE(Open("Gacha", "DrawOne")); }

  void Click(std::string_view button) { FindActive(button)->Require<ui::BaseButton>().Click(); }
  /// Confirms every dialog on the way.
  bool FinishDraw() {
    return RunUntil([&] { return static_cast<void>(Tap("Ok", 0.1)), !IsLocked(); });
  }
};

TEST_F(GachaTest, ADrawIsPaidOnceAtTheMachineOfItsButton) {
  ASSERT_TRUE(Tap("NPRightButton"));
  Click("MoorMachine/DrawOne");
  Click("WaresMachine/DrawMany");
  ASSERT_TRUE(FinishDraw());
  EXPECT_THAT(plays, ElementsAre(EndsWith("gacha/MoorMachine/draw")));
  EXPECT_EQ(ClientGems(), 8);

  ASSERT_TRUE(Tap("NPRightButton"));
  RunFor(1);
  ASSERT_TRUE(Tap("WaresMachine/DrawMany"));
  ASSERT_TRUE(FinishDraw());
  EXPECT_THAT(plays.back(), EndsWith("gacha/WaresMachine/draw"));
  EXPECT_EQ(ClientGems(), 3);
  EXPECT_EQ(ServerGems(), 3);
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

TEST_F(GachaTest, TheLastCollectibleOpensTheBook) {
  auto& cheat = Get<meta::GachaCheatData>().cheat.emplace();
  for (const char* id : {"Fox", "Owl", "Bell", "Lantern", "Toadstool", "Dice"})
    cheat.cheatedAwards.push_back({"Collectible", id});
  ASSERT_TRUE(Tap("MoorMachine/DrawOne"));
  ASSERT_TRUE(RunUntil([&] { return FindActive("BoosterAward/Stamp") || (static_cast<void>(Tap("Ok", 0.1)), false); }));
  EXPECT_TRUE(FinishDraw());
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

TEST_F(GachaTest, AReplyWithoutAnAwardLeavesNothingLocked) {
  onPlayed = [](server::HttpReply& reply) {
    reply.body = Json::Object({{"Common", Json::Parse(reply.body)["Common"]}}).ToText();
  };
  ASSERT_TRUE(Tap("MoorMachine/DrawOne"));
  EXPECT_TRUE(IsLocked());
  EXPECT_TRUE(FinishDraw());
  EXPECT_EQ(ClientGems(), ServerGems());
}

TEST_F(GachaTest, ARefusedDrawCostsNothing) {
  refusesPlays = true;
  ASSERT_TRUE(Tap("MoorMachine/DrawOne"));
  EXPECT_TRUE(RunUntil([&] { return !plays.empty() && IsHome() && ClientGems() == 10; }));
  TakeErrors();
}

}  // namespace
}  // namespace velkor::casual
