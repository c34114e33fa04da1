#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "platform/forward.h"

#include <string>
#include <vector>

namespace velkor::platform {

class ISupportUser;

/// Customer support. Starts the support desk after the first load, if the edition enables it, and keeps the desk's user
/// in step with the player's account. `HelpshiftCallback` has the count of unread messages.
class HelpshiftManager {
 public:
  using Dependencies = Uses<analytics::AppRatingBILogger, ConfigManager, Device, EventManager, HelpshiftCallback,
                            INotificationPlugin, network::ISignInFlow, ISupportDesk, ISupportUser, config::Localizer,
                            NativeBridge, NotificationManager, player::PlayerProgressManager>;

  INJECT(HelpshiftManager(Dependencies services, Named<Logger, "HELPSHIFT"> log)) : services_(services), log_(log) {}

  void Init();
  /// Gives the desk the player's account, level and balances, and these tags.
  void ShowFAQs(const std::vector<std::string>& extraTags = {}) const;
  /// Asks for a store review, on phones.
  void ShowReviewReminder() const;

 private:
  void OnLoadComplete();
  void StartDesk();
  void ListenToPush();
  void SetIdentity(bool isSignedIn) const;
  Json CollectMetadata(const std::vector<std::string>& extraTags) const;

  Dependencies services_;
  Logger& log_;
  ISupportDesk* desk_ = nullptr;  // null until it has started
  Subscriptions subscriptions_;
};

}  // namespace velkor::platform
