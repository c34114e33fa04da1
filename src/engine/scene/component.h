#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "base/reflect/type_key.h"
#include "engine/forward.h"
#include "engine/scene/active_list.h"
#include "engine/scene/ref.h"

#include <memory>
#include <string>
#include <type_traits>

namespace velkor {

struct ComponentType;

/// A piece of behaviour on a scene object; the engine owns it, everybody else keeps a `Ref`. Its services arrive before
/// any hook: through `With<Base, A, B>`, or in a method `void Inject(A&, B&)` that calls its base's.
///
/// Hooks are public, and may deactivate or destroy their own object. None runs before the object is first active.
/// When a whole tree becomes active, all its components are created before the first is enabled, parents first.
///
/// Fields that templates fill, and methods that they can name, are listed in a function that is declared inside the
/// class, `friend void Describe(Fields& f, Dialog& d);`, and written in its .cpp with the help of
/// `engine/templates/fields.h`. Copies of an object take these fields and start with everything else afresh.
class Component : public Entity {
 public:
  using Dependencies = Uses<>;

  /// Once, when the object is active for the first time.
  virtual void OnCreated() {}
  virtual void OnEnabled() {}
  /// Once, in the first frame in which it is enabled: before its first update and before it is first drawn.
  virtual void OnFirstFrame() {}
  /// Every frame. Only components that override it cost anything.
  virtual void OnUpdate() {}
  /// Every frame, after tasks and animations.
  virtual void OnLateUpdate() {}
  /// The object, or one above it, has got another parent.
  virtual void OnParentChanged() {}
  virtual void OnDisabled() {}
  /// Only if it was ever created. What the components of a tree listen to ends when all these hooks have run, children
  /// first.
  virtual void OnDestroyed() {}

  GameObject& Object() const { return *object_; }
  Scene& GetScene() const;
  const ComponentType& Type() const { return *type_; }

  bool IsEnabled() const { return enabled_; }
  void SetEnabled(bool enabled);
  bool IsActiveAndEnabled() const;

  /// Of the same object; see `GameObject::GetComponent`.
  template <class T>
  T* GetComponent() const;

  /// Takes it off its object and destroys it.
  void Remove();

 protected:
  Component() = default;

  /// Starts a task that ends when the object is deactivated or destroyed. Tasks that should outlive that belong to a
  /// context or a service.
  TaskHandle StartTask(Task<> task);
  void StopTasks();
  /// Ended when the component is destroyed, before any destructor runs.
  void Keep(Subscription subscription);

 private:
  friend class GameObject;
  friend class Scene;
  friend class TemplateReader;
  friend class detail::ObjectCopier;

  struct Running {
    explicit Running(CoroutineRunner& runner) : tasks(runner) {}
    Subscriptions subscriptions;
    TaskScope tasks;
  };
  Running& GetRunning();

  // The steps of its life; each does nothing when it isn't due.
  void Create();
  void Enable();
  void Disable();
  void Destroy();
  void End();
  /// Runs a hook; what it throws is logged, and the game goes on.
  void Call(void (Component::*hook)());

  GameObject* object_ = nullptr;
  const ComponentType* type_ = nullptr;
  std::unique_ptr<Running> running_;  // tasks and subscriptions, made on first use
  ListPlace firstFrame_, update_, lateUpdate_;
  bool enabled_ = true;
  bool isCreated_ = false;
  bool isActive_ = false;  // enabled hook has run, disabled hook not yet
  bool hadFirstFrame_ = false;
  bool isEnding_ = false;
};

/// A component that looks up these services, besides what its base does:
///
///   class HelpDialog final : public With<Dialog, IActionRouter, IEventTracker> {
///
///   services_.Get<IActionRouter>().StartAction(…);
template <class Base, class... Items>
class With : public Base {
 public:
  using Dependencies = Uses<typename Base::Dependencies, Items...>;

  void Inject(Dependencies services) {
    if constexpr (requires { &Base::Inject; }) Base::Inject(services);
    services_ = services;
  }

 protected:
  Dependencies services_;
};

/// Names a component in lines of `QvLog`: "velkor::ui::Slider[Volume]: ".
std::string LogHeader(const Component* component);

/// What the engine knows of a component class: how to make one, and which hooks it has, so that only those cost.
struct ComponentType {
  TypeKey key;
  bool hasFirstFrame, hasUpdate, hasLateUpdate, hasParentChanged;
  std::unique_ptr<Component> (*make)();
  void (*inject)(Component& component, Services& services);  // null when it takes none
  void (*describe)(Fields& fields, Component& component);    // null when it lists no fields
};

namespace detail {

template <class Method>
constexpr bool kIsOverridden = !std::is_same_v<Method, void (Component::*)()>;

template <class T>
constexpr ComponentType DescribeType() {
  static_assert(std::is_base_of_v<Component, T>);
  // An error about a private member here means: leave the hooks public.
  ComponentType type{KeyOf<T>(),
                     kIsOverridden<decltype(&T::OnFirstFrame)>,
                     kIsOverridden<decltype(&T::OnUpdate)>,
                     kIsOverridden<decltype(&T::OnLateUpdate)>,
                     kIsOverridden<decltype(&T::OnParentChanged)>,
                     [] { return std::unique_ptr<Component>(std::make_unique<T>()); },
                     nullptr,
                     nullptr};
  if constexpr (requires { &T::Inject; }) {
    type.inject = [](Component& component, Services& services) { InjectInto(static_cast<T&>(component), services); };
  }
  if constexpr (requires(Fields& fields, T& component) { Describe(fields, component); }) {
    type.describe = [](Fields& fields, Component& component) { Describe(fields, static_cast<T&>(component)); };
  }
  return type;
}

}  // namespace detail

template <class T>
inline constexpr ComponentType kComponentType = detail::DescribeType<T>();

/// The component as a `T`, which may be an interface; null when it isn't one.
template <class T>
T* ComponentAs(Component& component) {
  if constexpr (std::is_base_of_v<Component, T>) {
    if (component.Type().key == KeyOf<T>()) return static_cast<T*>(&component);
  }
  if constexpr (std::is_final_v<T>) {
    return nullptr;
  } else {
    return dynamic_cast<T*>(&component);
  }
}

}  // namespace velkor

#include "engine/scene/game_object.h"  // components use their object all the time
