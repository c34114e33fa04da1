/*
 * Turns the tumbling events of the latest reply into the moves that the reels present. Falls are
 * taken over as they are, while refills get a start outside the cells that they fill, found from
 * the configured refill directions and the number of connected refills. Padding symbols beside a
 * refill get a move of their own, with their symbols read from the final playfield.
 */
#include "games/slots/model/tumbles/tumble_factory.h"

#include "base/exceptions.h"
#include "games/core/spins/spin_event_data.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/latest_slots_spin.h"

#include <fmt/core.h>

#include <algorithm>
#include <numeric>
#include <stdexcept>

namespace velkor::slots {
namespace {

// Rows count from 0 at the window's first row. With 3 rows, a pre-padding of 1, a post-padding of
// 0 and a padding of 1, the padding rows are -2, -1 and 3.
bool IsPadding(const BasicSlotsConfig& config, SymbolCoordinate cell) {
  if (cell.reelIndex < 0 || cell.reelIndex >= std::ssize(config.reels)) return false;
  const ReelConfig& reel = config.reels[cell.reelIndex];
  if (cell.symbolIndex < 0) return -cell.symbolIndex <= reel.symbolPrePadding + reel.symbolPadding;
  return cell.symbolIndex >= reel.rows && cell.symbolIndex < reel.rows + reel.symbolPostPadding + reel.symbolPadding;
}

}  // namespace

Tumble TumbleFactory::CreateTumble() const {
  const LatestSlotsSpin& spin = latestSpin_.Get();
  Tumble tumble;
  const games::TumbleEvent* step = nullptr;
  for (const auto* event : spin.reelSpinEvents.GetAll<games::TumblingReelSpinEventData>()) {
    if (event->IsSummary()) {
      tumble.tumbleSummary = event->tumbleEvent.tumbleSummary;
    } else {
      // A later step overwrites an earlier one, so the last step in the reply is presented.
      step = &event->tumbleEvent;
    }
  }
  if (!step) throw std::logic_error("Must have at least one non-TumbleSummary tumbling reel spin event data.");
  tumble.tumbleUpdate = CreateTumbleUpdate(*step);
  tumble.paddingUpdates = CreateSymbolPaddingUpdates(step->symbolRefills);
  tumble.preTumbleReels = playfields_.GetPlayfield(step->reels, spin.symbolMapping, spin.paddingLengths);
  return tumble;
}

TumbleUpdate TumbleFactory::CreateTumbleUpdate(const games::TumbleEvent& tumbleEvent) const {
  TumbleUpdate update;
  update.symbolRemovals = tumbleEvent.symbolRemovals;
  for (const auto [from, to] : tumbleEvent.symbolTumbles)
    update.symbolTumbleUpdates.push_back({from, to, std::nullopt});

  const std::vector<int> chainSizes = GetChainSizes(tumbleEvent.symbolRefills);
  for (size_t i = 0; i < chainSizes.size(); ++i) {
    const auto [cell, symbol] = tumbleEvent.symbolRefills[i];
    // Every refill of a chain moves by the chain's full length, which keeps their order and
    // spacing. Refills of rows 0, 1 and 2 from above have size 3 and start at rows -3, -2 and -1.
    const SymbolCoordinate start = cell + GetRefillDirection(cell) * chainSizes[i];
    update.symbolTumbleUpdates.push_back({start, cell, GetSymbolName(latestSpin_.Get().symbolMapping, symbol)});
    update.symbolTumbleRefills.push_back(start);
  }
  return update;
}

/// For each refill, how many refills it is connected with, itself included.
std::vector<int> TumbleFactory::GetChainSizes(const std::vector<games::SymbolRefill>& refills) const {
  std::vector<int> chains(refills.size());
  // Each refill starts as a chain of its own, named by its index.
  std::iota(chains.begin(), chains.end(), 0);
  for (size_t i = 0; i < refills.size(); ++i) {
    const SymbolCoordinate outer = refills[i].pos + GetRefillDirection(refills[i].pos);
    const auto linked = std::ranges::find(refills, outer, &games::SymbolRefill::pos);
    if (linked == refills.end()) continue;
    // Copies, because `replace` overwrites elements of `chains` while it still compares with these
    // values.
    const int from = chains[i], into = chains[linked - refills.begin()];
    // Renames the whole chain, so the order of the refills does not matter. Rows 2, 1, 0 filled
    // from above go from {0, 1, 2} to {1, 1, 2} and then {2, 2, 2}, which gives each a size of 3.
    std::ranges::replace(chains, from, into);
  }
  std::vector<int> sizes;
  for (const int chain : chains) sizes.push_back(static_cast<int>(std::ranges::count(chains, chain)));
  return sizes;
}

std::vector<SymbolTumbleUpdate> TumbleFactory::CreateSymbolPaddingUpdates(
    const std::vector<games::SymbolRefill>& refills) const {
  const SlotsPlayfield& playfield = latestSpin_.Get().finalPlayfield;
  std::vector<SymbolTumbleUpdate> updates;
  for (const games::SymbolRefill& refill : refills) {
    const SymbolCoordinate outer = refill.pos + GetRefillDirection(refill.pos);
    // Only a refill at the window's edge passes: from above, row 0 leads to row -1, but row 1
    // leads to row 0, which is no padding.
    if (!IsPadding(config_.Get(), outer) || !playfield.Contains(outer)) continue;
    updates.push_back({outer + GetRefillDirection(outer), outer, playfield.GetVisibleSymbol(outer)});
  }
  return updates;
}

SymbolVector TumbleFactory::GetRefillDirection(SymbolCoordinate cell) const {
  const auto& origins = config_.Get().symbolRefillOrigins;
  if (!origins) throw ConfigException("Cannot get refill direction if SymbolRefillOrigins config is null.");
  const auto origin = std::ranges::find(*origins, cell, &SymbolRefillOriginConfig::position);
  // The cell must be listed itself; no direction is derived from its neighbours.
  if (origin == origins->end())
    throw ConfigException(fmt::format("Cannot get refill direction for {}.", cell.ToString()));
  return origin->refillDirection;
}

}  // namespace velkor::slots
