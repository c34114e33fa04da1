/*
 * Turns a spin reply into the spin that the slot reads. The final playfield comes straight from
 * the reply's reels; the landing one is worked out backwards from the symbols that overlays cover.
 * Malformed events are dropped before that step, wins are taken from the final playfield, and the
 * remaining fields are moved over. The finished spin is validated last, so a caller gets either a
 * checked spin or an exception.
 */
#include "games/slots/model/replies/latest_spin_converter.h"

#include "base/exceptions.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/replies/slots_replies.h"
#include "games/slots/model/replies/spin_validation.h"
#include "games/slots/model/replies/winning_combinations.h"

#include <algorithm>

namespace velkor::slots {
namespace {

/// The reply's reels are the final ones. This puts back what the first symbol-changing event and the sticky symbols
/// cover. The reply's paddings must have been checked against its reels.
ReelsBySymbolIndex GetLandingReels(const BasicSlotsSpin& reply) {
  ReelsBySymbolIndex reels = reply.reelsBySymbolIndex;
  const auto restore = [&](const games::SymbolOverlay& overlay) {
    if (!overlay.orig) return;
    const auto [reel, row] = overlay.pos;
    // Rows count from below the padding: with a padding of 2, row 0 is index 2 and row -1 is index
    // 1. A reel out of range yields -1, so the next test stops before it indexes the reels.
    const int index = reel >= 0 && reel < std::ssize(reels) ? row + reply.paddingLengths[reel] : -1;
    if (index < 0 || index >= std::ssize(reels[reel])) {
      throw ServerResponseParseException(overlay.pos.ToString() + " lies outside the reels.");
    }
    reels[reel][index] = *overlay.orig;
  };
  for (const games::SymbolOverlaySpinEventData* event : reply.reelSpinEvents.GetAllSymbolOverlay()) {
    std::ranges::for_each(event->symbolOverlays, restore);
    // Later overlays cover symbols that this event has already changed, so their originals never
    // landed.
    if (event->ContainsOrig()) break;
  }
  for (const std::vector<StickySymbolState>& group : reply.stickySymbolState.values) {
    for (const StickySymbolState& sticky : group) {
      // A sticky symbol that is to transform for the next spin keeps its final symbol here.
      if (!sticky.nextSpinTransformTo) restore(sticky);
    }
  }
  return reels;
}

}  // namespace

LatestSlotsSpin LatestSpinConverter::GetLatestSlotsSpin(BasicSlotsSpin reply) const {
  const auto getPlayfield = [&](const ReelsBySymbolIndex& reels) {
    return playfields_.GetPlayfield(reels, reply.symbolsMapping, reply.paddingLengths);
  };
  LatestSlotsSpin spin;
  spin.symbolMapping = reply.symbolsMapping;
  if (!reply.reelsBySymbolIndex.empty()) {
    // The event check needs both playfields, so the landing one starts as a copy of the final one.
    // Building it also has to come before GetLandingReels, which indexes the paddings unchecked.
    spin.landingPlayfield = spin.finalPlayfield = getPlayfield(reply.reelsBySymbolIndex);
    // Comes before the landing reels are restored, because an overlay outside the reels would
    // throw there and cost the whole reply instead of one event.
    reply.reelSpinEvents = WithoutMalformedEvents(reply.reelSpinEvents, spin, playfields_);
    spin.landingPlayfield = getPlayfield(GetLandingReels(reply));
  }
  static_cast<SlotsWin&>(spin) = GetSlotsWin(reply, rule_, spin.finalPlayfield, config_.Get(), symbols_);
  for (const WaysWin& win : reply.tumbleWins) spin.tumbleWinAmount += win.win;
  if (const std::optional<TumbleStateInfo>& tumble = reply.tumblingReelState) {
    spin.tumbleState = {true, tumble->cumulativeTumble, tumble->tumbleMultiplier, tumble->amountWonInTumblesSoFar,
                        getPlayfield(tumble->reels)};
  }
  // A list wins even when it is empty; a single state becomes a list of one.
  if (reply.freeSpinStates) {
    spin.freeSpinStates = *std::move(reply.freeSpinStates);
  } else if (reply.freeSpinState) {
    spin.freeSpinStates = {*std::move(reply.freeSpinState)};
  }
  for (const ReelConfig& reel : config_.Get().reels) spin.reelLengths.push_back(reel.rows);

  // The moves start only here, since the wins and each getPlayfield call above still read the
  // reply.
  spin.paddingLengths = std::move(reply.paddingLengths);
  spin.scatterPayWins = std::move(reply.scatterPayWins);
  spin.reelSpinEvents = std::move(reply.reelSpinEvents);
  spin.freeSpinAccumulatorSymbols = reply.freeSpinAccumulatorSymbols;
  spin.stickySymbolState = std::move(reply.stickySymbolState);
  spin.velkorCounterStates = std::move(reply.velkorCounterStates);
  spin.velkorCounterStatesByBet = std::move(reply.velkorCounterStatesByBet);
  spin.bonusGame = std::move(reply.bonusGame);
  spin.common = std::move(reply.common);
  spin.progressivePools = std::move(reply.progressivePools);
  spin.questData = std::move(reply.questsV2);
  ValidateSpin(spin, playfields_);
  return spin;
}

LatestSlotsSpin LatestSpinConverter::ConvertToLatestSpin(const BasicSlotsState& state) const {
  BasicSlotsSpin reply;
  // Copies just the shared part, so the win lists and events stay empty, and only sticky symbols
  // can make the landing playfield differ from the final one.
  static_cast<BasicSlotsResponse&>(reply) = static_cast<const BasicSlotsResponse&>(state);
  // Features read these from the state itself.
  reply.common.reset();
  reply.progressivePools = reply.questsV2 = Json();
  return GetLatestSlotsSpin(std::move(reply));
}

}  // namespace velkor::slots
