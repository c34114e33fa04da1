/*
 * Builds debug windows and fills them with controls. A window is a box with a collider and
 * components that fit it to the screen after each update. `DebugForm` first finds the width of a
 * control, then lets `Place` create its object and advance the position in the line, and adds
 * renderers last. Each renderer takes its sorting order from the nearest box above it, so a box
 * has to exist before anything is drawn on it.
 */
#include "devtools/gui/debug_form.h"

#include "base/text/text.h"
#include "engine/draw/clip_rectangle.h"
#include "engine/draw/drawing.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/gui/anchored_rectangle.h"
#include "engine/gui/button.h"
#include "engine/gui/input_text.h"
#include "engine/gui/scroll_rectangle.h"
#include "engine/gui/toggle.h"
#include "engine/input/box_collider.h"
#include "engine/resources.h"
#include "engine/scene/scene.h"
#include "engine/text/text.h"
#include "ui/viewport/viewport_manager.h"

namespace velkor::devtools {
namespace {

constexpr Color kPanelColor{0.08f, 0.09f, 0.12f, 0.98f}, kWindowColor{0.14f, 0.15f, 0.19f, 1},
    kButtonColor{0.18f, 0.34f, 0.56f, 1}, kInputColor{0.02f, 0.02f, 0.04f, 1}, kOffColor{0.22f, 0.24f, 0.29f, 1},
    kOnColor{0.72f, 0.42f, 0.08f, 1}, kHintColor{1, 1, 1, 0.4f};
constexpr float kTextSize = 26, kTextLine = 36, kPadding = 16;

// Makes `Keep` public, so that `KeepWith` can call it from outside.
struct SubscriptionOwner final : Component {
  using Component::Keep;
};

// Colors the box on its own object, which `AddControl` has to add before the toggle.
class ColoredToggle final : public Toggle {
  void Show() override { GetComponent<SpriteRenderer>()->SetColor(IsOn() ? kOnColor : kOffColor); }
};

Vector2 ScreenSize(const Component& component) { return component.GetScene().System<Drawing>().GetScreen().Size(); }

struct ShrinkToScreen final : Component {
  void OnLateUpdate() override {
    // Only the width counts, and nothing is enlarged: a window of 310 on a screen of 248 gets the
    // scale 0.8, on a wider screen than 310 it stays at 1.
    const float scale = std::min(1.f, ScreenSize(*this).x / GetComponent<SpriteRenderer>()->Size().x);
    if (scale != scale_) Object().SetLocalScale({scale, scale, 1});
    scale_ = scale;
  }

 private:
  float scale_ = 1;
};

/// Keeps its window on the screen, also when that is resized.
struct Draggable final : Component, DragTarget {
  // Remembers where the finger holds the window, so that its middle doesn't jump to the finger.
  void OnBeginDrag(const Pointer& pointer) override { grip_ = Object().Position().XY() - pointer.start.XY(); }
  void OnDrag(const Pointer& pointer) override {
    const Vector2 position = pointer.world.XY() + grip_, range = Range();
    // Stores a share of the range instead of a position, so it stays valid when the screen
    // changes.
    place = {std::clamp(position.x / range.x, -1.f, 1.f), std::clamp(position.y / range.y, -1.f, 1.f)};
  }
  // Applies `place` anew each time, which also covers a resized screen. The z coordinate stays, as
  // it holds the depth of the window.
  void OnLateUpdate() override { Object().SetLocalPosition({Scale(place, Range()), Object().LocalPosition().z}); }

  Vector2 place;

 private:
  // How far the middle can move each way: a window of 440 on a screen of 1000 has 280, so a
  // `place` of 0.5 puts it at 140.
  Vector2 Range() const { return (ScreenSize(*this) - GetComponent<SpriteRenderer>()->Size()) / 2; }

