/*
 * Small components that change how an object looks or how long it lives: draw order, visibility,
 * mesh, alpha, scale, motion and removal. They don't depend on one another; each works on its own
 * object or on what lies below it, driven by lifecycle callbacks or by the messages its Describe
 * function registers. AddRenderBehaviours makes them known by name. PulseScale and SpriteGlow
 * follow the scene clock, while UnpausableAnimation switches what it plays to unscaled time.
 */
#include "ui/author_components/behaviours/render_behaviours.h"

#include "engine/animation/animator.h"
#include "engine/animation/particle_system.h"
#include "engine/animation/tween.h"
#include "engine/draw/mesh_renderer.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/templates/fields.h"
#include "engine/templates/templates.h"
#include "ui/author_components/behaviours/behaviours.h"
#include "ui/viewport/camera_manager.h"

namespace velkor::ui {

namespace {

/// Sets the queue of its renderer's material to the first of "Queues"; a renderer has one material.
struct SetRenderQueue final : Component {
  void OnEnabled() override { SetQueue(); }
  void SetQueue() {
    auto* renderer = GetComponent<Renderer>();
    // Only the first entry is read; an empty list leaves the material's queue as it is.
    if (renderer && !queues.empty()) renderer->OwnMaterial().SetQueue(queues.front());
  }
  friend void Describe(Fields& f, SetRenderQueue& c) {
    f("Queues", c.queues).Message("SetQueue", &SetRenderQueue::SetQueue);
  }

  std::vector<int> queues{Material::kDefaultQueue};
};

/// Disables the renderers at and below its object while that object's position is off the screen.
struct OffScreen final : Component {
  void Inject(CameraManager& manager) { cameras = &manager; }
  void OnCreated() override {
    // Collected once, at creation: renderers added below the object later are not switched.
    for (Renderer* renderer : Object().GetComponentsInChildren<Renderer>()) renderers.emplace_back(renderer);
  }
  void OnUpdate() override {
    // Only the object's position is tested, not the size of what it draws, so a wide object
    // vanishes as soon as its origin leaves the screen. The result is written on every update and
    // overrides any other code that enables or disables these renderers.
    const Vector3 at = cameras->MainCamera().WorldToViewport(Object().Position());
    for (const Ref<Renderer>& renderer : renderers) {
      if (renderer) renderer->SetEnabled(at.x > 0 && at.x < 1 && at.y > 0 && at.y < 1);
    }
  }

  CameraManager* cameras = nullptr;
  std::vector<Ref<Renderer>> renderers;
};

/// Gives its object a square mesh from -1 to 1.
struct PlaneScript final : Component {
  void OnFirstFrame() override {
    // Each uv is (vertex + 1) / 2, so the whole texture fills the square. The two triangles share
    // the diagonal from vertex 0 to vertex 2 and run the same way round, clockwise with x to the
    // right and y up; a new triangle must keep that direction.
    Object().GetOrAddComponent<MeshRenderer>().SetMesh({.vertices = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}},
                                                        .uvs = {{1, 1}, {0, 1}, {0, 0}, {1, 0}},
                                                        .colors = {},
                                                        .triangles = {0, 2, 1, 0, 3, 2}});
  }
};

/// Swings its sprite's alpha with a sine.
struct SpriteGlow final : Component {
  void OnUpdate() override {
    auto* sprite = GetComponent<SpriteRenderer>();
    if (!sprite) return;
    Color color = usesSpriteColor ? sprite->GetColor() : Color();
    const double time = usesFakeTime ? fakeTime : GetScene().Clock().Time();
    // Alpha runs between center - amplitude and center + amplitude and isn't clamped here: the
    // defaults give -0.15 to 1.15, so the glow rests a while at either end if drawing limits it to
    // 0 to 1. The sine is taken in double, so a long running time keeps its precision.
    color.a = static_cast<float>(std::sin(speed * time)) * amplitude + center;
    sprite->SetColor(color);
  }
  friend void Describe(Fields& f, SpriteGlow& c) {
    f("Speed", c.speed)("CenterOfAlpha", c.center)("MaxAlphaFromCenter", c.amplitude);
    f("UseSpriteColor", c.usesSpriteColor)("UseFakeTime", c.usesFakeTime)("FakeTime", c.fakeTime);
  }

  float speed = 3, center = 0.5f, amplitude = 0.65f, fakeTime = 0;
  bool usesSpriteColor = false, usesFakeTime = false;
};

// Disabling is final for such an object: it is destroyed and can't be enabled again.
struct DestroyOnDisable final : Component {
  void OnDisabled() override { Object().DestroyAfter(0); }
};

/// Destroys its object when that jumps within one frame, as the items of a recycling list do.
struct AutoDestroyByDistance final : Component {
  void OnFirstFrame() override { previous = Object().Position(); }
  void OnUpdate() override {
    const Vector3 position = Object().Position();
    // The exchange stores the new position and hands back the last one, so this measures the
    // movement since the previous update, not the total. With a threshold of 10, steps of 9 can go
    // on forever, while a single step of 10 destroys the object.
    if (Distance(std::exchange(previous, position), position) < threshold) return;
    if (auto* animator = GetComponent<Animator>(); animator && usesTrigger) animator->SetTrigger(trigger);
    Object().DestroyAfter(delay);
    // Stops further updates, so the trigger and the destruction are not issued again while the
    // delay runs.
    SetEnabled(false);
  }
  friend void Describe(Fields& f, AutoDestroyByDistance& c) {
    f("DestroyThreshold", c.threshold)("DestroyUseAnimatorTrigger", c.usesTrigger)("AnimatorTriggerName", c.trigger);
    f("DelayedDestroyTime", c.delay);
  }

