/*
 * Maps the keys of a single-reel game's document to the config structs, one Describe for each
 * struct, with nested structs described by their own overload. Keys go in through Required or,
 * where the document may leave them out, through the plain call.
 */
#include "games/bonus/reel/basic_reel_config.h"

#include "base/reflect/fields.h"
#include "engine/templates/fields.h"

namespace velkor::bonus {

void Describe(Fields& f, ReelFormatConfig& c) {
  f.Required("ChoiceKey", c.choiceKey).Required("View", c.view)("Children", c.children);
}

void Describe(Fields& f, ReelSpinConfig& c) { f.Required("SegmentWidth", c.segmentWidth); }

void Describe(Fields& f, ReelStageConfig& c) { f.Required("Spin", c.spin); }

void Describe(Fields& f, ReelSpinnerConfig& c) {
  f.Required("Target", c.target).Required("Velocity", c.velocity).Required("CoastSpeed", c.coastSpeed);
  f.Required("BackDistance", c.backDistance).Required("BackTime", c.backTime);
  f.Required("AccelerateTime", c.accelerateTime).Required("DeccelerateTime", c.deccelerateTime);
}

void Describe(Fields& f, ReelSpinButtonConfig& c) { f.Required("Target", c.target); }

void Describe(Fields& f, BasicReelConfig& c) {
  Describe(f, static_cast<BonusGameConfig&>(c));
  // Without an entry for a stage, the reel view logs an error and uses a width of 1.
  f("ChoiceKeyFormats", c.choiceKeyFormats)("Stages", c.stages);
  f.Required("ReelSpinner", c.reelSpinner).Required("SpinButton", c.spinButton);
}

}  // namespace velkor::bonus
