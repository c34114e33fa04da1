#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"
#include "sequencer/routing/game_manifest_model.h"

#include <string_view>

namespace velkor::games {

/// The first bonus game whose id is `bonusId`, or else the first whose id is `trigger`; null when there is none.
const sequencer::BonusGameManifestItem* FindBonusGame(const sequencer::GameManifestItem& game, std::string_view trigger,
                                                      std::string_view bonusId);

/// Finds the bonus game that this context's game hands over to.
class GameTransferResolver {
 public:
  INJECT(GameTransferResolver(const ISource<sequencer::EventAction>& action, const sequencer::GameManifestModel& games,
                              const sequencer::PresetEventActionLoader& actions))
      : action_(action), games_(games), actions_(actions) {}

  /// Its action. Throws a `ConfigException` when the manifest doesn't list it.
  sequencer::EventAction GetGameTransfer(std::string_view trigger, std::string_view bonusId) const;

 private:
  const ISource<sequencer::EventAction>& action_;
  const sequencer::GameManifestModel& games_;
  const sequencer::PresetEventActionLoader& actions_;
};

}  // namespace velkor::games
