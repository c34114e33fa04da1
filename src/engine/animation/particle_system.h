#pragma once

#include "base/reflect/json_forms.h"
#include "engine/animation/curve.h"
#include "engine/animation/mover.h"
#include "engine/draw/renderer.h"
#include "engine/draw/sprite.h"
#include "engine/forward.h"

#include <cstddef>
#include <utility>
#include <vector>

namespace velkor {

/// What each particle draws its own value from. In JSON one value, or two in brackets.
template <class T>
struct Range {
  Range() = default;
  Range(T value) : low(value), high(value) {}  // NOLINT: one value is a range, too
  Range(T low, T high) : low(low), high(high) {}
  T low{}, high{};
};

/// Its place is within the system's object, or in the world if the system's settings say so.
struct Particle {
  Vector3 position, velocity;
  Vector3 rotation;  // degrees
  float spin = 0;    // degrees a second
  float size = 0;    // of the longer side
  Color color;
  float startLifetime = 0, remainingLifetime = 0;  // seconds
};

struct ParticleSettings {
  struct Burst {
    float time = 0;
    Range<float> count = 1;
  };

  float duration = 5;  // seconds of emission
  bool isLooping = true;
  bool playsWhenEnabled = true;
  bool isEmitting = true;
  /// Particles don't follow their object.
  bool isInWorld = false;
  Range<float> startDelay;
  float emissionRate = 10;  // particles a second
  std::vector<Burst> bursts;
  int maxParticles = 1000;

  // Of new particles. They begin somewhere in a rectangle around the object.
  Vector2 area;
  Range<float> startLifetime = 5;
  Range<float> startSpeed, startAngle = {0, 360};  // where they fly to: 0 is right, 90 up
  Range<Vector3> startVelocity;                    // added to that
  Range<float> startSize = 32, startRotation;
  Range<Color> startColor;

  // Afterwards.
  Vector3 acceleration;
  Range<float> spin;          // degrees a second
  Curve<float> sizeOverLife;  // factors by age from 0 to 1
  Curve<Color> colorOverLife;
};

/// A particle system. It simulates also when nothing is drawn.
class ParticleSystem final : public Renderer, public Mover {
 public:
  ParticleSettings& Settings() { return settings_; }
  const ParticleSettings& Settings() const { return settings_; }
  void SetSprite(Shared<Sprite> sprite) { sprite_ = std::move(sprite); }

  void Play();
  /// Makes no more particles; those that there are live on.
  void Stop() { isPlaying_ = false; }
  void Clear() { particles_.clear(); }
  /// Whether it makes particles, or still has some.
  bool IsPlaying() const { return isPlaying_ || !particles_.empty(); }
  /// At once, also while it isn't playing.
  void Emit(int count);

  /// The living ones, the oldest first. They may be changed, added and removed.
  std::vector<Particle>& Particles() { return particles_; }

  Bounds LocalBounds() const override;
  void Draw(DrawList& list, Paint& paint) override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend void Describe(Fields& f, ParticleSystem& system);
  void Move(float seconds) override;
  void MakeParticles(float seconds);
  int CountBursts(double from, double to, Random& random) const;
  Particle MakeParticle(Random& random) const;

  ParticleSettings settings_;
  Shared<Sprite> sprite_;
  std::vector<Particle> particles_;
  bool isPlaying_ = false;
  float delay_ = 0;  // still to wait
  double time_ = 0;  // since then; negative at first
  float owed_ = 0;   // parts of particles
};

}  // namespace velkor
