/*
 * Runs the boot as one coroutine: sign-in, store currency, server connection, startup items, HUD,
 * age gate and terms, then the transition to the home screen. Each awaited step must end before
 * the next begins. AppBootstrap starts it and listens for restart requests, which stop the running
 * boot and begin another through Begin. At the end those listeners are dropped and the restarter
 * takes over. What must wait for the home screen to be seen, the load report and the warning about
 * an unsaved account, hangs on the first sub view that opens.
 */
#include "startup/bootstrapper.h"

#include "analytics/bi_event_facts.h"
#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/events/multi_step_timer.h"
#include "analytics/i_event_tracker.h"
#include "base/log/log.h"
#include "base/time/device_clock.h"
#include "commerce/i_store_currency_resolver.h"
#include "engine/scene/scene.h"
#include "framework/event_manager.h"
#include "framework/loading_progress.h"
#include "framework/prefs/player_prefs.h"
#include "network/account/i_sign_in_flow.h"
#include "onboarding/age_gate/i_age_gate_controller.h"
#include "onboarding/terms/i_gdpr_controller.h"
#include "platform/deep_links/deeplink_manager.h"
#include "sequencer/campaigns/i_tessivar_controller.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "social/partner/i_brask_event_tracker.h"
#include "startup/server_connector.h"
#include "startup/startup_items_loader.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/hud/i_main_view.h"
#include "ui/i_slots_tutorial_manager.h"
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

// Key of the timer that ReportStart starts and LogLoadComplete reads: both must use the same one
// for the load time to be right.
constexpr std::string_view kAppLoad = "AppLoad";

/// The number of 100-nanosecond steps since 1601, as the analytics expect it.
std::string ToFileTime(DateTime utc) { return std::to_string(utc.Ticks() - DateTime(1601, 1, 1).Ticks()); }

}  // namespace

// Only stores what it is given: nothing runs until AppBootstrap. The task scope is declared last
// in the class, so it is destroyed first, while the members that a running boot uses still exist.
Bootstrapper::Bootstrapper(CoroutineRunner& runner, Dependencies services, EventManager& events,
                           LoadingProgressModel& progress, PlayerPrefs& prefs, analytics::IEventTracker& tracker,
                           const analytics::BIEventFacts& facts, AppRestarter& restarter, Named<Logger, "STARTUP"> log)
    : services_(services),
      events_(events),
      progress_(progress),
      prefs_(prefs),
      tracker_(tracker),
      facts_(facts),
      restarter_(restarter),
      log_(log),
      tasks_(runner) {}

// Listens before the first boot begins, so that a failure in its earliest steps can already ask
// for a restart. The first boot has no load step, hence the empty argument.
void Bootstrapper::AppBootstrap() {
  restartRequests_ += events_.restartAppWithStartup.AddListener([this] { return Begin({}); });
  restartRequests_ +=
      events_.restartAppWithLoadAndStartup.AddListener([this](const AppRestarter::Load& load) { return Begin(load); });
  Begin({});
}

// Stops the boot under way before starting the next, so that two never run side by side. The
// handle goes into booting_ for the next call to stop, and also back to the signal that asked.
TaskHandle Bootstrapper::Begin(AppRestarter::Load load) {
  booting_.Stop();
  return booting_ = tasks_.Start(CoBoot(std::move(load)));
}

// Takes the load by value, since the coroutine outlives the call that started it and a reference
// could dangle after the first suspension.
Task<> Bootstrapper::CoBoot(AppRestarter::Load load) {
  // Empty for a plain start. Otherwise this work ends before the first view is loaded.
  if (load) co_await load();
  auto& views = services_.Get<ui::IViewManager>();
  views.LoadFirstView();
  // The boot may follow an earlier run that left another time scale, so it is set rather than
  // assumed.
  services_.Get<Scene>().Frames().Clock().SetTimeScale(1);
  ReportStart();
  auto& sounds = services_.Get<ui::SoundManager>();
  if (sounds.IsMusicEnabled()) sounds.SwitchMusic({"main", "Audio/SFX_QTRN_load_music"}, {.loop = false});
  views.SetScreenSleepMode(false);
  // Held as a local of the coroutine: the lock lasts through all the steps below and goes when the
  // coroutine's frame is destroyed, so no path out needs to unlock by hand.
  const Subscription lock = services_.Get<ui::ViewLockerManager>().Lock(ui::LockerResponsible::Bootstrapper);
  views.ShowStartingLoader();

  co_await services_.Get<network::ISignInFlow>().Init();
  CountSession();
  // Within a stage 0 marks its start and 1 its end. The same pair frames the building of the HUD
  // below.
  progress_.SetBootstrapLoadingProgressState(LoadingStore, 0);
  auto& currency = services_.Get<commerce::IStoreCurrencyResolver>();
  currency.GetCurrency();
  // GetCurrency only sets the search going. The boot goes no further until the resolver reports a
  // result.
  co_await Until([&currency] { return currency.IsResolved(); });
  tracker_.LogEvent(analytics::BIEventsList::StartupCurrencyResolved);
  progress_.SetBootstrapLoadingProgressState(LoadingStore, 1);
  co_await services_.Get<ServerConnector>().CoConnect();
  co_await services_.Get<StartupItemsLoader>().CoLoadStartupItems();

  progress_.SetBootstrapLoadingProgressState(BuildingHud, 0);
  co_await services_.Get<ui::IMainView>().PrepareView();
  progress_.SetBootstrapLoadingProgressState(BuildingHud, 1);
  // Counts boots that get this far, not sessions: if the age gate fails and the boot begins anew,
  // this rises by two while SessionCount rises by one.
  prefs_.SetInt(PlayerPrefsKey::app_start_count, prefs_.GetInt(PlayerPrefsKey::app_start_count) + 1);
  prefs_.DelaySave();
  co_await services_.Get<onboarding::IAgeGateController>().CoExecuteAgeGateIfNeeded();
  co_await services_.Get<onboarding::IGdprController>().CoVerifyLatestTermsAccepted();
  events_.initialLoadCompleteSignal.Dispatch();

  const EventAction home = ChooseHome();
  // Only a home of this type is passed on, and before the transition to it begins.
  if (home.systemType == "BasicSlots") {
    services_.Get<sequencer::ITessivarController>().UpdateActionRouterRelatedStuff(home);
  }
  // Added before the transition, so that a view that opens at once isn't missed. It is kept in a
  // member because the view may open after this coroutine has ended, and AddOnce makes later sub
  // views leave it alone.
  homeOpened_ = events_.subViewOpenedSignal.AddOnce([this](ui::ISubViewController&) {
    LogLoadComplete();
    WarnIfAccountIsUnsaved();
  });
  services_.Get<ui::IMainController>().Transition(home, {.type = sequencer::TransitionType::Menu});
  // Restart requests change hands here. The own listeners go first, so that one request isn't
  // answered both by a new boot and by the restarter.
  restartRequests_ = {};
  restarter_.Listen();
}

