/*
 * Fits objects to texts, to other objects or to the screen. Most components here poll in their
 * update and write the result straight to their own object, while `SpriteAutoSize` reacts to a
 * change of its text, and the camera and collider helpers do their work once. They share no state;
 * what links them is the scene, since one may measure what another has just resized.
 * `AddLayoutBehaviours` registers them under the names that templates use.
 */
#include "ui/author_components/behaviours/layout_behaviours.h"

#include "base/log/static_logger.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/gui/anchored_rectangle.h"
#include "engine/gui/linear_layout.h"
#include "engine/input/box_collider.h"
#include "engine/scene/components.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"
#include "engine/text/text.h"
#include "ui/author_components/behaviours/behaviours.h"
#include "ui/rendered_bounds.h"
#include "ui/viewport/camera_manager.h"

namespace velkor::ui {

namespace {

/// A `LinearLayout` that arranges its children in every frame while "ForceUpdate" is on; a clip can switch that.
struct AnimatedLayout final : Component {
  void OnUpdate() override {
    // The flag is read anew in each update, so the arranging stops as soon as a clip turns it off.
    if (auto* layout = GetComponent<LinearLayout>(); layout && forcesUpdate) layout->Arrange();
  }
  friend void Describe(Fields& f, AnimatedLayout& c) { f("ForceUpdate", c.forcesUpdate); }

  bool forcesUpdate = false;
};

// `SpriteAutoSize` casts these values to `AnchorLocation`, so the order must stay the same as in
// that enum.
enum class ResizeAnchor : uint8_t {
  TopLeft,
  TopCentre,
  TopRight,
  MiddleLeft,
  MiddleCentre,
  MiddleRight,
  BottomLeft,
  BottomCentre,
  BottomRight
};
ENUM_NAMES(ResizeAnchor, TopLeft, TopCentre, TopRight, MiddleLeft, MiddleCentre, MiddleRight, BottomLeft, BottomCentre,
           BottomRight)

/// Sizes its sprite to a text whenever that changes, keeping the anchored edge in place.
struct SpriteAutoSize final : Component {
  struct Axis {
    float Fit(float present, float preferred) const {
      // With an offset of 20, a minimum of 50 and a maximum of 100, a text of 90 gives 100 and a
      // text of 10 gives 50. The default maximum of 0 is a real limit, not a sign for "no limit",
      // so an adjusted axis needs its own.
      return !isAdjusted ? present : preferred + offset < min ? min : std::min(preferred + offset, max);
    }
    bool isAdjusted = true;
    float offset = 0, min = 0, max = 0;
  };

  void OnEnabled() override {
    if (text) changes = text->Changed().AddListener([this] { AdjustSize(); });
    // Also fits at once, because the text may have changed while the component was disabled and
    // not listening.
    AdjustSize();
  }
  void OnDisabled() override { changes.End(); }
  void AdjustSize() {
    auto* sprite = GetComponent<SpriteRenderer>();
    if (!text || !sprite) return;
    const Vector2 old = sprite->Size(), preferred = text->TextSize();
    const Vector2 size(width.Fit(old.x, preferred.x), height.Fit(old.y, preferred.y));
    // A sprite drawn around its centre grows by half on both sides, and the move makes up for
    // that. With an anchor point at x = 0 and a width going from 100 to 140, it moves 40 * 0.5 =
    // 20 to the right, so its left edge stays. An anchor in the middle gives no move.
    const Vector2 move = Scale(size - old, Vector2(0.5f, 0.5f) - ToPoint(static_cast<AnchorLocation>(anchor)));
    sprite->SetSize(size);
    Object().SetLocalPosition(Object().LocalPosition() + move);
    GameObject& label = text->Object();
    // A label on this object or below it has already moved along; one elsewhere must be moved by
    // the same amount to stay on the sprite.
    if (&label != &Object() && !label.IsBelow(Object())) label.SetLocalPosition(label.LocalPosition() + move);
  }
  friend void Describe(Fields& f, SpriteAutoSize& c) {
    f("Text", c.text)("Anchor", c.anchor);
    f("EnableWidthAdjustment", c.width.isAdjusted)("OffsetWidth", c.width.offset);
    f("MinWidth", c.width.min)("MaxWidth", c.width.max);
    f("EnableHeightAdjustment", c.height.isAdjusted)("OffsetHeight", c.height.offset);
    f("MinHeight", c.height.min)("MaxHeight", c.height.max);
  }

