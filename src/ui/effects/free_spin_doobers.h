#pragma once

#include "base/reflect/inject.h"
#include "engine/scene/component.h"
#include "engine/templates/templates.h"
#include "ui/effects/accumulator_config.h"
#include "ui/forward.h"

#include <vector>

namespace velkor::ui {

/// A token that rests beside its symbol, flies into an accumulator, bursts there and destroys itself.
class DooberFlyScript final : public Component {
 public:
  /// Positions are in the world. The burst's template must destroy itself.
  void InitParams(Vector3 start, Vector3 destination, Vector3 offset, Shared<Template> burst);

  /// Its symbol is hidden, which ends the flight.
  void OnDisabled() override { Object().DestroyAfter(0); }

 private:
  friend void Describe(Fields& f, DooberFlyScript& doober);

  Task<> CoMoveToPosition(Vector3 destination, Shared<Template> burst);

  Ref<GameObject> spriteObj_;  // shown only during the flight
};

class FreeSpinDooberController {
 public:
  INJECT(FreeSpinDooberController(config::IAssetBundleLoader& bundles)) : bundles_(bundles) {}

  /// Ends when the tokens have been created.
  Task<> CoCreateFreeSpinDooberEffect(Ref<GameObject> accumulator, std::vector<Ref<GameObject>> symbols, Vector3 offset,
                                      AccumulatorConfig config);

 private:
  config::IAssetBundleLoader& bundles_;
};

}  // namespace velkor::ui
