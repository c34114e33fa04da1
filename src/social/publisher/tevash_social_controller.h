/*
 * Forwards the platform layer's social calls to the publisher's web view and plug-in bridge, and
 * keeps no state beyond the two references. Both objects must outlive it.
 */
#pragma once

#include "base/reflect/inject.h"
#include "platform/platform_hooks.h"
#include "social/publisher/tv_interactive_webview.h"

#include <string>
#include <utility>

namespace velkor::social {

class TevashSocialController final : public platform::ISocialController {
 public:
  INJECT(TevashSocialController(TVPlugController& bridge, TVInteractiveWebview& webView))
      : bridge_(bridge), webView_(webView) {}

  /// Always with the spinner.
  void LoadWebview(const std::string& url, bool /*showSpinner*/, Callback onSuccess, Callback onFailure) override {
    // The order in the braces matters: the first callback becomes the handler's success listener,
    // the second its fail listener. OpenCustomerCenter fills its handler the same way.
    webView_.LoadWebview(url, true, {std::move(onSuccess), std::move(onFailure)});
  }
  void OpenCustomerCenter(const std::string& category, Callback onSuccess, Callback onFailure) override {
    bridge_.OpenCustomerCenter(category, {std::move(onSuccess), std::move(onFailure)});
  }
  void SetPushAllow(bool allow) override { bridge_.SetPushAllow(allow); }
  void SetLocalPushAllow(bool allow) override { bridge_.SetLocalPushAllow(allow); }

 private:
  TVPlugController& bridge_;
  TVInteractiveWebview& webView_;
};

}  // namespace velkor::social
