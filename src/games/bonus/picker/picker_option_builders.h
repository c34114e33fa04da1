#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "games/bonus/picker/basic_picker_config.h"
#include "games/forward.h"

namespace velkor::bonus {

/// Creates the object of one option of the current stage.
class IPickerOptionBuilder {
 public:
  virtual ~IPickerOptionBuilder() = default;

  /// Its first button takes the taps. Throws when it can't be built.
  virtual Task<GameObject*> CoBuild(PickerOptionConfig option, int index, Ref<GameObject> parent) = 0;
};

/// From the option's template.
class BasicPickerOptionBuilder final : public IPickerOptionBuilder {
 public:
  using Dependencies = Uses<config::IAssetBundleLoader>;

  INJECT(BasicPickerOptionBuilder(Dependencies services)) : services_(services) {}

  Task<GameObject*> CoBuild(PickerOptionConfig option, int index, Ref<GameObject> parent) override;

 private:
  Dependencies services_;
};

/// Shows the award from the start: option i is choice i of the stage's first round.
class InteractivePickerOptionBuilder final : public IPickerOptionBuilder {
 public:
  using Dependencies = Uses<BasicPickerAwardBuilder, BonusGameModel>;

  INJECT(InteractivePickerOptionBuilder(Dependencies services)) : services_(services) {}

  Task<GameObject*> CoBuild(PickerOptionConfig option, int index, Ref<GameObject> parent) override;

 private:
  Dependencies services_;
};

}  // namespace velkor::bonus
