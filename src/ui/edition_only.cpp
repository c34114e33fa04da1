#include "ui/edition_only.h"

#include "engine/templates/fields.h"
#include "framework/config_manager.h"

namespace velkor::ui {

void EditionOnly::OnEnabled() {
  if (config_ && std::ranges::count(providers_, config_->Config().socialAuthProvider) == 0) Object().SetActive(false);
}

void Describe(Fields& f, EditionOnly& only) { f("Providers", only.providers_); }

}  // namespace velkor::ui
