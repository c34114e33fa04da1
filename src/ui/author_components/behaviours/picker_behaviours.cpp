/*
 * Lets a moving collider choose one of several options by the hotspot it covers, then clicks the
 * chosen option's button when a touch is released. ColliderToggle tests the overlap on each update
 * and holds the current hotspot and option, matched by object name. ActionFromFirstTouch finds
 * that toggle below its own object, asks it for the active option on a release, and drops its
 * reference after one pick. The lookups by name run once, on the first frame, so the named objects
 * must exist by then.
 */
#include "engine/animation/animator.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/input/box_collider.h"
#include "engine/input/input.h"
#include "engine/input/input_gate.h"
#include "engine/scene/components.h"
#include "engine/scene/scene.h"
#include "ui/author_components/behaviours/behaviours.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/raycast_manager.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {

namespace {

// The corners are taken in the collider's own space and then carried into the world, so the
// object's placement counts. Depth is dropped: colliders at different z can still overlap. A
// centre of (1, 0) with size (2, 2) gives x from 0 to 2 and y from -1 to 1 before the transform.
Rectangle WorldArea(const BoxCollider& collider) {
  const Vector3 half = collider.Size() / 2;
  return Transformed({collider.Center() - half, collider.Center() + half}, collider.Object().ToWorld()).XY();
}

std::vector<Ref<BoxCollider>> CollidersBelow(const GameObject* parent) {
  if (!parent) return {};
  const std::vector<BoxCollider*> colliders = parent->GetComponentsInChildren<BoxCollider>();
  return {colliders.begin(), colliders.end()};
}

// Does nothing if the object is missing or inactive, has no animator, or the trigger name is
// empty.
void TriggerIfShown(const Ref<GameObject>& object, const std::string& trigger) {
  auto* animator = object && object->IsActiveInHierarchy() ? object->GetComponent<Animator>() : nullptr;
  if (animator && !trigger.empty()) animator->SetTrigger(trigger);
}

/// While its own collider overlaps a hotspot, the pick option of the same name is enabled and an indicator shows that.
class ColliderToggle final : public Component {
 public:
  BoxCollider* GetActivePickerCollider() const { return activeOption_.Get(); }

  void OnFirstFrame() override {
    if (!optionsName_.empty()) options_ = CollidersBelow(GetScene().FindDeep(optionsName_));
    // Options start disabled; after this, Enter switches on at most one at a time.
    for (const Ref<BoxCollider>& option : options_) option->SetEnabled(false);
    hotspots_ = CollidersBelow(hotspotParent_.Get());
    if (!buttonName_.empty()) button_ = GetScene().FindDeep(buttonName_);
    ShowColor(inactiveColor_);
    if (hint_) StartTask(CoShowHint());
  }
  void OnUpdate() override {
    const auto* own = GetComponent<BoxCollider>();
    const auto overlaps = [own](const Ref<BoxCollider>& hotspot) {
      return own && hotspot && hotspot->IsActiveAndEnabled() && WorldArea(*own).Overlaps(WorldArea(*hotspot));
    };
    // The current hotspot is kept for as long as it overlaps, even if another one does too, so the
    // choice doesn't flicker between neighbours. A null hotspot counts as not overlapping, which
    // covers the time before the first one is entered.
    if (overlaps(activeHotspot_)) return;
    if (activeHotspot_ || activeOption_) Leave();
    if (const auto hotspot = std::ranges::find_if(hotspots_, overlaps); hotspot != hotspots_.end()) Enter(**hotspot);
  }

  friend void Describe(Fields& f, ColliderToggle& c) {
    f("PickOptionParent", c.optionsName_)("HotspotParent", c.hotspotParent_)("ButtonName", c.buttonName_);
    f("InactivePath", c.inactivePath_)("ActivePath", c.activePath_)("ColorIndicator", c.indicatorPath_);
    f("ActiveColor", c.activeColor_)("InactiveColor", c.inactiveColor_);
    f("WaitTime", c.hintDelay_)("PickerMessage", c.hint_)("MessageTrigger", c.hintTrigger_);
  }

