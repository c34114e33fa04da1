#pragma once

#include "base/async/task.h"
#include "base/log/log.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "games/bonus/wheel/basic_wheel_model.h"
#include "games/forward.h"

#include <optional>
#include <string>

namespace velkor::bonus {

/// Makes the objects of a wheel. The two subclasses know its shape. A template that can't be loaded is left out, so
/// that the game can still be played.
class WheelBuilder {
 public:
  using Dependencies = Uses<config::IAssetBundleLoader, Named<Logger, "OMBRANT">, ui::ViewInstantiatorMap>;

  explicit WheelBuilder(Dependencies services) : services_(services) {}
  virtual ~WheelBuilder() = default;

  /// The object that turns. Throws when the document names none.
  virtual GameObject& CreateSpinner(const BasicWheelConfig::WheelConfig& config) = 0;
  /// Named by its index. Null when the spinner has gone meanwhile.
  Task<GameObject*> CoCreateWheelSlice(Ref<GameObject> spinner, BasicWheelConfig::WheelConfig config,
                                       WheelStage::WheelSlice slice, int index, int count);
  Task<> CoCreatePegs(Ref<GameObject> spinner, BasicWheelConfig::PegsConfig config);

 protected:
  virtual void PlaceSlice(GameObject& slice, float angle, float radius) = 0;
  virtual void PlacePeg(GameObject& peg, int index, float angle, const BasicWheelConfig::PegsConfig& config) = 0;
  GameObject& CreateEmpty(std::string name, GameObject& parent);

  Dependencies services_;

 private:
  /// Null without an asset, and when it fails.
  Task<Shared<Template>> CoLoad(std::optional<config::AssetData> asset);
  GameObject& Instantiate(const Template& prefab, GameObject& parent);
};

/// A round wheel. Its slices run clockwise from the top.
class BasicWheelBuilder final : public WheelBuilder {
 public:
  using Dependencies = Uses<WheelBuilder::Dependencies, sequencer::ViewLookup>;

  INJECT(BasicWheelBuilder(Dependencies services)) : WheelBuilder(services), services_(services) {}

  GameObject& CreateSpinner(const BasicWheelConfig::WheelConfig& config) override;

 private:
  void PlaceSlice(GameObject& slice, float angle, float radius) override;
  void PlacePeg(GameObject& peg, int index, float angle, const BasicWheelConfig::PegsConfig& config) override;

  Dependencies services_;
};

/// An upright drum. At the angle 0, its first slice is where the configured object is.
class ReelWheelBuilder final : public WheelBuilder {
 public:
  using Dependencies = Uses<WheelBuilder::Dependencies, sequencer::ViewLookup>;

  INJECT(ReelWheelBuilder(Dependencies services)) : WheelBuilder(services), services_(services) {}

  GameObject& CreateSpinner(const BasicWheelConfig::WheelConfig& config) override;

 private:
  void PlaceSlice(GameObject& slice, float angle, float radius) override;
  void PlacePeg(GameObject& peg, int index, float angle, const BasicWheelConfig::PegsConfig& config) override;

  Dependencies services_;
};

}  // namespace velkor::bonus
