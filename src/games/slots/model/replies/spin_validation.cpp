/*
 * Checks that what a spin's events and states name exists in that spin. A Checker walks lists and
 * optionals down to single cells, symbol indices and reels, and throws at the first misfit. The
 * two entry points use it differently: one runs before the landing playfield is final and drops
 * bad events with a log line, the other runs on the finished spin and lets the exception through.
 * Tumbles are left to the second, so a bad one rejects the whole reply.
 */
#include "games/slots/model/replies/spin_validation.h"

#include "base/exceptions.h"
#include "base/log/static_logger.h"
#include "games/core/spins/spin_event_data.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/playfield/slots_playfield_factory.h"

#include <fmt/core.h>

namespace velkor::slots {
namespace {

constexpr int kLongestNudge = 100;

/// One overload for each record that names something; lists and optionals are walked.
class Checker {
 public:
  Checker(const LatestSlotsSpin& spin, const SlotsPlayfieldFactory& playfields)
      : spin_(spin), playfields_(playfields) {}

  template <class T>
  void Check(const std::vector<T>& list) const {
    for (const T& item : list) Check(item);
  }
  template <class T>
  void Check(const std::optional<T>& value) const {
    if (value) Check(*value);
  }

  void Check(SymbolCoordinate cell) const {
    // The cell must exist in both playfields, because features may look it up in either. While
    // events are being filtered, the landing one is still a copy of the final one.
    if (spin_.finalPlayfield.Contains(cell) && spin_.landingPlayfield.Contains(cell)) return;
    throw ServerResponseParseException(cell.ToString() + " lies outside the reels.");
  }
  void Check(const games::SymbolOverlay& overlay) const {
    Check(overlay.pos);
    CheckSymbol(overlay.orig);
  }
  void Check(const games::SymbolEvent& event) const {
    // Without the cast this overload would call itself forever.
    Check(static_cast<const games::SymbolOverlay&>(event));
    for (const auto [from, to] : event.transformSymbolSubstitutions) {
      CheckSymbol(from);
      CheckSymbol(to);
    }
  }
  void Check(const StickySymbolState& sticky) const {
    Check(static_cast<const games::SymbolOverlay&>(sticky));
    CheckSymbol(sticky.nextSpinTransformTo);
  }
  void Check(const FreeSpinStateInfo& set) const {
    if (set.numRemainingFreeSpins < 0 || set.originalTotalFreeSpins < 0) {
      throw ServerResponseParseException("A number of free spins is negative.");
    }
    // Empty reels mean that the set brings none, which is allowed.
    if (!set.initialReels.empty()) CheckReels(set.initialReels);
  }

  void Check(const games::SpinEvent& event) const {
    // Overload resolution takes the closest match, so an event type derived from SpinEventData
    // without an overload of its own falls to the empty one. A new event that names cells or
    // symbols needs its own CheckEvent, or it passes unchecked.
    std::visit([this](const auto& data) { CheckEvent(data); }, event);
  }

 private:
  void CheckSymbol(std::optional<int> index) const {
    // The name is dropped; the lookup is made only so that an index missing from the mapping
    // throws.
    if (index) GetSymbolName(spin_.symbolMapping, *index);
  }
  void CheckReels(const ReelsBySymbolIndex& reels) const {
    // Building the playfield is the check, and the result is discarded. The reels are measured
    // against the spin's own paddings and mapping.
    playfields_.GetPlayfield(reels, spin_.symbolMapping, spin_.paddingLengths);
  }

  // Strip swaps are checked by the reels, which can go on with the strip that they have.
  void CheckEvent(const games::SpinEventData&) const {}
  void CheckEvent(const games::SymbolOverlaySpinEventData& event) const { Check(event.symbolOverlays); }
  void CheckEvent(const games::RandomSymbolSubstitutionSpinEventData& event) const { Check(event.randomSymbolEvents); }
  void CheckEvent(const games::TransfromSymbolEventData& event) const { Check(event.transformSymbolEvents); }
  void CheckEvent(const games::ConnectSymbolsEventData& event) const { Check(event.connectSymbolSubstitutions); }
  void CheckEvent(const games::ExpandingSymbolsEventData& event) const { Check(event.expandingSymbolSubstitutions); }
  void CheckEvent(const games::SymbolInteractionSpinEventData& event) const { Check(event.symbolEvents); }

