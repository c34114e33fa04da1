/*
 * Drives animators through frames of chosen length and compares the pose, the state and the events
 * with values worked out by hand. Most tests give Animate a small controller in JSON and then call
 * frames.Run, which is what moves time on. The later tests let clips and listeners destroy,
 * deactivate or strip the object that is being animated, and check the messages for faulty
 * controllers.
 */
#include "engine/animation/tween.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/templates/fields.h"
#include "tests/engine/animation_fixture.h"

namespace velkor {
namespace {

using testing::ElementsAre;
constexpr float kNearPose = 1e-4f;

/// Hears the events of animations.
class Listener final : public Component {
 public:
  std::vector<std::string> heard;
  std::function<void()> onStep;

 private:
  void Hear(std::string text) {
    heard.push_back(std::move(text));
    // Comes last because the step may destroy the object that carries this listener.
    if (onStep) onStep();
  }
  friend void Describe(Fields& f, Listener&) { f.Message("Step", &Listener::Hear); }
};

TEST_F(AnimationTest, ClipsMovePlacesAndFields) {
  auto& sprite = head.AddComponent<SpriteRenderer>();
  head.SetLocalPosition({0, 0, -7});
  // The track "." belongs to the animated object itself and "Head" to its child. A key is a time,
  // a value and optionally an easing.
  Animate(R"({ "States": { "Nod": { "Tracks": {
    ".": { "Scale": [[0, 1], [1, 3]], "Rotation": [[0, 0], [1, 90]] },
    "Head": { "Position": [[0, [0, 0]], [1, [10, 20], "QuadIn"]],
              "Sprite.Color": [[0, "#FF0000FF"], [1, "#0000FF00"]],
              "Sprite.Size": [[0, [100, 10]], [1, [200, 10]]],
              "Sprite.SortingOrder": [[0, 0], [1, 10]],
              "Sprite.SortingLayer": [[0, "Symbol"], [0.5, "Dialog"]],
              "Sprite.Enabled": [[0, true], [0.75, false]] } } } } })");
  frames.Run(0);
  EXPECT_EQ(sprite.GetSortingLayer(), SortingLayer::Symbol);
  frames.Run(0.25);
  frames.Run(0.25);
  // At 0.5 of 1 second, scale 1 to 3 gives 2 and 0 to 90 degrees gives 45. QuadIn squares the half
  // to 0.25, so 10 and 20 become 2.5 and 5. The layer has just reached its key at 0.5, while
  // Enabled switches only at 0.75.
  EXPECT_EQ(figure.LocalScale(), Vector3(2, 2, 2));
  EXPECT_NEAR(figure.LocalRotation().z, 45, 0.01f);
  EXPECT_EQ(head.LocalPosition(), Vector3(2.5f, 5, -7)) << "two coordinates leave the depth alone";
  EXPECT_EQ(sprite.GetColor(), Color({0.5f, 0, 0.5f, 0.5f}));
  EXPECT_EQ(sprite.Size(), Vector2(150, 10));
  EXPECT_EQ(sprite.SortingOrder(), 5);
  EXPECT_EQ(sprite.GetSortingLayer(), SortingLayer::Dialog);
  EXPECT_TRUE(sprite.IsEnabled());
  frames.Run(0.3);
  EXPECT_FALSE(sprite.IsEnabled());
}

constexpr std::string_view kDoor = R"({
  "Parameters": { "IsOpen": false, "Wind": 0, "Knock": "Trigger" },
  "States": {
    "Closed": { "Transitions": [ { "To": "Open", "When": { "IsOpen": true, "Wind": "<= 3" }, "Blend": 0.2 } ] },
    "Open": { "Tracks": { "Head": { "Position": [[0, [10, 0]], [0.5, [20, 0]]] } },
              "Transitions": [ { "To": "Swinging" } ] },
    "Swinging": { "Loop": true, "SpeedBy": "Wind", "Length": 1,
                  "Transitions": [ { "To": "Closed", "When": { "IsOpen": false } } ] } },
  "FromAny": [ { "To": "Closed", "When": { "Knock": true } } ] })";

TEST_F(AnimationTest, ParametersAndTimeLeadFromStateToState) {
  Animator& door = Animate(kDoor);
  std::vector<std::string> states;
  Subscription entered = door.StateEntered().AddListener([&](const std::string& name) { states.push_back(name); });
  EXPECT_TRUE(door.IsInState("Closed"));
  door.SetFloat("Wind", 5);
  door.SetBool("IsOpen", true);
  // Must be ignored: a Wind of 1 would meet the condition "<= 3" and open the door, but it stays
  // closed with Wind at 5.
  door.SetBool("Wind", true);  // of another kind
  door.SetInteger("Nothing", 1);
  frames.Run(0.1);
  EXPECT_EQ(door.StateName(), "Closed");
  door.SetInteger("Wind", 2);
  frames.Run(0.1);
  EXPECT_EQ(door.StateName(), "Open");
  frames.Run(0.1);
  // The clip is at 0.1 of 0.5 seconds, hence at 12 and at a normalized time of 0.2. The blend is
  // at 0.1 of 0.2 seconds, so the head is midway between 0 and 12.
  EXPECT_NEAR(head.LocalPosition().x, 6, kNearPose) << "half way from the old place to 12";
  EXPECT_NEAR(door.NormalizedTime(), 0.2f, kNearPose);
  frames.Run(0.2);
  frames.Run(0.2);
  // The transition out of Open has no condition and is taken when the clip's half second is over.
  EXPECT_TRUE(door.IsInState("Base.Swinging"));
  frames.Run(0.25);
  // Wind is 2, so 0.25 seconds count as 0.5 of a length of 1.
  EXPECT_NEAR(door.NormalizedTime(), 0.5f, kNearPose) << "twice as fast";
  door.SetTrigger("Knock");
  frames.Run(0.01);  // and open again: the trigger is used up
  EXPECT_THAT(states, ElementsAre("Open", "Swinging", "Closed", "Open"));
}

