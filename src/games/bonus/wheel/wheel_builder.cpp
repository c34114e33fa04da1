/*
 * Loads the prefabs of slices and pegs and puts them on a spinner, for a flat wheel or a drum. The
 * shared coroutines load everything first, check that the spinner still exists, and create the
 * objects only then. Where an object goes is left to PlaceSlice and PlacePeg, which differ between
 * the two shapes, as does CreateSpinner. Angles passed to them are relative to the spinner, so the
 * parts turn with it.
 */
#include "games/bonus/wheel/wheel_builder.h"

#include "config/i_asset_bundle_loader.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scene/scene.h"
#include "engine/templates/templates.h"
#include "games/core/require_view.h"
#include "ui/elements/views/view_instantiator_map.h"
#include "ui/widgets/widget_parts.h"

#include <cmath>

namespace velkor::bonus {

namespace {

/// Hides a part of a drum while it faces away from the viewer.
class ReelWheelComponent final : public Component {
 public:
  void OnCreated() override {
    // Collected once, so the part's children must be in place before this component is added.
    for (Renderer* renderer : Object().GetComponentsInChildren<Renderer>()) renderers_.emplace_back(*renderer);
  }

  void OnLateUpdate() override {
    // Follows the part's own z axis: it shows while that axis points towards positive z, and a
    // part seen exactly edge-on is hidden.
    const bool isVisible = (Object().Turn() * Vector3(0, 0, 1)).z > 0;
    for (const Ref<Renderer>& renderer : renderers_) {
      if (renderer) renderer->SetEnabled(isVisible);
    }
  }

