#pragma once

#include "base/async/signal.h"
#include "base/async/task_loop.h"
#include "devtools/forward.h"
#include "engine/scene/ref.h"

#include <string>
#include <vector>

namespace velkor::devtools {

/// `Single` replaces the loaded scenes.
enum class LoadSceneMode { Single, Additive };

/// Loads scenes, one at a time. A scene is a template of the build, whose copy becomes a child of `parent`.
class SceneLoaderService {
 public:
  SceneLoaderService(CoroutineRunner& runner, Resources& resources, GameObject& parent)
      : resources_(resources), parent_(parent), tasks_(runner) {}

  bool HasScene(const std::string& path) const;
  /// At once, without progress or the complete signal.
  void Activate(const std::string& path, LoadSceneMode mode);
  /// Takes at least 1.5 seconds. During a load it starts nothing, and returns that load.
  TaskHandle LoadSceneAsync(std::string path);
  /// Adds them to the loaded scenes, after the running load.
  TaskHandle LoadMultipleScenes(std::vector<std::string> paths);

  Signal<float> loadSceneProgressSignal;  // from 0 to 1
  Signal<> loadSceneCompleteSignal;       // once for all scenes of a load

 private:
  Task<> CoLoad(TaskHandle previous, std::vector<std::string> paths, LoadSceneMode mode);
  Task<> CoShowProgress(float from, float to);

  Resources& resources_;
  GameObject& parent_;
  std::vector<Ref<GameObject>> loaded_;
  TaskHandle loading_;
  TaskScope tasks_;
};

}  // namespace velkor::devtools
