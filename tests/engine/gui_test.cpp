// Rectangles, canvases, layouts and controls, touched the way a player does.

#include "base/text/utf8.h"
#include "engine/content.h"
#include "engine/draw/camera.h"
#include "engine/draw/clip_rectangle.h"
#include "engine/draw/drawing.h"
#include "engine/draw/graphics.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/gui/anchored_rectangle.h"
#include "engine/gui/button.h"
#include "engine/gui/canvas.h"
#include "engine/gui/input_text.h"
#include "engine/gui/linear_layout.h"
#include "engine/gui/scroll_rectangle.h"
#include "engine/gui/toggle.h"
#include "engine/input/box_collider.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/text/resources.h"
#include "engine/text/text.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

using testing::ElementsAre;

// The root is centered on the origin, so its 800 by 600 units reach from -400 to 400 and from -300
// to 300. Touches are given in the same units and take effect in the frame that each helper runs
// after reporting them.
class GuiTest : public testing::Test {
 protected:
  GuiTest() {
    scene_.System<Drawing>().SetGraphics(graphics_.get());
    scene_.Create("Camera").AddComponent<Camera>().Object().SetLocalPosition({0, 0, -1000});
    root_ = &Add("Root", nullptr, {800, 600});
  }

  AnchoredRectangle& Add(const char* name, AnchoredRectangle* parent, Vector2 size) {
    GameObject& object = scene_.Create(name, parent ? &parent->Object() : nullptr);
    auto& rectangle = object.AddComponent<AnchoredRectangle>();
    rectangle.SetSize(size);
    return rectangle;
  }
  // The collider has to be there before Fill(), which stretches it over the rectangle. Without it
  // no touch would find the control.
  template <class T>
  T& AddTouchable(AnchoredRectangle& rectangle) {
    rectangle.Object().AddComponent<BoxCollider>();
    rectangle.Fill();
    return rectangle.Object().AddComponent<T>();
  }
  void Frame() { frames_.Run(0.02); }
  /// Design units, as the default screen has a pixel for each.
  void Press(Vector2 place) {
    // Moves the origin from the center to the corner of a screen of 1920 by 1080, where fingers
    // are measured from.
    input_.PressFinger(0, place + Vector2(960, 540));
    Frame();
  }
  void Move(Vector2 place) {
    input_.MoveFinger(0, place + Vector2(960, 540));
    Frame();
  }
  void Lift() {
    input_.LiftFinger(0);
    Frame();
  }
  void Tap(Vector2 place) {
    Press(place);
    Lift();
  }

  FrameLoop frames_;
  std::unique_ptr<Graphics> graphics_ = MakeNullGraphics();
  Scene scene_{frames_};
  Input& input_ = scene_.System<Input>();
  AnchoredRectangle* root_;
};

TEST_F(GuiTest, RectanglesFollowTheirAnchors) {
  AnchoredRectangle& bar = Add("Bar", root_, {100, 50});
  // The anchors span the parent's top edge. Across, the size delta is added to the parent's 800
  // units, which gives 760. Upwards the anchors coincide, so 50 is the height itself.
  bar.SetAnchors({0, 1}, {1, 1});
  bar.SetPivot({0.5f, 1});
  bar.SetSizeDelta({-40, 50});
  bar.SetAnchoredPosition({0, -10});
  AnchoredRectangle& corner = Add("Corner", &bar, {20, 20});
  corner.SetAnchors({1, 1}, {1, 1});
  // The area is measured from the pivot in the middle of the top edge, hence x from -380 and y
  // from -50 to 0.
  EXPECT_EQ(bar.Area(), (Rectangle{-380, -50, 760, 50}));
  // The bar's pivot lies 10 below the root's top, at y 290, and its right end at x 380. The corner
  // hangs there.
  EXPECT_EQ(corner.Object().Position(), Vector3(380, 290));

  root_->SetSize({1000, 400});
  // The size is derived again from the parent, 1000 - 40, while the anchored position stays as it
  // was set.
  EXPECT_EQ(bar.Size(), Vector2(960, 50));
  EXPECT_EQ(bar.AnchoredPosition(), Vector2(0, -10));
  EXPECT_EQ(corner.Object().Position(), Vector3(480, 190));

  corner.Object().SetLocalPosition({470, -5});  // a tween moves it
  // The local position counts from the bar's pivot, the anchored one from the anchor at (480, 0):
  // 470 - 480 is -10. Moving the object directly has to bring the anchored position along, or the
  // next layout would undo the move.
  EXPECT_EQ(corner.AnchoredPosition(), Vector2(-10, -5));
  GameObject& copy = scene_.Instantiate(corner.Object(), &bar.Object());
  EXPECT_EQ(copy.LocalPosition(), Vector3(470, -5));
}

