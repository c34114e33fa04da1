/*
 * Restarts the game without ending the program. `Listen` turns the event hub's signals into calls
 * of `Restart`, which gathers the requests of one frame in `pending_`. `CoRestart` takes them on
 * the next frame and opens a transition, during which `CoPrepare` resets the state, loads it anew
 * and chooses where the player ends up. `restarting_` and `preparing_` hold the two tasks, so that
 * a newer restart can stop both.
 */
#include "startup/app_restarter.h"

#include "config/cache_recovery.h"
#include "config/documents/yendra_manifest_loader.h"
#include "framework/event_manager.h"
#include "network/account/anonymous_account_creater.h"
#include "onboarding/terms/i_gdpr_controller.h"
#include "sequencer/campaigns/i_tessivar_controller.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "startup/server_connector.h"
#include "startup/startup_items_loader.h"
#include "ui/hud/i_main_view.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/sound/sound_manager.h"
#include "ui/view_locker_manager.h"

#include <utility>

namespace velkor::startup {

using sequencer::EventAction;
using sequencer::EventActionPreset;
using sequencer::EventActionSystem;
using sequencer::TransitionData;
using sequencer::TransitionType;

// Keeps references to all of its services, so they must outlive it.
AppRestarter::AppRestarter(CoroutineRunner& runner, EventManager& events, ui::SoundManager& sounds,
                           ui::IMainView& mainView, ui::IMainController& mainController, ui::ViewLockerManager& locker,
                           sequencer::PresetEventActionLoader& presets, StartupItemsLoader& items,
                           network::AnonymousAccountCreater& accounts, ServerConnector& server,
                           config::CacheRecovery& caches, config::YendraManifestLoader& manifest,
                           sequencer::ITessivarController& campaigns, onboarding::IGdprController& terms)
    : events_(events),
      sounds_(sounds),
      mainView_(mainView),
      mainController_(mainController),
      locker_(locker),
      presets_(presets),
      items_(items),
      accounts_(accounts),
      server_(server),
      caches_(caches),
      manifest_(manifest),
      campaigns_(campaigns),
      terms_(terms),
      tasks_(runner) {}

void AppRestarter::Listen() {
  requests_ += events_.restartAppWithStartup.AddListener([this] {
    // Comes before the restart, so the caches are already marked when loading begins.
    caches_.MarkSuspect();  // this is how every failure ends
    return Restart(true);
  });
  requests_ +=
      events_.restartAppWithLoadAndStartup.AddListener([this](const Load& load) { return Restart(true, load); });
  requests_ += events_.multipleDeviceActivitySignal.AddListener([this] {
    // Only notes where the player was; the restart itself comes from another signal. Without a
    // destination, an earlier note stays.
    if (const EventAction* destination = mainController_.GetDestination()) interrupted_ = *destination;
    return TaskHandle();
  });
  requests_ += events_.restartAppNoStartup.AddListener([this] { return Restart(false); });
  // Loads the items again without a restart, so `Restart` doesn't stop this task.
  requests_ += events_.refreshedManifest.AddListener([this] { return tasks_.Start(items_.CoLoadStartupItems()); });
}

TaskHandle AppRestarter::Restart(bool fetchesPlayerState, Load load) {
  // An empty `pending_` means that no restart is waiting for its frame, so one that is already
  // running is stopped and replaced. The preparation is a task of its own and must be stopped
  // separately.
  if (!pending_) {
    restarting_.Stop();
    preparing_.Stop();
    pending_ = Request{};
    restarting_ = tasks_.Start(CoRestart());
  }
  // Requests only add up. If one without a fetch and one with a fetch and a load arrive in the
  // same frame, a single restart fetches the player's state and runs that load.
  pending_->fetchesPlayerState |= fetchesPlayerState;
  if (load) pending_->loads.push_back(std::move(load));
  return restarting_;
}

Task<> AppRestarter::CoRestart() {
  const Subscription lock = locker_.Lock(ui::LockerResponsible::Bootstrapper);
  // Leaves time for other requests of this frame. It also keeps `pending_` filled while `Restart`,
  // which has just started this task, writes to it.
  co_await NextFrame();
  // Emptying `pending_` here makes a later request start a new restart instead of joining this
  // one.
  const Request request = *std::exchange(pending_, std::nullopt);
  EventAction anywhere;  // what `CoPrepare` ends with takes its place
  anywhere.system = EventActionSystem::ExpectedReroute;
  anywhere.isReroute = true;
  co_await mainController_.Transition(anywhere, {.type = TransitionType::Menu},
                                      [this, request] { return preparing_ = tasks_.Start(CoPrepare(request)); });
  events_.initialLoadCompleteSignal.Dispatch();
}

Task<> AppRestarter::CoPrepare(Request request) {
  // One after another, before anything is reset. `Restart` has left out empty loads, so each can
  // be called.
  for (const Load& load : request.loads) co_await load();
  sounds_.StopMusic();
  sounds_.StopAllLoopingSoundEffects();
  mainView_.ResetMeters();
  campaigns_.ResetStates();
  if (request.fetchesPlayerState) {
    // Each step is awaited before the next, so the account exists before the manifest and the
    // player's state are requested.
    co_await accounts_.CreateAnonymousAccount();
    co_await manifest_.LoadManifest({});
    co_await server_.CoFetchPlayerState();
  }
  co_await items_.CoLoadStartupItems();
  co_await mainView_.PrepareView();  // it may have failed at the start
  if (request.fetchesPlayerState) co_await terms_.CoVerifyLatestTermsAccepted();
  // Taken only at the very end, so a restart that is stopped earlier leaves the destination to its
  // successor. Once used it is cleared, and the next restart leads home.
  EventAction next = std::exchange(interrupted_, {}).value_or(presets_.GetActionFromPreset(EventActionPreset::Home));
  next.isReroute = true;
  mainController_.Transition(next, {.type = TransitionType::Menu});
}

}  // namespace velkor::startup
