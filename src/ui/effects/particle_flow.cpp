/*
 * Steers particles after the frame's other updates: it finds the target, removes the particles
 * that have arrived, bends the velocity of the rest, and reports the first arrival. Distances and
 * pull ignore depth.
 */
#include "ui/effects/particle_flow.h"

#include "engine/animation/particle_system.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"

#include <cmath>

namespace velkor::ui {

void ParticleFlow::SetTarget(Vector3 position, std::string tag, std::function<void()> onHit) {
  targetPosition_ = position;
  targetTag_ = std::move(tag);
  target_ = nullptr;
  onHit_ = std::move(onHit);
}

void ParticleFlow::OnEnabled() { isHit_ = false; }

void ParticleFlow::OnLateUpdate() {
  ParticleSystem* system = GetComponent<ParticleSystem>();
  if (!system) return;
  // Searches again in each frame until an object with the tag turns up, and once more after that
  // object is gone.
  if (!target_ && !targetTag_.empty()) target_ = GetScene().FindWithTag(targetTag_);
  Vector3 target = target_ ? target_->Position() : targetPosition_;
  // Particles simulated in the object's own space need the target in that space too.
  if (!system->Settings().isInWorld) target = Object().FromWorld().Point(target);

  const float seconds = GetScene().Clock().DeltaTime();
  const size_t arrived = std::erase_if(system->Particles(), [&](const Particle& particle) {
    // A fast particle would otherwise step over the target.
    const float reach = std::max(targetRadius_, Length(particle.velocity.XY()) * seconds);
    // At a speed of 1200 and 60 frames a second a particle covers 20 units a frame, so it counts
    // as arrived within 20 even if the radius is 10.
    return Length((target - particle.position).XY()) < reach;
  });
  for (Particle& particle : system->Particles()) {
    // `drift_` is meant for a sixtieth of a second: 100 adds 200 in a frame of a thirtieth.
    const Vector2 pull = Normalized((target - particle.position).XY()) * (drift_ * seconds * 60);
    // The exponential makes the drag independent of the frame rate, since two half steps multiply
    // to one whole step.
    particle.velocity = particle.velocity * std::exp(-drag_ * seconds) + Vector3(pull.x, pull.y, 0);
  }
  // `isHit_` is set by an arrival and cleared by `OnEnabled`, not by `SetTarget`.
  if (arrived == 0 || std::exchange(isHit_, true)) return;
  // Calls a copy, because the callback may call `SetTarget` and replace `onHit_` while it runs.
  if (const auto onHit = onHit_) onHit();
}

void Describe(Fields& f, ParticleFlow& flow) {
  f("Drift", flow.drift_)("Drag", flow.drag_)("TargetRadius", flow.targetRadius_);
  f("TargetPosition", flow.targetPosition_)("TargetTag", flow.targetTag_);
}

}  // namespace velkor::ui