  float threshold = 10, delay = 0;
  bool usesTrigger = false;
  std::string trigger;
  Vector3 previous;
};

/// Keeps one copy of a template below its object while it is enabled.
struct EffectAdd final : Component {
  void OnEnabled() override {
    // With destroysOnDeactivate off, the copy outlives a disable and is used again instead of
    // adding a second one.
    if (instance || !effect) return;
    instance = GetScene().Instantiate(*effect, &Object());
    if (!instance) return;
    // The copy takes over its parent's placement; whatever the template's root had of its own is
    // dropped.
    instance->SetLocalPosition({});
    instance->SetLocalRotation({});
    instance->SetLocalScale({1, 1, 1});
  }
  void OnDisabled() override {
    if (destroysOnDeactivate && instance) instance->Destroy();
  }
  friend void Describe(Fields& f, EffectAdd& c) {
    f("GoToAdd", c.effect)("DestroyOnDeactivate", c.destroysOnDeactivate);
  }

  Shared<Template> effect;
  bool destroysOnDeactivate = true;
  Ref<GameObject> instance;
};

}  // namespace

void PulseScale::OnCreated() {
  // The scale at creation is what each pulse starts from and returns to, so a scale set later by
  // other code is lost at the next pulse.
  startScale_ = Object().LocalScale();
  if (pulsesOnAwake_) Pulse();
}

void PulseScale::Pulse() {
  isPulsing_ = true;
  time_ = 0;
}

void PulseScale::StopPulse(bool destroy) {
  Object().SetLocalScale(startScale_);
  // Continuous running is cleared too, so a later Pulse runs once unless SetContinuous is called
  // again.
  isPulsing_ = isContinuous_ = false;
  if (destroy) Remove();
}

void PulseScale::OnUpdate() {
  if (!isPulsing_) return;
  // time_ runs from 0 to 2 and the blend is 1 - |time_ - 1|: 0 at the start, 1 at time 1, 0 again
  // at 2. From scale 1 to a target of 1.2, time 0.5 gives 1.1. Past 2 the time goes back to 0
  // before the scale is set, so even the last update of a single pulse lands exactly on the start
  // scale.
  if (time_ > 2) {
    time_ = 0;
    isPulsing_ = isContinuous_;
  }
  Object().SetLocalScale(Lerp(startScale_, {targetScale_, targetScale_, startScale_.z}, 1 - std::abs(time_ - 1)));
  time_ += GetScene().Clock().DeltaTime() * speed_;
}

void Describe(Fields& f, PulseScale& pulse) {
  f("TargetPulseScale", pulse.targetScale_)("PulseSpeed", pulse.speed_)("PulseOnAwake", pulse.pulsesOnAwake_);
  f("RunContinuously", pulse.isContinuous_).Message("Pulse", &PulseScale::Pulse);
  f.Message("SetContinuous", &PulseScale::SetContinuous).Message("StopPulse", &PulseScale::StopPulse);
}

void UnpausableAnimation::PlayAnimation(const std::string& state) {
  auto* animator = GetComponent<Animator>();
  if (!animator) return;
  // Unscaled time stays on afterwards; nothing here turns it back.
  animator->SetUnscaled(true);
  animator->Play(state);
}

void UnpausableAnimation::AppendToChildren() {
  for (ParticleSystem* particles : Object().GetComponentsInChildren<ParticleSystem>()) {
    particles->SetUnscaled(true);
    particles->Play();
  }
}

void Describe(Fields& f, UnpausableAnimation&) {
  f.Message("PlayAnimation", &UnpausableAnimation::PlayAnimation);
  f.Message("AppendToChildren", &UnpausableAnimation::AppendToChildren);
}

void HintTextScript::StartAnimation(bool goAway) {
  const Vector3 up(0, offset_);
  // Shifts the object back first so that the tween ends where it stood. Unturned at y 5 with an
  // offset of 2, it jumps to 3 and bounces up to 5; with `goAway` it waits 1.4 and returns to 3.
  // The position is read at the call, so the object should be at rest in its final place.
  Object().SetPosition(Object().Position() - Object().Turn() * up);
  Tween tween(Object(), 1, Ease::BounceOut);
  tween.MoveBy(up, Space::World);
  if (goAway) tween.Then(0.5, Ease::BackIn).Delay(1.4).MoveBy(-up, Space::World);
  tween.Start();
}

void Describe(Fields& f, HintTextScript& hint) {
  f("Offset", hint.offset_).Message("StartAnimation", &HintTextScript::StartAnimation);
}

// Components are registered under these strings, not under their type names: EffectAdd goes by
// "PK_EffectAdd".
void AddRenderBehaviours(Components& components) {
  components.Add<AutoDestroyByDistance>("AutoDestroyByDistance");
  components.Add<DestroyOnDisable>("DestroyOnDisable");
  components.Add<EffectAdd>("PK_EffectAdd");
  components.Add<HintTextScript>("HintTextScript");
  components.Add<OffScreen>("OffScreen");
  components.Add<PlaneScript>("PlaneScript");
  components.Add<PulseScale>("PulseScale");
  components.Add<SetRenderQueue>("SetRenderQueue");
  components.Add<SpriteGlow>("SpriteGlow");
  components.Add<UnpausableAnimation>("UnpausableAnimation");
}

}  // namespace velkor::ui
