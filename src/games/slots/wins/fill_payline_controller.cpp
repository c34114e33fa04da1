/*
 * Finds the winning paylines that begin with enough symbols of a configured group, and plays a
 * celebration on those symbols. FindFilledPaylineCells works on the configuration and the spin
 * alone; the controller turns its cells into the names of symbol objects and awaits three steps in
 * turn: a start event, the events of all targets together and an end event. The latest spin is
 * read when the coroutine runs, so it has to be in place by then.
 */
#include "games/slots/wins/fill_payline_controller.h"

#include "games/slots/model/basic_slots_event.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/view_interfaces.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_executor.h"

#include <charconv>

namespace velkor::slots {

namespace {

/// Null unless the combination's id is the number of a payline.
const std::vector<int>* FindLineOf(const PaylinesConfig& paylines, const WinningCombination& combination) {
  const std::string& id = combination.id;
  int number = 0;
  const auto [end, error] = std::from_chars(id.data(), id.data() + id.size(), number);
  // The whole id has to be a number above 0: "12" finds the line at index 11, while "12a", "0" and
  // a number too large for an int give null.
  return error == std::errc() && end == id.data() + id.size() && number > 0 ? paylines.FindLine(number - 1) : nullptr;
}

/// How many of the line's symbols, from the first reel on, belong to the group.
int CountLeading(const SlotsPlayfield& playfield, const std::vector<int>& line, const std::vector<std::string>& group) {
  int reel = 0;
  // Stops at the first cell outside the playfield or the group, so symbols A, A, B, A and a group
  // of just A give 2.
  for (; reel < std::ssize(line) && playfield.Contains({reel, line[reel]}); ++reel) {
    if (std::ranges::find(group, playfield.GetVisibleSymbol(reel, line[reel])) == group.end()) break;
  }
  return reel;
}

}  // namespace

std::vector<SymbolCoordinate> FindFilledPaylineCells(const BasicSlotsConfig& config, const LatestSlotsSpin& spin) {
  std::vector<SymbolCoordinate> cells;
  if (!config.payline) return cells;
  for (const WinningCombination& combination : spin.winningCombinations) {
    const std::vector<int>* line = FindLineOf(*config.payline, combination);
    if (!line) continue;
    for (const FillPaylineCelebrationInfo& fill : config.fillPaylineCelebration) {
      const int leading = CountLeading(spin.finalPlayfield, *line, config.GetSymbolsForGroup(fill.group));
      for (const int count : fill.counts) {
        // A count above leading adds nothing: with four leading symbols and counts of 3 and 5, the
        // cells of reels 0 to 2 are added and 5 is passed over.
        for (int reel = 0; count <= leading && reel < count; ++reel) {
          const SymbolCoordinate cell{reel, (*line)[reel]};
          // Lines can cross and counts overlap, so a cell may come up again; it is kept once, in
          // the order of finding.
          if (std::ranges::find(cells, cell) == cells.end()) cells.push_back(cell);
        }
      }
    }
  }
  return cells;
}

FillPaylineController::FillPaylineController(CoroutineRunner& runner, const Source<BasicSlotsConfig>& config,
                                             const LatestSpinSource& latestSpin, const ISlotSymbolLookup& symbols,
                                             sequencer::IEventExecutor& events,
                                             sequencer::ICommonEventParamsFactory& params)
    : config_(config), latestSpin_(latestSpin), symbols_(symbols), events_(events), params_(params), tasks_(runner) {}

TaskHandle FillPaylineController::CheckAndExecuteFillPayline() { return tasks_.Start(CoCelebrate()); }

Task<> FillPaylineController::CoCelebrate() {
  using enum BasicSlotsEvent;
  std::vector<std::string> targets;  // the cells of a tall symbol share one
  for (const SymbolCoordinate cell : FindFilledPaylineCells(config_.Get(), latestSpin_.Get())) {
    std::string target = symbols_.GetActiveSymbolFullName(cell);
    if (std::ranges::find(targets, target) == targets.end()) targets.push_back(std::move(target));
  }
  // Without targets, the start and end events don't play either.
  if (targets.empty()) co_return;

  const auto paramsFor = [this](BasicSlotsEvent event) { return params_.CreateEventParams(EnumName(event)); };
  co_await events_.DoEvent(FillPaylineCelebrationStart, paramsFor(FillPaylineCelebrationStart));
  std::vector<sequencer::IEventExecutor::Params> params;
  // Each symbol gets its own params, as they differ in their target.
  for (const std::string& target : targets)
    params.emplace_back(paramsFor(SymbolFillPaylineCelebration))->target = target;
  co_await events_.DoEvents(SymbolFillPaylineCelebration, std::move(params));
  co_await events_.DoEvent(FillPaylineCelebrationEnd, paramsFor(FillPaylineCelebrationEnd));
}

}  // namespace velkor::slots
