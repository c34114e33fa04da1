#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"
#include "games/slots/model/basic_slots_event.h"
#include "games/slots/model/cells.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace velkor::slots {

/// Raises the events of a reel and its symbols: intro, anticipation, landing, bounce and swaps.
class ReelEventsController {
 public:
  INJECT(ReelEventsController(const Source<BasicSlotsConfig>& config, const LatestSpinSource& latestSpin,
                              sequencer::IEventExecutor& events, SlotsCommonEventParamsFactory& params,
                              sequencer::CoroutineWithIdTracker& tracker, const sequencer::ViewLookup& views,
                              const SymbolGroupCountEvents& groupCounts, const IStickySubSymbolsModel& stickySymbols,
                              const ReelStripsModel& strips, const ISlamStopController& slamStop,
                              Lazy<IProgressiveSlotsController> jackpots, Lazy<ReelsView> reels));

  void OnReelIntro(const ReelView& reel);
  /// Plays the reel's anticipation, if it has one. The reel stops when this ends.
  Task<> CoPreReelLanded(const ReelView& reel);
  void OnReelLandedEarly(int reelIndex);
  void OnReelLanded(const ReelView& reel);
  void OnReelBounced(const ReelView& reel);
  /// Ends when the sequences of all landings and bounces have.
  TaskHandle WaitForReelEvents();
  /// The spin is over.
  void ReelStopped();

  /// For each row that changes, the symbol that it had before.
  void OnSymbolsSwapped(int reelIndex, const std::map<int, std::string>& changedSymbols);

 private:
  using Params = std::shared_ptr<sequencer::EventParams>;
  struct ReelEvents {
    BasicSlotsEvent reel, symbol, tallSymbol;
  };

  /// Returns the ids under which the sequences are tracked.
  std::vector<std::string> ReelEvent(const ReelEvents& events, const ReelView& reel);
  void DoSymbolAnticipate(int reelIndex);
  Params WithReel(Params params, const ReelView& reel) const;
  Params CreateAnticipateEventParams(const ReelView& reel) const;
  std::vector<std::string> GetResult(int reelIndex) const;

  const Source<BasicSlotsConfig>& config_;
  const LatestSpinSource& latestSpin_;
  sequencer::IEventExecutor& events_;
  SlotsCommonEventParamsFactory& params_;
  sequencer::CoroutineWithIdTracker& tracker_;
  const sequencer::ViewLookup& views_;
  const SymbolGroupCountEvents& groupCounts_;
  const IStickySubSymbolsModel& stickySymbols_;
  const ReelStripsModel& strips_;
  const ISlamStopController& slamStop_;
  Lazy<IProgressiveSlotsController> jackpots_;
  Lazy<ReelsView> reels_;

  std::vector<std::string> landingIds_;
  bool isAnticipating_ = false;          // the reel that was asked last
  int latestAnticipatingReelIndex_ = 0;  // the first reel whose symbols haven't anticipated yet
};

}  // namespace velkor::slots
