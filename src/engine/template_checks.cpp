/*
 * Finds mistakes that show only when a template's objects are looked at together. Three walks over
 * the tree run in a fixed order: rectangles and canvases are set up, linear layouts are arranged,
 * then the clips of timelines and animators are matched against the objects they animate. After
 * that the colliders are gathered with their boxes in the world, and each pair is tested for
 * whether the order of hits agrees with the order of drawing. The boxes depend on the layout, so
 * they must be taken after the first two walks.
 */
#include "engine/template_checks.h"

#include "engine/animation/animator.h"
#include "engine/animation/timeline.h"
#include "engine/draw/drawing.h"
#include "engine/gui/anchored_rectangle.h"
#include "engine/gui/canvas.h"
#include "engine/gui/linear_layout.h"
#include "engine/input/box_collider.h"

#include <algorithm>

namespace velkor {
namespace {

/// A collider, and the renderer that shows it.
struct Touchable {
  GameObject* object;
  // In world space, so that boxes of different objects can be compared.
  Bounds box;
  Renderer* image;
};

/// By a ray along z, as cameras look.
bool IsHitBefore(const Touchable& a, const Touchable& b) {
  // The lower front side is hit first, but differences up to 0.01 count as none. Fronts at -1 and
  // 0 are decided by z; fronts at -1 and -0.995 are left to the order of the objects.
  const float distance = a.box.low.z - b.box.low.z;
  return std::abs(distance) > 0.01f ? distance < 0 : a.object->ComesAfter(*b.object);
}

bool Overlap(const Rectangle& a, const Rectangle& b) {
  const Rectangle common = Intersection(a, b);
  // Boxes that only touch, or share a strip no wider than 1, don't count: 0 to 100 and 99.5 to 200
  // share just 0.5.
  return common.width > 1 && common.height > 1;
}

class Checker {
 public:
  Checker(std::string_view file, const GameObject& root) : file_(file), root_(root) {}

  // Good for one call per checker, since the mistakes are moved out and the touchables stay.
  std::vector<TemplateMistake> Check() {
    Visit(root_, [](Component& component) {
      if (auto* rectangle = ComponentAs<AnchoredRectangle>(component)) rectangle->OnCreated();
      if (auto* canvas = ComponentAs<Canvas>(component)) canvas->OnCreated();
    });
    Visit(root_, [](Component& component) {
      // Needs a walk of its own, as by now every rectangle and canvas in the tree is set up, not
      // just those visited so far.
      if (auto* layout = ComponentAs<LinearLayout>(component)) layout->Arrange();
    });
    Visit(root_, [this](Component& component) {
      if (const auto* timeline = ComponentAs<Timeline>(component)) CheckClip(timeline->Clip(), component.Object());
      const auto* animator = ComponentAs<Animator>(component);
      if (!animator || !animator->Controller()) return;
      for (const auto& state : animator->Controller()->states) CheckClip(state.clip, component.Object());
    });
    CollectTouchables(root_);
    for (size_t i = 0; i < touchables_.size(); ++i) {
      // With j below i, each pair is compared once and nothing with itself.
      for (size_t j = 0; j < i; ++j) CheckOrder(touchables_[i], touchables_[j]);
    }
    return std::move(mistakes_);
  }

 private:
  template <class Call>
  static void Visit(const GameObject& object, Call call) {
    // An object's own components come before those of its children, so parents are set up first.
    for (const auto& component : object.Components()) call(*component);
    for (const GameObject* child : object.Children()) Visit(*child, call);
  }

  void CheckClip(const Shared<AnimationClip>& clip, GameObject& animated) {
    if (!clip) return;
    for (const std::string& missing : FindMissing(*clip, animated)) {
      Add(animated, fmt::format("animation \"{}\" finds no {}", clip->name, missing));
    }
    for (const AnimationClip::Event& event : clip->events) {
      if (animated.Takes(event.message)) continue;
      Add(animated, fmt::format("nobody takes the event \"{}\" of animation \"{}\"", event.message, clip->name));
    }
  }

  void CollectTouchables(const GameObject& object) {
    // An inactive object is left out with all below it. The root is exempt, as a template may well
    // start inactive.
    if (!object.IsActive() && &object != &root_) return;
    const auto* collider = object.GetComponent<BoxCollider>();
    if (collider && collider->IsEnabled()) {
      const Vector3 half = collider->Size() / 2;
      const Bounds box{collider->Center() - half, collider->Center() + half};
      const std::vector<Renderer*> images = object.GetComponentsInChildren<Renderer>(true);
      // A canvas is a renderer too but doesn't count as the picture. A collider for which no other
      // renderer is found is left out.
      const auto image = std::ranges::find_if(images, [](auto* renderer) { return !ComponentAs<Canvas>(*renderer); });
      if (image != images.end()) {
        touchables_.push_back({&collider->Object(), Transformed(box, object.ToWorld()), *image});
      }
    }
    for (const GameObject* child : object.Children()) CollectTouchables(*child);
  }

  void CheckOrder(const Touchable& a, const Touchable& b) {
    // Of objects in different layers, the cameras decide.
    if (a.image == b.image || a.object->Layer() != b.object->Layer()) return;
    const bool isAHit = IsHitBefore(a, b);
    // Only a contradiction goes on: a is hit first though b is drawn over it, or the other way
    // round.
    if (isAHit == Drawing::IsOver(*a.image, *b.image)) return;
    const Touchable &hit = isAHit ? a : b, &seen = isAHit ? b : a;
    // The colliders must share a spot, and the upper picture must really reach the collider that
    // takes the finger.
    if (!Overlap(hit.box.XY(), seen.box.XY()) || !Overlap(hit.box.XY(), seen.image->WorldBounds().XY())) return;
    Add(*hit.object, fmt::format("{} covers it, but a finger there hits this one", PathOf(*seen.object)));
  }

  std::string PathOf(const GameObject& object) const { return &object == &root_ ? "." : object.Path(&root_); }
  void Add(const GameObject& object, std::string message) {
    mistakes_.push_back({file_, PathOf(object), std::move(message)});
  }

  std::string file_;
  // Held by reference, so the template must outlive the checker.
  const GameObject& root_;
  std::vector<Touchable> touchables_;
  std::vector<TemplateMistake> mistakes_;
};

}  // namespace

std::vector<TemplateMistake> CheckTemplate(std::string_view path, const Template& checked) {
  // Setting up and arranging run on the template's own components, not on a copy.
  return Checker(path, checked.Root()).Check();
}

}  // namespace velkor
