#include "ui/hud/hud_meta_config.h"

#include "engine/templates/fields.h"

namespace velkor::ui {

void Describe(Fields& f, HudItemConfig& c) {
  f("Id", c.id)("Prefab", c.prefab)("Anchor", c.anchor)("Parent", c.parent);
  f("HidingPosition", c.hidingPosition)("ShowingPosition", c.showingPosition)("VisiblePosition", c.visiblePosition);
}

void Describe(Fields& f, AccumulatorConfig& c) {
  f("AccumulatorPrefab", c.accumulatorPrefab)("RoundelPrefab", c.roundelPrefab);
  f("MeterEffectPrefab", c.meterEffectPrefab)("IconFilledPrefab", c.iconFilledPrefab);
  f("IconEmptyPrefab", c.iconEmptyPrefab)("IconBurstPrefab", c.iconBurstPrefab);
  f("BurstPrefab", c.burstPrefab)("DooberPrefab", c.dooberPrefab);
  f("BarFillColor", c.barFillColor)("MeterFillColor", c.meterFillColor);
}

void Describe(Fields& f, HudMetaConfig& c) {
  f("HudItemConfigs", c.hudItemConfigs)("HudItemConfigsPortrait", c.hudItemConfigsPortrait);
  f("LoyaltyAccumulator", c.loyaltyAccumulator);
}

}  // namespace velkor::ui
