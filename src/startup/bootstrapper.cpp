#include "startup/bootstrapper.h"

#include "analytics/bi_event_facts.h"
#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/events/multi_step_timer.h"
#include "analytics/i_event_tracker.h"
#include "base/log/log.h"
#include "base/time/device_clock.h"
#include "engine/scene/scene.h"
#include "framework/event_manager.h"
#include "framework/loading_progress.h"
#include "framework/prefs/player_prefs.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "startup/boot_services.h"
#include "startup/server_connector.h"
#include "startup/startup_items_loader.h"
#include "ui/hud/i_main_view.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/navigation/i_view_manager.h"
#include "ui/sound/sound_manager.h"
#include "ui/view_locker_manager.h"

namespace velkor::startup {

using analytics::AWSBIEventDetails;
using sequencer::EventAction;
using sequencer::EventActionPreset;
using enum BootstrapProgressState;

namespace {

constexpr std::string_view kAppLoad = "AppLoad";

/// The number of 100-nanosecond steps since 1601, as the analytics expect it.
std::string ToFileTime(DateTime utc) { return std::to_string(utc.Ticks() - DateTime(1601, 1, 1).Ticks()); }

}  // namespace

Bootstrapper::Bootstrapper(CoroutineRunner& runner, EventManager& events, LoadingProgressModel& progress,
                           PlayerPrefs& prefs, const DeviceClock& clock, Scene& scene,
                           analytics::IEventTracker& tracker, const analytics::BIEventFacts& facts,
                           ui::SoundManager& sounds, ui::IViewManager& views, ui::ViewLockerManager& locker,
                           ui::IMainView& mainView, ui::IMainController& mainController,
                           sequencer::PresetEventActionLoader& presets, ServerConnector& server,
                           StartupItemsLoader& items, AppRestarter& restarter, BootDependencies& services,
                           Named<Logger, "STARTUP"> log)
    : events_(events),
      progress_(progress),
      prefs_(prefs),
      clock_(clock),
      scene_(scene),
      tracker_(tracker),
      facts_(facts),
      sounds_(sounds),
      views_(views),
      locker_(locker),
      mainView_(mainView),
      mainController_(mainController),
      presets_(presets),
      server_(server),
      items_(items),
      restarter_(restarter),
      services_(services),
      log_(log),
      tasks_(runner) {}

void Bootstrapper::AppBootstrap() {
  restartRequests_ += events_.restartAppWithStartup.AddListener([this] { return Begin({}); });
  restartRequests_ +=
      events_.restartAppWithLoadAndStartup.AddListener([this](const AppRestarter::Load& load) { return Begin(load); });
  Begin({});
}

TaskHandle Bootstrapper::Begin(AppRestarter::Load load) {
  booting_.Stop();
  return booting_ = tasks_.Start(CoBoot(std::move(load)));
}

Task<> Bootstrapper::CoBoot(AppRestarter::Load load) {
  if (load) co_await load();
  views_.LoadFirstView();
  scene_.Frames().Clock().SetTimeScale(1);
  ReportStart();
  if (sounds_.IsMusicEnabled()) sounds_.SwitchMusic({"main", "Audio/SFX_QTRN_load_music"}, {.loop = false});
  views_.SetScreenSleepMode(false);
  const Subscription lock = locker_.Lock(ui::LockerResponsible::Bootstrapper);
  views_.ShowStartingLoader();

  co_await services_.signIn.Init();
  CountSession();
  progress_.SetBootstrapLoadingProgressState(LoadingStore, 0);
  services_.currency.GetCurrency();
  co_await Until([this] { return services_.currency.IsResolved(); });
  tracker_.LogEvent(analytics::BIEventsList::StartupCurrencyResolved);
  progress_.SetBootstrapLoadingProgressState(LoadingStore, 1);
  co_await server_.CoConnect();
  co_await items_.CoLoadStartupItems();

  progress_.SetBootstrapLoadingProgressState(BuildingHud, 0);
  co_await mainView_.PrepareView();
  progress_.SetBootstrapLoadingProgressState(BuildingHud, 1);
  prefs_.SetInt(PlayerPrefsKey::app_start_count, prefs_.GetInt(PlayerPrefsKey::app_start_count) + 1);
  prefs_.DelaySave();
  co_await services_.ageGate.CoExecuteAgeGateIfNeeded();
  co_await services_.terms.CoVerifyLatestTermsAccepted();
  events_.initialLoadCompleteSignal.Dispatch();

  const EventAction home = ChooseHome();
  if (home.systemType == "BasicSlots") services_.campaigns.UpdateActionRouterRelatedStuff(home);
  homeOpened_ = events_.subViewOpenedSignal.AddOnce([this](ui::ISubViewController&) {
    LogLoadComplete();
    WarnIfAccountIsUnsaved();
  });
  mainController_.Transition(home, {.type = sequencer::TransitionType::Menu});
  restartRequests_ = {};
  restarter_.Listen();
}

void Bootstrapper::ReportStart() {
  tracker_.Timer().Start(kAppLoad, true);
  AWSBIEventDetails details;
  facts_.AddDeviceInfo(details);
  facts_.AddNewInstallCheck(details);
  facts_.AddLocation(details);
  tracker_.LogEvent(analytics::BIEventsList::AppInitialized, details);
}

void Bootstrapper::CountSession() {
  if (std::exchange(isSessionCounted_, true)) return;
  const int sessions = prefs_.GetInt(PlayerPrefsKey::SessionCount);
  if (sessions == 0) prefs_.SetString(PlayerPrefsKey::InstallDate, ToFileTime(clock_.UtcNow()));
  prefs_.SetInt(PlayerPrefsKey::SessionCount, sessions + 1);
}

EventAction Bootstrapper::ChooseHome() {
  if (services_.tutorial.IsPlayerNew()) {
    try {
      return presets_.GetActionFromPreset(EventActionPreset::TutorialHome);
    } catch (const std::exception& error) {
      log_.Error(error, "Failed to go to preset TutorialHome. Going to Preset Home.");
    }
  }
  return presets_.GetActionFromPreset(EventActionPreset::Home);
}

void Bootstrapper::WarnIfAccountIsUnsaved() {
  if (!server_.IsFreshInstall() || prefs_.SaveAndWait()) return;
  ui::GenericDialog dialog;
  dialog.title = "DIALOG/PROFILE_UNSAVED_TITLE";
  dialog.message = "DIALOG/PROFILE_UNSAVED_CONTENT";
  dialog.ok = "META/UI_OK_BUTTON";
  services_.dialogs.ShowDialog(ui::DialogPriority::WARNING, dialog);
}

void Bootstrapper::LogLoadComplete() {
  views_.SetArrivedAtLobbyOnce(true);
  AWSBIEventDetails details;
  details.loadTime = tracker_.Timer().GetTimeMiliseconds(kAppLoad, true);
  details.socialNetworkState = services_.signIn.IsLoggedIn();
  details.startFromDeeplink = services_.deepLinks.IsDeeplinkProcessing() || services_.deepLinks.EverProcessedDeeplink();
  facts_.AddLocation(details);
  facts_.AddSettings(details);
  facts_.AddNewInstallCheck(details);
  facts_.AddDeviceInfo(details);
  tracker_.LogEvent(analytics::BIEventsList::AppLoadComplete, details);
  services_.partner.LogNewInstall();
}

}  // namespace velkor::startup
