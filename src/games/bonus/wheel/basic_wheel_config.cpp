/*
 * Ties each field of the wheel's document to its key and, where one is needed, to a rule for its
 * value. The overloads of Describe nest: the one for the whole document reaches the levels, and a
 * level reaches its wheel, its spin and its pace of change. GetRequiredBundles then goes through
 * the same structure to collect the bundles of the prefabs that it names.
 */
#include "games/bonus/wheel/basic_wheel_config.h"

#include "base/reflect/field_rules.h"
#include "engine/templates/fields.h"

namespace velkor::bonus {

void Describe(Fields& f, WheelChoiceKeyFormatConfig& c) {
  f("ChoiceKey", c.choiceKey, Names<"choice key">)("TextKey", c.textKey)("Content", c.content)(
      "Background", c.background)("Icon", c.icon);
  f("Color", c.color);
}

void Describe(Fields& f, BasicWheelConfig::SpinButtonConfig& c) { f("GameObjectName", c.gameObjectName); }

void Describe(Fields& f, BasicWheelConfig::PegsConfig& c) {
  // A count of 0 is allowed and means a wheel without pegs, for which the distance between notches
  // is 0; 12 pegs give 30 degrees.
  f("GameObjectNamePrefix", c.gameObjectNamePrefix)("PegPrefab", c.pegPrefab)("Count", c.count, NotNegative)(
      "Radius", c.radius, NotNegative);
  // With an interval of 0, the controller lets each reported hit through.
  f("MinPegHitInterval", c.minPegHitInterval)("OffsetY", c.offsetY);
}

void Describe(Fields& f, BasicWheelConfig::FlipperConfig& c) {
  // The sign matters: the spinner multiplies the deflection by this angle, so a negative one
  // swings the flipper to the other side.
  f("GameObjectName", c.gameObjectName)("MaxAngle", c.maxAngle);
}

void Describe(Fields& f, BasicWheelConfig::WheelConfig& c) {
  f("GameObjectName", c.gameObjectName)("Pegs", c.pegs)("Flipper", c.flipper)("Scale", c.scale)("Radius", c.radius);
}

void Describe(Fields& f, BasicWheelConfig::StopTypeConfig& c) {
  f("ProbabilityNormal", c.probabilityNormal, Share)("ProbabilityReturnFrom", c.probabilityReturnFrom, Share);
  f("ProbabilityJustOver", c.probabilityJustOver, Share);
}

void Describe(Fields& f, BasicWheelConfig::SpinConfig& c) {
  f("SpinDirection", c.spinDirection)("BackTime", c.backTime)("BackDisplacement", c.backDisplacement);
  f("AccelerateTime", c.accelerateTime)("Speed", c.speed, Positive)("FullSpeedSpins", c.fullSpeedSpins, NotNegative);
  // "DeccelerateTime" is spelled this way in the document, so the key can't be changed here alone.
  f("DeccelerateTime", c.deccelerateTime)("CoastSpeed", c.coastSpeed, Positive)("AdditionalCoastDistance",
                                                                                c.additionalCoastDistance);
  f("FlipperBackTime", c.flipperBackTime)("StopType", c.stopType);
}

void Describe(Fields& f, BasicWheelConfig::LevelConfig& c) {
  f("Wheel", c.wheel)("Spin", c.spin)("LevelChange", c.levelChange);
}

void Describe(Fields& f, BasicWheelConfig& c) {
  // The cast picks the overload of the base class; without it, this function would call itself
  // without end.
  Describe(f, static_cast<BonusGameConfig&>(c));
  f("SpinButton", c.spinButton)("ChoiceKeyFormats", c.choiceKeyFormats)("Levels", c.levels);
}

std::set<std::string> BasicWheelConfig::GetRequiredBundles() const {
  std::set<std::string> bundles = BonusGameConfig::GetRequiredBundles();
  // Each format counts, whether or not a slice of the current game uses it. The set drops bundles
  // that are named twice.
  for (const WheelChoiceKeyFormatConfig& format : choiceKeyFormats) {
    if (format.content) games::AddRequiredBundle(bundles, format.content->prefab);
    if (format.background) games::AddRequiredBundle(bundles, format.background->prefab);
    if (format.icon) games::AddRequiredBundle(bundles, format.icon->prefab);
  }
  // The peg's prefab is itself optional and is passed on as it is, even when a level has none.
  for (const LevelConfig& level : levels) games::AddRequiredBundle(bundles, level.wheel.pegs.pegPrefab);
  return bundles;
}

}  // namespace velkor::bonus
