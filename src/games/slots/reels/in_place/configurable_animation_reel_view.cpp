/*
 * Plays a spin as events on symbols that stay in place. The start raises the reel's event and, in
 * a task beside it, one event per row; the stop waits for that task, then replaces and shows the
 * rows one by one. Rows follow the configured order of the event concerned, and an event that is
 * not configured is skipped.
 */
#include "games/slots/reels/in_place/configurable_animation_reel_view.h"

#include "base/containers/collections.h"
#include "games/slots/model/params/slots_common_event_params_factory.h"
#include "sequencer/params/event_params.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/views/view_lookup.h"

namespace velkor::slots {

using enum BasicSlotsEvent;

ConfigurableAnimationReelView::ConfigurableAnimationReelView(
    std::unique_ptr<SlotSymbolViews> symbols, const LatestSpinSource& latestSpin, sequencer::IEventExecutor& events,
    SlotsCommonEventParamsFactory& params, const sequencer::ViewLookup& views, CoroutineRunner& runner)
    : InPlaceReelView(std::move(symbols), latestSpin),
      events_(events),
      params_(params),
      views_(views),
      tasks_(runner) {}

Task<> ConfigurableAnimationReelView::CoStartSpin(bool) {
  isSpinStarting_ = true;
  // Resets the flag when the scope is left, so that `ReadyToStop` stays false until the reel's
  // event is over.
  const Subscription started([this] { isSpinStarting_ = false; });
  // Not awaited here: the reel can be ready to stop while rows are still disappearing, which is
  // why `CoStopSpin` waits for this handle.
  disappearing_ = tasks_.Start(CoDisappearSymbols());
  co_await RaiseForReel(ReelDisappear);
}

Task<> ConfigurableAnimationReelView::CoDisappearSymbols() {
  for (const int row : GetSymbolOrder(SymbolDisappear)) co_await RaiseForRow(SymbolDisappear, row);
  NotifySubSymbolsCycled();
}

Task<> ConfigurableAnimationReelView::CoStopSpin() {
  co_await disappearing_;  // or a late row would make a symbol of the result disappear
  CleanDirtySymbols();
  for (const int row : GetSymbolOrder(SymbolAppear)) {
    // Comes before the event, whose parameters are read from the row's view and must name the new
    // symbol.
    ReplaceRow(row);
    co_await RaiseForRow(SymbolAppear, row);
  }
  co_await RaiseForReel(ReelAppear);
  ReturnReplacedToPool();
}

std::vector<int> ConfigurableAnimationReelView::GetSymbolOrder(BasicSlotsEvent event) const {
  const std::vector<int>* configured = Model().orderedSymbols.Find(EnumName(event));
  std::vector<int> rows = configured ? *configured : std::vector<int>();
  // Adds the rows that the configuration leaves out, so none is skipped: {2, 0} with rows 0, 1 and
  // 2 becomes {2, 0, 1}.
  AddRangeDistinct(rows, Rows());
  return rows;
}

TaskHandle ConfigurableAnimationReelView::RaiseForReel(BasicSlotsEvent event) {
  if (!events_.HasEvent(event)) return {};
  const auto params = params_.CreateEventParams();
  params->target = views_.GetFullNameOfObject(GetGameObject());
  params->reelIndex = Index();
  return events_.DoEvent(event, params);
}

TaskHandle ConfigurableAnimationReelView::RaiseForRow(BasicSlotsEvent event, int row) {
  if (!events_.HasEvent(event)) return {};
  // Looked up for each event, since `ReplaceRow` may have put another view in this row since the
  // last one.
  const SlotSymbolView& view = GetVisibleSymbol(row);
  const auto params = params_.CreateEventParams(EnumName(event));
  params->target = views_.GetFullNameOfObject(view.Object());
  params->symbol = view.CurrentSymbolId();
  params->reelIndex = Index();
  params->rowIndex = row;
  params->targetLocalPosition = view.Object().LocalPosition();
  // The counts are the same for all rows, and the playfield may lack a padding row.
  const auto counts = params_.CreateSymbolEventParams(SymbolCoordinate{Index(), 0}, EnumName(event));
  params->previousReelGroupCount = counts->previousReelGroupCount;
  params->currentReelGroupCount = counts->currentReelGroupCount;
  return events_.DoEvent(event, params);
}

}  // namespace velkor::slots
