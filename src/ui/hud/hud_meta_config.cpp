/*
 * Binds the fields of the HUD document and of its items to their keys; the usual and the portrait
 * list hold entries with the same keys.
 */
#include "ui/hud/hud_meta_config.h"

#include "engine/templates/fields.h"

namespace velkor::ui {

void Describe(Fields& f, HudItemConfig& c) {
  f("Id", c.id)("Prefab", c.prefab)("Anchor", c.anchor)("Parent", c.parent);
  f("HidingPosition", c.hidingPosition)("ShowingPosition", c.showingPosition)("VisiblePosition", c.visiblePosition);
}

void Describe(Fields& f, HudMetaConfig& c) {
  f("HudItemConfigs", c.hudItemConfigs)("HudItemConfigsPortrait", c.hudItemConfigsPortrait);
  f("LoyaltyAccumulator", c.loyaltyAccumulator);
}

}  // namespace velkor::ui
