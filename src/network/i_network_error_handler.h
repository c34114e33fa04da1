#pragma once

#include <functional>

namespace velkor::network {

/// Tells the player that the connection is lost or failing, or that nobody is signed in. An action runs once the player
/// has chosen it. While a dialog is open already, further requests share it, and each one's action runs. A request that
/// can't be shown drops its actions; its caller then goes on as if the player had cancelled.
class INetworkErrorHandler {
 public:
  using Action = std::function<void()>;
  virtual ~INetworkErrorHandler() = default;
  virtual void ShowNetworkTimeoutDialog(Action retry, Action cancel) = 0;
  virtual void ShowNetworkErrorDialog(Action dismissed) = 0;
  virtual void ShowNetworkUnreachableDialog(Action retry, Action cancel) = 0;
  virtual void ShowCoreUserForgottenDialog(Action dismissed) = 0;
  virtual void ShowSignInNeededDialog(Action retry) = 0;
  /// Nothing waits for this one: what the player asked for has failed, and the game goes on.
  virtual void ShowRequestFailedNotice(bool isConnectionLost) = 0;
};

}  // namespace velkor::network
