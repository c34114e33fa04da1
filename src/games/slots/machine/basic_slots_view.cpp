/*
 * Brings up a slot's screen as one awaited sequence and answers the tutorials' questions about its
 * bet buttons by passing them to the bet bar. Each awaited step finishes before the next begins,
 * so later pieces can rely on earlier ones.
 */
#include "games/slots/machine/basic_slots_view.h"

#include "games/slots/features/sticky/sticky_symbols_controller.h"
#include "games/slots/machine/bet_bar/new_popsicle.h"
#include "games/slots/machine/bet_bar/new_popsicle_message.h"
#include "games/slots/machine/reels_interaction_controller.h"
#include "games/slots/model/slot_hooks.h"
#include "games/slots/reels/reels_view.h"
#include "games/slots/sidebar/slot_sidebar.h"
#include "games/slots/wins/winning_combinations_celebration_controller.h"
#include "games/slots/wins/winning_combinations_controller.h"
#include "player/player_progress_manager.h"

namespace velkor::slots {

Task<> BasicSlotsView::CoInit() {
  auto& hooks = services_.Get<SlotHooks>();
  co_await services_.Get<SlotSidebar>().CoBuild();
  co_await hooks.buildSidebars.Dispatch();
  co_await services_.Get<ReelsView>().CoInit();
  services_.Get<ReelsInteractionController>().Init();
  services_.Get<StickySymbolsController>().Init();
  co_await hooks.reelsBuilt.Dispatch();
  co_await services_.Get<WinningCombinationsCelebrationController>().CoInit();
  co_await popsicle_.CoInit();
  // Must follow the bet bar's CoInit, which gives the message its keys, text and animator; until
  // then a message request returns without showing anything.
  services_.Get<WinningCombinationsController>().Init(&services_.Get<NewPopsicleMessage>());
}

void BasicSlotsView::CleanUp() {
  services_.Get<WinningCombinationsCelebrationController>().CleanUp();
  popsicle_.CleanUp();
}

GameObject* BasicSlotsView::GetGameObjectOfUnlockedItem() const {
  // The level is read at the time of the call, so the answer changes as the player advances.
  return popsicle_.GetTutorialUnlockedItem(services_.Get<player::PlayerProgressManager>().CurrentLevel());
}

GameObject* BasicSlotsView::GetBetPlusButton() const { return popsicle_.GetBetPlusButton(); }

}  // namespace velkor::slots
