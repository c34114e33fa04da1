#pragma once

#include "commerce/forward.h"
#include "ui/dialogs/dialog_waits.h"

#include <string>

namespace velkor::commerce {

/// Tells the player how a purchase went. The message is a text key.
void ShowPurchaseMessage(ui::DialogServices services, std::string message);

using PurchaseFailureServices = Uses<ConfigManager, Device, platform::HelpshiftManager, analytics::IEventTracker,
                                     ui::ILegacyDialogFactory, config::Localizer>;

/// With a button that leads to customer support.
void ShowPurchaseFailure(PurchaseFailureServices services);

}  // namespace velkor::commerce
