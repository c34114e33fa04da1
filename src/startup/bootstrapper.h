#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "startup/app_restarter.h"

namespace velkor {
class DeviceClock;
class EventManager;
class LoadingProgressModel;
class Logger;
class PlayerPrefs;
class Scene;
}  // namespace velkor
namespace velkor::analytics {
class BIEventFacts;
class IEventTracker;
}  // namespace velkor::analytics
namespace velkor::sequencer {
class EventAction;
class PresetEventActionLoader;
}  // namespace velkor::sequencer
namespace velkor::ui {
class IMainController;
class IMainView;
class IViewManager;
class SoundManager;
class ViewLockerManager;
}  // namespace velkor::ui

namespace velkor::startup {

class ServerConnector;
class StartupItemsLoader;
struct BootDependencies;

/// Leads from the program's start to the home screen.
class Bootstrapper {
 public:
  INJECT(Bootstrapper(CoroutineRunner& runner, EventManager& events, LoadingProgressModel& progress, PlayerPrefs& prefs,
                      const DeviceClock& clock, Scene& scene, analytics::IEventTracker& tracker,
                      const analytics::BIEventFacts& facts, ui::SoundManager& sounds, ui::IViewManager& views,
                      ui::ViewLockerManager& locker, ui::IMainView& mainView, ui::IMainController& mainController,
                      sequencer::PresetEventActionLoader& presets, ServerConnector& server, StartupItemsLoader& items,
                      AppRestarter& restarter, BootDependencies& services, Named<Logger, "STARTUP"> log));

  /// Until the lobby has loaded, a request to restart begins the boot anew: only dialogs that report a failure lead to
  /// one then, and it is their only way out. Afterwards it is the restarter's.
  void AppBootstrap();

 private:
  TaskHandle Begin(AppRestarter::Load load);
  Task<> CoBoot(AppRestarter::Load load);
  void ReportStart();
  void CountSession();
  sequencer::EventAction ChooseHome();
  void WarnIfAccountIsUnsaved();
  void LogLoadComplete();

  EventManager& events_;
  LoadingProgressModel& progress_;
  PlayerPrefs& prefs_;
  const DeviceClock& clock_;
  Scene& scene_;
  analytics::IEventTracker& tracker_;
  const analytics::BIEventFacts& facts_;
  ui::SoundManager& sounds_;
  ui::IViewManager& views_;
  ui::ViewLockerManager& locker_;
  ui::IMainView& mainView_;
  ui::IMainController& mainController_;
  sequencer::PresetEventActionLoader& presets_;
  ServerConnector& server_;
  StartupItemsLoader& items_;
  AppRestarter& restarter_;
  BootDependencies& services_;
  Logger& log_;
  bool isSessionCounted_ = false;

  TaskHandle booting_;
  Subscriptions restartRequests_;
  Subscription homeOpened_;
  TaskScope tasks_;
};

}  // namespace velkor::startup