 private:
  std::vector<Ref<Renderer>> renderers_;
};

template <class Config>
std::optional<config::AssetData> PrefabOf(const std::optional<Config>& config) {
  return config ? std::optional(config->prefab) : std::nullopt;
}

/// On a circle about the origin, counterclockwise from the x axis.
Vector3 PointAt(float angle, float radius) {
  return Vector3(std::cos(angle * kDegreesToRadians), std::sin(angle * kDegreesToRadians)) * radius;
}

}  // namespace

// The parameters are copies because the coroutine goes on after its caller's arguments may be
// gone. `format` refers to the copy in `slice`.
Task<GameObject*> WheelBuilder::CoCreateWheelSlice(Ref<GameObject> spinner, BasicWheelConfig::WheelConfig config,
                                                   WheelStage::WheelSlice slice, int index, int count) {
  const WheelChoiceKeyFormatConfig& format = slice.format;
  const Shared<Template> content = co_await CoLoad(PrefabOf(format.content));
  const Shared<Template> icon = co_await CoLoad(PrefabOf(format.icon));
  const Shared<Template> background = co_await CoLoad(PrefabOf(format.background));
  // The spinner can vanish during any of the loads. Nothing has been created yet, so there is
  // nothing to remove.
  if (!spinner) co_return nullptr;

  if (!content)
    services_.Get<Named<Logger, "OMBRANT">>().Error("The wheel's slice '{}' has no content.", format.choiceKey);
  // Without content, an empty object still carries the icon and background, and gives the view a
  // slice to keep.
  GameObject& view = content ? Instantiate(*content, *spinner) : CreateEmpty({}, *spinner);
  view.SetName(std::to_string(index));
  if (icon) Instantiate(*icon, view);
  if (background) {
    if (auto* sprite = Instantiate(*background, view).GetComponentInChildren<SpriteRenderer>(true))
      sprite->SetColor(format.color);
  }
  if (content && !format.textKey.empty()) {
    ui::SetLabelKey(sequencer::ViewLookup::GetGameObjectByRelativeName(view, format.content->relativeTextName),
                    format.textKey, {slice.value});
  }
  // Applied after the children are added, so that it reaches them too.
  view.SetLayerRecursively(spinner->Layer());
  view.SetLocalScale(config.scale);
  view.SetActive(true);
  // Slices run in the negative direction: of 8, slice 1 lies at -45 degrees, and turning a flat
  // wheel by 45 brings it to the top. This comes last, because a drum's slice collects its
  // renderers here.
  PlaceSlice(view, -360.f * static_cast<float>(index) / static_cast<float>(count), config.radius);
  co_return &view;
}

Task<> WheelBuilder::CoCreatePegs(Ref<GameObject> spinner, BasicWheelConfig::PegsConfig config) {
  const Shared<Template> prefab = co_await CoLoad(config.pegPrefab);
  // With a count of 0 the loop doesn't run, so the division by the count is never reached.
  if (!prefab || !spinner) co_return;
  for (int index = 0; index < config.count; ++index) {
    GameObject& peg = Instantiate(*prefab, *spinner);
    peg.SetLayerRecursively(spinner->Layer());
    PlacePeg(peg, index, 360.f * static_cast<float>(index) / static_cast<float>(config.count), config);
  }
}

Task<Shared<Template>> WheelBuilder::CoLoad(std::optional<config::AssetData> asset) {
  // An absent prefab gives an empty pointer, which the callers test; it isn't an error here.
  if (!asset) co_return Shared<Template>();
  co_return co_await services_.Get<config::IAssetBundleLoader>().GetAssetFromBundle<Template>(
      services_.Get<ui::ViewInstantiatorMap>().WithVariables(*asset));
}

GameObject& WheelBuilder::Instantiate(const Template& prefab, GameObject& parent) {
  return parent.GetScene().Instantiate(prefab, &parent, &services_.Container());
}

GameObject& WheelBuilder::CreateEmpty(std::string name, GameObject& parent) {
  GameObject& object = parent.GetScene().Create(std::move(name), &parent, &services_.Container());
  // Takes the parent's layer, which Instantiate leaves for its callers to set.
  object.SetLayer(parent.Layer());
  return object;
}

GameObject& BasicWheelBuilder::CreateSpinner(const BasicWheelConfig::WheelConfig& config) {
  return games::RequireView(services_.Get<sequencer::ViewLookup>(), config.gameObjectName);
}

void BasicWheelBuilder::PlaceSlice(GameObject& slice, float angle, float radius) {
  slice.SetLocalRotation({0, 0, angle});
  // Angle 0 is at the top, hence the 90. At -45 degrees and radius 2, the slice lies at (1.41,
  // 1.41) and its upper side points outwards.
  slice.SetLocalPosition(PointAt(angle + 90, radius));
}

void BasicWheelBuilder::PlacePeg(GameObject& peg, int index, float angle, const BasicWheelConfig::PegsConfig& config) {
  // The holder stays at the centre and carries the angle, so the peg needs only a shift along y.
  // At 30 degrees and radius 5, it ends at (-2.5, 4.33).
  GameObject& holder = CreateEmpty(config.gameObjectNamePrefix + std::to_string(index), *peg.Parent());
  holder.SetLocalRotation({0, 0, angle});
  peg.SetParent(&holder);
  // Must follow SetParent, as the position is meant relative to the holder.
  peg.SetLocalPosition({0, config.radius});
}

GameObject& ReelWheelBuilder::CreateSpinner(const BasicWheelConfig::WheelConfig& config) {
  GameObject* target = services_.Get<sequencer::ViewLookup>().GetView(config.gameObjectName);
  if (!target)
    throw ConfigException(fmt::format("Could not find target '{}' to create wheel on.", config.gameObjectName));
  // Two objects are needed: SetAngle overwrites the spinner's whole rotation, so the fixed tilt of
  // the drum has to sit on a parent.
  GameObject& container = CreateEmpty("SpinnerContainer", *target);
  // Shifts the axis by the radius, so that the drum's rim, rather than its axis, passes through
  // the target.
  container.SetLocalPosition({0, 0, config.radius});
  container.SetLocalRotation({270, 90, 0});
  return CreateEmpty("Spinner", container);
}

void ReelWheelBuilder::PlaceSlice(GameObject& slice, float angle, float radius) {
  slice.SetLocalRotation({angle, 270, 270});
  // Here the angle is used without the 90 of the flat wheel, since the container's tilt decides
  // which side faces the viewer.
  slice.SetLocalPosition(PointAt(angle, radius));
  slice.AddComponent<ReelWheelComponent>();
}

void ReelWheelBuilder::PlacePeg(GameObject& peg, int, float angle, const BasicWheelConfig::PegsConfig& config) {
  PlaceSlice(peg, angle, config.radius);
  // Z is the axis about which the spinner turns, so the offset leaves the radius as it is. It is
  // added to the position that PlaceSlice has just set, and the peg is hidden at the back like a
  // slice.
  peg.SetLocalPosition(peg.LocalPosition() + Vector3(0, 0, config.offsetY));
}

}  // namespace velkor::bonus
