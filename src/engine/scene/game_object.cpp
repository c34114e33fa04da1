/*
 * Keeps the tree of scene objects and tells their components about its changes. An object stands
 * in its parent's children or, without a parent, in the scene's roots. Changes of activity, of
 * parent and destruction first collect the affected components in SceneHooks, then run the hooks
 * in separate walks, since hooks may change the tree meanwhile. Destroyed objects are handed to
 * the scene's endedObjects_.
 */
#include "engine/scene/game_object.h"

#include "base/log/log.h"
#include "engine/scene/scene_hooks.h"

namespace velkor {

using detail::SceneHooks;

namespace detail {

GameObject* FindIn(std::span<GameObject* const> objects, std::string_view path, bool onlyActive) {
  size_t slash = path.find('/');
  // For "a/b/c" this is "a", and "b/c" is left for the children; without a slash it is the whole
  // path.
  std::string_view name = path.substr(0, slash);
  for (GameObject* object : objects) {
    if (object->Name() != name || (onlyActive && !object->IsActiveInHierarchy())) continue;
    if (slash == path.npos) return object;
    // Of several of one name, the first that holds the rest of the path.
    if (GameObject* found = FindIn(object->Children(), path.substr(slash + 1), onlyActive)) return found;
  }
  return nullptr;
}

// Goes depth first: a match deep below an earlier sibling is found before a later sibling of that
// name.
GameObject* FindDeepIn(std::span<GameObject* const> objects, std::string_view name, bool onlyActive) {
  for (GameObject* object : objects) {
    if (onlyActive && !object->IsActiveInHierarchy()) continue;
    if (object->Name() == name) return object;
    if (GameObject* found = FindDeepIn(object->Children(), name, onlyActive)) return found;
  }
  return nullptr;
}

}  // namespace detail

GameObject::GameObject(Scene& scene, std::string name, Services* services)
    : scene_(&scene), services_(services), creationNumber_(++scene.lastCreationNumber_), name_(std::move(name)) {}

GameObject::~GameObject() = default;

void GameObject::SetTag(std::string tag) {
  // The scene's list changes only when a tag appears or disappears; replacing one tag by another
  // leaves the object where it is.
  if (tag.empty() != tag_.empty()) {
    if (tag.empty()) {
      std::erase(scene_->tagged_, this);
    } else {
      scene_->tagged_.push_back(this);
    }
  }
  tag_ = std::move(tag);
}

void GameObject::SetLayerRecursively(RenderLayer layer) {
  SetLayer(layer);
  for (GameObject* child : children_) child->SetLayerRecursively(layer);
}

std::vector<GameObject*>& GameObject::Siblings() const { return parent_ ? parent_->children_ : scene_->roots_; }

void GameObject::Attach(GameObject* parent) {
  parent_ = parent;
  Siblings().push_back(this);
  ++scene_->treeVersion_;
}

// Leaves parent_ as it is: SetSiblingIndex then inserts into the same list, and hooks during
// Destroy still get the full Path.
void GameObject::Detach() {
  std::erase(Siblings(), this);
  ++scene_->treeVersion_;
}

void GameObject::SetParent(GameObject* parent, bool keepWorldPlace) {
  if (parent == parent_) return;
  // Below itself or its own descendant, the object would close a loop, and walks up through
  // parent_ would never end.
  if (isEnding_ || (parent && (parent->isEnding_ || parent == this || parent->IsBelow(*this)))) {
    Logger::Get("ENGINE").Error("{} can't become a child of {}", Path(), parent ? parent->Path() : "the scene");
    return;
  }
  if (keepWorldPlace) TakePlaceWithin(parent);
  Detach();
  Attach(parent);
  MarkPlaceStale();
  // Comes before the parent hooks, so that a component first created by this move is told of it,
  // too.
  ApplyActivity();
  SceneHooks hooks(*scene_);
  ListForParentChanged(hooks);
  hooks.ForEach([](Component& component) {
    if (component.isCreated_ && component.IsAlive()) component.Call(&Component::OnParentChanged);
  });
}

void GameObject::ListForParentChanged(SceneHooks& hooks) const {
  for (const auto& component : components_) {
    if (component->Type().hasParentChanged) hooks.Add(*component);
  }
  for (const GameObject* child : children_) child->ListForParentChanged(hooks);
}

int GameObject::SiblingIndex() const {
  const auto& siblings = Siblings();
  return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void GameObject::SetSiblingIndex(int index) {
  if (isEnding_) return;
  Detach();
  auto& siblings = Siblings();
  // The index counts without the object itself: in A, B, C, moving A to 1 gives B, A, C, and 9 is
  // clamped to 2, the end.
  siblings.insert(siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size())), this);
}

bool GameObject::IsBelow(const GameObject& other) const {
  for (const GameObject* above = parent_; above; above = above->parent_) {
    if (above == &other) return true;
  }
  return false;
}

GameObject* GameObject::Find(std::string_view path) const { return detail::FindIn(children_, path, false); }

GameObject& GameObject::Require(std::string_view path) const {
  GameObject* object = Find(path);
  if (!object) throw std::runtime_error(fmt::format("{} has no child \"{}\".", Path(), path));
  return *object;
}

void GameObject::ThrowMissingComponent(TypeKey type) const {
  throw std::runtime_error(fmt::format("{} has no component {}.", Path(), BindingKey{type, {}}.ToText()));
}

GameObject* GameObject::FindDeep(std::string_view name) const { return detail::FindDeepIn(children_, name, false); }

