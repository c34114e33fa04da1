/*
 * Checks behaviours that objects get from JSON, such as animator hooks, sprite sizing, pulses and
 * timers. Each test builds a small scene with Make, lets simulated time pass with Run, and
 * compares the state that results. Callbacks leave notes, and TakeNotes hands them over in order,
 * so a test can check how often and in which order they came. Expected numbers follow from the
 * sizes, scales and durations in the scene.
 */
#include "base/files.h"
#include "engine/animation/animator.h"
#include "engine/animation/particle_system.h"
#include "engine/device/device.h"
#include "engine/input/box_collider.h"
#include "engine/text/text.h"
#include "framework/prefs/player_prefs.h"
#include "tests/ui/widget_fixture.h"
#include "ui/dynamic_sprite_manager.h"
#include "ui/effects/motion/tween_effects.h"
#include "ui/sound/sound_manager.h"
#include "ui/sound/vibration_manager.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/simple_timer.h"

namespace velkor::ui {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using BehavioursTest = WidgetFixture;

TEST_F(BehavioursTest, AnAnimatorStatePlaysItsLoopAndSpawnsItsEffect) {
  // Written before the object is made, since the Animator names the file as its animation.
  WriteFile(folder / "Door.animation", R"({"Parameters": {"Open": false}, "States": {
      "Closed": {"Transitions": [{"To": "Open", "When": {"Open": true}}]},
      "Open": {"Transitions": [{"To": "Closed", "When": {"Open": false}}]}}})");
  // AnimatorSetBool sets Open, which takes the state machine from Closed to Open; entering that
  // state starts the loop and spawns the effect.
  GameObject& door = Make(R"({"Components": {"Animator": {"Animation": "Door"},
      "AnimatorSetBool": {"Target": ".", "Name": "Open", "Value": true},
      "StateMachineAudio": {"States": {"Open": {"LoopAudio": "audio/SFX_card_down", "LoopAudioDelay": 0}}},
      "StateMachineEffect": {"States": {"Open": {"EnterEffect": "Widgets/Checkbox"}}}}})");
  Run(0.1);
  EXPECT_TRUE(door.Find("Checkbox"));
  EXPECT_TRUE(Get<SoundManager>().IsLoopingSoundEffectAlreadyPlaying("SFX_card_down"));
  // The loop has no end of its own, so it must stop with its object.
  door.Destroy();
  EXPECT_FALSE(Get<SoundManager>().IsLoopingSoundEffectAlreadyPlaying("SFX_card_down"));
}

TEST_F(BehavioursTest, SpritesFollowTheSizeOfATextAndOfEachOther) {
  const GameObject& plate = Make(R"({"Children": [
      {"Name": "Label", "Components": {"Text": {"Font": "Sentences"}}},
      {"Name": "Auto", "Components": {"Sprite": {"Sprite": "Common/Plate", "Size": [200, 80]}, "SpriteAutoSize": {
        "Text": "Label", "Anchor": "MiddleLeft", "MinWidth": 200, "MaxWidth": 300, "EnableHeightAdjustment": false}}},
      {"Name": "Follower", "Components": {"Sprite": {"Sprite": "Common/Plate", "Mode": "Sliced", "Size": [50, 50]},
        "AutoResizeSprite": {"ReferenceObjectType": "SpriteRenderer", "ReferenceObject": "Auto", "Offset": [30, 9],
          "Requirements": ["NeedResizeWidth", "NeedResizeHeight"],
          "Conditions": [{"Dimension": "Width", "Keyword": "ResizeWhenExceed", "Value": 200}]}}},
      {"Name": "Beside", "Components": {"Sprite": {"Sprite": "Common/Dot", "Size": [20, 20]},
        "RendererBoundsAnchor": {"Target": "Auto", "AnchorLocation": "Right", "Padding": 5, "RunOnlyOnce": false}}}]})");
  const auto& follower = plate.Require<SpriteRenderer>("Follower");
  Run(0.1);
  // The empty label leaves the plate at its 200, which doesn't exceed the condition's 200, so the
  // follower keeps its own size.
  EXPECT_EQ(follower.Size(), Vector2(50, 50));
  plate.Require<Text>("Label").SetText("A text that is much too long for the plate");
  Run(0.1);
  // The text wants more than MaxWidth, so the plate stops at 300. Its left edge stays at -100,
  // where a centred width of 200 began, and it grows to the right, up to 200.
  EXPECT_EQ(plate.Require<SpriteRenderer>("Auto").WorldBounds().XY(), (Rectangle{-100, -40, 300, 80}));
  // The width is the plate's 300 plus the offset of 30. The height, for which there is no
  // condition, stays 50.
  EXPECT_EQ(follower.Size(), Vector2(330, 50));
  // The plate's right edge at 200, the padding of 5 and half of the dot's own 20 make 215.
  EXPECT_EQ(plate.Require("Beside").Position().x, 215);
}

