/*
 * Checks easing curves and splines as plain functions, and then the tweens that use them to change
 * objects over time. A tween is put together by chained calls and driven in one of two ways: by
 * hand with Advance, or by the frame loop after Start or a co_await. Most expected values can be
 * worked out from linear easing and the time that has gone by.
 */
#include "engine/animation/tween.h"

#include "base/log/log_capture.h"
#include "engine/animation/spline.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scene/scene.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

constexpr float kNear = 1e-4f;

class TweenTest : public testing::Test {
 protected:
  FrameLoop frames;
  Scene scene{frames};
  GameObject& card = scene.Create("Card");
};

TEST(EaseTest, AllLeadFromStartToEnd) {
  for (Ease ease : EnumValues<Ease>()) {
    EXPECT_EQ(Apply(ease, 0), 0) << EnumName(ease);
    // Punch swings out and comes back, so it ends at 0.
    EXPECT_NEAR(Apply(ease, 1), ease == Ease::Punch ? 0 : 1, 1e-6f) << EnumName(ease);
  }
}

TEST(EaseTest, FollowTheUsualCurves) {
  struct Case {
    Ease ease;
    float at, value;
  };
  // The values can be worked out by hand: QuadOut at 0.5 is 1 - 0.5 * 0.5 = 0.75, CircIn at 0.6 is
  // 1 - sqrt(1 - 0.36) = 0.2, and BounceIn is 1 less BounceOut at the mirrored time, 1 - 0.765625.
  for (auto [ease, at, value] : std::initializer_list<Case>{{Ease::SineInOut, 0.25f, 0.146447f},
                                                            {Ease::QuadOut, 0.5f, 0.75f},
                                                            {Ease::QuintInOut, 0.75f, 0.984375f},
                                                            {Ease::CircIn, 0.6f, 0.2f},
                                                            {Ease::ExpoOut, 0.1f, 0.5f},
                                                            {Ease::ElasticOut, 0.15f, 1.353553f},
                                                            {Ease::BackIn, 0.5f, -0.087698f},
                                                            {Ease::BounceOut, 0.5f, 0.765625f},
                                                            {Ease::BounceIn, 0.5f, 0.234375f}}) {
    EXPECT_NEAR(Apply(ease, at), value, kNear) << EnumName(ease);
  }
  // Configuration knows the numbers, too.
  EXPECT_EQ(ParseEnum<Ease>("33"), Ease::AnimationCurve);
  // A new ease put in between would shift the numbers after it and change what existing
  // configuration means.
  EXPECT_EQ(ParseEnum<Ease>("BackInOutSmallBounce"), static_cast<Ease>(29));
}

TEST(SplineTest, NumberOfNodesDecidesOnTheCurve) {
  Vector3 start(0, 0), end(4, 0);
  // Two nodes make a straight line, three a quadratic Bézier curve, four a cubic one: 2 * 0.25 * 4
  // gives y 2, and 3 * 0.125 * (4 + 4) gives y 3. With more, the curve runs through the inner
  // nodes, and the outer two just shape its ends.
  EXPECT_EQ(Spline({start, end}).At(0.25f), Vector3(1, 0));
  EXPECT_NEAR(Spline({start, {2, 4}, end}).At(0.5f).y, 2, kNear);
  EXPECT_NEAR(Spline({start, {0, 4}, {4, 4}, end}).At(0.5f).y, 3, kNear);
  // Through every node but the first and the last.
  Spline through({start, start, {1, 2}, {2, 0}, {3, 2}, end, end});
  EXPECT_EQ(through.At(0), start);
  EXPECT_EQ(through.At(1), end);
  EXPECT_NEAR(through.At(0.5f).x, 2, kNear);
  EXPECT_NEAR(through.At(0.5f).y, 0, kNear);
}

TEST(SplineTest, PartsMeanLengthNotParameter) {
  Spline path({{0, 0}, {0, 0}, {9, 0}, {10, 0}});  // its parameter runs unevenly
  EXPECT_NEAR(path.Length(), 10, kNear);
  // At parameter 0.5 this curve is at x 4.625, but half of its length is at 5. Parts below 0 and
  // above 1 go on past the ends, to -1 and 12.
  for (float part : {0.2f, 0.5f, 0.9f, -0.1f, 1.2f}) EXPECT_NEAR(path.At(part).x, part * 10, 0.05f);
}

