#pragma once

#include "devtools/forward.h"
#include "engine/scene/ref.h"

#include <memory>

namespace velkor::devtools {

/// Shows the scene picker, in place of `Program::Start`. The chosen scene may start the program.
class SceneLoaderBootstrap {
 public:
  static constexpr const char* kPickerScene = "Calvet/SceneLoader";

  SceneLoaderBootstrap(startup::Engine& engine, startup::Program& program);
  SceneLoaderBootstrap(const SceneLoaderBootstrap&) = delete;
  SceneLoaderBootstrap& operator=(const SceneLoaderBootstrap&) = delete;
  ~SceneLoaderBootstrap();

  SceneLoaderService& Service() { return *service_; }

 private:
  std::unique_ptr<SceneLoaderService> service_;
  Ref<GameObject> scenes_;
};

/// The components of the picker and of the scenes that it lists.
void AddSceneComponents(FeatureRegistry& features);

}  // namespace velkor::devtools
