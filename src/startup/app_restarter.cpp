#include "startup/app_restarter.h"

#include "config/documents/yendra_manifest_loader.h"
#include "framework/event_manager.h"
#include "network/account/anonymous_account_creater.h"
#include "network/i_startup_controller.h"
#include "onboarding/i_gdpr_controller.h"
#include "sequencer/campaigns/i_tessivar_controller.h"
#include "sequencer/routing/preset_event_action_loader.h"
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

AppRestarter::AppRestarter(CoroutineRunner& runner, EventManager& events, ui::SoundManager& sounds,
                           ui::IMainView& mainView, ui::IMainController& mainController, ui::ViewLockerManager& locker,
                           sequencer::PresetEventActionLoader& presets, StartupItemsLoader& items,
                           network::AnonymousAccountCreater& accounts, network::IStartupController& startup,
                           config::YendraManifestLoader& manifest, sequencer::ITessivarController& campaigns,
                           onboarding::IGdprController& terms)
    : events_(events),
      sounds_(sounds),
      mainView_(mainView),
      mainController_(mainController),
      locker_(locker),
      presets_(presets),
      items_(items),
      accounts_(accounts),
      startup_(startup),
      manifest_(manifest),
      campaigns_(campaigns),
      terms_(terms),
      tasks_(runner) {}

void AppRestarter::Listen() {
  requests_ += events_.restartAppWithStartup.AddListener([this] { return Restart(&AppRestarter::CoFetchEverything); });
  requests_ += events_.restartAppWithLoadAndStartup.AddListener(
      [this](const Load& load) { return Restart(&AppRestarter::CoFetchEverything, load); });
  requests_ += events_.restartAppNoStartup.AddListener([this] { return Restart(&AppRestarter::CoFetchItems); });
  requests_ += events_.refreshedManifest.AddListener([this] { return tasks_.Start(items_.CoLoadStartupItems()); });
}

TaskHandle AppRestarter::Restart(Fetch fetch, Load load) {
  restarting_.Stop();
  preparing_.Stop();
  return restarting_ = tasks_.Start(CoRestart(fetch, std::move(load)));
}

Task<> AppRestarter::CoRestart(Fetch fetch, Load load) {
  const Subscription lock = locker_.Lock(ui::LockerResponsible::Bootstrapper);
  EventAction anywhere;  // what `CoPrepare` ends with takes its place
  anywhere.system = EventActionSystem::ExpectedReroute;
  anywhere.isReroute = true;
  co_await mainController_.Transition(anywhere, {.type = TransitionType::Menu}, [this, fetch, load] {
    return preparing_ = tasks_.Start(CoPrepare(fetch, load));
  });
  events_.initialLoadCompleteSignal.Dispatch();
}

Task<> AppRestarter::CoPrepare(Fetch fetch, Load load) {
  if (load) co_await load();
  sounds_.StopMusic();
  sounds_.StopAllLoopingSoundEffects();
  mainView_.ResetMeters();
  campaigns_.ResetStates();
  co_await (this->*fetch)();
  EventAction home = presets_.GetActionFromPreset(EventActionPreset::Home);
  home.isReroute = true;
  mainController_.Transition(home, {.type = TransitionType::Menu});
}

Task<> AppRestarter::CoFetchItems() { co_await items_.CoLoadStartupItems(); }

Task<> AppRestarter::CoFetchEverything() {
  co_await accounts_.CreateAnonymousAccount();
  co_await manifest_.LoadManifest({});
  co_await startup_.CoLoopStartupUntilSuccess();
  co_await items_.CoLoadStartupItems();
  co_await terms_.VerifyLatestTermsAccepted();
}

}  // namespace velkor::startup