TEST_F(TweenTest, MovesFromTheFrameInWhichItStartedOn) {
  card.SetLocalPosition({10, 0});
  Tween move = Tween(card, 0.2, Ease::Linear).MoveTo({20, 0}).ScaleTo(3).Start();
  frames.Run(0.1);  // time that went by after the start
  EXPECT_NEAR(card.LocalPosition().x, 15, kNear);
  EXPECT_NEAR(card.LocalScale().y, 2, kNear);
  EXPECT_TRUE(move.IsRunning());
  frames.Run(0.1);
  EXPECT_EQ(card.LocalPosition(), Vector3(20, 0));
  EXPECT_EQ(move.Outcome(), TaskOutcome::Finished);
}

// After a delay of 0.1, x moves for 0.1 and y for 0.2. The card is put at x 1 during the delay, so
// the first part leads to 11. At 0.3 the second is half done, at y 5.
TEST_F(TweenTest, ChainsBeginWhereTheLastPartEnded) {
  Tween chain = Tween(card, 0.1, Ease::Linear).Delay(0.1).MoveBy({10, 0}).Then(0.2, Ease::Linear).MoveBy({0, 10});
  chain.Start();
  EXPECT_NEAR(chain.Duration(), 0.4, 1e-9);
  frames.Run(0.05);
  EXPECT_EQ(card.LocalPosition(), Vector3());
  card.SetLocalPosition({1, 0});  // a start value is read when its part begins
  frames.Run(0.25);
  EXPECT_NEAR(card.LocalPosition().x, 11, kNear);
  EXPECT_NEAR(card.LocalPosition().y, 5, kNear);
  chain.Complete();
  EXPECT_EQ(card.LocalPosition(), Vector3(11, 10));
}

// Swapped, it begins at the given value and ends where the card was. Advance(0) already shows the
// beginning, and the result tells whether the tween has ended.
TEST_F(TweenTest, ASwappedOneComesFromTheGivenValue) {
  card.SetLocalPosition({10, 0});
  Tween tween = Tween(card, 1, Ease::Linear).MoveTo({0, 5}).SwapEnds();
  EXPECT_FALSE(tween.Advance(0));
  EXPECT_EQ(card.LocalPosition(), Vector3(0, 5));
  EXPECT_TRUE(tween.Advance(1));
  EXPECT_EQ(card.LocalPosition(), Vector3(10, 0));
}

TEST_F(TweenTest, ASwappedOneEndsWhereOthersHavePutTheObjectMeanwhile) {
  Tween tween = Tween(card, 1, Ease::BackOut).MoveTo({0, 5}).ScaleTo(0).SwapEnds();
  tween.Advance(0.4);
  // Somebody else moves the card in the middle of the tween. The end has to follow, or the last
  // step would throw the card back to where it was at the start.
  card.SetLocalPosition({20, 0});
  card.SetLocalScale({0.5f, 0.5f, 1});
  tween.Advance(0.3);
  tween.Advance(0.3);
  EXPECT_EQ(card.LocalPosition(), Vector3(20, 0));
  EXPECT_EQ(card.LocalScale(), Vector3(0.5f, 0.5f, 1));
}

// From 350 to 20 it is 30 degrees forwards, so halfway is 365, which is 5. RotateBy keeps the full
// 720: an eighth is 90, added to 20.
TEST_F(TweenTest, TurnsTheShorterWayToAnAngleAndAllTheWayByOne) {
  card.SetLocalRotation({0, 0, 350});
  Tween to = Tween(card, 1, Ease::Linear).RotateTo({0, 0, 20});
  to.Advance(0.5);
  EXPECT_NEAR(card.LocalRotation().z, 5, 0.01f);
  to.Complete();
  Tween by = Tween(card, 1, Ease::Linear).RotateBy({0, 0, 720});
  by.Advance(0.125);
  EXPECT_NEAR(card.LocalRotation().z, 110, 0.01f);
}

TEST_F(TweenTest, WorldPlacesIgnoreTheParent) {
  GameObject& parent = scene.Create("Parent");
  parent.SetLocalPosition({100, 0});
  card.SetParent(&parent, false);
  // A duration of 0 reaches the end at the first Advance. World x 5 under a parent at 100 is -95
  // locally. The path is then added to where the card stands: 5 and 10 make 15.
  Tween(card, 0).MoveTo({5, 5}, Space::World).Advance(0);
  EXPECT_NEAR(card.LocalPosition().x, -95, kNear);
  Tween(card, 0).MoveAlong(Spline({{0, 0}, {10, 0}}), Space::World, true).Advance(0);
  EXPECT_NEAR(card.Position().x, 15, kNear);
}

