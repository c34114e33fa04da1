#pragma once

#include "base/subscription.h"
#include "base/task_loop.h"
#include "engine/ref.h"

namespace velkor {

class GameObject;
class Scene;

/// A piece of behaviour on a scene object; the engine owns it, everybody else keeps a `Ref`. Services arrive in
/// `void Inject(A&, B&)`, which runs before any hook; a derived `Inject` calls its base's.
///
/// Hooks are public, and may deactivate or destroy their own object. None runs before the object is first active.
class Component : public Entity {
 public:
  /// Once, when the object is active for the first time.
  virtual void OnCreated() {}
  virtual void OnEnabled() {}
  /// In the first frame in which it is enabled, before its first update.
  virtual void OnFirstFrame() {}
  /// Every frame. Only components that override it cost anything.
  virtual void OnUpdate() {}
  /// Every frame, after tasks and animations.
  virtual void OnLateUpdate() {}
  virtual void OnParentChanged() {}
  virtual void OnDisabled() {}
  /// Only if it was ever created. What the component listens to ends right after.
  virtual void OnDestroyed() {}

  GameObject& Object() const { return *object_; }
  Scene& GetScene() const;

  bool IsEnabled() const { return enabled_; }
  void SetEnabled(bool enabled);
  bool IsActiveAndEnabled() const;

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
  GameObject* object_ = nullptr;
  struct Running;
  std::unique_ptr<Running> running_;  // tasks and subscriptions, made on first use
  bool enabled_ = true;
};

}  // namespace velkor
