// What a scene puts on the draw list, and in which order.

#include "engine/draw/camera.h"
#include "engine/draw/drawing.h"
#include "engine/draw/graphics.h"
#include "engine/draw/line_renderer.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scene/scene.h"

#include <gtest/gtest.h>

#include <set>

namespace velkor {
namespace {

// The null graphics let a frame run without a real device, so the tests read the list that Drawing
// leaves behind. The camera stands at z -1000 and looks towards greater z, so a greater z is
// farther away.
class DrawScene : public testing::Test {
 protected:
  DrawScene() {
    scene_.System<Drawing>().SetGraphics(graphics_.get());
    camera_ = AddTo<Camera>("Camera", {0, 0, -1000});
  }

  template <class T>
  T* AddTo(const char* name, Vector3 place, GameObject* parent = nullptr) {
    GameObject& object = scene_.Create(name, parent);
    object.SetLocalPosition(place);
    return &object.AddComponent<T>();
  }
  /// A square of 10 units, told from others by its green.
  SpriteRenderer* AddSprite(int number, Vector3 place = {}, GameObject* parent = nullptr) {
    auto* sprite = AddTo<SpriteRenderer>("Sprite", place, parent);
    sprite->SetSprite(Shared(new Sprite(texture_)));
    sprite->SetSize(Vector2(10, 10));
    // The number travels in the green channel and Drawn() reads it back, so it has to stay within
    // 0 to 255 to be told apart.
    sprite->SetColor({1, static_cast<float>(number) / 255, 0, 1});
    return sprite;
  }

  // The reference stays with Drawing, and the next Draw() changes what it shows.
  const DrawList& Draw() {
    frames_.Run(0.01);
    return scene_.System<Drawing>().List();
  }
  /// The sprites' numbers in drawing order.
  std::vector<int> Drawn() {
    std::vector<int> numbers;
    const DrawList& list = Draw();
    // Steps by four because a simple sprite is one quad of 4 vertices with the same color. Sliced
    // or tiled sprites would put their number in several times. The shift binds before the mask,
    // which leaves the second byte, the green.
    for (size_t i = 0; i < list.Vertices().Size(); i += 4) numbers.push_back(list.Vertices()[i].color >> 8 & 255);
    return numbers;
  }