  Vector2 grip_;
};

/// Draws in front of the nearest renderer above it.
template <class T>
T& AddRenderer(GameObject& object) {
  // The search starts at the parent, which must exist, so the object's own box isn't found. On a
  // panel with the order 30000, a button's box gets 30001 and its caption 30002.
  const Renderer* behind = object.Parent()->GetComponentInParent<SpriteRenderer>();
  T& renderer = object.AddComponent<T>();
  renderer.SetSortingLayer(SortingLayer::ToolTip);
  if (behind) renderer.SetSortingOrder(behind->SortingOrder() + 1);
  return renderer;
}

Resources& ResourcesOf(const GameObject& object) { return Uses<Resources>(*object.GetServices()).Get<Resources>(); }

SpriteRenderer& AddBox(GameObject& object, Vector2 size, Color color) {
  auto& box = AddRenderer<SpriteRenderer>(object);
  box.SetSprite(ResourcesOf(object).Load<Sprite>("Debug/Box"));
  box.SetMode(SpriteMode::Sliced);
  box.SetSize(size);
  box.SetColor(color);
  return box;
}

Text& AddText(GameObject& object, std::string text, AnchorLocation anchor) {
  auto& label = AddRenderer<Text>(object);
  label.SetFont(ResourcesOf(object).Load<Font>("Sentences"));
  label.SetSize(kTextSize);
  label.SetColor({1, 1, 1, 1});
  // Without markup, tags in a text appear as they are written.
  label.SetMarkup(false);
  label.SetAnchor(anchor);
  label.SetText(std::move(text));
  return label;
}

GameObject& AddChild(GameObject& parent, std::string_view name, Vector3 position = {}) {
  GameObject& child = parent.GetScene().Create(std::string(name), &parent);
  child.SetLocalPosition(position);
  return child;
}

}  // namespace

GameObject& CreateDebugWindow(Uses<ui::ViewportManager> services, std::string name, Vector2 size, DebugDepth depth) {
  GameObject& viewport = services.Get<ui::ViewportManager>().Viewport();
  GameObject& window = viewport.GetScene().Create(std::move(name), &viewport, &services.Container());
  const int rank = static_cast<int>(depth);
  // Panel, log viewer and overlay get -850, -870 and -890, in step with their sorting orders
  // 30000, 30010 and 30020. The steps of 10 leave room for the boxes and texts nested in each
  // window.
  window.SetLocalPosition({0, 0, -850 - 20 * static_cast<float>(rank)});
  // Replaces the order that `AddRenderer` chose. This must happen before controls are added, since
  // they count up from it.
  AddBox(window, size, depth == DebugDepth::Panel ? kPanelColor : kWindowColor).SetSortingOrder(30'000 + 10 * rank);
  window.AddComponent<BoxCollider>().SetSize(size);
  window.AddComponent<ShrinkToScreen>();
  return window;
}

void MakeDraggable(GameObject& window, Vector2 place) { window.AddComponent<Draggable>().place = place; }

void KeepWith(GameObject& object, Subscription subscription) {
  // Several subscriptions of one object share a single owner.
  object.GetOrAddComponent<SubscriptionOwner>().Keep(std::move(subscription));
}

DebugForm DebugForm::CreateScrolling(GameObject& parent, const Rectangle& area) {
  GameObject& viewport = AddChild(parent, "Viewport", {area.Center(), -1});
  viewport.AddComponent<BoxCollider>();
  // The controls draw in the `ToolTip` layer, so clipping has to reach that far.
  viewport.AddComponent<ClipRectangle>().SetLastLayer(SortingLayer::ToolTip);
  auto& frame = viewport.AddComponent<AnchoredRectangle>();
  frame.SetSize(area.Size());
  frame.Place(area);

  GameObject& content = AddChild(viewport, "Content");
  auto& rectangle = content.AddComponent<AnchoredRectangle>();
  // Anchors and pivot are in the upper left corner, so the content grows downward from there, and
  // the form can start at the corner {}.
  rectangle.SetAnchors({0, 1}, {0, 1});
  rectangle.SetPivot({0, 1});
  // The initial size is that of the visible area; `Place` only ever makes it higher.
  rectangle.SetSize(area.Size());
  rectangle.SetAnchoredPosition({});

  auto& scroll = viewport.AddComponent<ScrollRectangle>();
  scroll.SetContent(&rectangle);
  scroll.SetHorizontal(false);
  scroll.SetMovement(ScrollMovement::Clamped);
  return {content, {}, area.width};
}

Text& DebugForm::AddLabel(std::string_view path, std::string text, float width, int lines) {
  // The width is measured before the text is moved away. Three lines need 3 * 36 = 108, while a
  // single one gets the 60 of a control, to line up with its neighbors.
  const Vector2 size(FitWidth(text, width), std::max(kLineHeight, kTextLine * static_cast<float>(lines)));
  Text& label =
      AddText(Place(path, size), std::move(text), lines > 1 ? AnchorLocation::UpperLeft : AnchorLocation::MiddleLeft);
  // `Place` puts the object in the middle of its space, so the area extends half the size each
  // way.
  label.SetArea(Rectangle::FromCorners(-size / 2, size / 2));
  label.SetWrapped(false);
  return label;
}

Button& DebugForm::AddButton(std::string_view path, std::string caption, std::function<void()> click, float width) {
  GameObject& object = AddControl(path, FitWidth(caption, width), kButtonColor);
  AddText(AddChild(object, "Text"), std::move(caption), AnchorLocation::MiddleCenter);
  auto& button = object.AddComponent<Button>();
  KeepWith(object, button.Clicked().AddListener(std::move(click)));
  return button;
}

Toggle& DebugForm::AddToggle(std::string_view path, std::string caption, float width) {
  // Starts in the color for off; `ColoredToggle::Show` changes it later.
  GameObject& object = AddControl(path, FitWidth(caption, width), kOffColor);
  AddText(AddChild(object, "Label"), std::move(caption), AnchorLocation::MiddleCenter);
  return object.AddComponent<ColoredToggle>();
}

InputText& DebugForm::AddInput(std::string_view path, std::string hint, float width) {
  GameObject& object = AddControl(path, width, kInputColor);
  // Moves the origin to the left edge plus padding, so that text, hint and caret start at the same
  // point: -134 for a width of 300.
  GameObject& area = AddChild(object, "Text Area", {kPadding - width / 2, 0});
  Text& label = AddText(AddChild(area, "Text"), {}, AnchorLocation::MiddleLeft);
  Text& placeholder = AddText(AddChild(area, "Placeholder"), std::move(hint), AnchorLocation::MiddleLeft);
  placeholder.SetColor(kHintColor);
  GameObject& caret = AddBox(AddChild(area, "Caret"), {3, kTextLine}, kOnColor).Object();
  auto& input = object.AddComponent<InputText>();
  input.SetParts(label, &placeholder.Object(), &caret);
  return input;
}

void DebugForm::NewLine() {
  // Does nothing on an empty line, so repeated calls add no gaps. After a first line with a height
  // of 60, the next one starts at 70.
  if (used_.x > 0) used_ = {0, used_.y + std::exchange(lineHeight_, 0) + kGap};
}

// The loop relies on `Destroy` removing the child from the list at once. Afterwards the form
// starts over at its old corner, and references to earlier controls are no longer valid.
void DebugForm::Clear() {
  while (!content_->Children().empty()) content_->Children().back()->Destroy();
  *this = {*content_, corner_, width_};
}

GameObject& DebugForm::Place(std::string_view path, Vector2 size) {
  // With a width of 410 and 210 used, a control of 200 still fits and one of 201 wraps. A control
  // wider than the form stays on its own line, as `NewLine` ignores an empty one.
  if (used_.x + size.x > width_) NewLine();
  const std::vector<std::string_view> names = Split(path, '/');
  GameObject* parent = content_;
  for (std::string_view name : std::span(names).first(names.size() - 1)) {
    GameObject* group = parent->Find(name);
    // Reuses a group that exists, so "LevelTo/InputField" and "LevelTo/Button" become siblings.
    // New groups are at the origin of their parent, which keeps positions in the space of the
    // content.
    parent = group ? group : &AddChild(*parent, name);
  }
  // `used_.y` counts downward while y points up, hence the minus signs.
  const Vector2 center = corner_ + Vector2(used_.x + size.x / 2, -used_.y - size.y / 2);
  used_.x += size.x + kGap;
  lineHeight_ = std::max(lineHeight_, size.y);
  // `CreateScrolling` gives its content such a rectangle. It has to grow with the lines, or the
  // last ones couldn't be scrolled to.
  if (auto* scrolled = content_->GetComponent<AnchoredRectangle>()) {
    scrolled->SetSize({width_, std::max(scrolled->Size().y, used_.y + lineHeight_)});
  }
  return AddChild(*parent, names.back(), {center, -1});
}

GameObject& DebugForm::AddControl(std::string_view path, float width, Color color) {
  const Vector2 size(width, kLineHeight);
  GameObject& object = Place(path, size);
  // Comes before any caption, which looks for this box to draw in front of it.
  AddBox(object, size, color);
  object.AddComponent<BoxCollider>().SetSize(size);
  return object;
}

float DebugForm::FitWidth(const std::string& text, float width) const {
  if (width > 0) return width;
  // Measures with a temporary label, so font and size are the same as in the real one. A text of
  // 100 gives 132 with padding; a very short or empty one gives 60, a square.
  GameObject& probe = AddChild(*content_, "Probe");
  const float textWidth = AddText(probe, text, AnchorLocation::MiddleLeft).TextSize().x;
  probe.Destroy();
  return std::max(kLineHeight, textWidth + 2 * kPadding);
}

}  // namespace velkor::devtools
