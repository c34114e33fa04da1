/*
 * Four components that work on the particle system of their own object. The path flow keeps its
 * own trackers, ages and places them along a route through the child objects, and writes the
 * living ones into the system each frame. The others turn particles to their heading, emit single
 * particles with messages, and spawn an effect and a sound where particles enter colliders. All
 * but the emitter work in the late update, and without a system the per-frame methods return
 * early.
 */
#include "ui/author_components/effects/particle_behaviours.h"

#include "engine/scene/scene.h"
#include "ui/author_components/effects/transforms.h"
#include "ui/sound/sound_manager.h"

namespace velkor::ui {
namespace {

constexpr int kMaxTrackers = 10'000;

// The curve passes through `b` at t = 0 and through `c` at t = 1; `a` and `d` only shape how it
// bends.
Vector3 CatmullRom(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t) {
  return 0.5f * (2 * b + (c - a + (2 * a - 5 * b + 4 * c - d + (3 * (b - c) + d - a) * t) * t) * t);
}

/// The share of the way at which a segment enters the collider from outside.
std::optional<float> FindEntry(const BoxCollider& collider, Vector3 from, Vector3 to) {
  // In the collider's own space the box is aligned with the axes, so a turned box needs no extra
  // case. Depth is ignored.
  const Matrix toLocal = collider.Object().FromWorld();
  const Vector3 start = toLocal.Point(from) - collider.Center(), way = toLocal.Direction(to - from);
  // An entry that isn't above 0 means a start inside the box or on its edge, and an exit of 1 cuts
  // off what lies past the end. With a half size of 1, a start at x = -3 and a way of 4, the x
  // axis gives entry 0.5 and exit 1: a hit halfway.
  float entry = -1, exit = 1;
  for (const auto axis : {&Vector3::x, &Vector3::y}) {
    const float half = std::abs(collider.Size().*axis) / 2;
    // Along this axis the segment never crosses a side, and there is nothing to divide by; it only
    // has to lie between the sides.
    if (way.*axis == 0) {
      if (std::abs(start.*axis) > half) return std::nullopt;
      continue;
    }
    const float low = (-half - start.*axis) / way.*axis, high = (half - start.*axis) / way.*axis;
    entry = std::max(entry, std::min(low, high));
    exit = std::min(exit, std::max(low, high));
  }
  return entry > 0 && entry <= exit ? std::optional(entry) : std::nullopt;
}

}  // namespace

// The route is a snapshot: children that are moved or added later count from the next enabling.
void ParticlePathFlow::OnEnabled() {
  points_.clear();
  distances_.clear();
  for (GameObject* child : Object().Children()) {
    child->SetName("point " + std::to_string(points_.size()));
    distances_.push_back(points_.empty() ? 0 : distances_.back() + Distance(points_.back(), child->LocalPosition()));
    points_.push_back(child->LocalPosition());
  }
  auto* system = GetComponent<ParticleSystem>();
  if (!system) return;
  system->Settings().isEmitting = false;
  // The first lives are invisible, so that the flow builds up gradually.
  trackers_.assign(std::clamp(system->Settings().maxParticles, 0, kMaxTrackers), {});
  for (Tracker& tracker : trackers_) {
    tracker.particle.startLifetime = tracker.particle.remainingLifetime =
        GetScene().System<Random>().Between(minStartLifeTime_, maxStartLifeTime_);
  }
  untilRevival_ = emissionRate_ > 0 ? 1 / emissionRate_ : 0;
}

Vector3 ParticlePathFlow::GetRoutePosition(float distance) const {
  if (points_.empty()) return {};
  if (!(distance > 0)) return points_.front();
  if (distance >= TotalDistance()) return points_.back();
  // Here the distance is above 0 and the first entry is 0, so `to` is at least 1. The entry at
  // `from` is below the distance, so the divisor is above 0 even where points coincide. With
  // entries 0, 3 and 7, a distance of 5 gives `to` = 2 and t = (5 - 3) / (7 - 3) = 0.5.
  const size_t to = std::ranges::lower_bound(distances_, distance) - distances_.begin(), from = to - 1;
  const float t = (distance - distances_[from]) / (distances_[to] - distances_[from]);
  if (!smoothRoute_) return Lerp(points_[from], points_[to], t);
  return CatmullRom(points_[from > 0 ? from - 1 : 0], points_[from], points_[to],
                    points_[std::min(to + 1, points_.size() - 1)], t);
}

void ParticlePathFlow::OnLateUpdate() {
  auto* system = GetComponent<ParticleSystem>();
  if (!system || points_.size() < 2) return;
  const float seconds = GetScene().Clock().DeltaTime();
  // A wave revives all dead particles at once, and a frame has one wave at most. At a rate of 500
  // the interval is 0.002 s, so with frames of 0.016 s every frame but the first revives.
  const bool revives = emissionRate_ > 0 && untilRevival_ <= 0;
  if (revives) untilRevival_ += 1 / emissionRate_;
  untilRevival_ -= seconds;

  system->Particles().clear();
  for (Tracker& tracker : trackers_) {
    float& remaining = tracker.particle.remainingLifetime;
    if (revives && remaining <= 0) Revive(tracker, system->Settings());
    remaining = std::max(remaining - seconds, 0.0f);
    if (remaining == 0) continue;
    Place(tracker);
    Particle& shown = system->Particles().emplace_back(tracker.particle);
    // Only the copy is converted; the tracker stays in the object's space.
    if (system->Settings().isInWorld) shown.position = Object().ToWorld().Point(shown.position);
  }
}

void ParticlePathFlow::Revive(Tracker& tracker, const ParticleSettings& settings) const {
  Random& random = GetScene().System<Random>();
  tracker.distance = random.Between(0.0f, 1.0f);
  tracker.rotation = random.Between(0.0f, 360.0f);
  Particle& particle = tracker.particle;
  particle.startLifetime = particle.remainingLifetime = random.Between(minStartLifeTime_, maxStartLifeTime_);
  particle.rotation.z = random.Between(minStartRotation_, maxStartRotation_);
  particle.color = settings.startColor.high;
  particle.size = settings.startSize.high;
}

void ParticlePathFlow::Place(Tracker& tracker) const {
  Particle& particle = tracker.particle;
  const float age = 1 - particle.remainingLifetime / particle.startLifetime;
  const Vector3 point = GetRoutePosition(TotalDistance() * age);
  const Vector3 direction = Normalized(GetRoutePosition(TotalDistance() * age + 0.1f) - point);
  // For a route in the x-y plane, (y, -x) is at right angles to the direction. Turning it about
  // the direction spreads the particles around the route.
  const Vector3 side =
      Quaternion::AboutAxis(direction, tracker.rotation) * Vector3(direction.y, -direction.x, direction.z);
  particle.position = point + side * (Lerp(startPathWidth_, endPathWidth_, age) * tracker.distance);
  // A unit vector: it gives the heading, not the real speed.
  particle.velocity = direction;
}

void Describe(Fields& f, ParticlePathFlow& flow) {
  f("EmissionRate", flow.emissionRate_)("SmoothRoute", flow.smoothRoute_);
  f("StartPathWidth", flow.startPathWidth_)("EndPathWidth", flow.endPathWidth_);
  f("MinStartLifeTime", flow.minStartLifeTime_)("MaxStartLifeTime", flow.maxStartLifeTime_);
  f("MinStartRotation", flow.minStartRotation_)("MaxStartRotation", flow.maxStartRotation_);
}

void ParticleDirectionalRotationScript::OnLateUpdate() {
  auto* system = GetComponent<ParticleSystem>();
  if (!system) return;
  const Vector3 up = Object().Turn() * Vector3(0, 1);
  for (Particle& particle : system->Particles()) {
    const Vector3 back = -particle.velocity;
    // A particle without sideways motion, also one at rest, keeps its rotation.
    if (back.x == 0) continue;
    float angle = AngleBetween(back, up);
    // The angle has no sign, so the side comes from `back.x`. By default, under an upright object,
    // a velocity of (-1, -1) gives back (1, 1) and an angle of 45, then 315. The z rotation
    // becomes 315, which is 45 clockwise.
    if (useFlipTexture_ || back.x > 0) angle = 360 - angle;
    const float clockwise = (negateZRotation_ ? 0 : inverseRotation_ ? -angle : angle) + addRotation_;
    const bool isFlipped = useFlipTexture_ && back.x < 0;
    // Mirroring reverses the direction of the turn.
    particle.rotation = {0, isFlipped ? 180.0f : 0.0f, isFlipped ? clockwise : -clockwise};
  }
}

void Describe(Fields& f, ParticleDirectionalRotationScript& script) {
  f("AddRotation", script.addRotation_)("InverseRotation", script.inverseRotation_);
  f("UseFlipTexture", script.useFlipTexture_)("NegateZRotation", script.negateZRotation_);
}

void ParticleSystemEmitter::OnUpdate() {
  auto* system = GetComponent<ParticleSystem>();
  if (rate_ <= 0 || !system || !system->Settings().isEmitting) return;
  timer_ -= GetScene().Clock().DeltaTime();
  if (timer_ > 0) return;
  // The countdown restarts in full, so a frame emits one particle at most.
  timer_ = 1 / rate_;
  system->Emit(1);
  // The report is timed by the upper end of the lifetime range, not by the particle itself.
  if (!onDeath_.empty()) StartTask(CoReportDeath(system->Settings().startLifetime.high));
  for (const MessageCall& call : onBirth_) call.Send();
}

Task<> ParticleSystemEmitter::CoReportDeath(float lifetime) {
  co_await Seconds(lifetime);
  for (const MessageCall& call : onDeath_) call.Send();
}

void Describe(Fields& f, ParticleSystemEmitter& emitter) {
  f("Rate", emitter.rate_)("OnBirth", emitter.onBirth_)("OnDeath", emitter.onDeath_);
}

void OnParticleCollisionPlayEffect::OnLateUpdate() {
  auto* system = GetComponent<ParticleSystem>();
  if (!system) return;
  const FrameClock& clock = GetScene().Clock();
  const float seconds = system->IsUnscaled() ? clock.UnscaledDeltaTime() : clock.DeltaTime();
  const Matrix toWorld = system->Settings().isInWorld ? Matrix() : Object().ToWorld();
  std::vector<Vector3> hits;  // played afterwards: an effect may change the particles
  for (const Particle& particle : system->Particles()) {
    const bool hasMoved = particle.remainingLifetime < particle.startLifetime;
    if (!hasMoved || Length(particle.velocity) < speedThreshold_) continue;
    // The start of this frame's way is reckoned back from the velocity. Testing the whole segment
    // catches a fast particle that would jump over a thin collider.
    const Vector3 to = toWorld.Point(particle.position), from = to - toWorld.Direction(particle.velocity * seconds);
    for (const Ref<BoxCollider>& collider : colliders_) {
      if (!collider || !collider->IsActiveAndEnabled()) continue;
      if (const auto share = FindEntry(*collider, from, to)) hits.push_back(Lerp(from, to, *share));
    }
  }
  for (Vector3 point : hits) Play(point);
}

void OnParticleCollisionPlayEffect::Play(Vector3 point) {
  if (effectToPlay_) {
    // Created inactive, so that nothing on the copy starts before it is in place.
    GameObject& effect = GetScene().InstantiateInactive(*effectToPlay_, effectToPlay_->Parent());
    effect.SetPosition(point + effectOffset_);
    effect.SetActive(true);
  }
  if (soundToPlay_) {
    sounds_->PlaySoundEffect(soundToPlay_, {.volume = soundVolume_, .delay = soundDelay_, .loop = soundLoop_});
  }
}

void Describe(Fields& f, OnParticleCollisionPlayEffect& effect) {
  f("Colliders", effect.colliders_)("SpeedThreshold", effect.speedThreshold_);
  f("EffectToPlay", effect.effectToPlay_)("EffectOffset", effect.effectOffset_)("SoundToPlay", effect.soundToPlay_);
  f("SoundVolume", effect.soundVolume_)("SoundDelay", effect.soundDelay_)("SoundLoop", effect.soundLoop_);
}

}  // namespace velkor::ui
