/*
 * Gathers the texts and sprites that can be seen on the screen, then compares them with each other
 * and with the controls to find what is cut off, covered or misplaced. A Finder does this for one
 * moment and keeps nothing afterwards. The update runs it at intervals and counts how often in a
 * row each problem turns up, so that what appears only during an animation isn't returned. The
 * comparisons need the complete lists, so collecting has to come first.
 */
#include "tests/soak/checks/layout_check.h"

#include "engine/draw/camera.h"
#include "engine/draw/drawing.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/gui/scroll_rectangle.h"
#include "engine/input/box_collider.h"
#include "engine/input/input_gate.h"
#include "engine/input/pointers.h"
#include "engine/scene/scene.h"
#include "engine/text/text.h"
#include "lobby/cards/list_view_element.h"
#include "tests/soak/robot.h"
#include "ui/author_components/widgets/horizontal_slider.h"
#include "ui/author_components/widgets/table_controller.h"
#include "ui/widgets/scrolling/scroll_view_snap.h"
#include "ui/widgets/scrolling/scroll_view_snap_vertical.h"
#include "ui/widgets/scrolling/slider.h"

#include <algorithm>
#include <optional>
#include <ranges>

namespace velkor::soak {
namespace {

constexpr double kSecondsBetweenChecks = 0.5;
// At two looks a second, a problem first seen at 10.0 s is returned at 11.5 s at the earliest, and
// one of a sum at 10.5 s.
constexpr int kChecksAtRest = 4, kChecksOfSum = 2;  // in a row, since a long frame shows nothing in between
// In units of the design.
constexpr float kSmallestMargin = 2, kSmallestText = 16, kHidden = 3;

struct LayoutProblem {
  std::string object, what;  // "Store/Body/Price", "leaves its frame Store/Body/Button"
  std::string text;          // the one concerned
};

struct Seen {
  Renderer* renderer;
  Rectangle area;  // on the screen, in units
  bool isWhole;    // no clip rectangle cuts it
};

float AreaOf(const Rectangle& area) { return area.width * area.height; }

/// The last parts of its path, without numbers.
std::string NameOf(const GameObject& object) {
  // Without the digits, numbered copies of an object share a name and so count as one problem.
  // "Lobby/Page3/Card12/Body/Price" becomes "Page/Card/Body/Price"; a path with fewer than four
  // slashes is kept whole.
  std::string path = object.Path();
  std::erase_if(path, [](char c) { return '0' <= c && c <= '9'; });
  size_t start = path.size();
  for (int parts = 0; parts < 4 && start != path.npos; ++parts)
    start = start == 0 ? path.npos : path.rfind('/', start - 1);
  return start == path.npos ? path : path.substr(start + 1);
}

std::string TextOf(const Component& component) {
  const auto* text = dynamic_cast<const Text*>(&component);
  return text ? text->GetText() : std::string();
}

Bounds BoundsOf(const BoxCollider& collider) {
  return {collider.Center() - collider.Size() / 2, collider.Center() + collider.Size() / 2};
}

bool IsDrawnOver(const GameObject& a, const GameObject& b) {
  // Only the first renderer found in each object is compared. If either has none, the answer is
  // false.
  auto *over = a.GetComponentInChildren<Renderer>(), *under = b.GetComponentInChildren<Renderer>();
  return over && under && Drawing::IsOver(*over, *under);
}

/// "+1,330,000", which a player has just got and can read for a moment only.
bool IsSum(std::string_view text) { return text.size() > 1 && text[0] == '+' && '0' <= text[1] && text[1] <= '9'; }

/// What hides all below it. An image from the web doesn't say, and is taken for a whole picture.
std::optional<Border> OpaqueEdges(const Sprite& sprite) {
  // A sprite that shows just a part of its texture and has no opaque border stays unknown, and so
  // is never taken to cover a text.
  const bool isWholeTexture = sprite.uv.width == 1 && sprite.uv.height == 1;
  return sprite.opaque || !isWholeTexture ? sprite.opaque : Border();
}

/// Symbols cover each other.
bool IsOnReel(const Renderer& renderer) {
  // Relies on the order of the enumeration: the layers between these two count as those of the
  // reels.
  return SortingLayer::SymbolBG <= renderer.GetSortingLayer() &&
         renderer.GetSortingLayer() <= SortingLayer::SymbolWinFG;
}

template <class... Scrollers>
bool IsPartOfAny(const GameObject& object) {
  return (object.GetComponentInParent<Scrollers>() || ...);
}
/// Whether the player can bring the object into view.
bool Scrolls(const GameObject& object) {
  return IsPartOfAny<ScrollRectangle, lobby::ListViewElement, ui::GachaScrollViewSnap, ui::HorizontalSlider,
                     ui::ScrollViewSnap, ui::ScrollViewSnapVertical, ui::Slider, ui::TableController>(object);
}

bool IsInside(const Rectangle& inner, const Rectangle& outer, float tolerance) {
  // A negative tolerance asks for a margin: with -2, an inner area that starts at 10 needs an
  // outer one that starts at 8 or lower.
  return inner.x >= outer.x - tolerance && inner.Right() <= outer.Right() + tolerance &&
         inner.y >= outer.y - tolerance && inner.Top() <= outer.Top() + tolerance;
}

/// What its letters cover, from the baseline to the height of capitals, in the object's space.
Bounds InkOf(const Text& text) {
  const std::span<const PlacedLetter> letters = text.Layout().Letters();
  std::optional<Bounds> ink;
  for (size_t i = 0; i < letters.size(); ++i) {
    // Spaces and letters without a glyph show nothing, so they must not widen the area at the ends
    // of the text.
    if (!letters[i].glyph.file || letters[i].letter == ' ') continue;
    const Rectangle box = text.LetterBox(i);
    const float capital = text.GetFont()->CapitalHeight() * text.Layout().StyleOf(letters[i]).size;
    // The width is that of the letter's box, but the height is that of a capital around the middle
    // of the box. So the empty room above and below the letters can't count as covered or as
    // leaving a frame.
    const Bounds letter{{box.x, box.Center().y - capital / 2}, {box.Right(), box.Center().y + capital / 2}};
    ink ? ink->Include(letter) : void(ink = letter);
  }
  return ink.value_or(Bounds());
}

// Holds plain pointers to the renderers of the scene, so it must not outlive the frame in which it
// was made. It serves for a single search, since Find() moves its result out.
class Finder {
 public:
  explicit Finder(Scene& scene) : scene_(scene), gate_(scene.System<InputGate>()) {
    const auto& drawing = scene.System<Drawing>();
    pixelsPerUnit_ = drawing.GetScreen().PixelsPerUnit();
    screen_ = Rectangle::FromCorners({}, drawing.GetScreen().Size());
  }

