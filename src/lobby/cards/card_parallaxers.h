#pragma once

#include "base/containers/ordered_map.h"
#include "base/reflect/inject.h"
#include "engine/animation/tween.h"
#include "engine/scene/component.h"
#include "lobby/forward.h"

#include <span>
#include <string>

namespace velkor::lobby {

/// Slides the layers of a card against a drag, so that the card looks deep.
class IParallaxer {
 public:
  virtual ~IParallaxer() = default;
  /// Only x counts.
  virtual void DoParallax(Vector2 dragOffset) = 0;
  /// Towards the sign of `direction`; `durationFactor` scales both distance and time.
  virtual void DoJiggleParallax(float direction, float durationFactor) = 0;
  /// Back to rest; at once without a duration.
  virtual void UndoParallax(float duration) = 0;
};

/// Moves named layers.
class LayerParallaxer : public IParallaxer {
 public:
  void DoParallax(Vector2 dragOffset) override;
  void UndoParallax(float duration) override;

 protected:
  /// The object's present position is its rest position. A drag of `parallaxFactor` moves it by `maxOffset`.
  void SetLayer(const std::string& name, GameObject& object, float maxOffset, float parallaxFactor);
  void JiggleLayers(float direction, float durationFactor, float duration);

 private:
  struct Layer {
    Ref<GameObject> object;
    Vector3 rest;
    float maxOffset = 0, parallaxFactor = 0;
    Tween tween = {};
  };
  OrderedMap<std::string, Layer> layers_;
};

/// For a card with up to three fixed layers. A jiggle moves the whole card, too.
class GameCardParallaxer final : public Component, public LayerParallaxer {
 public:
  void Inject(ConfigManager& config) { config_ = &config; }
  /// Null keeps the layer of that kind as it is.
  void Initialize(GameObject* foreground, GameObject* logo, GameObject* extras);
  void DoJiggleParallax(float direction, float durationFactor) override;

 private:
  ConfigManager* config_ = nullptr;
  Tween jiggle_;
};

struct ParallaxConfig {
  std::string viewItem;
  float maxOffset = 0, parallaxFactor = 0;
};

/// For element cards, whose layers are views.
class QuorrinParallaxer final : public LayerParallaxer {
 public:
  INJECT(QuorrinParallaxer(const sequencer::ViewLookup& views)) : views_(views) {}
  /// Throws for a view that doesn't exist.
  void Initialize(std::span<const ParallaxConfig> configs);
  void DoJiggleParallax(float direction, float durationFactor) override;

 private:
  const sequencer::ViewLookup& views_;
};

}  // namespace velkor::lobby
