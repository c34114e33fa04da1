/*
 * Two helpers for scroll views: one makes a layer scroll at a speed different from the content,
 * the other keeps colliders inside the content from reacting during a drag. The parallax layer
 * measures how far the content has moved since the first frame and corrects its own local
 * position. The collider control listens to the scroll view's drag events, remembers which
 * colliders it switched off, and restores just those after a delay or when it is itself disabled.
 */
#include "engine/gui/scroll_rectangle.h"
#include "engine/input/box_collider.h"
#include "engine/scene/components.h"
#include "ui/author_components/behaviours/behaviours.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {

namespace {

enum class UpdateMode : uint8_t { Update, LateUpdate, FixedUpdate, TimeScaleIndependentUpdate };
ENUM_NAMES(UpdateMode, Update, LateUpdate, FixedUpdate, TimeScaleIndependentUpdate)

/// As a child of a scroll view's content, it travels "Speed" times as far as the content.
struct ScrollRectParallaxLayer final : Component {
  void OnFirstFrame() override {
    start = Object().LocalPosition();
    if (content) contentStartX = content->Position().x;
  }
  void OnUpdate() override {
    if (mode == UpdateMode::Update || mode == UpdateMode::FixedUpdate) UpdatePosition();
  }
  void OnLateUpdate() override {
    if (mode == UpdateMode::LateUpdate) UpdatePosition();
  }
  void UpdatePosition() {
    // As a child the layer already moves with the content, so only the unwanted share is taken
    // back. If the content has moved by 100 and the speed is 0.25, the layer shifts by -75 and
    // travels 25 in all, at unit scale. Speed 1 leaves it fixed to the content, 0 makes it stand
    // still.
    if (content) Object().SetLocalPosition(start - Vector3((content->Position().x - contentStartX) * (1 - speed), 0));
  }
  friend void Describe(Fields& f, ScrollRectParallaxLayer& c) {
    f("UpdateMode", c.mode)("Content", c.content)("Speed", c.speed);
  }

  UpdateMode mode = UpdateMode::LateUpdate;
  Ref<GameObject> content;
  float speed = 1, contentStartX = 0;
  Vector3 start;
};

/// Switches off the colliders in a scroll view during a drag and shortly after it.
class ScrollColliderControl final : public Component {
 public:
  void OnCreated() override {
    if (!scroll_) scroll_ = GetComponent<ScrollRectangle>();
    if (!scroll_) return;
    Keep(scroll_->DragBegan().AddListener([this](const Pointer&) { DisableColliders(); }));
    Keep(scroll_->DragEnded().AddListener([this](const Pointer&) {
      if (IsActiveAndEnabled()) StartTask(CoRestoreLater());
    }));
  }
  // Without this, disabling the component during a drag would leave the colliders off.
  void OnDisabled() override { Restore(); }
  friend void Describe(Fields& f, ScrollColliderControl& c) {
    f("ScrollView", c.scroll_)("DelayedEnableTime", c.delay_);
  }

 private:
  void DisableColliders() {
    // Cancels a restore still waiting from the last drag, which would otherwise switch the
    // colliders on in the middle of this one.
    StopTasks();
    if (!IsActiveAndEnabled() || !scroll_->Content()) return;
    for (BoxCollider* collider : scroll_->Content()->Object().GetComponentsInChildren<BoxCollider>(true)) {
      // Colliders that were already off are not recorded, so Restore doesn't enable them. If a new
      // drag begins before the restore, those recorded by the last drag stay in the list.
      if (collider->IsEnabled()) disabled_.emplace_back(collider);
      collider->SetEnabled(false);
    }
  }
  Task<> CoRestoreLater() {
    co_await Seconds(delay_);
    Restore();
  }
  void Restore() {
    // The list is emptied before the loop, so a second call finds nothing to do.
    for (const Ref<BoxCollider>& collider : std::exchange(disabled_, {})) {
      if (collider) collider->SetEnabled(true);
    }
  }

  Ref<ScrollRectangle> scroll_;
  float delay_ = 0.2f;
  std::vector<Ref<BoxCollider>> disabled_;
};

}  // namespace

void AddScrollBehaviours(Components& components) {
  components.Add<ScrollColliderControl>("ScrollColliderControl");
  components.Add<ScrollRectParallaxLayer>("ScrollRectParallaxLayer");
}

}  // namespace velkor::ui
