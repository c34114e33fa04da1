/*
 * Plays one step of a cascade on the reels and, once the cascade is over, its closing celebration.
 * Execute decides from the latest spin whether there is a step to present, an opening celebration
 * to raise or nothing to do. CoPresentStep then runs the step in a fixed order: removal and pay
 * events, new rows for the reels, the falling moves, the end event with the winnings, and the
 * recycling of what was removed. The final celebration works from the summary event of the same
 * spin data and runs only when the state is no longer tumbling.
 */
#include "games/slots/features/tumbling_reel_features.h"

#include "games/core/spins/spin_event_data.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/params/tumble_event_params_factory.h"
#include "games/slots/model/tumbles/tumble_factory.h"
#include "games/slots/reels/reel_tumbler.h"
#include "games/slots/reels/reels_view.h"
#include "games/slots/wins/win_celebration_events.h"
#include "sequencer/params/event_params.h"

namespace velkor::slots {

using enum FeatureEventKey;
using games::TumblingReelSpinEventData;

namespace {

// Takes the list by value, because the same tumble is filtered again for each reel and must stay
// whole. The order of the kept items doesn't change: from items on reels 2, 0, 2, reel 2 gets the
// first and the third.
template <class T, class GetReel>
std::vector<T> OnReel(std::vector<T> items, int reel, GetReel getReel) {
  std::erase_if(items, [&](const T& item) { return std::invoke(getReel, item) != reel; });
  return items;
}

/// A refill may start beside the reels, so it belongs to the reel that it ends on.
int ReelOf(const SymbolTumbleUpdate& move) { return (move.symbolId ? move.to : move.from).reelIndex; }

}  // namespace

TumblingReelFeature::TumblingReelFeature(const LatestSpinSource& latestSpin, const TumbleFactory& tumbles,
                                         TumbleEventParamsFactory& tumbleParams, SlotsCommonEventParamsFactory& common,
                                         ReelsView& reels, IReelTumbler& tumbler, sequencer::IEventExecutor& executor,
                                         CoroutineRunner& runner)
    : latestSpin_(latestSpin),
      tumbles_(tumbles),
      tumbleParams_(tumbleParams),
      common_(common),
      reels_(reels),
      tumbler_(tumbler),
      executor_(executor),
      tasks_(runner) {}

TaskHandle TumblingReelFeature::Execute(std::string_view serverEventId, const FeatureEvents& events) {
  const LatestSlotsSpin& spin = latestSpin_.Get();
  if (spin.reelSpinEvents.ContainsEvent(games::SpinEventType::TumblingReel, serverEventId)) {
    // A reply whose tumbling events are summaries has no symbols to move, so the empty handle
    // leaves it to the final celebration.
    const bool isOnlySummary = std::ranges::all_of(spin.reelSpinEvents.GetAll<TumblingReelSpinEventData>(),
                                                   &TumblingReelSpinEventData::IsSummary);
    return isOnlySummary ? TaskHandle() : tasks_.Start(CoPresentStep(events));
  }
  // Without a tumbling event for this id, only the spin that starts a cascade has something to
  // raise: it is tumbling, but its cumulative count is still 0.
  if (!spin.tumbleState.isTumbling || spin.tumbleState.cumulativeTumble != 0) return {};
  return executor_.DoEvent(events.GetEvent(InitialCelebration), common_.CreateEventParams());
}

// The events are passed by value, since the coroutine goes on after Execute has returned and a
// reference to the caller's object might not last that long.
Task<> TumblingReelFeature::CoPresentStep(FeatureEvents events) {
  const auto raise = [&](FeatureEventKey key) {
    return executor_.DoEvent(events.GetEvent(key), common_.CreateEventParams());
  };
  const Tumble tumble = tumbles_.CreateTumble();

  co_await raise(RemoveStart);
  co_await raise(SymbolPayStart);
  // The parameters of the removed symbols are built once, while the reels still have their old
  // rows, and serve both events.
  if (executor_.HasEvent(events.GetEvent(RemoveSymbol))) {
    const auto removals = tumbleParams_.CreateSymbolRemovalEventParams(tumble);
    co_await executor_.DoEvents(events.GetEvent(RemoveSymbol), removals);
    co_await executor_.DoEvents(events.GetEvent(SymbolPay), removals);
  }
  reels_.RecycleSubSymbolsPreTumble();
  // Has to wait for the removal events, because from here on the positions stand for the new rows.
  UpdateForTumble(tumble);
  co_await raise(RemoveEnd);
  co_await executor_.DoEvent(events.GetEvent(SymbolPayEnd), tumbleParams_.CreateTumbleWinEventParams());

  reels_.UpdateForTumble(tumble);
  co_await raise(TumbleStart);
  // Moves within the reels go first, then those of the padding. With a TumbleSymbol event each
  // move waits for the event of the one before it; without one, the loop starts them without a
  // pause.
  for (const auto* moves : {&tumble.tumbleUpdate.symbolTumbleUpdates, &tumble.paddingUpdates}) {
    for (const SymbolTumbleUpdate& move : *moves) {
      tumbler_.TumbleSymbol(move);
      if (executor_.HasEvent(events.GetEvent(TumbleSymbol)))
        co_await executor_.DoEvent(events.GetEvent(TumbleSymbol), tumbleParams_.CreateSymbolTumbleEventParams(move));
    }
  }
  const auto end = common_.CreateEventParams();
  end->scatterTotalWinnings = latestSpin_.Get().scatterTotalWinnings;
  end->totalWinnings = latestSpin_.Get().totalWinnings;
  co_await executor_.DoEvent(events.GetEvent(TumbleEnd), end);
  // Comes after TumbleEnd, so that the removed symbols are still there for the events above.
  reels_.RecycleRemovedSymbols();
}

void TumblingReelFeature::UpdateForTumble(const Tumble& tumble) {
  for (int reel = 0; reel < reels_.ReelCount(); ++reel) {
    reels_.GetReel(reel).Tumble(OnReel(tumble.tumbleUpdate.symbolRemovals, reel, &SymbolCoordinate::reelIndex),
                                OnReel(tumble.tumbleUpdate.symbolTumbleUpdates, reel, ReelOf),
                                OnReel(tumble.paddingUpdates, reel, ReelOf));
  }
}

bool TumblingReelFinalCelebrationFeature::ShouldExecute(std::string_view serverEventId) {
  return !Spin().tumbleState.isTumbling &&
         Spin().reelSpinEvents.ContainsEvent(games::SpinEventType::TumblingReel, serverEventId);
}

void TumblingReelFinalCelebrationFeature::AddEvents(EventList& list, std::string_view, const FeatureEvents& events) {
  std::optional<games::TumbleSummaryInfo> summary;
  for (const auto* event : Spin().reelSpinEvents.GetAll<TumblingReelSpinEventData>()) {
    // If there are several summaries, the last one counts.
    if (event->IsSummary()) summary = event->tumbleEvent.tumbleSummary;
  }
  if (!summary || summary->totalTumbles == 0) return;
  const auto& celebrations = services_.Get<WinCelebrationEvents>();
  // Added to the local copy before the parameters are made, so that the amount and the tier agree:
  // 500 won and 100 in boosts are celebrated as 600.
  summary->amountWonInTumbles += celebrations.BoostsOfCascade();
  auto params = services_.Get<TumbleEventParamsFactory>().CreateTumbleSummaryEventParams(*summary);
  // Each tumble was celebrated by itself, so that a sequence should know what they amount to.
  params->winCelebrationTier = celebrations.GetWinCelebrationTier(summary->amountWonInTumbles);
  list.Add(events.GetEvent(FinalCelebration), std::move(params));
}

}  // namespace velkor::slots
