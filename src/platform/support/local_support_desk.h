#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "platform/forward.h"
#include "platform/support/i_support_desk.h"
#include "ui/dialogs/system_dialogs.h"

#include <string>

namespace velkor::platform {

/// The support desk of a computer: a dialog with frequent questions, and a button that starts an e-mail with the
/// player's support code. Replies come by e-mail, so there are never unread messages.
class LocalSupportDesk final : public ISupportDesk {
 public:
  using Dependencies = Uses<ConfigManager, ui::IDialogQueueManager, ui::ILegacyDialogFactory, config::Localizer,
                            ui::SystemDialogsServices>;

  INJECT(LocalSupportDesk(Dependencies services)) : services_(services) {}

  void Install(HelpshiftCallback& callback) override { callback_ = &callback; }
  void Login(const std::string& /*identifier*/, const std::string& /*name*/) override {}
  void Logout() override {}
  void ShowFAQs(const std::string& language, const Json& config) override;
  void RequestUnreadMessagesCount() override;

 private:
  Dependencies services_;
  HelpshiftCallback* callback_ = nullptr;
  Subscription contact_;
};

}  // namespace velkor::platform
