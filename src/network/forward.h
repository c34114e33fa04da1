/*
 * Declares network types by name so that headers can refer to them by reference or pointer without
 * including their definitions; code that uses their members or needs their size must include the
 * defining header.
 */
#pragma once

#include "framework/forward.h"

namespace velkor::network {
class AnonymousAccountCreater;
class Authenticator;
struct AuthResponse;
class AuxiliaryNetworkManager;
class AwardInfoUtils;
struct Balances;
class CommonResponseProcessor;
struct CounterModels;
class DeviceInfoApiController;
class DeviceProfile;
class Downloader;
struct HttpReply;
class IConsumables;
class INativeBridge;
class INetworkErrorHandler;
class ISdkLogin;
class ISignInFlow;
class IStartupController;
struct LevelInfo;
class LoginApiController;
class MobileServer;
struct NetworkEvents;
class NetworkManager;
class PlayerResetter;
struct Request;
class SessionController;
class StartupApiController;
struct StartupReplySteps;
struct StartUpResponse;
class StoredCredentials;
}  // namespace velkor::network
