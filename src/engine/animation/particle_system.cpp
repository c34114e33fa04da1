/*
 * Simulates particles and draws each as a quad. In the animation step `Move` first ages and moves
 * the living ones, then `MakeParticles` works out how many are due from the emission rate and the
 * bursts, and `Emit` adds them as far as the limit allows. Positions are kept in the object's
 * space or in the world's, depending on `isInWorld`, and creation, bounds and drawing must all
 * agree on that. Random values come from the `Random` of the scene.
 */
#include "engine/animation/particle_system.h"

#include "base/random.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace velkor {

template <class T>
struct JsonForm<Range<T>> {
  static void Read(FieldContext& context, const Json& json, Range<T>& range) {
    // For numbers any array is a pair. Vectors can be arrays themselves, so there the first item
    // decides: [1, 2, 3] is one value, [[0, 0], [1, 1]] are two.
    const bool isPair = json.IsArray() && (std::is_arithmetic_v<T> || !json[0].IsNumber());
    if (isPair && json.Size() != 2) throw JsonError("expected one value or two, found " + json.ToText());
    kFieldType<T>.Read(context, isPair ? json[0] : json, &range.low);
    kFieldType<T>.Read(context, isPair ? json[1] : json, &range.high);
  }
  static Json Write(FieldContext& context, const Range<T>& range) {
    return Json::Array({kFieldType<T>.Write(context, &range.low), kFieldType<T>.Write(context, &range.high)});
  }
};

namespace {

// Draws once for the whole value, so the parts of a color change together, on the line between
// both ends. Vectors have their own version below.
template <class T>
T Pick(const Range<T>& range, Random& random) {
  return Lerp(range.low, range.high, random.Between(0.0f, 1.0f));
}
/// Each direction for itself.
Vector3 Pick(const Range<Vector3>& range, Random& random) {
  return {Pick<float>({range.low.x, range.high.x}, random), Pick<float>({range.low.y, range.high.y}, random),
          Pick<float>({range.low.z, range.high.z}, random)};
}

/// Bursts at the very start come after this.
constexpr double kBeforeStart = -1e-6;

/// Whatever the settings ask for.
constexpr int kMostParticles = 10'000;

// Limits the number before the cast, since a double that doesn't fit an int has no defined result.
// Negative numbers and NaN become 0.
int ToCount(double number) { return number > 0 ? static_cast<int>(std::min<double>(number, kMostParticles)) : 0; }

Vector3 Direction(float degrees) {
  return {std::cos(degrees * kDegreesToRadians), std::sin(degrees * kDegreesToRadians)};
}

}  // namespace

// Begins anew with a fresh delay, but leaves the particles that are still alive.
void ParticleSystem::Play() {
  isPlaying_ = true;
  delay_ = Pick(settings_.startDelay, GetScene().System<Random>());
  // `CountBursts` leaves out the start of a span and includes its end. Starting a little below 0
  // lets a burst at 0 fall within the first span, even if that step has no time.
  time_ = kBeforeStart;
  owed_ = 0;
}

void ParticleSystem::OnEnabled() {
  Renderer::OnEnabled();
  StartMoving(GetScene());
  if (settings_.playsWhenEnabled) Play();
}

void ParticleSystem::OnDisabled() {
  StopMoving();
  Stop();
  Clear();
  Renderer::OnDisabled();
}

// New particles are made after the old ones have moved, so they are first drawn where they began.
// Removal keeps the order, and thus the oldest first.
void ParticleSystem::Move(float seconds) {
  std::erase_if(particles_, [&](Particle& particle) {
    particle.remainingLifetime -= seconds;
    // Not converted by `MakeParticle` or here, so it points along the world's axes if `isInWorld`
    // is set and along the object's otherwise.
    particle.velocity += settings_.acceleration * seconds;
    particle.position += particle.velocity * seconds;
    particle.rotation.z += particle.spin * seconds;
    return particle.remainingLifetime <= 0;
  });
  if (isPlaying_) MakeParticles(seconds);
}