TEST_F(AnimationTest, BeginsAnewWhenTheObjectIsActivatedButNotWhenPaused) {
  Animator& door = Animate(kDoor);
  door.SetBool("IsOpen", true);
  frames.Run(0.1);
  door.SetEnabled(false);
  frames.Run(1);
  door.SetEnabled(true);
  // The paused second is twice the length of Open and would have led to Swinging had time gone on.
  EXPECT_EQ(door.StateName(), "Open");
  figure.SetActive(false);
  EXPECT_FALSE(door.IsInitialized());
  figure.SetActive(true);
  frames.Run(0.1);
  // Deactivating has also reset IsOpen to false; otherwise the door would be open after this
  // frame.
  EXPECT_EQ(door.StateName(), "Closed");
  figure.SetActive(false);
  // Set while the object is inactive, this value outlasts the new beginning.
  door.SetBool("IsOpen", true);
  figure.SetActive(true);
  frames.Run(0.1);
  EXPECT_EQ(door.StateName(), "Open");
  door.Play("Base.Swinging");
  EXPECT_EQ(door.StateName(), "Swinging");
  door.Play("Nowhere");
  door.Rebind();
  EXPECT_EQ(door.StateName(), "Closed");
}

TEST_F(AnimationTest, SendsEachEventOnceInEveryRound) {
  auto& listener = figure.AddComponent<Listener>();
  Animator& animator = Animate(R"({ "States": { "Walk": { "Loop": true, "Length": 1, "Events": [
    { "Time": 0, "Message": "Step", "Argument": "Left" }, { "Time": 0.5, "Message": "Step", "Argument": "Right" }
    ] } } })");
  frames.Run(0.1);
  EXPECT_THAT(listener.heard, ElementsAre("Left"));
  for (int i = 0; i < 4; ++i) frames.Run(0.3);
  // The clock is now at 1.3 at most: past Right at 0.5 and Left at 1, but short of the next Right
  // at 1.5.
  EXPECT_THAT(listener.heard, ElementsAre("Left", "Right", "Left"));
  animator.SetSpeed(10);
  listener.heard.clear();
  // At speed 10 this is 2 seconds of the clip, from 1.3 to 3.3, which passes 1.5, 2, 2.5 and 3.
  frames.Run(0.2);  // two rounds
  EXPECT_THAT(listener.heard, ElementsAre("Right", "Left", "Right", "Left"));
  const Ref<GameObject> gone(figure);
  // The first event destroys the object while more events of the same frame are still due.
  listener.onStep = [&gone] { gone->Destroy(); };
  frames.Run(0.2);
  EXPECT_TRUE(gone.IsGone());
}

TEST_F(AnimationTest, TweensHaveTheLastWord) {
  Tween(figure, 1).ScaleTo(5).Start();
  Animate(R"({ "States": { "Grow": { "Loop": true, "Tracks": { ".": { "Scale": [[0, 1], [1, 3]] } } } } })");
  for (int i = 0; i < 4; ++i) frames.Run(0.3);
  // The clip keeps the scale between 1 and 3, so 5 can only come from the tween, although the
  // animator was added after it.
  EXPECT_EQ(figure.LocalScale().x, 5);
}

TEST_F(AnimationTest, AClipMayEndItsOwnObject) {
  Animator& animator = Animate(R"({ "States": { "Go": { "Tracks": {
    ".": { "Active": [[0, true], [0.1, false]] }, "Head": { "Position": [[0, [0, 0]], [1, [1, 0]]] } } } } })");
  // Takes the controller away from within the animator's own signal, and the track of Head still
  // follows the one that deactivates the figure.
  Subscription left = animator.StateLeft().AddListener([&](const std::string&) { animator.SetController({}); });
  frames.Run(0.1);
  frames.Run(0.1);
  EXPECT_FALSE(figure.IsActive());
}

TEST_F(AnimationTest, MistakesAreNamedWithTheirPlace) {
  struct Case {
    std::string_view json, message;
  };
  for (auto [json, message] : std::initializer_list<Case>{
           {R"({})", "there are no States"},
           {R"({ "States": { "A": { "Transitions": [ { "To": "B" } ] } } })",
            "States.A.Transitions: there is no state"},
           {R"({ "States": { "A": { "Tracks": { "Head": { "Sprite.Hat": [[0, 1]] } } } } })",
            "States.A.Tracks.Head.Sprite.Hat: the component has no such field"},
           {R"({ "States": { "A": { "Tracks": { "Head": { "Scale": [[1, 1], [0, 1]] } } } } })", "before"},
           {R"({ "States": { "A": {} }, "FromAny": [ { "To": "A", "When": { "X": 1 } } ] })", "no parameter \"X\""}}) {
    try {
      Read(json);
      // Reached only when the faulty JSON was accepted.
      ADD_FAILURE() << json;
    } catch (const JsonError& error) {
      EXPECT_THAT(error.what(), testing::HasSubstr(message));
    }
  }
}

}  // namespace
}  // namespace velkor
