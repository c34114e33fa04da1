/*
 * Makes author components and timeline controls known to the rest of the program by name. Control
 * enters through `AddAuthorComponents`, which fetches the registry's component table and passes
 * that one table to a function for each group, two of them local to this source. After the
 * components it registers one event name, the timeline module and the names of the timeline's
 * actions. Nothing is created here; each entry ties a type to a string or adds a bare name.
 */
#include "ui/author_components/author_components_feature.h"

#include "framework/feature_registry.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/playback/local_actions.h"
#include "ui/author_components/behaviours/behaviours.h"
#include "ui/author_components/effects/effects_vert_control.h"
#include "ui/author_components/effects/motion_behaviours.h"
#include "ui/author_components/effects/particle_behaviours.h"
#include "ui/author_components/effects/randomizer.h"
#include "ui/author_components/effects/sequencing.h"
#include "ui/author_components/effects/touch_effects.h"
#include "ui/author_components/widgets/canvas_controls.h"
#include "ui/author_components/widgets/horizontal_slider.h"
#include "ui/author_components/widgets/pop_slide_item.h"
#include "ui/author_components/widgets/popsicle_button.h"
#include "ui/author_components/widgets/table_controller.h"
#include "ui/author_components/widgets/timeline_module.h"

namespace velkor::ui {
namespace {

// The string is a key of its own, separate from the C++ type: renaming a class leaves the key
// alone, while changing the string changes the name under which the component is registered.
void AddEffects(Components& components) {
  components.Add<AutoRotate>("AutoRotate");
  components.Add<AutoScaleComponent>("AutoScaleComponent");
  components.Add<EffectsObjectDistanceShadow>("EffectsObjectDistanceShadow");
  components.Add<EffectsObjectTouchRotation>("EffectsObjectTouchRotation");
  components.Add<EffectsObjectTouchTranslation>("EffectsObjectTouchTranslation");
  components.Add<EffectsVertControl>("EffectsVertControl");
  components.Add<OnParticleCollisionPlayEffect>("OnParticleCollisionPlayEffect");
  components.Add<ParticleDirectionalRotationScript>("ParticleDirectionalRotationScript");
  components.Add<ParticlePathFlow>("ParticlePathFlow");
  components.Add<ParticleSystemEmitter>("ParticleSystemEmitter");
  components.Add<Randomizer>("Randomizer");
  components.Add<RepeatingMotion>("RepeatingMotion");
  components.Add<RotationRandomizer>("RotationRandomizer");
  components.Add<SequencingActivation>("SequencingActivation");
  components.Add<SequencingFade>("SequencingFade");
  components.Add<SmoothFollowProjectile>("SmoothFollowProjectile");
  components.Add<SmoothLookAt>("SmoothLookAt");
}

// Same pattern as `AddEffects`: a new widget needs its header included above and a line here, or
// it has no registered name.
void AddWidgets(Components& components) {
  components.Add<HorizontalSlider>("HorizontalSlider");
  components.Add<PopSlideItem>("PopSlideItem");
  components.Add<PopsicleButton>("PopsicleButton");
  components.Add<TableController>("TableController");
  components.Add<TableRow>("TableRow");
  components.Add<TableTitleRow>("TableTitleRow");
  components.Add<TimelineController>("TimelineController");
  components.Add<UIButton>("UIButton");
  components.Add<UIToggleSwap>("UIToggleSwap");
}

}  // namespace

void AddAuthorComponents(FeatureRegistry& features) {
  // A reference, not a copy, so the groups below all fill the registry's own table.
  Components& components = features.GetComponents();
  AddAnimatorBehaviours(components);
  AddGridHighlight(components);
  AddLayoutBehaviours(components);
  AddPickerBehaviours(components);
  AddRenderBehaviours(components);
  AddScrollBehaviours(components);
  AddSecretButton(components);
  AddEffects(components);
  AddWidgets(components);

  // Event names have a table apart from the components, so adding a component that raises a new
  // event does not register the event.
  features.Table<sequencer::EventNames>().Add({"OnSnapIndexChanged"});
  features.AddModule<TimelineBindingModule>("timeline");
  // Only names are passed here, with no code to run for them. An action that is renamed where it
  // is carried out must be renamed in this list too.
  features.Table<sequencer::LocalActions>().AddNames({"StartTimelineLogic", "PrevPage", "NextPage", "ChangePage",
                                                      "DirectorPlay", "DirectorStop", "DirectorPause", "DirectorResume",
                                                      "DirectorSetTime"});
}

}  // namespace velkor::ui