TEST_F(TweenTest, ChangesColoursAndAnyNumber) {
  auto& sprite = card.AddComponent<SpriteRenderer>();
  Tween(card, 1, Ease::Linear).ColorTo(sprite, {1, 0, 0, 0}).Advance(0.5);
  EXPECT_EQ(sprite.GetColor(), Color({1, 0.5f, 0.5f, 0.5f}));
  float speed = 0;
  // Eased by t * t, half the time gives a quarter of the way from 10 to 20. Without an object the
  // tween can't be started, just advanced by hand.
  Tween ramp = Tween(1, [](float t) { return t * t; }).Value(10.0f, 20, [&speed](float now) { speed = now; });
  EXPECT_FALSE(ramp.Advance(0.5));
  EXPECT_NEAR(speed, 12.5f, kNear);
  EXPECT_THROW(ramp.Start(), std::logic_error);
}

// Both tweens get the same frame, but with a time scale of 0 it is worth nothing to the one that
// isn't unscaled.
TEST_F(TweenTest, UnscaledOnesMoveWhileTheGameStandsStill) {
  frames.Clock().SetTimeScale(0);
  GameObject& other = scene.Create("Other");
  Tween(card, 0.1).MoveTo({1, 0}).Start();
  Tween(other, 0.1).MoveTo({1, 0}).Unscaled().Start();
  frames.Run(0.1);
  EXPECT_EQ(card.LocalPosition().x, 0);
  EXPECT_EQ(other.LocalPosition().x, 1);
}

TEST_F(TweenTest, TasksWaitForTheEndHoweverItComes) {
  CoroutineRunner runner(frames.Tasks(), {});
  std::vector<TaskOutcome> outcomes;
  // The tween and the list are parameters because those live in the coroutine's own frame;
  // captures would live in the lambda.
  auto wait = [](Tween tween, std::vector<TaskOutcome>& outcomes) -> Task<> { outcomes.push_back(co_await tween); };
  int done = 0;
  auto count = [&done] { ++done; };
  GameObject& doomed = scene.Create("Doomed");
  runner.Start(wait(Tween(card, 0.1).MoveTo({1, 0}).WhenDone(count), outcomes));
  runner.Start(wait(Tween(doomed, 0.1).MoveTo({1, 0}).WhenDone(count), outcomes));
  runner.Start(wait(Tween(), outcomes));
  // An empty tween ends at once, so the first outcome is there before a frame has run.
  EXPECT_EQ(outcomes.size(), 1);
  frames.Run(0.05);
  doomed.Destroy();
  frames.Run(0.05);
  EXPECT_THAT(outcomes,
              testing::UnorderedElementsAre(TaskOutcome::Finished, TaskOutcome::Finished, TaskOutcome::Stopped));
  // WhenDone is called for the card's tween, but not for the one that stopped with its object.
  EXPECT_EQ(done, 1);
}

// A tween that co_await starts belongs to the waiting task and stops with it. One that was running
// before is merely waited for and goes on.
TEST_F(TweenTest, EndsWithTheTaskThatStartedItByWaiting) {
  CoroutineRunner runner(frames.Tasks(), {});
  auto wait = [](Tween tween) -> Task<> { co_await tween; };
  Tween waited = Tween(card, 1).MoveTo({1, 0});
  Tween started = Tween(card, 1).ScaleTo(2).Start();
  runner.Start(wait(waited));
  runner.Start(wait(started));
  runner.StopAll();
  EXPECT_EQ(waited.Outcome(), TaskOutcome::Stopped);
  EXPECT_TRUE(started.IsRunning());
}

// The exception ends its own tween and leaves one entry in the log; the other, advanced in the
// same frame, still arrives.
TEST_F(TweenTest, OneThatFailsLeavesTheOthersRunning) {
  LogCapture log;
  Tween broken = Tween(card, 1).Value(0.0f, 1, [](float) { throw std::runtime_error("broken"); }).Start();
  Tween(card, 0.1).MoveTo({1, 0}).Start();
  frames.Run(0.1);
  EXPECT_EQ(broken.Outcome(), TaskOutcome::Failed);
  EXPECT_EQ(log.Take().size(), 1);
  EXPECT_EQ(card.LocalPosition().x, 1);
}

TEST_F(TweenTest, MayStopItselfAndStartOthersWhileItRuns) {
  Tween tween(card, 1);
  // Starting 20 tweens from inside a running one makes the set of running tweens grow while it is
  // being gone through. The callback refers to the local tween, which therefore has to live until
  // the frames have run.
  tween.Value(0.0f, 1, [&](float) {
    tween.Stop();
    for (int i = 0; i < 20; ++i) Tween(card, 0.1).MoveTo({1, 0}).Start();
  });
  tween.Start();
  frames.Run(0.1);
  frames.Run(0.1);
  EXPECT_EQ(tween.Outcome(), TaskOutcome::Stopped);
  EXPECT_EQ(card.LocalPosition().x, 1);
}

}  // namespace
}  // namespace velkor
