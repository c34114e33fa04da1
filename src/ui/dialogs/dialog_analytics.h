#pragma once

#include "base/reflect/uses.h"
#include "ui/forward.h"

#include <optional>
#include <string>

namespace velkor::ui {

class ISmartPackages;

using DialogAnalyticsServices =
    Uses<analytics::BIEventFacts, sequencer::IConfigVariableReplacer, analytics::IEventTracker, ISmartPackages>;

/// The store's packages that are chosen for this player.
class ISmartPackages {
 public:
  virtual ~ISmartPackages() = default;
  virtual std::optional<std::string> FindPurchasePackageId(const std::string& /*smartPackageId*/) const { return {}; }
};

/// Logs `ViewIAPDialog`, for any element dialog. `context` is the element's.
void LogDialogView(DialogAnalyticsServices context, const sequencer::EventAction& action, const ElementConfig& element);

/// Logs `ViewErrorDialog`.
void LogNetworkDialog(analytics::IEventTracker& tracker, std::string dialogName,
                      std::optional<std::string> information = {});

}  // namespace velkor::ui
