/*
 * Compares its menu with the edition's each time it is enabled; without an injected configuration
 * it leaves the object active.
 */
#include "ui/edition_only.h"

#include "engine/templates/fields.h"
#include "framework/config_manager.h"

namespace velkor::ui {

void EditionOnly::OnEnabled() {
  if (config_ && config_->Config().edition.providerMenu != menu_) Object().SetActive(false);
}

void Describe(Fields& f, EditionOnly& only) { f("Menu", only.menu_); }

}  // namespace velkor::ui
