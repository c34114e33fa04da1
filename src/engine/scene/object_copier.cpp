/*
 * Copies a tree in two passes: the first makes all objects and components, the second copies the
 * components' fields. Between them each original points to its copy through `copy_`, which lets
 * `CopyOf` find the counterpart of any object or component in the tree, even one that comes later.
 * Injection and activation follow only once the fields are in place.
 */
#include "engine/scene/object_copier.h"

#include "base/reflect/fields.h"

namespace velkor {
namespace detail {
namespace {

/// A field of the copy lies as far from its component's start as that of the original.
class ComponentCopier final : public FieldVisitor {
 public:
  // The distance holds for all fields because both components have the same type: a field 24 bytes
  // into the original is written 24 bytes into the copy.
  ComponentCopier(const Component& from, Component& to)
      : distance_(reinterpret_cast<char*>(&to) - reinterpret_cast<const char*>(&from)) {}

 private:
  void OnField(const Field& field) override {
    field.type->Copy(context_, field.place, static_cast<char*>(field.place) + distance_);
  }

  FieldContext context_;
  ptrdiff_t distance_;
};

}  // namespace

GameObject& ObjectCopier::Copy(const GameObject& original, Scene& scene, Services* services) {
  struct Forget {
    // Runs on an exception too, so no `copy_` outlives the copying and `CopyOf` answers null
    // again.
    ~Forget() { ForgetCopies(original); }
    const GameObject& original;
  } forget{original};
  GameObject& copy = MakeObjects(original, scene, services);
  CopyAllFields(original);
  return copy;
}

GameObject& ObjectCopier::MakeObjects(const GameObject& original, Scene& scene, Services* services) {
  GameObject& copy = scene.MakeObject(original.name_, services);
  original.copy_ = &copy;
  copy.position_ = original.position_;
  copy.rotation_ = original.rotation_;
  copy.scale_ = original.scale_;
  copy.active_ = original.active_;
  copy.layer_ = original.layer_;
  if (!original.tag_.empty()) copy.SetTag(original.tag_);
  copy.components_.reserve(original.components_.size());
  for (const auto& component : original.components_) {
    // Components are made in the original's order, since `CopyAllFields` and `CopyOf` pair them by
    // index.
    copy.MakeComponent(component->Type()).enabled_ = component->enabled_;
  }
  copy.children_.reserve(original.children_.size());
  for (const GameObject* child : original.children_) MakeObjects(*child, scene, services).Attach(&copy);
  return copy;
}

void ObjectCopier::CopyAllFields(const GameObject& original) {
  for (size_t i = 0; i < original.components_.size(); ++i) {
    Component& component = *original.components_[i];
    // Without a description there are no fields to visit; the new component keeps the state it was
    // made with.
    if (!component.Type().describe) continue;
    ComponentCopier copier(component, *original.copy_->components_[i]);
    component.Type().describe(copier, component);
  }
  for (const GameObject* child : original.children_) CopyAllFields(*child);
}

void ObjectCopier::ForgetCopies(const GameObject& original) {
  original.copy_ = nullptr;
  for (const GameObject* child : original.children_) ForgetCopies(*child);
}

void ObjectCopier::InjectAll(GameObject& object) {
  for (const auto& component : object.components_) object.Inject(*component);
  for (GameObject* child : object.children_) InjectAll(*child);
}

GameObject* CopyOf(const GameObject& original) { return original.copy_; }

// Null when the object that holds the component is not being copied. Otherwise the third component
// of the original maps to the third of the copy.
Component* CopyOf(const Component& original) {
  GameObject* copy = CopyOf(original.Object());
  if (!copy) return nullptr;
  const auto components = original.Object().Components();
  const auto place = std::find_if(components.begin(), components.end(),
                                  [&](const auto& component) { return component.get() == &original; });
  return copy->Components()[static_cast<size_t>(place - components.begin())].get();
}

}  // namespace detail

GameObject& Scene::InstantiateInactive(const GameObject& original, GameObject* parent, Services* services) {
  // Checked before anything is made, so a refusal leaves no half-built copy behind.
  if (parent) parent->CheckCanTake(original.Name());
  if (!services && parent) services = parent->services_;
  if (!services) services = original.services_;
  GameObject& copy = detail::ObjectCopier::Copy(original, *this, services);
  // The copied flag may be true; it is cleared before attaching, so that the copy stays inactive
  // below an active parent.
  copy.active_ = false;
  copy.Attach(parent);
  try {
    detail::ObjectCopier::InjectAll(copy);
  } catch (...) {
    // A failed injection ends the whole copy, including the components that were already injected,
    // before the caller sees the exception.
    copy.Destroy();
    throw;
  }
  return copy;
}

GameObject& Scene::Instantiate(const GameObject& original, GameObject* parent, Services* services) {
  const bool isActive = original.IsActive();  // the original may not survive the hooks
  GameObject& copy = InstantiateInactive(original, parent, services);
  copy.SetActive(isActive);
  return copy;
}

}  // namespace velkor
