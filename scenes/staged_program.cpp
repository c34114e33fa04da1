/*
 * Runs the client and a server in one process. The client's HTTP transport is rebound to one built
 * on the server object, and the client has been started by the time the constructor returns.
 */
#include "scenes/staged_program.h"

#include "onboarding/onboarding_feature.h"
#include "tests/support/test_context.h"
#include "ui/navigation/i_view_manager.h"

namespace velkor::scenes {

// Members are built in the header's order, so server_, workers_ and profile_ already exist when
// program_ is built from them.
StagedProgram::StagedProgram(Stage& stage)
    : transport_(stage.Frames(), server_),
      program_(stage.GetEngine(), workers_, {.profile = profile_.Path(), .configure = [this](AppConfig& config) {
                                               config.networkEndpoint = server_.Url();
                                             }}) {
  // The rebind comes before Start, so the client starts with this transport in place.
  program_.Root().AddModule<TestModule>(
      [this](TestModule& module) { module.Rebind<network::HttpTransport>().To(transport_).CrossContext(); });
  onboarding::SkipOnboarding(program_.Root());
  stage.GetCamera().SetEnabled(false);
  program_.Start();
}

Task<> StagedProgram::CoArriveHome() {
  co_await Until([this] { return Get<ui::IViewManager>().ArrivedAtLobbyOnce(); });
}

}  // namespace velkor::scenes