TEST_F(BehavioursTest, ADragRestoresOnlyTheCollidersThatItSwitchedOff) {
  const GameObject& view = Make(R"({"Components": {"Rectangle": {"Size": [900, 900]}, "BoxCollider": {},
      "Scroll": {"Content": "Content"}, "ScrollColliderControl": {}}, "Children": [
      {"Name": "Content", "Components": {"Rectangle": {}}, "Children": [
        {"Name": "On", "Components": {"BoxCollider": {}}}, {"Name": "Off", "Components": {"BoxCollider": {}}}]}]})");
  auto &on = view.Require<BoxCollider>("Content/On"), &off = view.Require<BoxCollider>("Content/Off");
  // Switched off by the test and not by a drag, so it must still be off at the end.
  off.SetEnabled(false);
  // The second drag begins soon after the first, so the control must still know that On was
  // switched off by a drag.
  for (int drag = 0; drag < 2; ++drag) {
    Drag({100, 0}, {400, 0});
    EXPECT_FALSE(on.IsEnabled());
    Lift();
  }
  // The colliders come back some time after the finger is lifted, not necessarily at once.
  Run(0.3);
  EXPECT_TRUE(on.IsEnabled());
  EXPECT_FALSE(off.IsEnabled());
}

TEST_F(BehavioursTest, TheFirstReleaseOverAHotspotPicksItsOption) {
  const GameObject& game = Make(R"({"Children": [
      {"Name": "Options", "Position": [0, 400], "Children": [{"Name": "Left", "Template": "Widgets/Button"}]},
      {"Name": "Spots", "Children": [
        {"Name": "Left", "Position": [-500, 0], "Components": {"BoxCollider": {"Size": [99, 99, 0]}}}]},
      {"Name": "Ball", "Components": {"ActionFromFirstTouch": {}, "BoxCollider": {"Size": [9, 9, 0]},
        "ColliderToggle": {"PickOptionParent": "Options", "HotspotParent": "Spots"}}}]})");
  listeners += game.Require<BaseButton>("Options/Left").ButtonPressedEvent().AddListener(Note("picked"));
  // A direct tap on the option does nothing, so a later press can only come from the ball.
  Tap({0, 400});
  EXPECT_THAT(TakeNotes(), IsEmpty());
  // The hotspot reaches from -549.5 to -450.5, so the ball at -480 lies over it. The hotspot and
  // its option share the name Left.
  game.Require("Ball").SetLocalPosition({-480, 0});
  Tap();
  Tap();
  // Two taps leave one note: only the first release counts.
  EXPECT_THAT(TakeNotes(), ElementsAre("picked"));
}

TEST_F(BehavioursTest, AnObjectIsDestroyedByAJumpButNotByADrift) {
  const Ref<GameObject> object = Make(R"({"Components": {"AutoDestroyByDistance": {}}})");
  // The two steps of 9.9 add up to 19.8 without harm, so it is the distance within a frame that
  // counts, not that from the start. The step of 10.1 destroys the object.
  for (float step : {0.f, 9.9f, 9.9f, 10.1f}) {
    ASSERT_TRUE(object);
    object->SetLocalPosition(object->LocalPosition() + Vector3(step, 0));
    Run(frameTime);
  }
  EXPECT_FALSE(object);
}

TEST_F(BehavioursTest, APulseGoesToItsScaleAndBackOnce) {
  const GameObject& object = Make(R"({"Components": {"PulseScale": {"PulseOnAwake": true}}})");
  Run(2);
  // Near the peak after two seconds; five seconds in, it is exactly at its old scale and no second
  // pulse has begun.
  EXPECT_NEAR(object.LocalScale().x, 1.2, 0.01);
  Run(3);
  EXPECT_EQ(object.LocalScale(), Vector3(1, 1, 1));
}

