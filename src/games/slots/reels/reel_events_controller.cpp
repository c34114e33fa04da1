/*
 * Turns the stages of a reel's spin into sequencer events with their parameters filled in.
 * `CoPreReelLanded` can hold a reel back for its anticipation; `OnReelLanded` and `OnReelBounced`
 * follow, and the ids of their sequences gather in `landingIds_` for `WaitForReelEvents`. The
 * anticipation flag set before a landing decides whether that landing also raises symbol
 * anticipations. `ReelStopped` resets this anticipation state, but leaves the ids.
 */
#include "games/slots/reels/reel_events_controller.h"

#include "base/containers/collections.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/params/slots_common_event_params_factory.h"
#include "games/slots/model/params/symbol_group_count_events.h"
#include "games/slots/model/playfield/tall_symbols_model.h"
#include "games/slots/model/slot_hooks.h"
#include "games/slots/model/view_interfaces.h"
#include "games/slots/reels/reel_view.h"
#include "games/slots/reels/reels_view.h"
#include "games/slots/reels/stopping/anticipation_resolver.h"
#include "games/slots/reels/stopping/slam_stop_controller.h"
#include "games/slots/reels/strips/reel_strips_model.h"
#include "sequencer/params/event_params.h"
#include "sequencer/playback/coroutine_with_id_tracker.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/views/view_lookup.h"

#include <fmt/format.h>

