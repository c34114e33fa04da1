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
namespace velkor::commerce {
class IStoreCurrencyResolver;
}
namespace velkor::network {
class ISignInFlow;
}
namespace velkor::onboarding {
class IAgeGateController;
class IGdprController;
}  // namespace velkor::onboarding
namespace velkor::platform {
class DeeplinkManager;
}
namespace velkor::sequencer {
class EventAction;
class ITessivarController;
class PresetEventActionLoader;
}  // namespace velkor::sequencer
namespace velkor::social {
class IBraskEventTracker;
}
namespace velkor::ui {
class ILegacyDialogFactory;
class IMainController;
class IMainView;
class ISlotsTutorialManager;
class IViewManager;
class SoundManager;
class ViewLockerManager;
}  // namespace velkor::ui

namespace velkor::startup {

class ServerConnector;
class StartupItemsLoader;

/// Leads from the program's start to the home screen.
class Bootstrapper {
 public:
  using Dependencies =
      Uses<onboarding::IAgeGateController, platform::DeeplinkManager, DeviceClock, onboarding::IGdprController,
           social::IBraskEventTracker, ui::ILegacyDialogFactory, ui::IMainController, ui::IMainView,
           network::ISignInFlow, ui::ISlotsTutorialManager, commerce::IStoreCurrencyResolver,
           sequencer::ITessivarController, ui::IViewManager, sequencer::PresetEventActionLoader, Scene, ServerConnector,
           ui::SoundManager, StartupItemsLoader, ui::ViewLockerManager>;

  INJECT(Bootstrapper(CoroutineRunner& runner, Dependencies services, EventManager& events,
                      LoadingProgressModel& progress, PlayerPrefs& prefs, analytics::IEventTracker& tracker,
                      const analytics::BIEventFacts& facts, AppRestarter& restarter, Named<Logger, "STARTUP"> log));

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

  Dependencies services_;
  EventManager& events_;
  LoadingProgressModel& progress_;
  PlayerPrefs& prefs_;
  analytics::IEventTracker& tracker_;
  const analytics::BIEventFacts& facts_;
  AppRestarter& restarter_;
  Logger& log_;
  bool isSessionCounted_ = false;

  TaskHandle booting_;
  Subscriptions restartRequests_;
  Subscription homeOpened_;
  TaskScope tasks_;
};

}  // namespace velkor::startup
