/*
 * Switches on the view whose id matches and the others off, stopping at the first missing view.
 */
#include "games/slots/machine/bet_bar/multi_toggle.h"

#include "base/log/static_logger.h"
#include "engine/scene/game_object.h"

namespace velkor::slots {

void MultiToggle::Toggle(std::string_view toggleId) const {
  for (const auto& [id, view] : views_) {
    if (!view) return QvLog::LogWarning("MultiToggle is not supported!");
    view->SetActive(id == toggleId);
  }
}

}  // namespace velkor::slots
