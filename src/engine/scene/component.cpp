/*
 * Takes a component through its life, from Create and Enable to Disable, Destroy and End. Flags
 * guard each step and change before its hook runs, because a hook may call back into these
 * methods. While active, the component stands in the scene's lists for the frame hooks that its
 * type has.
 */
#include "engine/scene/component.h"

#include "base/log/log.h"
#include "engine/scene/scene.h"

namespace velkor {

Scene& Component::GetScene() const { return object_->GetScene(); }

bool Component::IsActiveAndEnabled() const { return enabled_ && object_->IsActiveInHierarchy(); }

void Component::SetEnabled(bool enabled) {
  if (enabled_ == enabled) return;
  enabled_ = enabled;
  if (enabled) {
    Enable();
  } else {
    Disable();
  }
}

void Component::Remove() {
  if (!IsAlive()) return;
  End();
  auto& siblings = object_->components_;
  // Searched for only after End, whose hooks may have changed the list of siblings.
  auto self = std::find_if(siblings.begin(), siblings.end(), [this](const auto& other) { return other.get() == this; });
  if (self == siblings.end()) return;
  GetScene().endedComponents_.push_back(std::move(*self));
  siblings.erase(self);
}

Component::Running& Component::GetRunning() {
  if (!running_) running_ = std::make_unique<Running>(GetScene().tasks_);
  return *running_;
}

TaskHandle Component::StartTask(Task<> task) {
  // Asks for an active object, not for enabled_: a disabled component may still start tasks, and
  // Disable doesn't stop those that run.
  if (!IsAlive() || !object_->IsActiveInHierarchy()) {
    Logger::Get("ENGINE").Warn("{} of inactive object {} can't start a task", type_->key->name, object_->Path());
    return TaskHandle(detail::StartedTask::AlreadyStopped());
  }
  return GetRunning().tasks.Start(std::move(task));
}

void Component::StopTasks() {
  if (running_) running_->tasks.StopAll();
}

void Component::Keep(Subscription subscription) {
  // After its end nothing is kept, since End has already cleared the subscriptions.
  if (IsAlive()) GetRunning().subscriptions += std::move(subscription);
}

void Component::Call(void (Component::*hook)()) {
  try {
    (this->*hook)();
  } catch (const std::exception& error) {
    Logger::Get("ENGINE").Error(error, "{} of object {} failed", type_->key->name, object_->Path());
  }
}

void Component::Create() {
  if (isCreated_ || isEnding_ || !object_->IsActiveInHierarchy()) return;
  isCreated_ = true;
  Call(&Component::OnCreated);
}

void Component::Enable() {
  if (isActive_ || !isCreated_ || isEnding_ || !IsActiveAndEnabled()) return;
  isActive_ = true;
  Scene& scene = GetScene();
  // A component disabled before its first frame is listed again when it is next enabled.
  if (type_->hasFirstFrame && !hadFirstFrame_) scene.firstFrames_.Add(*this, firstFrame_);
  if (type_->hasUpdate) scene.updates_.Add(*this, update_);
  if (type_->hasLateUpdate) scene.lateUpdates_.Add(*this, lateUpdate_);
  Call(&Component::OnEnabled);
}

void Component::Disable() {
  if (!isActive_) return;
  isActive_ = false;
  Scene& scene = GetScene();
  // Remove ignores a place that is in no list, so the type needn't be asked again.
  scene.firstFrames_.Remove(firstFrame_);
  scene.updates_.Remove(update_);
  scene.lateUpdates_.Remove(lateUpdate_);
  Call(&Component::OnDisabled);
}

void Component::Destroy() {
  // The flag falls before the hook, so OnDestroyed runs once although GameObject::Destroy calls
  // this and End does so again.
  if (IsAlive() && std::exchange(isCreated_, false)) Call(&Component::OnDestroyed);
}

void Component::End() {
  if (!IsAlive()) return;
  isEnding_ = true;  // now no hook can bring it back
  Disable();
  Destroy();
  StopTasks();
  if (running_) running_->subscriptions.Clear();
  // Comes last, because Destroy does nothing for a component that is no longer alive.
  Die();
}

std::string LogHeader(const Component* component) {
  if (!component || !component->IsAlive()) return "[! Already Destroyed Component !]: ";
  const std::string_view type = component->Type().key->name;
  const std::string& object = component->Object().Name();
  return object == type ? fmt::format("{}: ", type) : fmt::format("{}[{}]: ", type, object);
}

}  // namespace velkor
