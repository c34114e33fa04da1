/*
 * Registers actions that change material values, particle settings and skeleton skins, all without
 * waiting. Those for materials and particles get their component through Find, which throws if the
 * target has none; the one for skins searches upwards from the target. Targets are handled in
 * order and an error ends the loop, so changes to earlier targets remain.
 */
#include "base/random.h"
#include "engine/animation/particle_system.h"
#include "engine/animation/skeleton.h"
#include "sequencer/actions/action_groups.h"
#include "sequencer/params/action_records.h"
#include "sequencer/params/param_values.h"
#include "sequencer/playback/action_map.h"

#include <fmt/format.h>

namespace velkor::sequencer {

namespace {

template <class T>
T& Find(const TargetGameObject& target, std::string_view what) {
  if (T* component = target.Get().GetComponent<T>()) return *component;
  throw InvalidMethodParamsException(fmt::format("'{}' has no {}.", target.Path(), what));
}

struct MaterialPropertyConfig {
  std::string name, type;
  // Kept as Json, because only `type` tells how to read it; ValueOf does so when the action runs.
  Json value;
};
void Describe(Fields& f, MaterialPropertyConfig& c) { f("Name", c.name)("Type", c.type)("Value", c.value); }

struct SetMaterialParams : TargetsParams {
  std::vector<MaterialPropertyConfig> properties;
};
void Describe(Fields& f, SetMaterialParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("MaterialProperties", p.properties);
}

MaterialValues::Value ValueOf(const MaterialPropertyConfig& property) {
  // The type must match exactly: "Float" with 0.5 gives the float 0.5, while "float" ends in the
  // exception below.
  if (property.type == "Float") return Read<float>(property.value);
  if (property.type == "Color") return Read<Color>(property.value);
  if (property.type == "Int") return Read<int>(property.value);
  throw InvalidMethodParamsException(fmt::format(
      "Material property '{}' has the type '{}' instead of Float, Color or Int.", property.name, property.type));
}

/// All that draw with these materials change.
void SetMaterialProperty(const SetMaterialParams& p) {
  for (const TargetGameObject& target : p.targets) {
    auto& renderer = Find<Renderer>(target, "renderer");
    // The renderer's own material is used only when it has no shared one.
    Material& material = renderer.SharedMaterial() ? *renderer.SharedMaterial() : renderer.OwnMaterial();
    for (const MaterialPropertyConfig& property : p.properties) material.Set(property.name, ValueOf(property));
  }
}

struct EditParticleSystemParams : TargetsParams {
  ParticleSystemProperties properties;
};
void Describe(Fields& f, EditParticleSystemParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("ParticleSystemProperty", p.properties);
}

void EditParticleSystem(const EditParticleSystemParams& p, Random& random) {
  for (const TargetGameObject& target : p.targets) {
    ParticleSettings& settings = Find<ParticleSystem>(target, "particle system").Settings();
    // A property that is left out keeps its present setting, so an action can change one without
    // the other.
    if (p.properties.emissionRate) settings.emissionRate = *p.properties.emissionRate;
    // Asked again for each target, so a random delay can differ between the particle systems of
    // one action.
    if (p.properties.startDelay) settings.startDelay = p.properties.startDelay->GetValue(random);
  }
}

struct SetInitialSkinParams : TargetsParams {
  std::string initialSkinName;
};
void Describe(Fields& f, SetInitialSkinParams& p) {
  Describe(f, static_cast<TargetsParams&>(p));
  f("InitialSkinName", p.initialSkinName);
}

void SetInitialSkin(const SetInitialSkinParams& p) {
  for (const TargetGameObject& target : p.targets) {
    // The target may be an object inside the skeleton, because the search goes up through its
    // parents.
    auto* skeleton = target.Get().GetComponentInParent<Skeleton>();
    if (!skeleton) throw InvalidMethodParamsException("Component 'SkeletonAnimator' not found on gameObject.");
    if (!skeleton->SetSkin(p.initialSkinName)) {
      throw InvalidMethodParamsException(fmt::format("'{}' has no skin '{}'.", target.Path(), p.initialSkinName));
    }
  }
}

}  // namespace

void AddMaterialActions(EventSequencerActionMap& actions) {
  actions.AddInstant("SetMaterialProperty", &SetMaterialProperty);
  actions.AddInstant("EditParticleSystem", &EditParticleSystem);
}

// Separate from AddMaterialActions, because skins belong to the extra actions and materials to the
// basic ones.
void AddSkinActions(EventSequencerActionMap& actions) {
  actions.AddInstant("SetSkeletonAnimatorInitialSkin", &SetInitialSkin);
}

}  // namespace velkor::sequencer
