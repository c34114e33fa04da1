#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "startup/app_restarter.h"
#include "startup/forward.h"

namespace velkor::startup {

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