TEST_F(GuiTest, WhatStandsOnARectangleFillsIt) {
  AnchoredRectangle& panel = Add("Panel", root_, {200, 100});
  panel.SetPivot({0, 0});
  auto& sprite = panel.Object().AddComponent<SpriteRenderer>();
  auto& collider = panel.Object().AddComponent<BoxCollider>();
  panel.Fill();
  // Fill() was called before this, so a later change of size has to reach the sprite and the
  // collider, too.
  panel.SetSize({300, 100});
  EXPECT_EQ(sprite.LocalBounds().XY(), (Rectangle{0, 0, 300, 100}));
  EXPECT_EQ(collider.Size(), Vector3(300, 100, 1));
  // Both are centered by nature, while the pivot is in the corner. The collider makes up for it by
  // moving its center by half the size.
  EXPECT_EQ(collider.Center(), Vector3(150, 50, 0));
}

TEST_F(GuiTest, ACanvasSortsAsOneInTreeOrder) {
  const Shared<Sprite> sprite(new Sprite(Shared(new Texture(Image(4, 4)))));
  const auto paint = [&](AnchoredRectangle& rectangle, int number) {
    auto& renderer = rectangle.Object().GetOrAddComponent<SpriteRenderer>();
    renderer.SetSprite(sprite);
    renderer.SetColor({1, static_cast<float>(number) / 255, 0, 1});
  };
  // Each sprite is one quad, so every fourth vertex gives a number, read from the green that
  // paint() has set.
  const auto drawn = [this] {
    Frame();
    std::vector<int> numbers;
    const auto& vertices = scene_.System<Drawing>().List().Vertices();
    for (size_t i = 0; i < vertices.Size(); i += 4) numbers.push_back(vertices[i].color >> 8 & 255);
    return numbers;
  };
  root_->Object().AddComponent<Canvas>().SetSortingOrder(1);
  AnchoredRectangle &first = Add("First", root_, {9, 9}), &second = Add("Second", root_, {9, 9});
  AnchoredRectangle &below = Add("Below", &first, {9, 9}), &other = Add("Other", nullptr, {9, 9});
  // Painted in another order than the tree's, so that age can't explain the result.
  paint(second, 2);
  paint(first, 1);
  paint(below, 3);
  paint(other, 4);
  first.Object().SetLocalPosition({0, 0, -50});  // depth decides nothing inside
  // Sprite 4 stands outside the canvas and has order 0, so it comes before the canvas with order
  // 1. Inside, a parent comes before its child and the child before the parent's next sibling: 1,
  // 3, 2.
  EXPECT_THAT(drawn(), ElementsAre(4, 1, 3, 2));
  second.Object().SetSiblingIndex(0);
  EXPECT_THAT(drawn(), ElementsAre(4, 2, 1, 3));
  first.Object().SetParent(nullptr);
  // Sprites 1 and 3 leave together and lose the canvas's order of 1, so they come before 2. At z
  // -50 they are nearer than 4 and follow it, and 1 is older than 3.
  EXPECT_THAT(drawn(), ElementsAre(4, 1, 3, 2)) << "what has left sorts on its own";
}

TEST_F(GuiTest, LayoutsGiveTextsTheRoomTheyNeed) {
  Resources resources;
  AddContent(resources);
  AddTextResources(resources);
  auto& layout = root_->Object().AddComponent<LinearLayout>();
  layout.SetControl(true, true);
  layout.SetExpand(true, false);
  // Fits the root's own height to its content, so the 0 set below is replaced, while the width of
  // 240 stays.
  layout.SetFit(false, true);
  layout.SetSpacing(10);
  layout.SetPadding({20, 5, 20, 5});
  // With the pivot at the top, the root grows downwards and the children's places can be counted
  // from 0.
  root_->SetPivot({0.5f, 1});
  root_->SetSize({240, 0});
  AnchoredRectangle &title = Add("Title", root_, {}), &line = Add("Line", root_, {}), &hidden = Add("No", root_, {});
  hidden.Object().SetActive(false);
  auto& text = title.Object().AddComponent<Text>();
  text.SetFont(resources.Load<Font>("Sentences"));
  text.SetText("The fair");
  line.Object().AddComponent<LayoutElement>().SetPreferredHeight(30);
  Frame();
  const float lineHeight = text.TextSize().y;
  // The 50 are 5 and 5 of padding, 10 of spacing and the line's 30. The hidden child takes no room
  // and no second spacing.
  EXPECT_EQ(root_->Size(), Vector2(240, lineHeight + 50));
  EXPECT_EQ(title.Size(), Vector2(200, lineHeight));
  // Children are placed by their middle: below the padding of 5 comes half the title. The line
  // follows after the whole title, the spacing and 15, half of its own height.
  EXPECT_NEAR(title.Object().LocalPosition().y, -5 - lineHeight / 2, 0.01f);
  EXPECT_NEAR(line.Object().LocalPosition().y, -5 - lineHeight - 10 - 15, 0.01f);

  // The text has 200 units of width and has to wrap. Its height depends on the width, so the
  // layout must settle the width before it asks for the height.
  text.SetText("The fair has a gift for you");
  Frame();
  EXPECT_GT(text.Layout().Lines().size(), 2U);
  EXPECT_NEAR(root_->Size().y, text.TextSize().y + 50, 0.01f);
}

