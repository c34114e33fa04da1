/*
 * Binds the server connector to itself and replaces the bindings of two network interfaces with
 * this namespace's classes, all of them across contexts.
 */
#include "startup/connection_bindings.h"

#include "startup/server_connector.h"
#include "startup/startup_controller.h"
#include "startup/startup_response_processor.h"

namespace velkor::startup {

void ConnectionBindings::OnBind() {
  Bind<ServerConnector>().ToSelf().CrossContext();
  Rebind<network::IStartupController>().To<StartupController>().CrossContext();
  Rebind<network::IStartupResponseProcessor>().To<StartupResponseProcessor>().CrossContext();
}

}  // namespace velkor::startup
