/*
 * Shows that a card's layer shifts against a horizontal drag within a limit, and that a jiggle of
 * the whole card ends where it began.
 */
#include "lobby/cards/card_parallaxers.h"

#include "engine/scene/scene.h"
#include "tests/support/program_fixture.h"

namespace velkor::lobby {

namespace {

using CardParallaxerTest = ProgramTest;

TEST_F(CardParallaxerTest, LayersSlideAgainstADragUpToALimitAndReturnToRest) {
  skipsAnimations = false;
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  GameObject& card = engine->scene.Create("Card", FindActive("ListView"));
  GameObject& logo = engine->scene.Create("Logo", &card);
  logo.SetLocalPosition({100, 7});
  auto& parallaxer = card.AddComponent<GameCardParallaxer>();
  parallaxer.Initialize(nullptr, &logo, nullptr);
  // The layer moves 20 for a drag of 150 and 40 for 300, in the opposite direction. A drag of 1000
  // still gives 40, and the drag's vertical part of 50 leaves y at 7.
  for (const auto& [drag, x] : {std::pair{0.f, 100.f}, {150, 80}, {-300, 140}, {-1000, 140}}) {
    parallaxer.DoParallax({drag, 50});
    EXPECT_EQ(logo.LocalPosition(), Vector3(x, 7)) << drag;
  }
  parallaxer.DoJiggleParallax(1, 1);
  RunFor(0.35);
  EXPECT_GT(card.LocalPosition().x, 10);
  RunFor(1);
  EXPECT_EQ(card.LocalPosition(), Vector3());
  EXPECT_EQ(logo.LocalPosition(), Vector3(100, 7));
}

}  // namespace

}  // namespace velkor::lobby
