#pragma once

#include "base/json/json.h"
#include "base/reflect/inject.h"
#include "base/text/format.h"
#include "engine/scene/ref.h"
#include "social/forward.h"
#include "social/publisher/sdk/web_view.h"

#include <memory>
#include <string>
#include <vector>

namespace velkor::social {

/// The web view on desktops. It shows the local game server's description of a page in a dialog:
///
///   {"Title": key, "Text": key, "Buttons": [{"Label": key, "Message": "tvplus://Request?…"}]}
///
/// The text may name the page's "Amounts", which are the signed-in member's.
///
/// For the "result_msg" of a reply that is handed to the page, "Results" has the key of a text to add, or the page's
/// next message, such as "tvplus://close".
class ScriptedWebView final : public IWebView {
 public:
  using Dependencies = Uses<ConfigManager, ui::ILegacyDialogFactory, config::Localizer, network::ISdkLogin,
                            network::NetworkManager, TevashPlusSettings>;

  INJECT(ScriptedWebView(Dependencies services, CoroutineRunner& runner)) : services_(services), tasks_(runner) {}

  void Load(const std::string& url, bool showsSpinner) override;
  void Show() override;
  void Hide() override;
  std::string CurrentUrl() const override { return url_; }
  void EvaluateJavaScript(const std::string& script) override;

 private:
  Task<> CoLoad();
  void ShowPage();
  std::vector<FormatArgument> Amounts() const;

  Dependencies services_;
  std::string url_;
  Json page_;
  bool isShown_ = false, isWaiting_ = false;  // for the reply to a button's message
  Ref<ui::Dialog> dialog_;
  std::shared_ptr<bool> alive_ = std::make_shared<bool>();  // the dialog may outlive this
  Subscriptions buttons_;
  TaskScope tasks_;
};

}  // namespace velkor::social
