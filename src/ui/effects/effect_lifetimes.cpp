/*
 * Ends effects in two ways: a controller destroys the objects on its list together, and components
 * on the objects count down their own time. The list holds weak references, so both can apply to
 * one object.
 */
#include "ui/effects/effect_lifetimes.h"

#include "engine/animation/particle_system.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"

namespace velkor::ui {

void EffectsControllerBase::AddObjToClearList(GameObject* object) {
  // Effects that have ended by themselves are dropped here, or the list would grow until the next
  // clearing.
  std::erase_if(objectClearList_, [](const Ref<GameObject>& listed) { return !listed; });
  if (object) objectClearList_.emplace_back(*object);
}

void EffectsControllerBase::ClearEffects() {
  // The list is emptied first, so an object added during the destruction can't disturb this loop.
  for (const Ref<GameObject>& object : std::exchange(objectClearList_, {})) {
    if (object) object->Destroy();
  }
}

void UnpausableEffect::OnCreated() {
  if (auto* particles = GetComponent<ParticleSystem>()) particles->SetUnscaled(true);
}

double EffectsControllerScriptBase::Now() const {
  // The start and the current time must come from the same clock, so an `UnpausableEffect` has to
  // be added before the first frame.
  return GetComponent<UnpausableEffect>() ? GetScene().Clock().RealTime() : GetScene().Clock().Time();
}

void EffectsControllerScriptBase::OnUpdate() {
  if (lifeTime_ > 0 && Now() - startTime_ > lifeTime_) Object().Destroy();
}

void Describe(Fields& f, EffectsControllerScriptBase& script) { f("LifeTime", script.lifeTime_); }

void AutoDestroyedUnpauseableEffect::OnUpdate() {
  const FrameClock& clock = GetScene().Clock();
  // A time scale below 0.01 counts as paused. At 0.5 the effect lasts twice as long in real time.
  elapsed_ += clock.TimeScale() < 0.01f ? clock.UnscaledDeltaTime() : clock.DeltaTime();
  if (elapsed_ > lifetime_) Object().Destroy();
}

void Describe(Fields& f, AutoDestroyedUnpauseableEffect& effect) { f("Lifetime", effect.lifetime_); }

}  // namespace velkor::ui