  std::vector<LayoutProblem> Find() {
    // With the gate closed nothing is found, which also makes the update forget the problems that
    // it was still counting.
    if (!gate_.IsOpen()) return {};
    for (const GameObject* root : scene_.Roots()) {
      for (Renderer* renderer : root->GetComponentsInChildren<Renderer>()) Collect(*renderer);
    }
    // Both lists are complete from here on. They must not grow during the checks, which keep
    // pointers to their elements.
    for (const Seen& text : texts_) CheckText(text);
    for (const GameObject* root : scene_.Roots()) {
      for (const BoxCollider* collider : root->GetComponentsInChildren<BoxCollider>()) CheckControl(*collider);
    }
    return std::move(problems_);
  }

 private:
  void Collect(Renderer& renderer) {
    if (!renderer.IsEnabled() || !gate_.Reaches(renderer.Object().Position().z)) return;
    const auto* text = dynamic_cast<const Text*>(&renderer);
    const auto* sprite = dynamic_cast<const SpriteRenderer*>(&renderer);
    // Faint things are left out. What passes is either a text or a SpriteRenderer with a sprite;
    // the casts and the sprite access in the checks below rely on that.
    if (text ? text->GetColor().a < 0.5f : !sprite || !sprite->GetSprite() || sprite->GetColor().a < 0.5f) return;
    const Bounds bounds = text ? InkOf(*text) : renderer.LocalBounds();
    const std::optional<Rectangle> area = AreaOnScreen(renderer.Object(), bounds);
    // The size and the place on the screen are tested before the clip rectangles, so that
    // something hidden or flattened to less than three units isn't looked at further.
    if (!area || area->height < kHidden || !area->Overlaps(screen_)) return;
    const Visibility visibility = VisibilityOf(renderer.Object(), bounds, renderer.GetSortingLayer());
    if (visibility == Visibility::None) return;
    (text ? texts_ : sprites_).push_back({&renderer, *area, visibility == Visibility::Whole});
  }