TEST_F(BehavioursTest, AGridHighlightBurstsOnceAndGoesWithItsModule) {
  GameObject& object = Make(R"({"Components": {"GridHighlightModule": {"Prefab": "Widgets/GridHighlight"}}})");
  // Short enough to catch the flash before it fades.
  Run(0.15);
  const auto& flash = object.Require<SpriteRenderer>("GridHighlight/Flash");
  EXPECT_GT(flash.GetColor().a, 0.4);
  // 960 times 1.05 is 1008.
  EXPECT_NEAR(flash.WorldBounds().Size().y, 960 * 1.05, 0.1);
  EXPECT_THAT(object.Require("GridHighlight/Left").GetComponentInChildren<ParticleSystem>()->Particles(),
              testing::Not(IsEmpty()));
  Run(1);
  EXPECT_EQ(flash.GetColor().a, 0);
  object.SetActive(false);
  // Switching the module off removes the highlight that it spawned instead of only hiding it.
  EXPECT_THAT(object.Children(), IsEmpty());
}

TEST_F(BehavioursTest, ABounceOvershootsAndEndsOnItsTarget) {
  GameObject& object = Make("{}");
  Tween bounce =
      TweenEffects::BounceTransform(object, {100, 0}, {.offset = {10, 0}, .moveDuration = 1, .bounceDuration = 2});
  // After the move it is past the target by the offset, at 110. Halfway through the bounce it is
  // on the other side by twice that, at 80, and then it ends on 100.
  for (float x : {110.f, 80.f, 100.f}) {
    bounce.Advance(1);
    EXPECT_NEAR(object.LocalPosition().x, x, 0.01);
  }
}

TEST_F(BehavioursTest, ATimerTicksAndExpiresWhileGameTimeIsStopped) {
  // With a scale of 0 game time stands still, so the timer has to count real time.
  engine.frames.Clock().SetTimeScale(0);
  auto& timer = SimpleTimer::CreateSimpleTimer(engine.scene, "Offer", std::chrono::milliseconds(2500), Note("expired"));
  timer.RegisterForTick(Note("tick"));
  timer.StartTimer();
  Run(5);
  // Two whole seconds fit into 2.5, hence two ticks. The run lasts 5 seconds to show that nothing
  // follows the expiry.
  EXPECT_THAT(TakeNotes(), ElementsAre("tick", "tick", "expired"));
}

TEST_F(BehavioursTest, AMissingTextureKeepsItsPlaceInTheList) {
  GameObject& parent = Make(R"({"Scale": [3, 3, 3]})");
  const Shared<Texture> textures[] = {{}, Texture::ForCoverage(256, 128)};
  const SpritePlacement placements[] = {{}, {"Card", parent, {5, 0}}};
  const auto sprites = Get<DynamicSpriteManager>().CreateSpritesFromTextures(textures, placements);
  // The result has an entry for each texture, null for the missing one, so positions in the two
  // lists still match.
  ASSERT_THAT(sprites, ElementsAre(testing::IsFalse(), testing::IsTrue()));
  // The parent's scale of 3 turns 256 by 128 into 768 by 384 and moves the centre from 5 to 15.
  EXPECT_EQ(parent.Require<SpriteRenderer>("Card").WorldBounds().XY(), (Rectangle{15 - 384, -192, 768, 384}));
}

TEST_F(BehavioursTest, TheDeviceVibratesOnlyWhileTheSettingIsOn) {
  struct CountingDevice : Device {
    using Device::Device;
    void Vibrate() override { ++count; }
    int count = 0;
  } device(engine.frames, folder.Path());
  VibrationManager vibration(Get<PlayerPrefs>(), device);
  // The setting starts switched on, so the first toggle turns it off.
  vibration.ToggleVibration();
  vibration.Vibrate();
  EXPECT_EQ(device.count, 0);
  // A second manager reads the same preferences, which shows that the setting was stored.
  EXPECT_FALSE(VibrationManager(Get<PlayerPrefs>(), device).IsVibrationEnabled());
  vibration.ToggleVibration();
  // Nobody called Vibrate since the count was 0: turning the setting on vibrates once by itself.
  EXPECT_EQ(device.count, 1);
}

}  // namespace

}  // namespace velkor::ui