void ParticleSystem::MakeParticles(float seconds) {
  // Only the part of the step after the delay counts: with 0.2 seconds left to wait, a step of 0.5
  // emits for 0.3.
  const float waited = std::min(seconds, delay_);
  delay_ -= waited;
  if (delay_ > 0) return;
  double until = std::max(time_, 0.0) + seconds - waited;
  // Cuts the last step at the duration, so its length doesn't change how much is emitted. The
  // living particles go on.
  if (!settings_.isLooping && until >= settings_.duration) {
    until = settings_.duration;
    isPlaying_ = false;
  }
  // Time advances before `isEmitting` is looked at, so what was due while it was off isn't made up
  // for later.
  const double from = std::exchange(time_, until);
  if (!settings_.isEmitting) return;
  // Fractions are carried over. At 10 a second and steps of 0.016 seconds each step adds 0.16; the
  // seventh reaches 1.12, which makes one particle and keeps 0.12.
  owed_ += settings_.emissionRate * static_cast<float>(until - from);
  const float whole = std::floor(owed_);
  owed_ -= whole;
  Emit(ToCount(whole) + CountBursts(from, until, GetScene().System<Random>()));
}

// Counts how often each burst has come by the end of the span and subtracts how often it had by
// its start, so a long step misses none. Every occurrence draws its own size.
int ParticleSystem::CountBursts(double from, double to, Random& random) const {
  int count = 0;
  for (const ParticleSettings::Burst& burst : settings_.bursts) {
    // How often it has come by a time.
    auto timesBy = [&](double time) {
      if (time < burst.time) return 0.0;
      const bool repeats = settings_.isLooping && settings_.duration > 0;
      // `time_` isn't set back when the system loops. A burst at 1 with a duration of 5 comes at
      // 1, 6 and 11, so by 11 it has come 1 + 10 / 5 = 3 times.
      return repeats ? 1 + std::floor((time - burst.time) / settings_.duration) : 1;
    };
    for (int i = ToCount(timesBy(to) - timesBy(from)); i > 0 && count < kMostParticles; --i) {
      count += ToCount(std::round(Pick(burst.count, random)));
    }
  }
  return count;
}

void ParticleSystem::Emit(int count) {
  // There may be more particles than the limit, as `Particles()` lets others add some and the
  // setting can be lowered; the room is then 0.
  const auto room = std::max(ToCount(settings_.maxParticles) - static_cast<int>(particles_.size()), 0);
  Random& random = GetScene().System<Random>();
  for (int i = std::min(count, room); i > 0; --i) particles_.push_back(MakeParticle(random));
}

Particle ParticleSystem::MakeParticle(Random& random) const {
  Particle particle;
  const Vector2 half = settings_.area / 2;
  particle.position = Pick({Vector3(-half), Vector3(half)}, random);
  particle.velocity = Direction(Pick(settings_.startAngle, random)) * Pick(settings_.startSpeed, random) +
                      Pick(settings_.startVelocity, random);
  // Converted once, at birth. Later movements of the object no longer affect the particle.
  if (settings_.isInWorld) {
    particle.position = Object().ToWorld().Point(particle.position);
    particle.velocity = Object().ToWorld().Direction(particle.velocity);
  }
  particle.rotation.z = Pick(settings_.startRotation, random);
  particle.spin = Pick(settings_.spin, random);
  particle.size = Pick(settings_.startSize, random);
  particle.color = Pick(settings_.startColor, random);
  // Both from one draw, so that the age begins at 0.
  particle.startLifetime = particle.remainingLifetime = Pick(settings_.startLifetime, random);
  return particle;
}

Bounds ParticleSystem::LocalBounds() const {
  if (particles_.empty()) return {};
  Bounds bounds{particles_[0].position, particles_[0].position};
  float size = 0;
  for (const Particle& particle : particles_) {
    bounds.Include(particle.position);
    size = std::max(size, particle.size);
  }
  // The positions are the world's in this case, but the caller expects bounds in the object's
  // space.
  if (settings_.isInWorld) bounds = Transformed(bounds, Object().FromWorld());
  const Vector3 margin(size, size);  // enough for a turned one
  return {bounds.low - margin, bounds.high + margin};
}