  static Visibility VisibilityOf(const GameObject& object, const Bounds& bounds, SortingLayer layer) {
    std::vector<ClipRectangle::Edge> edges;
    if (auto* clip = object.GetComponentInParent<ClipRectangle>()) clip->CollectEdges(layer, edges);
    return Test(Transformed(bounds, object.ToWorld()), edges);
  }

  /// In units; empty when no camera shows it.
  std::optional<Rectangle> AreaOnScreen(const GameObject& object, const Bounds& bounds) const {
    // The cameras are tried from the last to the first, and the first one that shows the object's
    // layer decides alone.
    for (const Camera* camera : scene_.System<Drawing>().Cameras() | std::views::reverse) {
      if (!camera->Layers().Contains(object.Layer())) continue;
      const Bounds world = Transformed(bounds, object.ToWorld());
      return Rectangle::FromCorners(camera->WorldToScreen(world.low).XY() / pixelsPerUnit_,
                                    camera->WorldToScreen(world.high).XY() / pixelsPerUnit_);
    }
    return {};
  }
  // On a screen of 1000 by 500 units, this is anything above 40,000 square units, such as 300 by
  // 150.
  bool IsPanel(const Rectangle& area) const { return AreaOf(area) > 0.08f * AreaOf(screen_); }
  /// A bar such as that of the bets is there all the time, so what it hides can never be seen. A banner of a
  /// celebration soon leaves.
  bool IsBar(const Seen& sprite) const {
    // On a screen of 1000 by 500 units, a bar is wider than 500 and lower than 125.
    return sprite.area.width > 0.5f * screen_.width && sprite.area.height < 0.25f * screen_.height &&
           sprite.renderer->GetSortingLayer() != SortingLayer::Celebration;
  }
  /// Whether `cover` is a part of something large, such as a menu, that is meant to hide what is behind it.
  bool IsOfPanel(const GameObject& cover, const GameObject& covered) const {
    // Climbs from the cover to the largest part that doesn't also hold the covered object. For
    // Page/Menu/Image over Page/Card/Price this is Page/Menu, whose visible sprites are then
    // measured together. A small image thus counts as a panel if its menu is large.
    const GameObject* part = &cover;
    while (part->Parent() && !covered.IsBelow(*part->Parent())) part = part->Parent();
    std::optional<Bounds> area;
    for (const Seen& sprite : sprites_) {
      const GameObject& object = sprite.renderer->Object();
      if (&object != part && !object.IsBelow(*part)) continue;
      const Bounds bounds{sprite.area.Low(), sprite.area.High()};
      area ? area->Include(bounds) : void(area = bounds);
    }
    return area && IsPanel(area->XY());
  }

  void Report(const Component& component, std::string_view what, const Component* other = nullptr) {
    problems_.push_back({NameOf(component.Object()),
                         fmt::format("{}{}", what, other ? " " + NameOf(other->Object()) : ""), TextOf(component)});
  }

