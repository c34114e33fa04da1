#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "sequencer/routing/event_action.h"
#include "startup/forward.h"

#include <functional>
#include <optional>
#include <vector>

namespace velkor::startup {

/// Brings the running program back to a clean home screen, or to what the player had opened when another device took
/// the account over. A restart that is asked for during another takes its place;
/// requests of one frame become one restart that does all they ask for.
class AppRestarter {
 public:
  using Load = std::function<TaskHandle()>;

  INJECT(AppRestarter(CoroutineRunner& runner, EventManager& events, ui::SoundManager& sounds, ui::IMainView& mainView,
                      ui::IMainController& mainController, ui::ViewLockerManager& locker,
                      sequencer::PresetEventActionLoader& presets, StartupItemsLoader& items,
                      network::AnonymousAccountCreater& accounts, ServerConnector& server,
                      config::CacheRecovery& caches, config::YendraManifestLoader& manifest,
                      sequencer::ITessivarController& campaigns, onboarding::IGdprController& terms));

  /// From now on the event hub's requests are handled.
  void Listen();

 private:
  struct Request {
    bool fetchesPlayerState = false;
    std::vector<Load> loads = {};
  };

  TaskHandle Restart(bool fetchesPlayerState, Load load = {});
  Task<> CoRestart();
  Task<> CoPrepare(Request request);

  EventManager& events_;
  ui::SoundManager& sounds_;
  ui::IMainView& mainView_;
  ui::IMainController& mainController_;
  ui::ViewLockerManager& locker_;
  sequencer::PresetEventActionLoader& presets_;
  StartupItemsLoader& items_;
  network::AnonymousAccountCreater& accounts_;
  ServerConnector& server_;
  config::CacheRecovery& caches_;
  config::YendraManifestLoader& manifest_;
  sequencer::ITessivarController& campaigns_;
  onboarding::IGdprController& terms_;
  std::optional<Request> pending_;                     // until the next frame
  std::optional<sequencer::EventAction> interrupted_;  // by another device
  TaskHandle restarting_, preparing_;
  Subscriptions requests_;
  TaskScope tasks_;
};

}  // namespace velkor::startup
