// Where things are on the screen, and how they get there.

#include "engine/draw/sprite_renderer.h"
#include "tests/ui/ui_fixture.h"
#include "ui/rendered_bounds.h"
#include "ui/viewport/hud_item.h"
#include "ui/viewport/nine_point_anchor.h"
#include "ui/viewport/viewport_manager.h"

namespace velkor::ui {
namespace {

using testing::IsEmpty;
using testing::SizeIs;

struct ViewportTest : UiFixture {};

TEST_F(ViewportTest, EveryServiceOfTheModuleResolves) { EXPECT_THAT(context.CheckBindings(), IsEmpty()); }

// Dialog as the object's layer leads to DialogAnchor, while a name given outright wins over the
// layer. The object's own scale of 3 is reset to 1, and the position counts from the anchor.
TEST_F(ViewportTest, ObjectsGoToTheAnchorOfTheirLayerOrToTheOneNamed) {
  auto& viewport = Get<ViewportManager>();
  GameObject& object = scene.Create("Gift");
  object.SetLocalScale({3, 3, 3});
  object.SetLayer(RenderLayer::Dialog);
  viewport.AttachGameObjectToDepthAnchor(object, {0, 10});
  EXPECT_EQ(object.Path(), "RootContext/Viewport/DepthAnchors/DialogAnchor/Gift");
  EXPECT_EQ(object.LocalPosition(), Vector3(0, 10));
  EXPECT_EQ(object.LocalScale(), Vector3(1, 1, 1));
  viewport.AttachGameObjectToDepthAnchor(object, {}, "AlertAnchor");
  EXPECT_EQ(object.Parent()->Name(), "AlertAnchor");

  log.Take();
  // An unknown name leaves the object where it was and writes one line to the log.
  viewport.AttachGameObjectToDepthAnchor(object, {}, "CellarAnchor");
  EXPECT_EQ(object.Parent()->Name(), "AlertAnchor");
  EXPECT_THAT(log.Take(), SizeIs(1));
}

// An anchor beyond the clip planes would make whatever is attached to it vanish, so each one's
// distance along z has to lie between them.
TEST_F(ViewportTest, TheMainCameraSeesEveryDepth) {
  const Camera& camera = Get<CameraManager>().MainCamera();
  for (const GameObject* anchor : scene.Find("RootContext/Viewport/DepthAnchors")->Children()) {
    const float distance = anchor->Position().z - camera.Object().Position().z;
    EXPECT_GT(distance, camera.NearClip()) << anchor->Name();
    EXPECT_LT(distance, camera.FarClip()) << anchor->Name();
  }
}

TEST_F(ViewportTest, ResolutionsAreInUnitsAsLongAsTheMainCameraIsActive) {
  auto& cameras = Get<CameraManager>();
  const std::unique_ptr<Graphics> graphics = MakeNullGraphics({800, 600});
  scene.System<Drawing>().SetGraphics(graphics.get());
  // The view is 1920 units wide, so a screen of 800 by 600 is 1920 * 600 / 800 = 1440 units high.
  // Without an active main camera the plain pixels are given.
  EXPECT_NEAR(cameras.ScaledResolution().y, 1440, 0.01);
  EXPECT_EQ(cameras.NativeResolution(), Vector2(1920, 1080));
  cameras.GetCamera("MainCamera")->Object().SetActive(false);
  EXPECT_EQ(cameras.ScaledResolution(), Vector2(800, 600));
  // The scene outlives graphics and would otherwise keep a pointer to a destroyed object.
  scene.System<Drawing>().SetGraphics(nullptr);
}

TEST_F(ViewportTest, AnchorsFollowTheScreensShape) {
  auto& anchors = scene.Create("Hud", &root).AddComponent<CameraNinePointAnchor>();
  struct Case {
    Screen screen;
    Vector3 upperRight;
  };
  // The corners are half the size of the view in units. A 4:3 screen shows more height, 1440,
  // hence 720. At 2160 by 1080 the edge would be at 1080, but the anchor stays at 960; an upright
  // screen is treated likewise with the axes swapped.
  for (const Case& c : {Case{{1280, 720}, {960, 540}}, Case{{1440, 1080}, {960, 720}},
                        Case{{2160, 1080}, {960, 540}},  // keeps clear of the long screen's corners
                        Case{{1080, 1920}, {540, 960}}, Case{{1080, 2160}, {540, 960}}}) {
    const std::unique_ptr<Graphics> graphics = MakeNullGraphics(c.screen);
    scene.System<Drawing>().SetGraphics(graphics.get());
    // Gives the anchors a frame in which to notice the new screen.
    frames.Run(0.1);
    EXPECT_EQ(anchors.GetAnchor(AnchorLocation::UpperRight).Position(), c.upperRight) << c.screen.width;
    EXPECT_EQ(anchors.GetAnchor(AnchorLocation::LowerLeft).Position(), c.upperRight * -1) << c.screen.width;
    EXPECT_EQ(anchors.GetAnchor(AnchorLocation::UpperCenter).Position(), Vector3(0, c.upperRight.y));
    scene.System<Drawing>().SetGraphics(nullptr);
  }
}

TEST_F(ViewportTest, BoundsAreThoseOfAllThatIsSeen) {
  GameObject& outer = scene.Create("Outer");
  outer.SetLocalScale({3, 3, 1});
  GameObject& card = scene.Create("Card", &outer);
  card.SetLocalScale({2, 2, 1});
  for (const char* name : {"Left", "Right", "Hidden", "Glow"}) {
    GameObject& part = scene.Create(name, &card);
    // Compares through std::string, since two char pointers would be compared by address.
    part.SetLocalPosition({name == std::string("Left") ? -100.0f : 100.0f, 0, 5});
    part.AddComponent<SpriteRenderer>().SetSize(Vector2(20, name == std::string("Glow") ? 900 : 40));
  }
  card.Find("Hidden")->SetLocalPosition({5000, 0});
  card.Find("Hidden")->SetActive(false);
  const std::string ignored[] = {"Glow", "Nothing"};
  // The parts reach from -100 - 10 to 100 + 10, and 20 up and down. The scales of card and outer
  // would make that six times as large, so the bounds are in the card's own space. The inactive
  // part and the ignored Glow don't count, and an ignored name without an object does no harm.
  EXPECT_EQ(RenderedBounds(card, ignored), (Bounds{{-110, -20}, {110, 20}}));

  const Camera& camera = Get<CameraManager>().MainCamera();
  EXPECT_TRUE(IsVisible(card, camera));
  outer.SetLocalPosition({5000, 0});
  EXPECT_FALSE(IsVisible(card, camera));
}

TEST_F(ViewportTest, AHudItemThatIsShownAgainWhileItHidesStays) {
  GameObject& object = scene.Create("Chips", &root);
  auto& item = object.AddComponent<HUDItem>();
  ReadInto(Json::Parse(R"({"ShowingPosition": [0, 300], "HidingPosition": [0, 400], "VisiblePosition": [0, 100]})"),
           item);
  object.SetActive(false);
  // Puts the item at its starting position at once, before a frame has run, so it doesn't flash up
  // elsewhere.
  item.Show();
  EXPECT_EQ(object.LocalPosition(), Vector3(0, 300));
  frames.RunFor(0.3);
  EXPECT_EQ(object.LocalPosition(), Vector3(0, 100));

  item.Hide();
  frames.RunFor(0.1);
  // The hiding that is under way must be dropped, or it would switch the item off after it has
  // been shown.
  item.Show();
  frames.RunFor(1);
  EXPECT_TRUE(object.IsActive());
  EXPECT_EQ(object.LocalPosition(), Vector3(0, 100));

  const TaskHandle hiding = item.Hide();
  frames.RunFor(0.3);
  EXPECT_FALSE(hiding.IsRunning());
  EXPECT_FALSE(object.IsActive());

  item.Show();
  frames.RunFor(0.3);
  const TaskHandle interrupted = item.Hide();
  frames.RunFor(0.1);
  // With its parent inactive the item can't finish its movement. The task has to end right away
  // for those who wait, and the item must still end up hidden.
  root.SetActive(false);
  EXPECT_FALSE(interrupted.IsRunning());
  frames.RunFor(1);
  root.SetActive(true);
  EXPECT_FALSE(object.IsActive()) << "it has gone on to hide with the whole HUD";
}

}  // namespace
}  // namespace velkor::ui