  void CheckText(const Seen& text) {
    // A text that a clip rectangle cuts, as in a list that is being scrolled, is meant to be
    // incomplete.
    if (!text.isWhole || IsOnReel(*text.renderer)) return;
    const auto& shown = static_cast<const Text&>(*text.renderer);
    if (!IsInside(text.area, screen_, 0)) {
      if (!Scrolls(shown.Object())) Report(shown, "leaves the screen");
      return;
    }
    // The size as drawn, with the scale of all parents: a text of size 20 at a scale of 0.7 has 14
    // and is too small.
    const float size = shown.Size() * shown.Object().ToWorld().Direction({0, 1, 0}).y;
    if (size < kSmallestText) Report(shown, "is too small");
    const Seen* frame = nullptr;
    for (const Seen& sprite : sprites_) {
      // Sprites over the text may cover it. Of those under it, the topmost one that contains its
      // center is taken as its frame.
      if (Drawing::IsOver(*sprite.renderer, *text.renderer)) {
        if (IsCoveredBy(text, sprite) && !Scrolls(shown.Object())) Report(shown, "is covered by", sprite.renderer);
      } else if (IsSum(shown.GetText()) && IsOnReel(*sprite.renderer) && Touch(text, sprite)) {
        Report(shown, "lies over", sprite.renderer);
      } else if (sprite.area.Contains(text.area.Center()) &&
                 (!frame || Drawing::IsOver(*sprite.renderer, *frame->renderer))) {
        frame = &sprite;
      }
    }
    // Only a sliced sprite counts as a frame, and a large one is a panel on which texts may lie
    // anywhere. The text has to keep two units from each edge.
    if (frame && !IsPanel(frame->area) &&
        static_cast<const SpriteRenderer&>(*frame->renderer).Mode() == SpriteMode::Sliced &&
        !IsInside(text.area, frame->area, -kSmallestMargin))
      Report(shown, "leaves its frame", frame->renderer);
    for (const Seen& other : texts_) {
      // Only texts above this one are taken, so a pair is looked at once.
      if (&other != &text && other.isWhole && Drawing::IsOver(*other.renderer, *text.renderer))
        CheckOverlap(text, other);
    }
  }

  bool IsCoveredBy(const Seen& text, const Seen& sprite) const {
    const auto& shown = static_cast<const SpriteRenderer&>(*sprite.renderer);
    const std::optional<Border> edge = OpaqueEdges(*shown.GetSprite());
    if (!edge || shown.GetColor().a < 1) return false;
    // Turns the border from the sprite's own units into those of the screen: if a sprite 100 wide
    // is shown 50 wide, a border of 10 takes 5.
    const Vector2 scale = Scale(sprite.area.Size(), {1 / shown.Size().x, 1 / shown.Size().y});
    const bool isBar = IsBar(sprite);  // opaque up to its rounded ends
    const Rectangle opaque = isBar
                                 ? sprite.area
                                 : Rectangle::FromCorners(sprite.area.Low() + Scale({edge->left, edge->bottom}, scale),
                                                          sprite.area.High() - Scale({edge->right, edge->top}, scale));
    // Borders wider than the sprite would turn the rectangle inside out, and two negative sides
    // would give a positive area.
    const float hidden = opaque.width > 0 && opaque.height > 0 ? AreaOf(Intersection(text.area, opaque)) : 0;
    // A text that is hidden as a whole is a problem only under its own plate. For one of 4000
    // square units, up to 80 hidden are ignored, and 3800 or more count as the whole.
    if (hidden >= 0.95f * AreaOf(text.area)) return IsPlateOf(sprite.renderer->Object(), text.renderer->Object());
    return hidden > 0.02f * AreaOf(text.area) && hidden < 0.95f * AreaOf(text.area) &&
           (isBar || !IsOfPanel(sprite.renderer->Object(), text.renderer->Object()));
  }

  /// What else covers a whole text may have opened over it.
  static bool IsPlateOf(const GameObject& plate, const GameObject& text) {
    // The plate is the text's parent, or a sibling without children.
    return &plate == text.Parent() || (plate.Parent() == text.Parent() && plate.Children().empty());
  }

