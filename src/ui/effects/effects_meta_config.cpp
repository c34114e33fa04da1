/*
 * Ties the fields of the effects document to its structures, with a rule that pool sizes aren't
 * negative.
 */
#include "ui/effects/effects_meta_config.h"

#include "base/reflect/field_rules.h"

namespace velkor::ui {

void Describe(Fields& f, EffectItemConfig& c) {
  f("Prefab", c.prefab)("PoolSize", c.poolSize, NotNegative)("LifeTime", c.lifeTime);
}

void Describe(Fields& f, EffectsMetaConfig& c) { f("EffectItemConfigs", c.effectItemConfigs, KeysName<"effect">); }

}  // namespace velkor::ui
