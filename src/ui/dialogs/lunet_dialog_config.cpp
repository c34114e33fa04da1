/*
 * Maps the keys of a dialog's document to the fields of its config. The link settings come in
 * through the base, and "Element" is the one key marked as required.
 */
#include "ui/dialogs/lunet_dialog_config.h"

#include "base/reflect/fields.h"

namespace velkor::ui {

void Describe(Fields& f, DialogLinkConfig& c) { f("AllowDeepLinks", c.allowDeepLinks); }

void Describe(Fields& f, LunetDialogConfig& c) {
  Describe(f, static_cast<DialogLinkConfig&>(c));
  f("Id", c.id)("CloseByEscapeKey", c.closeByEscapeKey)("Priority", c.priority)("SubPriority", c.subPriority);
  f("KillPreviousDialogs", c.killPreviousDialogs).Required("Element", c.element);
  f("AutoCloseTime", c.autoCloseTime)("AutoAdvanceTime", c.autoAdvanceTime);
}

}  // namespace velkor::ui
