/*
 * Loads scene templates under one parent object and reports progress through signals. `Activate`
 * does the actual work at once; the two asynchronous methods run `CoLoad`, which plays a timed
 * progress for each path, activates it, and finally sends the complete signal. `loading_` holds
 * the latest load, and later requests either join it or wait for it.
 */
#include "devtools/scene_loader/scene_loader_service.h"

#include "base/log/log.h"
#include "engine/resources.h"
#include "engine/scene/scene.h"
#include "engine/templates/templates.h"

namespace velkor::devtools {
namespace {

constexpr float kMinDuration = 1.5f, kEasing = 0.5f;
constexpr float kProgressBeforeActivation = 0.9f;

}  // namespace

bool SceneLoaderService::HasScene(const std::string& path) const {
  return resources_.FindFile(path, {".template"}).has_value();
}

void SceneLoaderService::Activate(const std::string& path, LoadSceneMode mode) {
  // Loaded before the old scenes are destroyed, so a missing scene leaves the current ones in
  // place.
  const Shared<Template> scene = resources_.Load<Template>(path);
  if (!scene) return Logger::Get("CHEAT").Error("There is no scene '{}'.", path);
  if (mode == LoadSceneMode::Single) {
    for (const Ref<GameObject>& old : std::exchange(loaded_, {})) {
      if (old) old->Destroy();
    }
  }
  loaded_.emplace_back(parent_.GetScene().Instantiate(*scene, &parent_));
}

TaskHandle SceneLoaderService::LoadSceneAsync(std::string path) {
  if (!loading_.IsRunning()) loading_ = tasks_.Start(CoLoad({}, {std::move(path)}, LoadSceneMode::Single));
  return loading_;
}

TaskHandle SceneLoaderService::LoadMultipleScenes(std::vector<std::string> paths) {
  // The old handle goes to `CoLoad` as the load to wait for before `loading_` takes the new one,
  // which makes calls in a row form a queue.
  return loading_ = tasks_.Start(CoLoad(loading_, std::move(paths), LoadSceneMode::Additive));
}

Task<> SceneLoaderService::CoLoad(TaskHandle previous, std::vector<std::string> paths, LoadSceneMode mode) {
  co_await previous;
  loadSceneProgressSignal.Dispatch(0);
  // Gives each scene an equal part of the bar: with four paths, the second runs from 0.25 to 0.5.
  // An empty list never divides, since the loop doesn't run.
  const auto share = [count = static_cast<float>(paths.size())](size_t done) {
    return static_cast<float>(done) / count;
  };
  for (size_t i = 0; i < paths.size(); ++i) {
    co_await CoShowProgress(share(i), share(i + 1));
    Activate(paths[i], mode);
  }
  loadSceneProgressSignal.Dispatch(1);
  // The new scenes have their first frame, in which they may begin to listen.
  co_await NextFrame();
  co_await NextFrame();
  loadSceneCompleteSignal.Dispatch();
}

Task<> SceneLoaderService::CoShowProgress(float from, float to) {
  float progress = 0;
  for (float time = 0; time < kMinDuration; time += parent_.GetScene().Clock().UnscaledDeltaTime()) {
    // Moves halfway to the target on each frame, and the target stops at 0.9. In the part from 0.5
    // to 1 the bar thus stays below 0.95 until the scene is active.
    progress = std::lerp(progress, std::min(time / kMinDuration, kProgressBeforeActivation), kEasing);
    loadSceneProgressSignal.Dispatch(std::lerp(from, to, progress));
    co_await NextFrame();
  }
}

}  // namespace velkor::devtools
