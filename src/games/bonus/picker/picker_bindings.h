#pragma once

#include "framework/context_binding_module.h"
#include "games/forward.h"

namespace velkor::bonus {

/// A picker on top of `BonusGameBindings`. A game that ends in a pick rebinds the interfaces of `game_engine.h`, and
/// still finds `BasicPickerModel`, `BasicPickerView` and `BasicPickerController`.
class BasicPickerBindingModule final : public ContextBindingModule {
  void OnBind() override;
  void OnPostBind() override;
};

/// The basic and the interactive picker.
void AddPickers(FeatureRegistry& features);

}  // namespace velkor::bonus
