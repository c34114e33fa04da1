#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"
#include "sequencer/routing/reroute_transfer.h"

#include <optional>
#include <string_view>

namespace velkor::slots {

/// The bonus game within the slot: the first whose id is `bonusId`, or else the last whose id is `trigger`.
const sequencer::BonusGameManifestItem* FindAdditiveBonusGame(const sequencer::GameManifestItem& game,
                                                              std::string_view trigger, std::string_view bonusId);

/// Finds the unfinished bonus game that a slot's loaded state names. One with a screen of its own is reached by a
/// reroute; one that runs within the slot is started by the slot.
class SlotBonusGames final : public sequencer::IRerouteTransferFactory {
 public:
  INJECT(SlotBonusGames(const ISource<BasicSlotsState>& state, const ISource<sequencer::EventAction>& action,
                        const sequencer::GameManifestModel& games, const sequencer::PresetEventActionLoader& actions))
      : state_(state), action_(action), games_(games), actions_(actions) {}

  sequencer::RerouteTransfer GetRerouteTransfer() override;
  /// Empty when the state names no bonus game. Throws a `ConfigException` when the manifest lacks the one it names.
  std::optional<sequencer::EventAction> GetPendingSubGame() const;
  /// Whether this spin has won a bonus game that runs within the slot.
  bool HasWonSubGame(const games::ReelSpinEvents& events) const;

 private:
  const ISource<BasicSlotsState>& state_;
  const ISource<sequencer::EventAction>& action_;
  const sequencer::GameManifestModel& games_;
  const sequencer::PresetEventActionLoader& actions_;
};

}  // namespace velkor::slots
