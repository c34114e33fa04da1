#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "social/forward.h"
#include "social/publisher/exchange_bi_logger.h"
#include "social/publisher/sdk/tv_plug_controller.h"

#include <string>

namespace velkor::social {

class IWebView;

/// Shows the publisher's pages. A page can ask to be closed, and have the game call the publisher's API with the
/// member's token; only pages on the hosts in the settings may send messages.
class TVInteractiveWebview {
 public:
  INJECT(TVInteractiveWebview(IWebView& view, TVPlugController& bridge, const TevashPlusSettings& settings,
                              analytics::IEventTracker& tracker, Named<Logger, "SOCIAL"> log));

  /// The callback succeeds when the view closes.
  void LoadWebview(const std::string& url, bool showSpinner, TVEventHandler callback);

 private:
  void OnReceivedMessage(const std::string& message);
  void Request(const std::string& message);
  void ResponseCallback(const std::string& result, const std::string& callbackKey);
  void Close();

  IWebView& view_;
  TVPlugController& bridge_;
  const TevashPlusSettings& settings_;
  ExchangeBILogger exchanges_;
  Logger& log_;
  TVEventHandler callback_;
  Subscriptions subscriptions_;
};

}  // namespace velkor::social
