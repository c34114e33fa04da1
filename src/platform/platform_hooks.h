#pragma once

#include "base/time/date_time.h"
#include "sequencer/routing/event_action.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace velkor::platform {

// What this module needs of later features. Each of them rebinds its interface.

class IPunchCardReminders {
 public:
  virtual ~IPunchCardReminders() = default;
  /// Today's award can still be claimed.
  virtual bool IsAvailableToday() const { return false; }
};

class IHourlyBonusReminders {
 public:
  virtual ~IHourlyBonusReminders() = default;
  /// Zero or less when it is ready; empty when the player has no hourly bonus.
  virtual std::optional<TimeSpan> TimeUntilHourlyBonus() const { return {}; }
};

class IQuestReminders {
 public:
  virtual ~IQuestReminders() = default;
  virtual bool HasActiveSagaQuest() const { return false; }
  /// The campaign quest schedules its own through `NotificationManager`.
  virtual void ScheduleCampaignNotifications() {}
};

class ICollectionBookActions {
 public:
  virtual ~ICollectionBookActions() = default;
  /// Empty for an unknown collection.
  virtual std::optional<sequencer::EventAction> GetCollectionBookDialogAction(std::string_view /*collectionId*/,
                                                                              bool /*firstOpen*/) {
    return {};
  }
};

/// The regional publisher's services. The default bodies serve the other editions.
class ISocialController {
 public:
  using Callback = std::function<void(const std::string& result)>;

  virtual ~ISocialController() = default;
  virtual void LoadWebview(const std::string& /*url*/, bool /*showSpinner*/, Callback /*onSuccess*/,
                           Callback /*onFailure*/) {}
  virtual void OpenCustomerCenter(const std::string& /*category*/, Callback /*onSuccess*/, Callback /*onFailure*/) {}
  virtual void SetPushAllow(bool /*allow*/) {}
  virtual void SetLocalPushAllow(bool /*allow*/) {}
};

}  // namespace velkor::platform