TEST_F(GuiTest, RowsShareTheRoomThatIsLeft) {
  auto& layout = root_->Object().AddComponent<LinearLayout>();
  layout.SetDirection(LayoutDirection::Horizontal);
  layout.SetControl(true, true);
  layout.SetExpand(true, true);
  AnchoredRectangle& narrow = Add("Narrow", root_, {});
  // Has no rectangle, so the layout can give it a place but no size to check.
  GameObject& plain = scene_.Create("Plain", &root_->Object());
  narrow.Object().AddComponent<LayoutElement>().SetPreferredWidth(100);
  plain.AddComponent<LayoutElement>().SetPreferredWidth(300);
  layout.Arrange();
  // Of 800 units the children want 400, and the rest is shared equally, not in proportion: 100 +
  // 200 and 300 + 200. From the left edge at -400, the first is centered on -250 and the second,
  // from -100 to 400, on 150.
  EXPECT_EQ(narrow.Size(), Vector2(300, 600));
  EXPECT_EQ(narrow.Object().LocalPosition(), Vector3(-250, 0));
  EXPECT_EQ(plain.LocalPosition(), Vector3(150, 0));
}

TEST_F(GuiTest, ButtonsTellOfClicks) {
  AnchoredRectangle& place = Add("Button", root_, {100, 50});
  auto& button = AddTouchable<Button>(place);
  int clicks = 0;
  Subscription listener = button.Clicked().AddListener([&] { ++clicks; });
  Tap({40, 20});
  EXPECT_EQ(clicks, 1);
  Press({0, 0});
  EXPECT_TRUE(button.IsPressed());
  // The button reaches to x 50, so the finger leaves it before it is lifted.
  Move({100, 0});
  Lift();
  EXPECT_FALSE(button.IsPressed());
  EXPECT_EQ(clicks, 1) << "lifted elsewhere";
  button.SetInteractable(false);
  Tap({0, 0});
  EXPECT_EQ(clicks, 1);
}

TEST_F(GuiTest, OnlyOneToggleOfAGroupIsOn) {
  auto& group = root_->Object().AddComponent<ToggleGroup>();
  std::vector<std::string> events;
  std::vector<Toggle*> toggles;
  Subscriptions listeners;
  for (const char* name : {"A", "B"}) {
    AnchoredRectangle& place = Add(name, root_, {50, 50});
    place.SetAnchoredPosition({name[0] == 'A' ? -100.0f : 100.0f, 0});
    Toggle* toggle = toggles.emplace_back(&AddTouchable<Toggle>(place));
    toggle->SetGroup(&group);
    listeners +=
        toggle->Changed().AddListener([&events, name](bool isOn) { events.push_back(name + std::to_string(isOn)); });
  }
  Tap({-100, 0});
  Tap({100, 0});
  // The toggle that was on reports its end before the new one reports its start, so listeners
  // never hear of two being on.
  EXPECT_THAT(events, ElementsAre("A1", "A0", "B1"));
  // A tap on the one that is on changes nothing until the group allows none.
  Tap({100, 0});
  EXPECT_EQ(group.Selected(), toggles[1]);
  group.SetAllowsNone(true);
  Tap({100, 0});
  EXPECT_EQ(group.Selected(), nullptr);
}

// The content is anchored by its top edge, so its place is 0 at the start and grows as it is
// scrolled up. It ends at 1400, where the last 600 of its 2000 units fill the root.
class ScrollTest : public GuiTest {
 protected:
  ScrollTest() {
    scroll_ = &AddTouchable<ScrollRectangle>(*root_);
    scroll_->SetHorizontal(false);
    content_ = &Add("Content", root_, {800, 2000});
    content_->SetAnchors({0.5f, 1}, {0.5f, 1});
    content_->SetPivot({0.5f, 1});
    content_->SetAnchoredPosition({0, 0});
    scroll_->SetContent(content_);
  }
  float Place() const { return content_->AnchoredPosition().y; }
  void Wait(float seconds) { frames_.RunFor(seconds); }

  ScrollRectangle* scroll_;
  AnchoredRectangle* content_;
};