void ParticleSystem::Draw(DrawList& list, Paint& paint) {
  if (particles_.empty()) return;
  if (sprite_) paint.texture = sprite_->texture.Get();
  const Rectangle uv = sprite_ ? sprite_->uv : Rectangle{0, 0, 1, 1};
  const Vector2 size = sprite_ ? sprite_->size : Vector2(1, 1);
  // Half the sides, scaled so that the longer whole side is 1: a sprite of 64 by 32 gives 0.5 and
  // 0.25. The tiny minimum prevents a division by zero.
  const Vector2 shape = size / (2 * std::max({size.x, size.y, 1e-6f}));
  const Matrix& toWorld = Object().ToWorld();
  Matrix sizes = toWorld;  // leads from a particle's own directions to the world's
  // Of the object only its scale still counts; its rotation doesn't turn particles that live in
  // the world.
  if (settings_.isInWorld) sizes = Matrix::FromPlace({}, {}, Object().WorldScale());

  // Has four corners for each particle, so the loop must fill them all and move on by four every
  // time.
  Vertex* corner = list.AddQuads(paint, particles_.size());
  for (const Particle& particle : particles_) {
    // From 0 at birth to 1 at the end: with 1 of 4 seconds left it is 0.75. A lifetime of 0 would
    // divide by zero.
    const float age = particle.startLifetime > 0 ? 1 - particle.remainingLifetime / particle.startLifetime : 0;
    // An empty curve answers 0, which would shrink every particle to nothing, so it is left out.
    const float factor = settings_.sizeOverLife.keys.empty() ? 1 : settings_.sizeOverLife.At(age);
    const Color change = settings_.colorOverLife.keys.empty() ? Color() : settings_.colorOverLife.At(age);
    const uint32_t color = paint.Pack(particle.color * change);
    // Turning about y narrows the quad and turning about x lowers it, by the cosine: 60 degrees
    // leave half. The quad itself stays flat.
    const Vector3 across = Direction(particle.rotation.z) * std::cos(particle.rotation.y * kDegreesToRadians);
    const Vector3 along = Direction(particle.rotation.z + 90) * std::cos(particle.rotation.x * kDegreesToRadians);
    const Vector3 right = sizes.Direction(across * (shape.x * particle.size * factor));
    const Vector3 up = sizes.Direction(along * (shape.y * particle.size * factor));
    const Vector3 center = settings_.isInWorld ? particle.position : toWorld.Point(particle.position);
    corner[0].Set(center - right - up, {uv.x, uv.Top()}, color);
    corner[1].Set(center - right + up, {uv.x, uv.y}, color);
    corner[2].Set(center + right + up, {uv.Right(), uv.y}, color);
    corner[3].Set(center + right - up, {uv.Right(), uv.Top()}, color);
    corner += 4;
  }
}

void Describe(Fields& f, ParticleSettings::Burst& burst) { f("Time", burst.time)("Count", burst.count); }

void Describe(Fields& f, ParticleSystem& system) {
  // The cast picks the version for `Renderer`; without it this function would call itself forever.
  Describe(f, static_cast<Renderer&>(system));
  ParticleSettings& s = system.settings_;
  f("Sprite", system.sprite_)("Unscaled", system.isUnscaled_)("Duration", s.duration)("Loop", s.isLooping);
  f("PlayWhenEnabled", s.playsWhenEnabled)("Emitting", s.isEmitting)("InWorld", s.isInWorld);
  f("StartDelay", s.startDelay)("EmissionRate", s.emissionRate)("Bursts", s.bursts)("MaxParticles", s.maxParticles);
  f("Area", s.area)("StartLifetime", s.startLifetime)("StartSpeed", s.startSpeed)("StartAngle", s.startAngle);
  f("StartVelocity", s.startVelocity)("StartSize", s.startSize)("StartRotation", s.startRotation);
  f("StartColor", s.startColor)("Acceleration", s.acceleration)("Spin", s.spin);
  f("SizeOverLife", s.sizeOverLife)("ColorOverLife", s.colorOverLife);
}

}  // namespace velkor
