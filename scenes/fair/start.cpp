#include "base/async/workers.h"
#include "base/time/device_clock.h"
#include "engine/gui/button.h"
#include "framework/context.h"
#include "framework/event_manager.h"
#include "scenes/stage.h"
#include "server/game_server.h"
#include "startup/program.h"
#include "tests/support/direct_transport.h"
#include "tests/support/temporary_folder.h"
#include "tests/support/test_context.h"

namespace velkor::scenes {

/// The program itself, from its start to the home screen, with a game server beside it.
Task<> CoFairStart(Stage& stage) {
  const DeviceClock clock;
  server::GameServer server({.seed = 1}, clock);
  DirectTransport transport(stage.Frames(), server);
  Workers workers(0);
  TemporaryFolder profile;
  startup::Program program(stage.GetEngine(), workers, {.profile = profile.Path(), .configure = [&](AppConfig& config) {
                                                          config.networkEndpoint = server.Url();
                                                        }});
  program.Root().AddModule<TestModule>(
      [&](TestModule& module) { module.Rebind<network::HttpTransport>().To(transport).CrossContext(); });
  stage.GetCamera().SetEnabled(false);
  bool isHome = false;
  program.Start();
  const Subscription home =
      program.Root().Get<EventManager>().subViewOpenedSignal.AddListener([&isHome](auto&) { isHome = true; });

  co_await Seconds(0.7);
  co_await stage.Step("The game loads");
  co_await Until([&isHome] { return isHome; });
  co_await Seconds(0.5);
  EXPECT_TRUE(stage.GetScene().FindDeep("LanternMoor"));
}

}  // namespace velkor::scenes
