/*
 * Declares the lobby's jackpot hook as a thin layer over the meta model, with no state of its own.
 */
#pragma once

#include "base/reflect/inject.h"
#include "lobby/lobby_hooks.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::jackpots {
// A forward declaration is enough for the reference member; only the source file needs the full
// type.
class ProgressivesMetaModel;
}

namespace velkor::lobby {

/// Puts the counters of a game's jackpots on its card.
class LobbyJackpots final : public ILobbyJackpots {
 public:
  INJECT(LobbyJackpots(jackpots::ProgressivesMetaModel& meta)) : meta_(meta) {}

  void ProgressiveDisplayUpdate() override;
  std::optional<std::string> GetProgressiveIdForVelkorGame(std::string_view gameId) override;
  Task<std::vector<Ref<GameObject>>> CoGetLobbyWidgets(std::string gameId) override;

 private:
  // Not owned, so the model has to outlive this object.
  jackpots::ProgressivesMetaModel& meta_;
};

}  // namespace velkor::lobby
