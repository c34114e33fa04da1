/*
 * Registers the effect components with the feature registry, each under the name that templates
 * use for it. The names are plain strings, so renaming a class doesn't change them, while changing
 * a string breaks the templates that contain it. A new effect component needs its line here before
 * a template can name it.
 */
#include "ui/effects/effects_feature.h"

#include "framework/feature_registry.h"
#include "ui/effects/effect_lifetimes.h"
#include "ui/effects/free_spin_doobers.h"
#include "ui/effects/line_builders.h"
#include "ui/effects/motion/bounce_script.h"
#include "ui/effects/motion/schwing.h"
#include "ui/effects/particle_flow.h"
#include "ui/effects/status_meter.h"

namespace velkor::ui {

void AddEffects(FeatureRegistry& features) {
  features.AddComponent<AutoDestroyedUnpauseableEffect>("AutoDestroyedUnpauseableEffect");
  features.AddComponent<BounceScript>("BounceScript");
  features.AddComponent<DooberFlyScript>("DooberFlyScript");
  features.AddComponent<EffectsControllerScriptBase>("EffectsControllerScriptBase");
  features.AddComponent<FillLineRenderer>("FillLineRenderer");
  features.AddComponent<MeshLineRenderer>("MeshLineRenderer");
  features.AddComponent<ParticleFlow>("ParticleFlow");
  features.AddComponent<Schwing>("Schwing");
  features.AddComponent<SpriteWheelWedge>("SpriteWheelWedge");
  features.AddComponent<StatusMeter>("StatusMeter");
  features.AddComponent<UnpausableEffect>("UnpausableEffect");
}

}  // namespace velkor::ui
