#pragma once

#include "engine/animation/particle_system.h"
#include "engine/audio/audio_clip.h"
#include "engine/input/box_collider.h"
#include "engine/templates/fields.h"
#include "ui/forward.h"

#include <vector>

namespace velkor::ui {

// Each of these works on the `ParticleSystem` of its own object.

/// Replaces the system's emission: moves every particle along a route through the object's children during its life.
class ParticlePathFlow final : public Component {
 public:
  float TotalDistance() const { return distances_.empty() ? 0 : distances_.back(); }
  /// In the object's space. The distance is clamped to the route.
  Vector3 GetRoutePosition(float distance) const;

  void OnEnabled() override;
  void OnLateUpdate() override;

 private:
  friend void Describe(Fields& f, ParticlePathFlow& flow);
  struct Tracker {
    Particle particle;
    float distance = 0;  // from the route, as a share of the band's width
    float rotation = 0;  // of that offset about the route
  };
  void Revive(Tracker& tracker, const ParticleSettings& settings) const;
  void Place(Tracker& tracker) const;

  float emissionRate_ = 500;  // how often a second dead particles are revived
  float startPathWidth_ = 0, endPathWidth_ = 0;
  float minStartLifeTime_ = 0, maxStartLifeTime_ = 5;
  float minStartRotation_ = 0, maxStartRotation_ = 360;
  bool smoothRoute_ = false;

  std::vector<Vector3> points_;
  std::vector<float> distances_;  // along the route, at each point
  std::vector<Tracker> trackers_;
  float untilRevival_ = 0;
};

/// Turns particles to their direction of travel. By default the sprite's bottom edge leads, like a falling drop's.
class ParticleDirectionalRotationScript final : public Component {
 public:
  void OnLateUpdate() override;

 private:
  friend void Describe(Fields& f, ParticleDirectionalRotationScript& script);
  float addRotation_ = 0;  // degrees, clockwise
  bool inverseRotation_ = true, useFlipTexture_ = false, negateZRotation_ = false;
};

/// Emits single particles at a fixed rate, and sends messages when each is emitted and when it expires.
class ParticleSystemEmitter final : public Component {
 public:
  void OnUpdate() override;

 private:
  friend void Describe(Fields& f, ParticleSystemEmitter& emitter);
  Task<> CoReportDeath(float lifetime);

  float rate_ = 10;
  std::vector<MessageCall> onBirth_, onDeath_;
  float timer_ = 0;
};

/// Spawns an effect and plays a sound where a fast particle enters one of the listed colliders, in the screen's plane.
class OnParticleCollisionPlayEffect final : public Component {
 public:
  void Inject(SoundManager& sounds) { sounds_ = &sounds; }
  void OnLateUpdate() override;

 private:
  friend void Describe(Fields& f, OnParticleCollisionPlayEffect& effect);
  void Play(Vector3 point);

  std::vector<Ref<BoxCollider>> colliders_;
  Ref<GameObject> effectToPlay_;  // usually inactive; its copies remove themselves
  Vector3 effectOffset_;
  Shared<AudioClip> soundToPlay_;
  float soundVolume_ = 1, soundDelay_ = 0, speedThreshold_ = 0;
  bool soundLoop_ = false;
  SoundManager* sounds_ = nullptr;
};

}  // namespace velkor::ui