  Ref<Text> text;
  ResizeAnchor anchor = ResizeAnchor::MiddleCentre;
  Axis width, height;
  Subscription changes;
};

enum class ReferenceType : uint8_t { RectTransform, SpriteRenderer };
ENUM_NAMES(ReferenceType, RectTransform, SpriteRenderer)
enum class ResizeRequirement : uint8_t { NeedResizeWidth, NeedResizeHeight };
ENUM_NAMES(ResizeRequirement, NeedResizeWidth, NeedResizeHeight)
enum class ResizeProperty : uint8_t { Height, Width };
ENUM_NAMES(ResizeProperty, Height, Width)
enum class ResizeKeyword : uint8_t { ResizeAlongWith, ResizeWhenExceed };
ENUM_NAMES(ResizeKeyword, ResizeAlongWith, ResizeWhenExceed)
enum class ResizeComparison : uint8_t {
  WhenValueGreaterThan,
  WhenValueGreaterThanOrEqualTo,
  WhenValueLessThan,
  WhenValueLessThanOrEqualTo
};
ENUM_NAMES(ResizeComparison, WhenValueGreaterThan, WhenValueGreaterThanOrEqualTo, WhenValueLessThan,
           WhenValueLessThanOrEqualTo)

struct ResizeCondition {
  bool Holds(Vector2 reference) const {
    using enum ResizeComparison;
    // Ignores the comparison and the value, but the condition's dimension still counts in
    // `AutoResizeSprite::Resizes`.
    if (keyword == ResizeKeyword::ResizeAlongWith) return true;
    const float size = dimension == ResizeProperty::Width ? reference.x : reference.y;
    // Equality is settled first, so that below "not greater" can only mean "less". A size of 80
    // against 100 with `WhenValueLessThan` compares false with false, and so holds.
    if (size == value) return comparison == WhenValueGreaterThanOrEqualTo || comparison == WhenValueLessThanOrEqualTo;
    return (size > value) == (comparison == WhenValueGreaterThan || comparison == WhenValueGreaterThanOrEqualTo);
  }

  ResizeProperty dimension{};
  ResizeKeyword keyword{};
  ResizeComparison comparison{};
  float value = 0;
};
void Describe(Fields& f, ResizeCondition& c) {
  f("Dimension", c.dimension)("Keyword", c.keyword)("Comparison", c.comparison)("Value", c.value);
}

/// Keeps a sliced or tiled sprite as wide or as tall as another object, while all its conditions hold.
struct AutoResizeSprite final : Component {
  void OnFirstFrame() override {
    if (!GetComponent<SpriteRenderer>()) QvLog::LogError("No Sprite Renderer Attanched.");
  }
  void OnUpdate() override {
    auto* sprite = GetComponent<SpriteRenderer>();
    // A simple sprite is left alone, as only the sliced and tiled modes are to be resized here.
    if (!sprite || sprite->Mode() == SpriteMode::Simple || !reference) return;
    const Vector2 size = ReferenceSize();
    // An empty list passes this test, but `Resizes` then finds no condition for either dimension,
    // and the sprite keeps its size.
    if (!std::ranges::all_of(conditions, [size](const ResizeCondition& c) { return c.Holds(size); })) return;
    // A base value of 10, an offset of 5 and a multiplier of 0.5 turn a reference of 200 into 115.
    const Vector2 wanted = baseValue + offset + Scale(multiplier, size);
    sprite->SetSize(
        Vector2(Resizes(ResizeRequirement::NeedResizeWidth, ResizeProperty::Width) ? wanted.x : sprite->Size().x,
                Resizes(ResizeRequirement::NeedResizeHeight, ResizeProperty::Height) ? wanted.y : sprite->Size().y));
  }
  // If the reference lacks the component that the type asks for, its size counts as zero. The
  // conditions are then tested against zero, and the wanted size is just base value plus offset.
  Vector2 ReferenceSize() const {
    if (type == ReferenceType::RectTransform) {
      const auto* rectangle = reference->GetComponent<AnchoredRectangle>();
      return rectangle ? rectangle->SizeDelta() : Vector2();
    }
    const auto* sprite = reference->GetComponent<SpriteRenderer>();
    return sprite ? sprite->Size() : Vector2();
  }
  // A dimension changes only if it is both listed as a requirement and named by at least one
  // condition. Asking for the width with conditions on the height alone changes nothing.
  bool Resizes(ResizeRequirement requirement, ResizeProperty dimension) const {
    return std::ranges::count(requirements, requirement) > 0 &&
           std::ranges::count(conditions, dimension, &ResizeCondition::dimension) > 0;
  }
  friend void Describe(Fields& f, AutoResizeSprite& c) {
    f("ReferenceObjectType", c.type)("ReferenceObject", c.reference)("Conditions", c.conditions);
    f("Requirements", c.requirements)("BaseValue", c.baseValue)("Offset", c.offset)("Multiplier", c.multiplier);
  }

