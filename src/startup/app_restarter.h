#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"

#include <functional>

namespace velkor {
class EventManager;
}
namespace velkor::config {
class YendraManifestLoader;
}
namespace velkor::network {
class AnonymousAccountCreater;
class IStartupController;
}  // namespace velkor::network
namespace velkor::sequencer {
class PresetEventActionLoader;
}
namespace velkor::ui {
class IMainController;
class IMainView;
class SoundManager;
class ViewLockerManager;
}  // namespace velkor::ui

namespace velkor::onboarding {
class IGdprController;
}

namespace velkor::sequencer {
class ITessivarController;
}

namespace velkor::startup {

class StartupItemsLoader;

/// Brings the running program back to a clean home screen. A restart that is asked for during another takes its place.
class AppRestarter {
 public:
  using Load = std::function<TaskHandle()>;

  INJECT(AppRestarter(CoroutineRunner& runner, EventManager& events, ui::SoundManager& sounds, ui::IMainView& mainView,
                      ui::IMainController& mainController, ui::ViewLockerManager& locker,
                      sequencer::PresetEventActionLoader& presets, StartupItemsLoader& items,
                      network::AnonymousAccountCreater& accounts, network::IStartupController& startup,
                      config::YendraManifestLoader& manifest, sequencer::ITessivarController& campaigns,
                      onboarding::IGdprController& terms));

  /// From now on the event hub's requests are heard.
  void Listen();

 private:
  using Fetch = Task<> (AppRestarter::*)();
  TaskHandle Restart(Fetch fetch, Load load = {});
  Task<> CoRestart(Fetch fetch, Load load);
  Task<> CoPrepare(Fetch fetch, Load load);
  Task<> CoFetchItems();
  Task<> CoFetchEverything();

  EventManager& events_;
  ui::SoundManager& sounds_;
  ui::IMainView& mainView_;
  ui::IMainController& mainController_;
  ui::ViewLockerManager& locker_;
  sequencer::PresetEventActionLoader& presets_;
  StartupItemsLoader& items_;
  network::AnonymousAccountCreater& accounts_;
  network::IStartupController& startup_;
  config::YendraManifestLoader& manifest_;
  sequencer::ITessivarController& campaigns_;
  onboarding::IGdprController& terms_;
  TaskHandle restarting_, preparing_;
  Subscriptions requests_;
  TaskScope tasks_;
};

}  // namespace velkor::startup
