/*
 * Binds `PlayerProgressManager` under its own type and as the analytics' `IPlayerState`, across
 * contexts.
 */
#include "player/player_bindings.h"

#include "player/player_progress_manager.h"

namespace velkor::player {

void PlayerBindings::OnBind() {
  Bind<PlayerProgressManager>().Bind<analytics::IPlayerState>().To<PlayerProgressManager>().CrossContext();
}

}  // namespace velkor::player
