#pragma once

#include "ui/elements/element_config.h"

#include <memory>
#include <optional>
#include <string>

namespace velkor::ui {

/// What the document of a dialog says to links from outside the program. They name documents of any kind.
struct DialogLinkConfig {
  bool allowDeepLinks = false;
};
void Describe(Fields& f, DialogLinkConfig& c);

/// The document of a dialog that is an element. Its priority in the queue is the action's parameter "Priority".
struct LunetDialogConfig : DialogLinkConfig {
  std::string id;
  bool closeByEscapeKey = true;
  int priority = 0, subPriority = 0;  // accepted only, like the next
  bool killPreviousDialogs = false;
  std::shared_ptr<const ElementConfig> element;
  /// In milliseconds; they apply when the action has the parameter "AutoClose" or "AutoAdvance".
  std::optional<int> autoCloseTime, autoAdvanceTime;
};
void Describe(Fields& f, LunetDialogConfig& c);

}  // namespace velkor::ui
