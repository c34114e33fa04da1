/*
 * Tells the injection container which class stands behind each type of the network layer, in a
 * single pass over the program's bindings. Concrete services are bound to themselves, so a
 * constructor that asks for one gets that class. Interfaces are bound to an implementation chosen
 * here, which makes this the place to swap one without touching the classes that use it.
 */
#include "network/network_bindings.h"

#include "network/account/anonymous_account_creater.h"
#include "network/account/authenticator.h"
#include "network/account/device_info_api_controller.h"
#include "network/account/device_profile.h"
#include "network/account/i_native_bridge.h"
#include "network/account/i_sdk_login.h"
#include "network/account/i_sign_in_flow.h"
#include "network/account/sign_in_controllers.h"
#include "network/account/stored_credentials.h"
#include "network/award_info_utils.h"
#include "network/controllers/startup_reply_steps.h"
#include "network/heartbeat_manager.h"
#include "network/i_consumables.h"
#include "network/i_network_error_handler.h"
#include "network/i_startup_controller.h"
#include "network/i_startup_locale.h"
#include "network/i_startup_response_processor.h"
#include "network/logged_network_errors.h"
#include "network/network_events.h"
#include "network/no_startup.h"
#include "network/session_controller.h"
#include "network/startup_api_controller.h"
#include "network/transport/auxiliary_network_manager.h"
#include "network/transport/curl_transport.h"
#include "network/transport/downloader.h"
#include "network/transport/network_manager.h"

namespace velkor::network {

void NetworkBindings::OnBind() {
  Bind<HttpTransport>().To<CurlTransport>().CrossContext();
  Bind<Downloader>().ToSelf().CrossContext();
  Bind<NetworkManager>().ToSelf().CrossContext();
  // By default the requirement is `None`, with which the manager bound below reports ready at once
  // and holds nothing back.
  Bind<AuxiliaryNetworkSettings>().ToSelf().CrossContext();
  Bind<AuxiliaryNetworkSignals>().ToSelf().CrossContext();
  Bind<AuxiliaryNetworkManager>().ToSelf().CrossContext();
  Bind<MobileServer>().ToSelf().CrossContext();
  Bind<EndPointsIndex>().ToSelf().CrossContext();
  Bind<StartupReplySteps>().ToSelf().CrossContext();
  Bind<CommonResponseProcessor>().ToSelf().CrossContext();
  Bind<ApiDependencies>().ToSelf().CrossContext();
  Bind<NetworkEvents>().ToSelf().CrossContext();
  // Writes the authentication into the two network managers above and starts the heartbeat below,
  // so it relies on getting the same instances that the other classes use.
  Bind<SessionController>().ToSelf().CrossContext();
  Bind<HeartbeatManager>().ToSelf().CrossContext();

  // Gives fixed answers: the program's version constants, an empty advertising ID, and `false` for
  // a tablet.
  Bind<INativeBridge>().To<DesktopBridge>().CrossContext();
  Bind<DeviceProfile>().ToSelf().CrossContext();
  Bind<StoredCredentials>().ToSelf().CrossContext();
  Bind<Authenticator>().ToSelf().CrossContext();
  Bind<AnonymousAccountCreater>().ToSelf().CrossContext();
  Bind<LoginApiController>().ToSelf().CrossContext();
  Bind<SocialAuthApiController>().ToSelf().CrossContext();
  Bind<LogoutApiController>().ToSelf().CrossContext();
  Bind<DeviceInfoApiController>().ToSelf().CrossContext();
  Bind<StartupApiController>().ToSelf().CrossContext();
  Bind<AwardInfoUtils>().ToSelf().CrossContext();

  // Passes on the retry action of a timeout or unreachable dialog and drops the cancel action, so
  // a caller that waits for the choice never hears a cancel from it.
  Bind<INetworkErrorHandler>().To<LoggedNetworkErrors>().CrossContext();
  Bind<ISdkLogin>().To<NoSocialSdk>().CrossContext();
  Bind<ISignInFlow>().To<AnonymousPlay>().CrossContext();
  Bind<IConsumables>().To<NoConsumables>().CrossContext();
  // One class serves three interfaces in one chained binding. Its locale is "en" with an empty
  // region, so the start-up request says `language_code=en` and has no `region_code`.
  Bind<IStartupController>().Bind<IStartupResponseProcessor>().Bind<IStartupLocale>().To<NoStartup>().CrossContext();
}

}  // namespace velkor::network
