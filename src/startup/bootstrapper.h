#pragma once

#include "base/inject.h"
#include "base/task_loop.h"

#include <string_view>

namespace velkor {
class GameObject;
class LoadingProgressModel;
class Resources;
class Scene;
}  // namespace velkor
namespace velkor::config {
class YendraManifestLoader;
}
namespace velkor::network {
class AnonymousAccountCreater;
class SessionController;
}  // namespace velkor::network
namespace velkor::ui {
class ViewportManager;
}

namespace velkor::startup {

/// Leads from the program's start to the home screen.
class Bootstrapper {
 public:
  INJECT(Bootstrapper(CoroutineRunner& runner, LoadingProgressModel& progress, Scene& scene, Resources& resources,
                      ui::ViewportManager& viewport, network::AnonymousAccountCreater& accounts,
                      network::SessionController& session, config::YendraManifestLoader& manifest));

  void AppBootstrap() { tasks_.Start(CoBoot()); }
  bool IsHome() const { return isHome_; }

 private:
  Task<> CoBoot();
  GameObject& Show(std::string_view screen);

  LoadingProgressModel& progress_;
  Scene& scene_;
  Resources& resources_;
  ui::ViewportManager& viewport_;
  network::AnonymousAccountCreater& accounts_;
  network::SessionController& session_;
  config::YendraManifestLoader& manifest_;
  bool isHome_ = false;
  TaskScope tasks_;
};

}  // namespace velkor::startup