// Runs again with each boot, so the load time is measured from the latest start and not from the
// one that failed.
void Bootstrapper::ReportStart() {
  tracker_.Timer().Start(kAppLoad, true);
  AWSBIEventDetails details;
  facts_.AddDeviceInfo(details);
  facts_.AddNewInstallCheck(details);
  facts_.AddLocation(details);
  tracker_.LogEvent(analytics::BIEventsList::AppInitialized, details);
}

// Counts once in the life of this object, however often the boot begins anew: exchange gives back
// the old flag, false on the first call and true on later ones.
void Bootstrapper::CountSession() {
  if (std::exchange(isSessionCounted_, true)) return;
  const int sessions = prefs_.GetInt(PlayerPrefsKey::SessionCount);
  // A count of zero means that no session was ever counted here, so this is taken as the install.
  // From 0 the date is written and the count becomes 1; from 4 it just becomes 5.
  if (sessions == 0) prefs_.SetString(PlayerPrefsKey::InstallDate, ToFileTime(services_.Get<DeviceClock>().UtcNow()));
  prefs_.SetInt(PlayerPrefsKey::SessionCount, sessions + 1);
}

// A new player gets the tutorial's home. If that preset can't be had, the error is logged and the
// ordinary home serves instead. An exception from the ordinary preset isn't caught here and ends
// the boot's coroutine.
EventAction Bootstrapper::ChooseHome() {
  const auto& presets = services_.Get<sequencer::PresetEventActionLoader>();
  if (services_.Get<ui::ISlotsTutorialManager>().IsPlayerNew()) {
    try {
      return presets.GetActionFromPreset(EventActionPreset::TutorialHome);
    } catch (const std::exception& error) {
      log_.Error(error, "Failed to go to preset TutorialHome. Going to Preset Home.");
    }
  }
  return presets.GetActionFromPreset(EventActionPreset::Home);
}

// The order of the test matters: SaveAndWait runs only on a fresh install, and the dialog follows
// only if that save reports failure.
void Bootstrapper::WarnIfAccountIsUnsaved() {
  if (!services_.Get<ServerConnector>().IsFreshInstall() || prefs_.SaveAndWait()) return;
  ui::GenericDialog dialog;
  dialog.title = "DIALOG/PROFILE_UNSAVED_TITLE";
  dialog.message = "DIALOG/PROFILE_UNSAVED_CONTENT";
  dialog.ok = "META/UI_OK_BUTTON";
  services_.Get<ui::ILegacyDialogFactory>().ShowDialog(ui::DialogPriority::WARNING, dialog);
}

// Called when the first sub view has opened, so the load time includes the transition to the home
// screen and not just the steps of the boot.
void Bootstrapper::LogLoadComplete() {
  services_.Get<ui::IViewManager>().SetArrivedAtLobbyOnce(true);
  AWSBIEventDetails details;
  details.loadTime = tracker_.Timer().GetTimeMiliseconds(kAppLoad, true);
  details.socialNetworkState = services_.Get<network::ISignInFlow>().IsLoggedIn();
  const auto& deepLinks = services_.Get<platform::DeeplinkManager>();
  // Counts a deep link that is still being handled as well as one that was finished earlier.
  details.startFromDeeplink = deepLinks.IsDeeplinkProcessing() || deepLinks.EverProcessedDeeplink();
  facts_.AddLocation(details);
  facts_.AddSettings(details);
  facts_.AddNewInstallCheck(details);
  facts_.AddDeviceInfo(details);
  tracker_.LogEvent(analytics::BIEventsList::AppLoadComplete, details);
  services_.Get<social::IBraskEventTracker>().LogNewInstall();
}

}  // namespace velkor::startup