TEST_F(ScrollTest, TheContentFollowsTheFingerAndSwingsOn) {
  // The button covers all of the content, so the press starts on it and the scroll rectangle has
  // to take the finger over.
  auto& button = AddTouchable<Button>(Add("Button", content_, {800, 2000}));
  int clicks = 0, drags = 0;
  Subscriptions listeners;
  listeners += button.Clicked().AddListener([&] { ++clicks; });
  listeners += scroll_->DragBegan().AddListener([&](const Pointer&) { ++drags; });
  Press({0, 0});
  for (int i = 1; i <= 10; ++i) Move({50, static_cast<float>(i) * 20});
  // The finger travels 200 units, of which the content may lose up to two steps of 20 before the
  // drag is recognized.
  EXPECT_NEAR(Place(), 180, 20.1f);
  EXPECT_EQ(content_->AnchoredPosition().x, 0);
  const float speed = scroll_->Velocity().y;
  // 20 units in a frame of 0.02 s are 1000 units per second. The wide tolerance leaves room for
  // smoothing.
  EXPECT_NEAR(speed, 1000, 300);
  Lift();
  EXPECT_EQ(clicks, 0) << "a drag presses nothing";
  EXPECT_EQ(drags, 1);
  Wait(5);
  EXPECT_GT(Place(), 300);
  // The speed has to reach exactly zero, not just fade towards it.
  EXPECT_EQ(scroll_->Velocity(), Vector2());
}

TEST_F(ScrollTest, WhatIsScrolledAwayCantBeTouched) {
  root_->Object().AddComponent<ClipRectangle>();
  // Stretches the clip over the root as well, as it was added after the fixture had filled the
  // collider.
  root_->Fill();
  AnchoredRectangle& place = Add("Button", content_, {800, 100});
  place.SetAnchors({0.5f, 1}, {0.5f, 1});
  auto& button = AddTouchable<Button>(place);
  int clicks = 0;
  Subscription listener = button.Clicked().AddListener([&] { ++clicks; });
  // The content's top is at y 300 and the button is centered on it, from 250 to 350. This touches
  // the half below the clip's edge.
  Tap({0, 280});
  EXPECT_EQ(clicks, 1);
  content_->SetAnchoredPosition({0, 80});
  Tap({0, 310});
  // The content has moved up by 80, so the button lies between 330 and 430. This place is on its
  // collider but above the clip's edge at 300, so the clip alone keeps the touch away.
  Tap({0, 390});
  EXPECT_EQ(clicks, 1);
}

TEST_F(ScrollTest, TheContentComesBackFromBeyondItsEnds) {
  Press({0, 0});
  // Pulls the content 400 units down from its start. It follows by less than 300, as the
  // resistance grows.
  for (int i = 1; i <= 10; ++i) Move({0, static_cast<float>(i) * -40});
  EXPECT_LT(Place(), -100);
  EXPECT_GT(Place(), -300) << "it gives way less and less";
  Lift();
  Wait(2);
  EXPECT_NEAR(Place(), 0, 0.01f);

  // Fast enough to shoot past the end, from where it has to settle at 1400, not come to rest
  // beyond it.
  scroll_->SetVelocity({0, 20000});
  Wait(3);
  EXPECT_NEAR(Place(), 1400, 0.01f);

  scroll_->SetMovement(ScrollMovement::Clamped);
  Press({0, 0});
  // Clamped content doesn't give way at all, even while the finger pulls it on from the end.
  for (int i = 1; i <= 10; ++i) Move({0, static_cast<float>(i) * 40});
  EXPECT_NEAR(Place(), 1400, 0.01f);
}

TEST_F(GuiTest, PlayersWriteTextWithAllTheirLetters) {
  auto& input = AddTouchable<InputText>(*root_);
  std::string submitted;
  Subscription listener = input.Submitted().AddListener([&](const std::string& text) { submitted = text; });
  const auto type = [this](std::string_view text) {
    input_.Type(text);
    Frame();
  };
  // Nothing has the focus yet, so these letters must not turn up in the text, neither now nor
  // after the tap.
  type("lost");
  Tap({0, 0});
  type("Jägerü");
  // The last letter takes two bytes in UTF-8. Removing one byte would leave a broken letter
  // behind.
  type("\b");
  EXPECT_EQ(input.GetText(), "Jäger");
  // Lies outside the root, so the field loses the focus but keeps its text. Later letters are
  // added at the end.
  Tap({900, 500});
  EXPECT_FALSE(input.HasFocus());
  type("lost");
  Tap({0, 0});
  // The line break submits the text without becoming part of it, and gives up the focus.
  type("in\n");
  EXPECT_EQ(submitted, "Jägerin");
  EXPECT_FALSE(input.HasFocus());
}

}  // namespace
}  // namespace velkor
