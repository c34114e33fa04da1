/*
 * Owns the objects of a scene and runs their hooks from three steps of the frame loop: updates,
 * late updates and freeing. Destroying and freeing are separate: ended objects and components wait
 * in lists until `Free`, so pointers to them stay valid for the rest of the frame. First-frame
 * hooks are run ahead of both kinds of update and once more after the late ones.
 */
#include "engine/scene/scene.h"

#include "base/log/log.h"

namespace velkor {
namespace {

void LogTaskError(const std::exception_ptr& error) {
  Logger::Get("ENGINE").Error("A component's task failed: {}", MessageOf(error));
}

}  // namespace

Scene::Scene(FrameLoop& frames) : frames_(frames), tasks_(frames.Tasks(), LogTaskError) {
  steps_ += frames.At(FrameStep::Update).AddListener([this] { RunUpdates(); });
  steps_ += frames.At(FrameStep::LateUpdate).AddListener([this] { RunLateUpdates(); });
  steps_ += frames.At(FrameStep::Free).AddListener([this] { Free(); });
}

// Systems go last, newest first. One that asks for another in its constructor is listed after it,
// and so is deleted before it.
Scene::~Scene() {
  while (!roots_.empty()) roots_.back()->Destroy();
  Free();
  frames_.Tasks().FreeAll();  // services of contexts that lived here, while what they use is there
  while (!systems_.empty()) systems_.pop_back();
}

GameObject& Scene::Create(std::string name, GameObject* parent, Services* services) {
  if (parent) parent->CheckCanTake(name);
  if (!services && parent) services = parent->services_;
  GameObject& object = MakeObject(std::move(name), services);
  object.Attach(parent);
  // Comes after attaching, because activity in the hierarchy depends on the parent.
  object.ApplyActivity();
  return object;
}

GameObject& Scene::MakeObject(std::string name, Services* services) {
  auto& object = objects_.emplace_back(new GameObject(*this, std::move(name), services));
  object->ownerIndex_ = static_cast<uint32_t>(objects_.size() - 1);
  return *object;
}

GameObject* Scene::Find(std::string_view path) const { return detail::FindIn(roots_, path, true); }

GameObject* Scene::FindDeep(std::string_view name) const { return detail::FindDeepIn(roots_, name, true); }

GameObject* Scene::FindWithTag(std::string_view tag) const {
  for (GameObject* object : tagged_) {
    if (object->Tag() == tag && object->IsActiveInHierarchy()) return object;
  }
  return nullptr;
}

void Scene::RunFirstFrames() {
  // A hook may make components that wait for their own first frame, so this repeats until none is
  // left.
  while (firstFrames_.Size() > 0) {
    firstFrames_.ForEach([this](Component& component) {
      // Taken off the list before the hook runs, so that it cannot be called a second time.
      firstFrames_.Remove(component.firstFrame_);
      component.hadFirstFrame_ = true;
      component.Call(&Component::OnFirstFrame);
    });
  }
}

void Scene::RunUpdates() {
  RunFirstFrames();
  updates_.ForEach([](Component& component) { component.Call(&Component::OnUpdate); });
}

void Scene::RunLateUpdates() {
  RunFirstFrames();
  lateUpdates_.ForEach([](Component& component) { component.Call(&Component::OnLateUpdate); });
  // Catches components that the late updates made, which would otherwise wait for the next frame.
  RunFirstFrames();
  RunTimedEnds();
}

void Scene::RunTimedEnds() {
  const double now = Clock().Time();
  // Collected first, since `Destroy` runs hooks that may change `timedEnds_` during the walk.
  std::vector<TimedEnd> due;
  std::erase_if(timedEnds_, [&](TimedEnd& end) {
    // Entries not yet due are dropped as well once their object is gone.
    if (end.time > now) return !end.object;
    due.push_back(end);
    return true;
  });
  for (TimedEnd& end : due) {
    // An earlier entry may have destroyed this object already, for example as its parent; the
    // reference then reads null.
    if (end.object) end.object->Destroy();
  }
}

void Scene::Free() {
  // Destructors may destroy further objects; these are freed here, too.
  while (!endedComponents_.empty()) std::exchange(endedComponents_, {});
  while (!endedObjects_.empty()) {
    GameObject& object = *endedObjects_.back();
    endedObjects_.pop_back();
    // Held until the end of this pass, so the destructor runs when the list is consistent again.
    std::unique_ptr<GameObject> owner = std::move(objects_[object.ownerIndex_]);
    // The last object fills the gap, which avoids shifting the rest: with five objects, freeing
    // index 1 moves index 4 there and renumbers it to 1.
    if (object.ownerIndex_ + 1 < objects_.size()) {
      objects_.back()->ownerIndex_ = object.ownerIndex_;
      objects_[object.ownerIndex_] = std::move(objects_.back());
    }
    objects_.pop_back();
  }
}

}  // namespace velkor