  // The order of the fields matters: scene_ is built from frames_ and goes before graphics_, to
  // which Drawing holds a bare pointer.
  FrameLoop frames_;
  std::unique_ptr<Graphics> graphics_ = MakeNullGraphics();
  Scene scene_{frames_};
  Camera* camera_;
  Shared<Texture> texture_{new Texture(Image(10, 10))};
};

using Numbers = std::vector<int>;

TEST_F(DrawScene, SortsByLayerThenOrderThenQueueThenDepthThenAge) {
  AddSprite(1);
  AddSprite(2);
  AddSprite(3, {0, 0, 5});
  auto* queued = AddSprite(4, {0, 0, 9});
  queued->OwnMaterial().SetQueue(3001);
  AddSprite(5, {0, 0, 100})->SetSortingOrder(1);
  AddSprite(6, {0, 0, -100})->SetSortingOrder(-1);
  AddSprite(7, {0, 0, -100})->SetSortingLayerName("Symbol");
  AddSprite(8)->SetSortingLayerName("SymbolBG");
  // Layers come first (8, 7), then order -1 (6). Of those with order 0, the farthest leads: 3 at z
  // 5, then 1 and 2 at z 0 by age. Sprite 4 is farther than 3, but its higher queue puts it behind
  // them, and order 1 puts 5 last in spite of its z of 100.
  EXPECT_EQ(Drawn(), (Numbers{8, 7, 6, 3, 1, 2, 4, 5}));

  // A queue below that of the others now brings 4 before 3, though still after 6, as the order
  // counts before the queue.
  queued->OwnMaterial().SetQueue(2999);
  EXPECT_EQ(Drawn(), (Numbers{8, 7, 6, 4, 3, 1, 2, 5}));
  queued->Object().SetActive(false);
  // The youngest sprite still goes between 3 and 1, since its z of 1 lies between 5 and 0 and
  // depth counts before age.
  AddSprite(9, {0, 0, 1});
  EXPECT_EQ(Drawn(), (Numbers{8, 7, 6, 3, 9, 1, 2, 5}));
}

TEST_F(DrawScene, IgnoresUnknownSortingLayers) {
  auto* sprite = AddSprite(1);
  sprite->SetSortingLayerName("Paylines");
  // A name that is nearly right, empty or a number leaves the layer as it was, instead of falling
  // back to a default one.
  for (const char* name : {"Payline", "", "99"}) sprite->SetSortingLayerName(name);
  EXPECT_EQ(sprite->SortingLayerName(), "Paylines");
}

TEST_F(DrawScene, PartsSortWithTheirWhole) {
  auto* whole = AddSprite(1, {0, 0, 10});
  AddSprite(2);
  AddSprite(3, {0, 0, -50})->SortWithin(whole, 2);
  AddSprite(4, {0, 0, 50})->SortWithin(whole, 1);
  // By their own depth, 4 at z 50 would come before the whole and 3 at z -50 after sprite 2. Both
  // take the whole's place at z 10 and follow it by their order within, 1 before 2.
  EXPECT_EQ(Drawn(), (Numbers{1, 4, 3, 2}));
}

TEST_F(DrawScene, EachCameraDrawsItsLayers) {
  AddSprite(1);
  AddSprite(2)->Object().SetLayer(RenderLayer::Main);
  auto* second = AddTo<Camera>("Dialogs", {0, 0, -1000});
  second->SetLayers({RenderLayer::Main});
  camera_->SetLayers({RenderLayer::Default});
  // Moves the first camera behind the second, which keeps its default order. So sprite 2 is drawn
  // first though it is younger, and each sprite appears once, as each camera takes one layer.
  camera_->SetOrder(1);
  EXPECT_EQ(Drawn(), (Numbers{2, 1}));
}

TEST_F(DrawScene, ClipsASubtreeUpToALayer) {
  auto* clip = AddTo<ClipRectangle>("Reels", {100, 0, 0});
  // The area is relative to the object at x 100, so in the world it spans x 80 to 120 and y -20 to
  // 20.
  clip->SetArea({-20, -20, 40, 40});
  clip->SetLastLayer(SortingLayer::SymbolFG);
  auto* inside = AddSprite(1, {0, 0, 0}, &clip->Object());
  auto* across = AddSprite(2, {0, 20, 0}, &clip->Object());
  auto* outside = AddSprite(3, {0, 40, 0}, &clip->Object());
  for (auto* sprite : {inside, across, outside}) sprite->SetSortingLayer(SortingLayer::Symbol);

  const DrawList& list = Draw();
  // Starts from a vertex that was drawn, as a box starting at the origin would stretch the result
  // to a place where nothing is.
  Bounds drawn{list.Vertices()[0].position, list.Vertices()[0].position};
  for (size_t i = 0; i < list.Vertices().Size(); ++i) drawn.Include(list.Vertices()[i].position);
  // Sprite 1 covers y -5 to 5. Sprite 2 would reach from 15 to 25 but is cut at 20, and sprite 3,
  // from 35 to 45, adds nothing. That leaves y -5 to 20, a height of 25.
  EXPECT_EQ(drawn.XY(), (Rectangle{95, -5, 10, 25}));

  // There are two ways out of the clip: a layer beyond the last one it covers, or a parent outside
  // its subtree. All three sprites are drawn again, with 3 last because of its layer.
  outside->SetSortingLayer(SortingLayer::SymbolWinFG);
  across->Object().SetParent(nullptr);
  EXPECT_EQ(Drawn(), (Numbers{1, 2, 3}));
}

TEST_F(DrawScene, KeepsTheBordersOfSlicedAndTiledSprites) {
  auto* sprite = AddSprite(1);
  sprite->SetSprite(Shared(new Sprite(texture_, {0, 0, 1, 1}, {10, 10}, {2, 2, 2, 2})));
  sprite->SetSize(Vector2(28, 10));
  // Collects each distinct pair once, so the rows of a sprite fall together and only its columns
  // remain. Rounding u to hundredths makes it equal to literals such as 0.2f.
  auto columns = [&] {
    std::set<std::pair<float, float>> places;  // x and u
    const DrawList& list = Draw();
    for (size_t i = 0; i < list.Vertices().Size(); ++i) {
      places.emplace(list.Vertices()[i].position.x, std::round(list.Vertices()[i].uv.x * 100) / 100);
    }
    return places;
  };
  using Places = std::set<std::pair<float, float>>;
  sprite->SetMode(SpriteMode::Sliced);
  // The width of 28 runs from -14 to 14. The borders keep their 2 units, so the cuts lie at -12
  // and 12, while 2 of 10 pixels give u 0.2 and 0.8.
  EXPECT_EQ(columns(), (Places{{-14, 0}, {-12, 0.2f}, {12, 0.8f}, {14, 1}}));
  sprite->SetMode(SpriteMode::Frame);
  // Nine parts without the middle one are eight quads of 4 vertices.
  EXPECT_EQ(Draw().Vertices().Size(), 8u * 4);
  sprite->SetMode(SpriteMode::Tiled);  // a middle of 24 units for tiles of 6
  // Four tiles meet at -6, 0 and 6. Each of these places occurs with both 0.8 and 0.2, since one
  // tile ends where the next begins and they can't share vertices.
  EXPECT_EQ(columns(), (Places{{-14, 0},
                               {-12, 0.2f},
                               {-6, 0.2f},
                               {-6, 0.8f},
                               {0, 0.2f},
                               {0, 0.8f},
                               {6, 0.2f},
                               {6, 0.8f},
                               {12, 0.8f},
                               {14, 1}}));
  sprite->SetMode(SpriteMode::Sliced);
  sprite->SetSize(Vector2(2, 10));  // no space: the borders shrink
  // Borders of 2 and 2 don't fit into a width of 2, so each shrinks to 1 and they meet at 0. Their
  // u stays, so they are squeezed and not cut off.
  EXPECT_EQ(columns(), (Places{{-1, 0}, {0, 0.2f}, {0, 0.8f}, {1, 1}}));

  // 16.2 and 23.4 have no exact binary form, so sums of them may miss the middle's end by a hair.
  // A strip drawn for that difference would raise the count above 32.
  sprite->SetSprite(Shared(new Sprite(texture_, {0, 0, 1, 1}, {60, 10}, {16.2f, 2, 23.4f, 2})));
  sprite->SetMode(SpriteMode::Frame);
  sprite->SetSize(Vector2(150, 10));
  EXPECT_EQ(Draw().Vertices().Size(), 8u * 4) << "rounding leaves no sliver at the middle's end";
}

TEST_F(DrawScene, DrawsNothingBelowOpaqueSprites) {
  // Adds up the triangles, each half the cross product of two of its edges, without the sign so
  // that their winding doesn't matter. Sprites that overlap count in full, so the sum falls only
  // where something is left out.
  const auto drawnArea = [this] {
    const DrawList& list = Draw();
    float area = 0;
    for (size_t i = 0; i < list.Indices().Size(); i += 3) {
      const auto place = [&](size_t corner) { return list.Vertices()[list.Indices()[i + corner]].position; };
      const Vector3 a = place(1) - place(0), b = place(2) - place(0);
      area += std::abs(a.x * b.y - a.y * b.x) / 2;
    }
    return std::round(area);
  };
  AddSprite(1)->SetSize(Vector2(1920, 1080));
  AddSprite(2)->SetSize(Vector2(200, 100));
  auto* paper = AddSprite(3);
  // The last border tells how far from its edges the sprite starts to hide what is below: 5 of 40
  // pixels on each side.
  paper->SetSprite(Shared(new Sprite(texture_, {0, 0, 1, 1}, {40, 40}, {10, 10, 10, 10}, Border{5, 5, 5, 5})));
  paper->SetSize(Vector2(410, 210));
  const float screen = 1920 * 1080, size = 410 * 210;

  paper->SetMode(SpriteMode::Sliced);
  // Sliced edges keep their 5 units, so the paper hides 400 by 200 of the screen. Sprite 2, 200 by
  // 100 at the same center, is hidden entirely and adds nothing.
  EXPECT_EQ(drawnArea(), screen + size - 400 * 200);
  paper->SetMode(SpriteMode::Simple);  // stretches the edges, too
  // Stretched, 5 of 40 pixels on each side leave three quarters of the width and height, 307.5 by
  // 157.5. A hole of whole pixels, say 306 by 156, is smaller by 695, hence the tolerance.
  EXPECT_NEAR(drawnArea(), screen + size - size * 0.75f * 0.75f, 800) << "whole pixels";

  // Each case below undoes the one before it, so a single reason at a time keeps the paper from
  // hiding anything.
  const float withoutHiding = screen + 200 * 100 + size;
  paper->SetColor({1, 1, 1, 0.9f});
  EXPECT_EQ(drawnArea(), withoutHiding) << "translucent";
  paper->SetColor({1, 1, 1, 1});
  paper->OwnMaterial().SetBlend(Blend::Additive);
  EXPECT_EQ(drawnArea(), withoutHiding) << "additive";
  paper->OwnMaterial().SetBlend(Blend::Normal);
  paper->Object().SetLocalRotation({0, 0, 5});
  EXPECT_NEAR(drawnArea(), withoutHiding, 1) << "turned";
  paper->Object().SetLocalRotation({});
  paper->SetSortingOrder(-1);
  EXPECT_EQ(drawnArea(), withoutHiding) << "behind the others";
}

TEST_F(DrawScene, FlippedSpritesStayWhereTheyAre) {
  auto* sprite = AddSprite(1);
  sprite->SetSprite(Shared(new Sprite(texture_, {0, 0, 1, 1}, {10, 10}, {4, 0, 0, 0})));
  sprite->SetSize(Vector2(20, 10));
  sprite->SetPivot({0, 0});
  // With the pivot in the corner the sprite covers x 0 to 20. Flipping swaps the picture within
  // that span, so its left edge, where u is 0, lands at 20. Mirrored about the pivot, the sprite
  // would leave its place.
  sprite->SetFlip(true, false);
  const auto placeOfLeftEdge = [&] {
    const Vertex* end = Draw().Vertices().Data() + Draw().Vertices().Size();
    return std::find_if(Draw().Vertices().Data(), end, [](const Vertex& v) { return v.uv.x == 0; })->position.x;
  };
  for (SpriteMode mode : {SpriteMode::Simple, SpriteMode::Sliced}) {
    sprite->SetMode(mode);
    EXPECT_EQ(placeOfLeftEdge(), 20);
  }
}

TEST_F(DrawScene, LinesKeepTheirWidthAroundCorners) {
  auto* line = AddTo<LineRenderer>("Line", {100, 0});
  // The repeated point has no direction of its own, and the last one leads straight back, where a
  // mitered corner would run off to infinity.
  line->SetPoints({{0, 0}, {50, 0}, {50, 0}, {50, 50}, {50, 0}});
  line->SetWidth(10);
  const DrawList& list = Draw();
  // A cross-section has 4 vertices, the outer two being the smooth edges. Adding 5 skips the first
  // section, which is the smooth end, and one outer vertex: corners 0 and 1 are vertices 5 and 6,
  // corners 2 and 3 are 9 and 10.
  auto corner = [&list](size_t i) {  // without the smooth edges and ends
    Vector3 place = list.Vertices()[i / 2 * 4 + 5 + i % 2].position;
    return Vector3(std::round(place.x * 100) / 100, std::round(place.y * 100) / 100);
  };
  EXPECT_EQ(corner(0), Vector3(100, 5));
  EXPECT_EQ(corner(1), Vector3(100, -5));
  // The line turns up at x 150, so the inner corner is 5 units left and above and the outer one 5
  // right and below. That these are corners 2 and 3 shows that the repeated point adds no section
  // in between.
  EXPECT_EQ(corner(2), Vector3(145, 5));
  EXPECT_EQ(corner(3), Vector3(155, -5));
  // The bound keeps the index within the list: the last i reads the vertex before the final one.
  // The farthest point, at (150, 50), is about 158 from the origin, so 200 leaves room for the
  // width but not for a spike.
  for (size_t i = 0; i < list.Vertices().Size() / 2 - 2; ++i) {  // where it turns back, too
    EXPECT_LT(Length(corner(i)), 200) << i;
  }
  // Points in world space ignore the object's place at x 100. The bounds are those of the points,
  // 0 to 50, wider by half the width on each side.
  line->SetInWorldSpace(true);
  EXPECT_EQ(line->WorldBounds().XY(), (Rectangle{-5, -5, 60, 60}));
  Draw();
  EXPECT_EQ(corner(0), Vector3(0, 5));
}

TEST_F(DrawScene, CamerasLeadFromTheScreenToTheWorldAndBack) {
  camera_->Object().SetLocalRotation({0, 20, 0});
  // The empty value stands for a camera without perspective. Both kinds have to find the way back.
  for (auto fieldOfView : {std::optional<float>(), std::optional<float>(60)}) {
    camera_->SetFieldOfView(fieldOfView);
    camera_->SetZoom(1.5f);
    Vector3 world(120, -80, 300), screen = camera_->WorldToScreen(world);
    EXPECT_LT(Distance(camera_->ScreenToWorld(screen), world), 0.01f);
    // Clip space runs from -1 to 1 and the viewport from 0 to 1, so a viewport x of 0.75 has to be
    // a clip x of 0.5.
    Vector3 clip = camera_->WorldToClip().Project(world), viewport = camera_->WorldToViewport(world);
    EXPECT_NEAR(clip.x, viewport.x * 2 - 1, 1e-4) << "what is drawn and what is computed differ";
    EXPECT_NEAR(clip.y, viewport.y * 2 - 1, 1e-4);
  }
}

TEST_F(DrawScene, CopiesShareMaterialsUntilOneChanges) {
  auto* sprite = AddSprite(1);
  sprite->OwnMaterial().Set("_Color", Color{1, 0, 0, 1});
  auto* copy = scene_.Instantiate(sprite->Object()).GetComponent<SpriteRenderer>();
  EXPECT_EQ(copy->SharedMaterial(), sprite->SharedMaterial());
  // Asking for an own material parts the copy from the one it shares. Without that, the sprite
  // would turn green along with it.
  copy->OwnMaterial().Set("_Color", Color{0, 1, 0, 1});
  EXPECT_EQ(sprite->SharedMaterial()->GetColor(), (Color{1, 0, 0, 1}));
  EXPECT_EQ(copy->GetSprite(), sprite->GetSprite());
}

TEST(Screen, FitsTheDesign) {
  struct Case {
    Screen screen;
    float pixelsPerUnit;
    Vector2 size;
  };
  // The smaller ratio of screen to design wins, so the design always fits and the other side gains
  // room: 1024 / 1920 is less than 768 / 1080, and 768 pixels become 1440 units. An upright screen
  // is measured against the design turned upright, as 1080 pixels wide gives 1 and not 1080 /
  // 1920.
  for (const Case& c : {Case{{1280, 720}, 2.0f / 3, {1920, 1080}}, Case{{2400, 1080}, 1, {2400, 1080}},
                        Case{{1024, 768}, 1024 / 1920.0f, {1920, 1440}}, Case{{1080, 2340}, 1, {1080, 2340}}}) {
    EXPECT_FLOAT_EQ(c.screen.PixelsPerUnit(), c.pixelsPerUnit);
    EXPECT_LT(Distance(c.screen.Size(), c.size), 0.01f);
  }
}

}  // namespace
}  // namespace velkor