  void CheckEvent(const games::NudgingReelsSpinEventData& event) const {
    for (const auto [reel, steps] : event.nudgingReels) {
      // Row 0 stands in for the whole reel, as a nudge names no row.
      Check(SymbolCoordinate{reel, 0});
      // Both ends are allowed: 100 and -100 pass, 101 throws.
      if (steps < -kLongestNudge || steps > kLongestNudge) {
        throw ServerResponseParseException(fmt::format("Reel {} can't be nudged by {} steps.", reel, steps));
      }
    }
  }
  void CheckEvent(const games::TumblingReelSpinEventData& event) const {
    // A summary is passed over before its tumble is read.
    if (event.IsSummary()) return;
    const games::TumbleEvent& tumble = event.tumbleEvent;
    CheckReels(tumble.reels);
    Check(tumble.symbolRemovals);
    for (const auto [from, to] : tumble.symbolTumbles) {
      Check(from);
      Check(to);
    }
    for (const auto [cell, symbol] : tumble.symbolRefills) {
      Check(cell);
      CheckSymbol(symbol);
    }
  }
  void CheckEvent(const games::WinLineMultiplierSpinEventData& event) const {
    for (const auto& value : event.values) {
      Check(value.location);
      // Called for its exceptions alone; the multiplier itself isn't kept.
      games::GetAwardedMultiplier(value.selectedChoices);
    }
  }
  void CheckEvent(const games::ScatterWinMultiplierSpinEventData& event) const {
    Check(event.triggerLocations);
    games::GetAwardedMultiplier(event.selectedChoices);
  }
  void CheckEvent(const games::ProgressiveWinSpinEventData& event) const {
    for (const auto& win : event.progressiveWins) Check(win.symbolPositions);
  }
  void CheckEvent(const games::QuestSpinEventData& event) const {
    for (const auto& position : event.deltaPositions) Check(position);
  }
  void CheckEvent(const games::VelkorCounterEventData& event) const {
    for (const auto& value : event.velkorCounterValues) {
      if (!value.trigger || !value.trigger->positions) continue;
      for (const std::vector<int>& cell : *value.trigger->positions) {
        // The first two numbers are reel and row, so {2, 1} is row 1 of reel 2. Shorter entries
        // are passed over and further numbers ignored.
        if (cell.size() >= 2) Check(SymbolCoordinate{cell[0], cell[1]});
      }
    }
  }

  const LatestSlotsSpin& spin_;
  const SlotsPlayfieldFactory& playfields_;
};

}  // namespace

games::ReelSpinEvents WithoutMalformedEvents(const games::ReelSpinEvents& events, const LatestSlotsSpin& spin,
                                             const SlotsPlayfieldFactory& playfields) {
  const Checker checker(spin, playfields);
  std::vector<games::SpinEvent> kept;
  for (const games::SpinEvent& event : events) {
    // Read outside the try block, so that the log line can name the type after a failure.
    const games::SpinEventType type = games::GetData(event).eventType;
    try {
      if (type != games::SpinEventType::TumblingReel) checker.Check(event);  // without a tumble, the symbols are wrong
      // Reached only when the check didn't throw, so the kept events stay in their order.
      kept.push_back(event);
    } catch (const std::exception& error) {
      QvLog::LogError("Skipping a malformed {} event: {}", EnumName(type), MessageOf(error));
    }
  }
  return games::ReelSpinEvents(std::move(kept));
}

void ValidateSpin(const LatestSlotsSpin& spin, const SlotsPlayfieldFactory& playfields) {
  const Checker checker(spin, playfields);
  // Events that came through the filter are checked again, now against the restored landing
  // playfield; tumbles are checked here for the first time.
  for (const games::SpinEvent& event : spin.reelSpinEvents) checker.Check(event);
  checker.Check(spin.stickySymbolState.values);
  checker.Check(spin.freeSpinStates);
}

}  // namespace velkor::slots