 private:
  void Enter(BoxCollider& hotspot) {
    activeHotspot_ = hotspot;
    // Cancels the hint if it is still waiting for its delay. It then doesn't appear later either,
    // as the task is started on the first frame only.
    StopTasks();
    TriggerIfShown(hint_, hintTrigger_);
    for (const Ref<BoxCollider>& option : options_) {
      // The first option with the hotspot's name wins. Without a match the hotspot stays active
      // with no option, and no other hotspot is tried until this one is left.
      if (!option || option->Object().Name() != hotspot.Object().Name()) continue;
      activeOption_ = option;
      ShowOption(true);
      return;
    }
  }
  void Leave() {
    if (activeOption_) ShowOption(false);
    // Cleared last, because ShowOption works on activeOption_.
    activeOption_ = activeHotspot_ = nullptr;
  }
  void ShowOption(bool isActive) {
    activeOption_->SetEnabled(isActive);
    ShowPart(FindIndicator(inactivePath_), !isActive);
    ShowPart(FindIndicator(activePath_), isActive);
    ShowColor(isActive ? activeColor_ : inactiveColor_);
  }
  void ShowColor(Color color) {
    if (auto* sprite = ComponentOf<SpriteRenderer>(FindIndicator(indicatorPath_))) sprite->SetColor(color);
  }
  GameObject* FindIndicator(const std::string& path) const {
    return button_ && !path.empty() ? button_->Find(path) : nullptr;
  }
  Task<> CoShowHint() {
    co_await Seconds(hintDelay_);
    ShowPart(hint_, true);
  }

  std::string optionsName_, buttonName_;                   // of objects anywhere in the scene
  std::string inactivePath_, activePath_, indicatorPath_;  // below the button
  Color activeColor_, inactiveColor_;
  Ref<GameObject> hotspotParent_, hint_;
  float hintDelay_ = 0;
  std::string hintTrigger_;

  std::vector<Ref<BoxCollider>> options_, hotspots_;
  Ref<GameObject> button_;
  Ref<BoxCollider> activeHotspot_, activeOption_;
};

/// A touch on its collider fires animator triggers. The first release while the `ColliderToggle` below it has an active
/// option clicks that option's button.
struct ActionFromFirstTouch final : Component {
  void Inject(RaycastManager& manager) { raycasts = &manager; }
  void OnFirstFrame() override {
    // A name, if given, takes precedence over the object set through "Triggered".
    if (!triggeredName.empty()) triggered = GetScene().FindDeep(triggeredName);
    toggle = Object().GetComponentInChildren<ColliderToggle>();
  }
  void OnUpdate() override {
    const auto& gate = GetScene().System<InputGate>();
    const std::span<const Touch> touches = GetScene().System<Input>().Touches();
    if (touches.empty() || !gate.MayBegin(Object(), Object().Position().z)) return;
    // The release isn't raycast, so it picks wherever the finger is lifted; only the start of a
    // touch has to hit this object's collider.
    if (touches.front().phase == TouchPhase::Ended) Pick();
    if (touches.front().phase != TouchPhase::Began) return;
    const std::optional<RayHit> hit = raycasts->Raycast(touches.front().position);
    if (!hit || &hit->collider->Object() != &Object()) return;
    TriggerIfShown(triggered, trigger);
    TriggerIfShown(message, messageTrigger);
  }
  void Pick() {
    const BoxCollider* option = toggle ? toggle->GetActivePickerCollider() : nullptr;
    // A release without an active option keeps the toggle, so a later release can still pick.
    if (!option) return;
    toggle = nullptr;
    if (auto* own = GetComponent<BoxCollider>()) own->SetEnabled(false);
    if (auto* button = option->GetComponent<BaseButton>()) button->Click();
  }
  friend void Describe(Fields& f, ActionFromFirstTouch& c) {
    f("NameOfObjectToBeTrigger", c.triggeredName)("Triggered", c.triggered)("TriggerName", c.trigger);
    f("Message", c.message)("MessageTriggerName", c.messageTrigger);
  }

  RaycastManager* raycasts = nullptr;
  std::string triggeredName, trigger, messageTrigger;
  Ref<GameObject> triggered, message;
  Ref<ColliderToggle> toggle;  // null once it has picked
};

}  // namespace

void AddPickerBehaviours(Components& components) {
  components.Add<ActionFromFirstTouch>("ActionFromFirstTouch");
  components.Add<ColliderToggle>("ColliderToggle");
}

}  // namespace velkor::ui