  void CheckOverlap(const Seen& lower, const Seen& upper) {
    if (TextOf(*lower.renderer) == TextOf(*upper.renderer)) return;  // a shadow
    if (Touch(upper, lower) && !IsOfPanel(upper.renderer->Object(), lower.renderer->Object()))
      Report(*lower.renderer, "overlaps", upper.renderer);
  }

  /// Whether one lies on the other, with no plate between them.
  bool Touch(const Seen& upper, const Seen& lower) const {
    const Rectangle common = Intersection(lower.area, upper.area);
    // Letters that only graze each other don't count: the common area must be at least a tenth of
    // the smaller one.
    if (AreaOf(common) < 0.1f * std::min(AreaOf(lower.area), AreaOf(upper.area))) return false;
    return std::ranges::none_of(sprites_, [&](const Seen& between) {
      return IsInside(common, between.area, 0) && Drawing::IsOver(*between.renderer, *lower.renderer) &&
             Drawing::IsOver(*upper.renderer, *between.renderer);
    });
  }

  /// The panel that the control belongs to, if it lies beside that and all others on it.
  const SpriteRenderer* PanelBeside(const GameObject& control, Vector2 center) const {
    const auto isPlate = [](const SpriteRenderer* sprite) { return sprite && sprite->Mode() == SpriteMode::Sliced; };
    // The nearest ancestor with a sliced sprite is the panel. Without one, there is nothing that
    // the control could lie beside.
    const GameObject* panel = control.Parent();
    while (panel && !isPlate(panel->GetComponent<SpriteRenderer>())) panel = panel->Parent();
    if (!panel) return nullptr;
    // Other sliced sprites on the panel may carry the control too, for instance a tab that sticks
    // out. Its own sprites are left out, since they would always contain its center.
    const bool isOnPanel = std::ranges::any_of(sprites_, [&](const Seen& seen) {
      const GameObject& object = seen.renderer->Object();
      return isPlate(static_cast<const SpriteRenderer*>(seen.renderer)) && seen.area.Contains(center) &&
             (&object == panel || object.IsBelow(*panel)) && &object != &control && !object.IsBelow(control);
    });
    return isOnPanel ? nullptr : panel->GetComponent<SpriteRenderer>();
  }

  void CheckControl(const BoxCollider& collider) {
    const GameObject& object = collider.Object();
    // Controls that can't take a touch now, for instance behind an open dialog, are passed over.
    if (!collider.IsEnabled() || !Robot::TakesTouches(object) || !gate_.MayBegin(object, object.Position().z)) return;
    const std::optional<Rectangle> area = AreaOnScreen(object, BoundsOf(collider));
    if (Scrolls(object) || !area || area->height < kHidden || IsPanel(*area)) return;
    auto* shown = object.GetComponentInChildren<Renderer>();
    const SortingLayer layer = shown ? shown->GetSortingLayer() : SortingLayer::Default;
    // A control has no layer of its own, so the clip rectangles are asked for that of its first
    // renderer. One that is partly cut isn't judged.
    if (VisibilityOf(object, BoundsOf(collider), layer) != Visibility::Whole) return;
    if (!screen_.Contains(area->Center())) return Report(collider, "is off the screen");
    if (const SpriteRenderer* panel = PanelBeside(object, area->Center())) Report(collider, "is beside", panel);
    for (const Seen& sprite : sprites_) {
      if (shown && IsPictureOver(sprite, object, *shown, *area)) Report(collider, "is covered by", sprite.renderer);
    }
    // Touches are tried at 25 points, in the middle of the cells of a grid of five by five. Six or
    // more of them have to hit something else, so a small overlap at an edge passes.
    constexpr int kSteps = 5, kMostCovered = 5;
    std::vector<const GameObject*> covers;
    for (int i = 0; i < kSteps * kSteps; ++i) {
      // Point 7 is in column 2 and row 1, which gives the shares 0.5 and 0.3 of the width and
      // height.
      const Vector2 share =
          (Vector2(static_cast<float>(i % kSteps), static_cast<float>(i / kSteps)) + Vector2(0.5f, 0.5f)) / kSteps;
      // The area is in units, while the pointers are asked in pixels.
      const Vector2 point = (area->Low() + Scale(area->Size(), share)) * pixelsPerUnit_;
      const GameObject* touched = scene_.System<Pointers>().ObjectAt(point);
      // A hit on a child or a parent of the control counts as a hit on the control.
      if (!touched || touched == &object || touched->IsBelow(object) || object.IsBelow(*touched)) continue;
      const auto touchedArea = AreaOnScreen(*touched, BoundsOf(*touched->GetComponent<BoxCollider>()));
      // This ends the whole check, and the covers found at earlier points are dropped with it.
      if (touchedArea && IsPanel(*touchedArea)) return;               // keeps touches from what is behind it
      if (touchedArea && IsInside(*touchedArea, *area, 0)) continue;  // a button on a row
      // Part of a larger menu that lies over the control hides it on purpose. If the control is
      // drawn over that part and yet loses the touch, the point still counts.
      if (IsOfPanel(*touched, object) && !IsDrawnOver(object, *touched)) return;
      covers.push_back(touched);
    }
    if (covers.size() > kMostCovered) Report(collider, "is covered by", covers.back()->GetComponent<BoxCollider>());
  }

