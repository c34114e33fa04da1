#pragma once

#include "base/async/task.h"
#include "engine/scene/ref.h"
#include "games/bonus/engine/bonus_game_choices.h"
#include "games/bonus/picker/basic_picker_config.h"
#include "games/forward.h"

namespace velkor::bonus {

/// Creates the object that shows a choice's award.
class BasicPickerAwardBuilder {
 public:
  using Dependencies = Uses<ISource<BasicPickerConfig>, ChoiceKeyMap, config::Localizer>;

  INJECT(BasicPickerAwardBuilder(Dependencies services, config::IAssetBundleLoader& bundles))
      : services_(services), bundles_(bundles) {}

  /// A template that can't be loaded is left out.
  Task<> CoCreateAward(Ref<GameObject> parent, BonusGameChoice choice, bool isSelected);

 private:
  Dependencies services_;
  config::IAssetBundleLoader& bundles_;
};

}  // namespace velkor::bonus
