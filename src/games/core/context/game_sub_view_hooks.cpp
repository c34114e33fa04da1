/*
 * Supplies the default screen behaviour: bundles come from the context's documents, slot items of
 * the HUD are hidden, and the opening and closing animations are the entry controller's intro and
 * outro.
 */
#include "games/core/context/game_sub_view_hooks.h"

#include "games/core/game_engine.h"
#include "ui/elements/context_configs.h"
#include "ui/hud/i_main_view.h"

namespace velkor::games {

std::vector<std::string> GameSubViewHooks::GetBundleDependencies() const {
  return services_.Get<ui::ContextConfigs>().GetRequiredBundles();
}

bool GameSubViewHooks::IsMainViewHudItemVisible(ui::MainViewHudItemType type) const { return !ui::IsSlotHudItem(type); }

Task<> GameSubViewHooks::CoPlayOpeningAnimation() { co_await services_.Get<IGameEntryExitController>().CoIntro(); }

Task<> GameSubViewHooks::CoPlayClosingAnimation() { co_await services_.Get<IGameEntryExitController>().CoOutro(); }

}  // namespace velkor::games
