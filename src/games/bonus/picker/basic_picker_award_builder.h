#pragma once

#include "base/async/task.h"
#include "engine/scene/ref.h"
#include "games/bonus/engine/bonus_game_choices.h"
#include "games/bonus/picker/basic_picker_config.h"

namespace velkor {
class GameObject;
}
namespace velkor::config {
class IAssetBundleLoader;
class Localizer;
}  // namespace velkor::config

namespace velkor::bonus {

class ChoiceKeyMap;

/// Creates the object that shows a choice's award.
class BasicPickerAwardBuilder {
 public:
  INJECT(BasicPickerAwardBuilder(Uses<> services, const ISource<BasicPickerConfig>& config, const ChoiceKeyMap& keys,
                                 config::IAssetBundleLoader& bundles, const config::Localizer& texts))
      : services_(services), config_(config), keys_(keys), bundles_(bundles), texts_(texts) {}

  const PickerChoiceKeyFormatConfig& GetFormatConfig(const BonusGameChoice& choice) const;
  /// A template that can't be loaded is left out.
  Task<> CoCreateAward(Ref<GameObject> parent, BonusGameChoice choice, bool isSelected);

 private:
  Uses<> services_;
  const ISource<BasicPickerConfig>& config_;
  const ChoiceKeyMap& keys_;
  config::IAssetBundleLoader& bundles_;
  const config::Localizer& texts_;
};

}  // namespace velkor::bonus