  /// Frames, which are sliced, may lie around it, and an icon within it.
  bool IsPictureOver(const Seen& sprite, const GameObject& control, Renderer& shown, const Rectangle& area) const {
    const GameObject& object = sprite.renderer->Object();
    // Only a sibling without children counts, which contains the center and reaches beyond the
    // control.
    return static_cast<const SpriteRenderer&>(*sprite.renderer).Mode() != SpriteMode::Sliced &&
           sprite.area.Contains(area.Center()) && !IsInside(sprite.area, area, 0) && &object != &control &&
           object.Parent() == control.Parent() && object.Children().empty() && Drawing::IsOver(*sprite.renderer, shown);
  }

  Scene& scene_;
  const InputGate& gate_;
  float pixelsPerUnit_;
  Rectangle screen_;
  std::vector<Seen> texts_, sprites_;
  std::vector<LayoutProblem> problems_;
};

}  // namespace

std::vector<Problem> LayoutCheck::Update(const CheckedFrame& frame) {
  if (!frame.checksLayout || frame.now < next_) return {};
  next_ = frame.now + kSecondsBetweenChecks;
  // Keeps one problem for each name, the first found, so several copies of an object raise the
  // count only once in a look.
  std::map<std::string, LayoutProblem> problems;
  for (LayoutProblem& problem : Finder(frame.scene).Find()) {
    // The text isn't part of the name, so a label that changes, such as a counter, remains the
    // same problem. The name must be made before the problem is moved from.
    std::string name = fmt::format("{} {}", problem.object, problem.what);
    problems.emplace(std::move(name), std::move(problem));
  }
  // A problem that is missing from one look loses its count, so only looks in a row add up.
  // Negative entries stay, or a problem that comes back would be returned again.
  std::erase_if(checks_, [&](const auto& known) { return known.second >= 0 && !problems.contains(known.first); });
  std::vector<Problem> lasting;
  for (const auto& [name, problem] : problems) {
    int& checks = checks_[name];
    // A new entry starts at 0, so an ordinary problem goes through 1, 2 and 3 and is returned at
    // the fourth look.
    if (checks < 0 || ++checks < (IsSum(problem.text) ? kChecksOfSum : kChecksAtRest)) continue;
    checks = -1;
    const std::string text = problem.text.empty() ? "" : fmt::format(" \"{}\"", problem.text);
    lasting.push_back({problem.what + text, problem.object, Problem::Kind::Layout});
  }
  return lasting;
}

}  // namespace velkor::soak
