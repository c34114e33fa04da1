/*
 * Starts the program's services with test modules in place and then opens one game, found by its
 * name in the game manifest. The constructor brings up the services first, then the listeners, and
 * last calls `Boot`, which runs the bootstrap coroutine from sign-in to the opened game. Later the
 * restart event goes through that whole bootstrap again, while the back button takes a shorter
 * way: manifest, cache, `OpenGame`. Both coroutines run in `tasks_`, so `Boot` can stop whichever
 * is under way.
 */
#include "devtools/testers/zinth_tester.h"

#include "analytics/events/multi_step_timer.h"
#include "analytics/i_event_tracker.h"
#include "base/exceptions.h"
#include "commerce/i_store_currency_resolver.h"
#include "config/documents/yendra_active_cache.h"
#include "config/documents/yendra_manifest_loader.h"
#include "devtools/testers/tester_services.h"
#include "framework/context.h"
#include "framework/context_binding_module.h"
#include "framework/event_manager.h"
#include "network/account/i_sign_in_flow.h"
#include "onboarding/onboarding_feature.h"
#include "sequencer/routing/game_manifest_model.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "startup/program.h"
#include "startup/server_connector.h"
#include "startup/startup_items_loader.h"
#include "ui/hud/i_main_view.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/navigation/i_view_manager.h"
#include "ui/viewport/viewport_config.h"

namespace velkor::devtools {
namespace {

struct TesterViewportConfig final : ui::ViewportConfig {
  INJECT(TesterViewportConfig(Resources& resources))
      : ViewportConfig(resources, "Viewport/ViewportConfig_ZinthTester.json") {}
};

class SoloTesterModule final : public ContextBindingModule {
  void OnBind() override { Rebind<ui::ViewportConfig>().To<TesterViewportConfig>().CrossContext(); }
};

// Runs in the initializer of `root_`, because `tasks_`, a later member, already fetches its runner
// from the root context. The modules are added before `program.StartServices()`, so the services
// start with the replacements in place.
Context& StartServices(startup::Program& program, ZinthTester::Mode mode) {
  onboarding::SkipOnboarding(program.Root());
  program.Root().AddModule<TesterServicesModule>();
  program.Root().AddModule<NoMetaFeaturesModule>();
  if (mode == ZinthTester::Mode::MultiContext) {
    program.Root().AddModule<NoControlsModule>();
  } else {
    program.Root().AddModule<SoloTesterModule>();
  }
  program.StartServices();
  return program.Root();
}

}  // namespace

ZinthTester::ZinthTester(startup::Program& program, std::string gameName, Mode mode)
    : root_(StartServices(program, mode)), gameName_(std::move(gameName)), tasks_(root_.Get<CoroutineRunner>()) {
  auto& events = root_.Get<EventManager>();
  subscriptions_ += events.restartAppWithStartup.AddListener([this] { return Boot(); });
  subscriptions_ += events.subViewOpenedSignal.AddListener([this](ui::ISubViewController&) {
    root_.Get<ui::IViewManager>().SetArrivedAtLobbyOnce(true);
    root_.Get<ui::IMainView>().SetBackButtonOverride([this] { tasks_.Start(CoRestartGame()); });
  });
  // Comes after the listeners, so that a sub view opened during the boot already gets its back
  // button.
  Boot();
}

TaskHandle ZinthTester::Boot() {
  // Ends a bootstrap or restart still in progress; otherwise two of them could work on the waiting
  // alert and the transition at once.
  tasks_.StopAll();
  return tasks_.Start(CoAppBootstrap());
}

Task<> ZinthTester::CoAppBootstrap() {
  auto& events = root_.Get<EventManager>();
  auto& currency = root_.Get<commerce::IStoreCurrencyResolver>();
  root_.Get<analytics::IEventTracker>().Timer().Start("AppLoad", true);
  root_.Get<ui::IViewManager>().LoadFirstView();
  events.showWaitingAlertSignal.Dispatch(true, fmt::format("Firing Up {}...", gameName_), nullptr, false);
  co_await root_.Get<network::ISignInFlow>().Init();
  currency.GetCurrency();
  // `GetCurrency` isn't awaited, so the connection to the server is held back here until the
  // currency is known.
  co_await Until([&currency] { return currency.IsResolved(); });
  co_await root_.Get<startup::ServerConnector>().CoConnect();
  co_await root_.Get<startup::StartupItemsLoader>().CoLoadStartupItems();
  co_await root_.Get<ui::IMainView>().PrepareView();
  events.initialLoadCompleteSignal.Dispatch();
  events.hideWaitingAlertSignal.Dispatch(nullptr);
  co_await OpenGame();
}

TaskHandle ZinthTester::OpenGame() {
  const auto game = root_.Get<sequencer::GameManifestModel>().GetFromGameName(gameName_);
  // Covers both an unknown name and an entry without an action, before the action is dereferenced
  // below.
  if (!game || !game->eventAction) throw ConfigException(fmt::format("The game manifest has no game '{}'.", gameName_));
  const sequencer::EventAction action =
      root_.Get<sequencer::PresetEventActionLoader>().CreateEventAction(*game->eventAction);
  return root_.Get<ui::IMainController>().Transition(action, {.type = sequencer::TransitionType::Menu});
}

Task<> ZinthTester::CoRestartGame() {
  co_await root_.Get<config::YendraManifestLoader>().LoadManifest([] { return TaskHandle(); });
  // Cleared only once the manifest has loaded, so that nothing cached during the wait is left for
  // `OpenGame`, which looks the game up anew.
  root_.Get<config::YendraActiveCache>().ClearAll();
  co_await OpenGame();
}

}  // namespace velkor::devtools
