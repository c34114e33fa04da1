/*
 * Ties the names used in data to the prefabs and colours of an accumulator; the colours are
 * optional, so "none given" differs from every real colour.
 */
#include "ui/effects/accumulator_config.h"

#include "engine/templates/fields.h"

namespace velkor::ui {

void Describe(Fields& f, AccumulatorConfig& c) {
  f("AccumulatorPrefab", c.accumulatorPrefab)("RoundelPrefab", c.roundelPrefab);
  f("MeterEffectPrefab", c.meterEffectPrefab)("IconFilledPrefab", c.iconFilledPrefab);
  f("IconEmptyPrefab", c.iconEmptyPrefab)("IconBurstPrefab", c.iconBurstPrefab);
  f("BurstPrefab", c.burstPrefab)("DooberPrefab", c.dooberPrefab);
  f("BarFillColor", c.barFillColor)("MeterFillColor", c.meterFillColor);
}

}  // namespace velkor::ui
