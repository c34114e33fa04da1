#include "ui/effects/effects_feature.h"

#include "framework/feature_registry.h"
#include "ui/effects/effect_lifetimes.h"
#include "ui/effects/effects_vert_control.h"
#include "ui/effects/free_spin_doobers.h"
#include "ui/effects/line_builders.h"
#include "ui/effects/motion/bounce_script.h"
#include "ui/effects/motion/motion_behaviours.h"
#include "ui/effects/motion/randomizer.h"
#include "ui/effects/motion/schwing.h"
#include "ui/effects/motion/sequencing.h"
#include "ui/effects/particle_behaviours.h"
#include "ui/effects/particle_flow.h"
#include "ui/effects/status_meter.h"
#include "ui/effects/touch_effects.h"

namespace velkor::ui {

void AddEffects(FeatureRegistry& features) {
  features.AddComponent<AutoDestroyedUnpauseableEffect>("AutoDestroyedUnpauseableEffect");
  features.AddComponent<AutoRotate>("AutoRotate");
  features.AddComponent<AutoScaleComponent>("AutoScaleComponent");
  features.AddComponent<BounceScript>("BounceScript");
  features.AddComponent<DooberFlyScript>("DooberFlyScript");
  features.AddComponent<EffectsControllerScriptBase>("EffectsControllerScriptBase");
  features.AddComponent<EffectsObjectDistanceShadow>("EffectsObjectDistanceShadow");
  features.AddComponent<EffectsObjectTouchRotation>("EffectsObjectTouchRotation");
  features.AddComponent<EffectsObjectTouchTranslation>("EffectsObjectTouchTranslation");
  features.AddComponent<EffectsVertControl>("EffectsVertControl");
  features.AddComponent<FillLineRenderer>("FillLineRenderer");
  features.AddComponent<MeshLineRenderer>("MeshLineRenderer");
  features.AddComponent<OnParticleCollisionPlayEffect>("OnParticleCollisionPlayEffect");
  features.AddComponent<ParticleDirectionalRotationScript>("ParticleDirectionalRotationScript");
  features.AddComponent<ParticleFlow>("ParticleFlow");
  features.AddComponent<ParticlePathFlow>("ParticlePathFlow");
  features.AddComponent<ParticleSystemEmitter>("ParticleSystemEmitter");
  features.AddComponent<Randomizer>("Randomizer");
  features.AddComponent<RepeatingMotion>("RepeatingMotion");
  features.AddComponent<RotationRandomizer>("RotationRandomizer");
  features.AddComponent<Schwing>("Schwing");
  features.AddComponent<SequencingActivation>("SequencingActivation");
  features.AddComponent<SequencingFade>("SequencingFade");
  features.AddComponent<SmoothFollowProjectile>("SmoothFollowProjectile");
  features.AddComponent<SmoothLookAt>("SmoothLookAt");
  features.AddComponent<SpriteWheelWedge>("SpriteWheelWedge");
  features.AddComponent<StatusMeter>("StatusMeter");
}

}  // namespace velkor::ui
