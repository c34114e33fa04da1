#pragma once

#include "base/async/signal.h"
#include "base/reflect/enum_names.h"
#include "base/reflect/inject.h"
#include "network/forward.h"
#include "network/transport/http_headers.h"

#include <cstdint>

namespace velkor::network {

/// By severity.
enum class AuxiliaryNetworkFailureType : uint8_t { None, Mild, Serious, Critical, Unreachable };
ENUM_NAMES(AuxiliaryNetworkFailureType, None, Mild, Serious, Critical, Unreachable)

/// Required never, before authentication, or from then on.
enum class AuxiliaryNetworkRequirementType : uint8_t { None, PreAuth, PostAuth };
ENUM_NAMES(AuxiliaryNetworkRequirementType, None, PreAuth, PostAuth)

/// An edition with an auxiliary network rebinds this, and adds a connector that answers the signals below.
struct AuxiliaryNetworkSettings {
  AuxiliaryNetworkRequirementType requirement = AuxiliaryNetworkRequirementType::None;
  AuxiliaryNetworkFailureType threshold = AuxiliaryNetworkFailureType::None;  // the worst that still counts as ready
};

struct AuxiliaryNetworkSignals {
  // To the connector.
  Signal<HttpHeaders /*authentication, may be empty*/> connect;
  Signal<> disconnect;
  // From it.
  Signal<> connected;
  Signal<AuxiliaryNetworkFailureType> disconnected;
};

/// Tracks a second connection besides the game server, and holds back requests until that is ready enough.
class AuxiliaryNetworkManager {
 public:
  INJECT(AuxiliaryNetworkManager(EventManager& events, ConfigManager& config, INetworkErrorHandler& dialogs,
                                 const AuxiliaryNetworkSettings& settings, AuxiliaryNetworkSignals& signals,
                                 Named<Logger, "NETWORK"> log));

  bool IsAuthenticated() const { return !authentication_.IsEmpty(); }
  /// Empty when the session has ended.
  void SetAuthentication(HttpHeaders authentication);
  bool IsAuxiliaryNetworkReady(bool logError) const;
  bool IsWaitingToConnect() const { return isWaitingToConnect_; }
  /// Ends when it is ready, or the player has given up waiting.
  Task<> CoWaitForAuxiliaryNetwork();

 private:
  void Connect();
  Task<> CoWaitUntilReadyOrRestored();
  Task<bool> CoAskToRetry();

  EventManager& events_;
  ConfigManager& config_;
  INetworkErrorHandler& dialogs_;
  const AuxiliaryNetworkSettings& settings_;
  AuxiliaryNetworkSignals& signals_;
  Logger& log_;

  HttpHeaders authentication_;
  bool isWaitingToConnect_ = false, isConnected_ = false;
  AuxiliaryNetworkFailureType failure_ = AuxiliaryNetworkFailureType::Unreachable;
  Subscriptions subscriptions_;
};

}  // namespace velkor::network