  ReferenceType type{};
  Ref<GameObject> reference;
  std::vector<ResizeCondition> conditions;
  std::vector<ResizeRequirement> requirements;
  Vector2 baseValue, offset, multiplier{1, 1};
};

/// Scales an object that is two units wide and high so that it fills the screen, also after the window is resized.
struct FitToScreen final : Component {
  void Inject(CameraManager& manager) { cameras = &manager; }
  // Fits at creation, so that the object need not wait for its first late update. The camera
  // manager must have been injected by then.
  void OnCreated() override { OnLateUpdate(); }
  void OnLateUpdate() override {
    const Vector2 screen = cameras->MainCamera().VisibleSize();
    // Scales only when the visible size differs from the last one. A scale or offset changed in
    // between therefore has no effect from here until the screen changes.
    if (std::exchange(fitted, screen) == screen) return;
    const Vector3 scale = Object().LocalScale();
    // Half the screen, because the object is two units wide: a visible width of 1920 gives a scale
    // of 970 and so a width of 1940. The offset thus sticks out on each side.
    Object().SetLocalScale({fitsX ? screen.x / 2 + offset : scale.x, fitsY ? screen.y / 2 + offset : scale.y, scale.z});
  }
  friend void Describe(Fields& f, FitToScreen& c) { f("ResolutionOffset", c.offset)("FitX", c.fitsX)("FitY", c.fitsY); }

  CameraManager* cameras = nullptr;
  float offset = 10;
  bool fitsX = true, fitsY = true;
  Vector2 fitted;
};

struct FollowTransform final : Component {
  void OnUpdate() override {
    // The offset is added to the world position, so it does not turn or scale with the followed
    // object.
    if (followed) Object().SetPosition(followed->Position() + offset);
  }
  friend void Describe(Fields& f, FollowTransform& c) { f("TransformToFollow", c.followed)("FollowOffset", c.offset); }

  Ref<GameObject> followed;
  Vector3 offset;
};

/// Chooses a perspective camera's field of view by the shape of the screen.
struct AdjustFOV final : Component {
  void OnFirstFrame() override {
    // The names refer to the screen, not the angle: 16:9 is about 1.78 and gets `wide`, 4:3 is
    // about 1.33 and gets `narrow`. It runs in the first frame only, so a later resize keeps the
    // angle.
    if (camera) camera->SetFieldOfView(camera->VisibleSize().x / camera->VisibleSize().y >= 1.7f ? wide : narrow);
  }
  friend void Describe(Fields& f, AdjustFOV& c) {
    f("PerspectiveCam", c.camera)("Fov_16_9", c.wide)("Fov_4_3", c.narrow);
  }

