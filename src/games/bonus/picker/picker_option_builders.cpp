/*
 * Creates the scene object for one picker option, either from a template or with the award already
 * on it. Both builders can suspend while something loads or is built, and the scene can change
 * meanwhile, so they hold objects by Ref and check them again before use.
 */
#include "games/bonus/picker/picker_option_builders.h"

#include "config/i_asset_bundle_loader.h"
#include "engine/scene/scene.h"
#include "engine/templates/templates.h"
#include "games/bonus/picker/basic_picker_award_builder.h"

namespace velkor::bonus {

Task<GameObject*> BasicPickerOptionBuilder::CoBuild(PickerOptionConfig option, int, Ref<GameObject> parent) {
  Scene& scene = parent->GetScene();
  // Without a prefab the option is a new object of that name, and nothing is loaded.
  if (!option.prefab) co_return &scene.Create(option.name, parent.Get(), &services_.Container());
  const auto original =
      co_await services_.Get<config::IAssetBundleLoader>().GetAssetFromBundle<Template>(*option.prefab);
  if (!original || !parent) throw ConfigException(fmt::format("Could not build picker option '{}'.", option.name));
  co_return &scene.InstantiateInactive(*original, parent.Get(), &services_.Container());
}

Task<GameObject*> InteractivePickerOptionBuilder::CoBuild(PickerOptionConfig option, int index,
                                                          Ref<GameObject> parent) {
  const auto& offered = services_.Get<BonusGameModel>().CurrentStage().GetSelectedRound(0).choices;
  if (index >= std::ssize(offered)) throw ConfigException(fmt::format("Index {} is out of range.", index));
  const Ref<GameObject> object = parent->GetScene().Create(option.name, parent.Get(), &services_.Container());
  // The choice is converted before the call suspends, so offered isn't read afterwards.
  co_await services_.Get<BasicPickerAwardBuilder>().CoCreateAward(object, BonusGameChoice::From(offered[index]), true);
  if (!object) throw ConfigException(fmt::format("Could not build picker option '{}'.", option.name));
  co_return object.Get();
}

}  // namespace velkor::bonus