std::string GameObject::Path(const GameObject* above) const {
  // The object given as above is left out: for root/menu/ok, Path(root) gives menu/ok.
  return parent_ && parent_ != above ? parent_->Path(above) + "/" + name_ : name_;
}

// Compares places in a walk that visits parents before children. Both sides are raised to the same
// depth, then to siblings, whose order decides.
bool GameObject::ComesAfter(const GameObject& other) const {
  const auto depthOf = [](const GameObject* object) {
    int depth = 0;
    while ((object = object->parent_)) ++depth;
    return depth;
  };
  const GameObject *a = this, *b = &other;
  int depthA = depthOf(a), depthB = depthOf(b);
  const bool isDeeper = depthA > depthB;
  for (; depthA > depthB; --depthA) a = a->parent_;
  for (; depthB > depthA; --depthB) b = b->parent_;
  // One is above the other, so the deeper comes later; an object doesn't come after itself.
  if (a == b) return isDeeper;
  // Ends at the roots at the latest, as they share the null parent.
  while (a->parent_ != b->parent_) {
    a = a->parent_;
    b = b->parent_;
  }
  return a->SiblingIndex() > b->SiblingIndex();
}

void GameObject::SetActive(bool active) {
  if (active_ == active || isEnding_) return;
  active_ = active;
  ApplyActivity();
}

void GameObject::ApplyActivity() {
  bool active = active_ && !isEnding_ && (!parent_ || parent_->activeInHierarchy_);
  // Switching on an object below an inactive parent ends here: active_ is noted, but no hook runs
  // yet.
  if (active == activeInHierarchy_) return;
  SceneHooks hooks(*scene_);
  SetActiveInHierarchy(active, hooks);
  if (active) {
    hooks.ForEach([](Component& component) { component.Create(); });
    hooks.ForEach([](Component& component) { component.Enable(); });
  } else {  // a hook may have activated it again
    hooks.ForEach([](Component& component) {
      if (!component.IsActiveAndEnabled()) component.Disable();
    });
    // A walk of its own, so that the disabled hooks of the whole tree run before the first task is
    // stopped here.
    hooks.ForEach([](Component& component) {
      if (!component.Object().IsActiveInHierarchy()) component.StopTasks();
    });
  }
}

// Sets the flags of the whole tree before ApplyActivity runs any hook, so hooks see the new state
// everywhere.
void GameObject::SetActiveInHierarchy(bool active, SceneHooks& hooks) {
  activeInHierarchy_ = active;
  for (const auto& component : components_) hooks.Add(*component);
  for (GameObject* child : children_) {
    // A child that is itself switched off stays inactive whatever happens above it, so its branch
    // is left out.
    if (child->active_ && child->activeInHierarchy_ != active) child->SetActiveInHierarchy(active, hooks);
  }
}

void GameObject::CheckCanTake(std::string_view what) const {
  if (isEnding_) throw std::logic_error(fmt::format("{} can't join {}, which is destroyed", what, Path()));
}

Component& GameObject::MakeComponent(const ComponentType& type) {
  Component& component = *components_.emplace_back(type.make());
  // Set only after the constructor has run, which therefore can't use Object() or Type().
  component.object_ = this;
  component.type_ = &type;
  ++scene_->treeVersion_;
  return component;
}

Component& GameObject::AddComponent(const ComponentType& type) {
  CheckCanTake(type.key->name);
  Component& component = MakeComponent(type);
  try {
    Inject(component);
  } catch (...) {
    // It hasn't been created yet, so it leaves without running its hooks.
    component.Remove();
    throw;
  }
  component.Create();
  component.Enable();
  return component;
}

void GameObject::Inject(Component& component) {
  const ComponentType& type = component.Type();
  if (!type.inject) return;
  if (!services_) throw std::logic_error(fmt::format("{} of {} needs services, but has none", type.key->name, Path()));
  type.inject(component, *services_);
}

void GameObject::Destroy() {
  // A hook may destroy this object or one below it again; isEnding_, set for the whole tree, makes
  // that call return at once.
  if (isEnding_ || !IsAlive()) return;
  Detach();
  SceneHooks hooks(*scene_);
  PrepareEnd(hooks);
  hooks.ForEach([](Component& component) { component.Disable(); });
  hooks.ForEach([](Component& component) { component.StopTasks(); });
  hooks.ForEach([](Component& component) { component.Destroy(); });
  // Disable, Destroy and StopTasks find nothing left to do here; what remains is to clear
  // subscriptions and mark components dead, children first.
  hooks.ForEachFromLast([](Component& component) { component.End(); });
  Die();
}

void GameObject::PrepareEnd(SceneHooks& hooks) {
  isEnding_ = true;
  activeInHierarchy_ = false;
  for (const auto& component : components_) hooks.Add(*component);
  for (GameObject* child : children_) child->PrepareEnd(hooks);
}

void GameObject::Die() {
  // The empty tag takes the object out of the scene's tagged_.
  SetTag({});
  // Children aren't detached, as only the top of the tree left its siblings.
  for (GameObject* child : children_) child->Die();
  scene_->endedObjects_.push_back(this);
  Entity::Die();
}

void GameObject::DestroyAfter(double seconds) {
  // With the clock at 10, a delay of 2.5 notes an end at 12.5; nothing is destroyed in this call.
  scene_->timedEnds_.push_back({scene_->Clock().Time() + seconds, *this});
}

}  // namespace velkor