namespace velkor::slots {

using enum BasicSlotsEvent;

ReelEventsController::ReelEventsController(const Source<BasicSlotsConfig>& config, const LatestSpinSource& latestSpin,
                                           sequencer::IEventExecutor& events, SlotsCommonEventParamsFactory& params,
                                           sequencer::CoroutineWithIdTracker& tracker,
                                           const sequencer::ViewLookup& views,
                                           const SymbolGroupCountEvents& groupCounts,
                                           const IStickySubSymbolsModel& stickySymbols, const ReelStripsModel& strips,
                                           const ISlamStopController& slamStop,
                                           Lazy<IProgressiveSlotsController> jackpots, Lazy<ReelsView> reels)
    : config_(config),
      latestSpin_(latestSpin),
      events_(events),
      params_(params),
      tracker_(tracker),
      views_(views),
      groupCounts_(groupCounts),
      stickySymbols_(stickySymbols),
      strips_(strips),
      slamStop_(slamStop),
      jackpots_(jackpots),
      reels_(reels) {}

void ReelEventsController::OnReelIntro(const ReelView& reel) {
  // The returned ids are dropped, so `WaitForReelEvents` doesn't wait for intros.
  ReelEvent({ReelIntro, SymbolIntro, TallSymbolIntro}, reel);
}

void ReelEventsController::OnReelLanded(const ReelView& reel) {
  // An id holds just the event, the reel and the row, so later spins produce the same ones. Adding
  // them distinctly keeps the list from growing with each spin.
  AddRangeDistinct(landingIds_, ReelEvent({ReelLanded, SymbolLanded, TallSymbolLanded}, reel));
  if (isAnticipating_) DoSymbolAnticipate(reel.Index());
}

void ReelEventsController::OnReelBounced(const ReelView& reel) {
  AddRangeDistinct(landingIds_, ReelEvent({ReelBounced, SymbolBounced, TallSymbolBounced}, reel));
}

TaskHandle ReelEventsController::WaitForReelEvents() { return tracker_.WaitFor(landingIds_); }

void ReelEventsController::ReelStopped() {
  latestAnticipatingReelIndex_ = 0;
  isAnticipating_ = false;
}

// Raises up to three kinds of event, in the order reel, symbols, tall symbols. Kinds for which the
// executor has no event are skipped before parameters are built for them. Reel 2 gives ids such as
// "ReelLanded_2" for the reel and "SymbolLanded_2_0" for its row 0.
std::vector<std::string> ReelEventsController::ReelEvent(const ReelEvents& events, const ReelView& reel) {
  const int reelIndex = reel.Index();
  std::vector<std::string> ids;
  auto raise = [&](BasicSlotsEvent event, Params params, std::optional<int> row) {
    ids.push_back(row ? fmt::format("{}_{}_{}", EnumName(event), reelIndex, *row)
                      : fmt::format("{}_{}", EnumName(event), reelIndex));
    tracker_.Add(ids.back(), events_.DoEvent(event, std::move(params)));
  };

  if (events_.HasEvent(events.reel)) {
    raise(events.reel, WithReel(params_.CreateEventParams(EnumName(events.reel)), reel), std::nullopt);
  }
  if (events_.HasEvent(events.symbol)) {
    for (int row = 0; row < reel.Model().rows; ++row) {
      const SymbolCoordinate cell{reelIndex, row};
      // A cell that already holds a sticky sub-symbol raises no symbol event, so the ids of a reel
      // can have gaps in their rows.
      if (stickySymbols_.HasExistingStickySubSymbol(cell)) continue;
      raise(events.symbol, params_.CreateSymbolEventParams(cell, EnumName(events.symbol)), row);
    }
  }
  if (events_.HasEvent(events.tallSymbol)) {
    // Each tall symbol gets one event, placed at its main symbol's index, however many rows it
    // covers. The instances come from the spin result, not from the views.
    for (const TallSymbolInstance& tall : TallSymbolsModel(config_).GetTallSymbols(GetResult(reelIndex))) {
      const SymbolCoordinate cell{reelIndex, tall.mainSymbolStripIndex};
      raise(events.tallSymbol, params_.CreateTallSymbolEventParams(cell, EnumName(events.tallSymbol)),
            cell.symbolIndex);
    }
  }
  return ids;
}

void ReelEventsController::OnReelLandedEarly(int reelIndex) {
  if (!events_.HasEvent(ReelLandedEarly)) return;
  Params params = params_.CreateEventParams(EnumName(ReelLandedEarly));
  params->reelIndex = reelIndex;
  params->reelStripId = strips_.GetCurrentReelStripId(reelIndex);
  // Not tracked under an id, so `WaitForReelEvents` doesn't wait for this sequence.
  events_.DoEvent(ReelLandedEarly, std::move(params));
}

Task<> ReelEventsController::CoPreReelLanded(const ReelView& reel) {
  const int reelIndex = reel.Index();
  // A jackpot anticipation takes the place of the configured one: both branches return before the
  // rules are read.
  if (jackpots_->ShouldAnticipate(reelIndex)) {
    if (slamStop_.ShouldSkipAnticipation()) co_return jackpots_->AnticipateInstantly(reelIndex, reel.GetGameObject());
    co_await jackpots_->Anticipate(reelIndex, reel.GetGameObject());
    co_return;
  }

  const std::optional<AnticipationConfig>& rules = config_.Get().anticipation;
  const bool anticipates = rules && IsAnticipating(*rules, SlotsAnticipationModel(config_, latestSpin_), reelIndex);
  // When anticipation is skipped the flag stays false, so the landing raises no symbol
  // anticipations, though the two events below are still run instantly.
  isAnticipating_ = anticipates && !slamStop_.ShouldSkipAnticipation();
  if (!anticipates) co_return;
  // Starting from reel 0 again makes the next landing anticipate the symbols of the earlier reels
  // too, not just those of this reel.
  if (isAnticipating_) latestAnticipatingReelIndex_ = 0;
  for (const BasicSlotsEvent event : {Anticipate, PostAnticipate}) {
    // Asked again for each event, because the answer can change while `Anticipate` is awaited. In
    // that case `PostAnticipate` is run instantly.
    if (slamStop_.ShouldSkipAnticipation()) {
      events_.DoEventInstantly(event, CreateAnticipateEventParams(reel));
    } else {
      co_await events_.DoEvent(event, CreateAnticipateEventParams(reel));
    }
  }
}

void ReelEventsController::DoSymbolAnticipate(int reelIndex) {
  // The exchange reads the first reel still to do and stores the one after this reel. From 0, a
  // landing of reel 2 covers reels 0, 1 and 2 and stores 3; a second call for reel 2 would start
  // at 3 and raise nothing.
  for (int reel = std::exchange(latestAnticipatingReelIndex_, reelIndex + 1); reel <= reelIndex; ++reel) {
    for (int row = 0; row < strips_.GetReel(reel).rows; ++row) {
      events_.DoEvent(SymbolAnticipate,
                      params_.CreateSymbolEventParams(SymbolCoordinate{reel, row}, EnumName(SymbolAnticipate)));
    }
  }
}

void ReelEventsController::OnSymbolsSwapped(int reelIndex, const std::map<int, std::string>& changedSymbols) {
  if (!events_.HasEvent(SymbolReelSwap)) return;
  const ReelView& reel = reels_->GetReel(reelIndex);
  std::vector<Params> swaps;
  for (const auto& [row, previous] : changedSymbols) {
    // Changes in the padding, outside the window, raise no event.
    if (row < 0 || row >= reel.Model().rows) continue;
    Params params = params_.CreateSymbolEventParams(SymbolCoordinate{reelIndex, row}, EnumName(SymbolReelSwap));
    params->previousSymbol = previous;
    // The view on the row is asked for the object of the symbol it showed before, so a sequence
    // can address the old symbol beside the new one.
    params->previousTarget = views_.GetFullNameOfObject(reel.GetVisibleSymbol(row).GetSymbol(previous));
    swaps.push_back(std::move(params));
  }
  events_.DoEvents(SymbolReelSwap, std::move(swaps));
}

ReelEventsController::Params ReelEventsController::WithReel(Params params, const ReelView& reel) const {
  // Fills the object that the pointer shares and passes the same pointer on; no copy of the
  // parameters is made.
  params->reelIndex = reel.Index();
  params->target = views_.GetFullNameOfObject(reel.GetGameObject());
  params->previousReelGroupCount = groupCounts_.GetPreviousReelGroupCountEvents(reel.Index());
  params->currentReelGroupCount = groupCounts_.GetCurrentReelGroupCountEvents(reel.Index());
  return params;
}

ReelEventsController::Params ReelEventsController::CreateAnticipateEventParams(const ReelView& reel) const {
  // Built anew for each event, so `Anticipate` and `PostAnticipate` don't share one parameter
  // object through this call.
  Params params = WithReel(params_.CreateEventParams(), reel);
  params->reelSymbols = std::make_shared<sequencer::ListParam>(GetResult(reel.Index()));
  return params;
}

std::vector<std::string> ReelEventsController::GetResult(int reelIndex) const {
  return SlotsAnticipationModel(config_, latestSpin_).GetSpinSymbolsForReel(reelIndex);
}

}  // namespace velkor::slots
