#pragma once

#include <optional>
#include <string>

namespace velkor {
class Services;
}
namespace velkor::sequencer {
class EventAction;
}
namespace velkor::analytics {
class IEventTracker;
}

namespace velkor::ui {

struct ElementConfig;

/// The store's packages that are chosen for this player.
class ISmartPackages {
 public:
  virtual ~ISmartPackages() = default;
  virtual std::optional<std::string> FindPurchasePackageId(const std::string& /*smartPackageId*/) const { return {}; }
};

/// Logs `ViewIAPDialog`, for any element dialog. `context` is the element's.
void LogDialogView(Services& context, const sequencer::EventAction& action, const ElementConfig& element);

/// Logs `ViewErrorDialog`.
void LogNetworkDialog(analytics::IEventTracker& tracker, std::string dialogName,
                      std::optional<std::string> information = {});

}  // namespace velkor::ui