  Ref<Camera> camera;
  float wide = 45, narrow = 50;
};

/// Gives its object a collider of its rectangle's size, once the layout has settled.
struct UIBoxColliderCreator final : Component {
  void OnEnabled() override {
    // An existing collider is kept, so enabling the object again does not add a second one.
    if (!GetComponent<BoxCollider>()) StartTask(CoCreate());
  }
  Task<> CoCreate() {
    co_await Seconds(0.1);
    const auto* rectangle = GetComponent<AnchoredRectangle>();
    if (!rectangle) co_return;
    auto& collider = Object().AddComponent<BoxCollider>();
    collider.SetSize({rectangle->Size(), 1});
    // The centre comes from the rectangle's area, so the collider also fits when the origin is not
    // in the middle.
    collider.SetCenter({rectangle->Area().Center(), centerZ});
  }
  friend void Describe(Fields& f, UIBoxColliderCreator& c) { f("CenterZ", c.centerZ); }

  float centerZ = 0;
};

}  // namespace

void RendererBoundsAnchor::OnUpdate() {
  // With `runsOnlyOnce_` set, this update does nothing, and the position changes only when
  // `UpdateAnchor` is called from elsewhere, such as by its message.
  if (!runsOnlyOnce_) UpdateAnchor();
}

void RendererBoundsAnchor::UpdateAnchor() {
  if (!target_) return QvLog::LogWarning("Cannot anchor to null target.");
  const Vector3 center = target_->Object().Position(), half(0.5f, 0.5f, 0.5f);
  // Starts from a cube of one unit around the target, so there are bounds even without a renderer.
  // They never get smaller than that cube.
  Bounds bounds{center - half, center + half};
  for (const Renderer* shown : target_->Object().GetComponentsInChildren<Renderer>())
    bounds.Include(shown->WorldBounds());
  // Half of the object's own size in world units, or zero if it is not to count.
  const Vector3 own = countsOwnSize_ ? Transformed(RenderedBounds(Object()), Object().ToWorld()).Size() / 2 : Vector3();
  Vector3 position(center.XY(), Object().Position().z);
  if (side_ == AnchorSide::Left) position.x = bounds.low.x - own.x - padding_;
  // With the target's right edge at 3, an own width of 2 and a padding of 0.5, the object goes to
  // 3 + 1 + 0.5 = 4.5. On the other axis it keeps the target's centre, and its own z stays.
  if (side_ == AnchorSide::Right) position.x = bounds.high.x + own.x + padding_;
  if (side_ == AnchorSide::Top) position.y = bounds.high.y + own.y + padding_;
  if (side_ == AnchorSide::Bottom) position.y = bounds.low.y - own.y - padding_;
  // A coordinate that is not a number becomes 0, so it does not reach the object's transform.
  Object().SetPosition({std::isnan(position.x) ? 0 : position.x, std::isnan(position.y) ? 0 : position.y, position.z});
}

void Describe(Fields& f, RendererBoundsAnchor& anchor) {
  f("Target", anchor.target_)("AnchorLocation", anchor.side_)("Padding", anchor.padding_);
  f("RunOnlyOnce", anchor.runsOnlyOnce_)("WithBoundSize", anchor.countsOwnSize_);
  f.Message("UpdateAnchor", &RendererBoundsAnchor::UpdateAnchor);
}

// Except for `RendererBoundsAnchor`, which the header declares, these types are local to this
// source, so other code reaches them only by the names given here.
void AddLayoutBehaviours(Components& components) {
  components.Add<AdjustFOV>("AdjustFOV");
  components.Add<AnimatedLayout>("AnimatedLayout");
  components.Add<AutoResizeSprite>("AutoResizeSprite");
  components.Add<FitToScreen>("FitToScreen");
  components.Add<FollowTransform>("FollowTransform");
  components.Add<RendererBoundsAnchor>("RendererBoundsAnchor");
  components.Add<SpriteAutoSize>("SpriteAutoSize");
  components.Add<UIBoxColliderCreator>("UIBoxColliderCreator");
}

}  // namespace velkor::ui
