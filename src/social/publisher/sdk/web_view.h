#pragma once

#include "base/async/signal.h"

#include <string>

namespace velkor::social {

/// A web view inside the app, with a toolbar, whose page can send messages to the game.
class IWebView {
 public:
  virtual ~IWebView() = default;
  virtual void Load(const std::string& url, bool showsSpinner) = 0;
  virtual void Show() = 0;
  virtual void Hide() = 0;
  /// Follows the page's links and redirects.
  virtual std::string CurrentUrl() const = 0;
  virtual void EvaluateJavaScript(const std::string& script) = 0;

  /// An address of the view's message scheme: "tvplus://Request?path=%2Fkvt&callback=1".
  Signal<std::string> receivedMessage;
  /// The toolbar's close button, or the back key.
  Signal<> shouldClose;
  Signal<bool /*success*/, std::string /*error*/> loadComplete;
};

}  // namespace velkor::social
