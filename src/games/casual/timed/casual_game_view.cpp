/*
 * Wraps the picker's view and makes the objects around the board tappable: the plaque skips the
 * instructions, and easter eggs raise their event. It also provides the loader that games use to
 * get a tile template by name.
 */
#include "games/casual/timed/casual_game_view.h"

#include "base/exceptions.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/input/box_collider.h"
#include "engine/scene/scene.h"
#include "engine/templates/templates.h"
#include "games/bonus/picker/basic_picker_view.h"
#include "ui/widgets/buttons/base_button.h"

#include <fmt/core.h>

namespace velkor::casual {

Task<> CasualGameView::CoInit() { co_await services_.Get<bonus::BasicPickerView>().CoInit(); }

void CasualGameView::CleanUp() { services_.Get<bonus::BasicPickerView>().CleanUp(); }

void CasualGameView::InitInstructionsPlaque(GameObject& plaque) {
  plaque.GetOrAddComponent<BoxCollider>().SetSize({400, 120, 1});
  // AddOnce makes a single tap enough, and the kept subscription lets CleanUpInstructionsPlaque
  // withdraw the handler if no tap came.
  plaquePressed_ = plaque.GetOrAddComponent<ui::BaseButton>().ButtonPressedEvent().AddOnce(
      [this] { services_.Get<sequencer::IEventExecutor>().FastForwardEvent(CasualGameEvent::ShowInstructions); });
}

void CasualGameView::InitEasterEgg(GameObject& easterEgg) {
  // Subscriptions are collected, so several eggs can be active together. The handler keeps a
  // reference to its egg, which must therefore outlive the subscription.
  easterEggsPressed_ += easterEgg.GetOrAddComponent<ui::BaseButton>().ButtonPressedEvent().AddListener(
      [this, &easterEgg] { services_.Get<CasualGameModel>().Raise(CasualGameEvent::ShowEasterEgg, easterEgg); });
}

Task<GameObject*> CoBuildTileTemplate(Uses<CasualGameConfig, config::IAssetBundleLoader> services, std::string name,
                                      Ref<GameObject> parent) {
  const bonus::GridTileConfig* tile = services.Get<CasualGameConfig>().Get().tiles.Find(name);
  Shared<Template> original;
  if (tile) original = co_await services.Get<config::IAssetBundleLoader>().GetAssetFromBundle<Template>(tile->prefab);
  // An unknown name leaves the template empty, so it fails here just like a prefab that didn't
  // load or a null parent.
  if (!original || !parent) throw ConfigException(fmt::format("Could not load the tile template '{}'.", name));
  GameObject& object = parent->GetScene().InstantiateInactive(*original, parent.Get(), &services.Container());
  object.SetName(std::move(name));
  co_return &object;
}

}  // namespace velkor::casual
