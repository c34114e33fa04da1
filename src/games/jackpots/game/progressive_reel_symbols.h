#pragma once

#include "base/async/task_loop.h"
#include "engine/templates/templates.h"
#include "games/core/spins/spin_event_data.h"
#include "games/forward.h"
#include "games/jackpots/game/progressive_controller.h"

#include <map>
#include <string>
#include <vector>

namespace velkor::jackpots {

/// The jackpot symbols of a slot's spin: lays them over their cells, and raises their events from landing to the win or
/// the end of the chance.
class ProgressiveReelSymbols {
 public:
  using Dependencies =
      Uses<Source<slots::BasicSlotsConfig>, config::IAssetBundleLoader, slots::LatestSpinSource, ProgressivesMetaModel,
           slots::SubSymbolController, slots::TumbleFactory, sequencer::ViewLookup>;

  using Entry = games::ProgressiveWinSpinEventData::SingleValue;
  static bool IsWon(const Entry& entry) { return entry.jackpotWon && entry.amountWon; }

  INJECT(ProgressiveReelSymbols(Dependencies services, const ProgressiveController& controller,
                                sequencer::IEventExecutor& events, CoroutineRunner& runner))
      : services_(services), controller_(controller), events_(events), tasks_(runner) {}

  /// Loads the templates; a pool whose template fails has no symbols.
  Task<> CoInit();

  // In the order of a spin.
  void ResetSpin();
  void PostSpinStart() { isAlive_ = true; }
  void Place(const games::ProgressiveWinSpinEventData& event);
  /// The first reel that doesn't anticipate ends the spin's chance.
  bool ShouldAnticipate(int reelIndex);
  TaskHandle Anticipate(int reelIndex, const GameObject& reel);
  TaskHandle OnReelLanded(int reelIndex);
  // For the symbols of all reels.
  Task<> CoPlayWon();
  Task<> CoPlayDie();

 private:
  using Entries = std::vector<Entry>;
  struct Run {
    ProgressivesEvent start, symbol, end;
  };
  static const Run kWon, kDie;

  int ReelCount() const;
  bool IsAnticipating(int reelIndex) const;
  slots::SubSymbolController& SubSymbols() const;
  TaskHandle OnSubSymbol(ProgressivesEvent event, const std::string& id, games::SymbolCoordinate cell);
  /// Null when there is no such symbol.
  ProgressiveController::Params WithSymbol(ProgressiveController::Params params, const std::string& id,
                                           games::SymbolCoordinate cell) const;
  Task<> CoAnticipate(int reelIndex, std::string target);
  /// For the symbols of the reels from `firstReel` to `reelIndex`.
  Task<> CoRun(Run run, int firstReel, int reelIndex);

  Dependencies services_;
  const ProgressiveController& controller_;
  sequencer::IEventExecutor& events_;
  std::map<std::string, Shared<Template>> prefabs_;  // by pool id
  Entries entries_;                                  // of this spin
  bool isAlive_ = false;                             // the spin can still end in a jackpot
  Subscriptions subscriptions_;
  TaskScope tasks_;
};

}  // namespace velkor::jackpots
