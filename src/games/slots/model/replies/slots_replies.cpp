/*
 * Binds the JSON keys of the slot replies to their fields. Each Describe overload chains calls on
 * Fields, one for a key and its member. Two helpers hold what replies share, one for all three
 * kinds and one for spins and tumbles, and the public overloads add the keys that differ. Because
 * a state fills the same base members as a spin under other keys, the converter can treat it as a
 * spin.
 */
#include "games/slots/model/replies/slots_replies.h"

#include "base/exceptions.h"
#include "base/reflect/fields.h"

#include <fmt/core.h>

namespace velkor::slots {

// The code starts at 0 and success is 1, so a reply object that was never given a code throws as
// well.
void BasicSlotsResponse::CheckResultCode() const {
  if (resultCode != kSuccess) throw ServerResponseParseException(fmt::format("The result code is {}.", resultCode));
}

void Describe(Fields& f, FreeSpinStateInfo& s) {
  f("FreeSpinID", s.freeSpinId)("OriginalTotalFreeSpins", s.originalTotalFreeSpins);
  f("NumRemainingFreeSpins", s.numRemainingFreeSpins)("AmountWonInBatchSoFar", s.amountWonInBatchSoFar);
  f("AmountWonInBatchSoFarWithSubGames", s.amountWonInBatchSoFarWithSubGames)("RequiredWagers", s.requiredWagers);
  f("FrozenReels", s.frozenReels)("InitialReels", s.initialReels);
}
void Describe(Fields& f, TumbleStateInfo& s) {
  f("CumulativeTumble", s.cumulativeTumble)("TumbleMultiplier", s.tumbleMultiplier)("Reels", s.reels);
  f("AmountWonInTumblesSoFar", s.amountWonInTumblesSoFar);
}
void Describe(Fields& f, StickySymbolState& s) {
  // The cast picks the overlay's own overload; without it the call would choose this function
  // again and never end. The overlay's keys sit beside the sticky ones in the same object.
  Describe(f, static_cast<games::SymbolOverlay&>(s));
  f("RemainingSpins", s.remainingSpins)("TotalSpins", s.totalSpins)("NextSpinTransformTo", s.nextSpinTransformTo);
}
void Describe(Fields& f, StickySymbolStateInfo& s) { f("Values", s.values)("BetMultiplier", s.betMultiplier); }
void Describe(Fields& f, WaysWin& w) { f("Win", w.win)("SymbolGroups", w.symbolGroups); }
void Describe(Fields& f, ScatterPayInfo& s) { f("Chips", s.chips)("Pos", s.pos); }

namespace {

/// Without the reels, whose keys differ between the replies.
void DescribeResponse(Fields& f, BasicSlotsResponse& r) {
  f("Common", r.common)("ResultCode", r.resultCode)("FreeSpinAccumulatorSymbols", r.freeSpinAccumulatorSymbols);
  f("FreeSpinState", r.freeSpinState)("FreeSpinStates", r.freeSpinStates)("TumblingReelState", r.tumblingReelState);
  f("StickySymbolState", r.stickySymbolState)("VelkorCounterStates", r.velkorCounterStates);
  f("VelkorCounterStatesByBet", r.velkorCounterStatesByBet);
  f("BonusGame", r.bonusGame)("BonusId", r.bonusId)("ProgressivePools", r.progressivePools)("QuestsV2", r.questsV2);
}

// Only the key of the events varies between a spin and a tumble, so it is passed in.
void DescribeResult(Fields& f, BasicSlotsSpin& r, std::string_view eventsKey) {
  DescribeResponse(f, r);
  f("Reels", r.reelsBySymbolIndex)("SymbolsMapping", r.symbolsMapping)("PaddingLengths", r.paddingLengths);
  f("Paylines", r.paylines)("PaylineMasks", r.paylineMasks)("PaylineWins", r.paylineWins);
  f("PaylineMultipliers", r.paylineMultipliers)("WaysWins", r.waysWins)("AdjacentWins", r.adjacentWins);
  f("TumbleWins", r.tumbleWins)("ScatterPayWins", r.scatterPayWins)(eventsKey, r.reelSpinEvents);
}

}  // namespace

void Describe(Fields& f, BasicSlotsSpin& r) { DescribeResult(f, r, "ReelSpinEvents"); }
// The tumble type adds no fields of its own; it exists to select this overload and with it the
// other key.
void Describe(Fields& f, BasicSlotsTumble& r) { DescribeResult(f, r, "ReelTumbleEvents"); }

void Describe(Fields& f, BasicSlotsState& r) {
  DescribeResponse(f, r);
  // These three keys fill the members that a spin reads from "Reels", "SymbolsMapping" and
  // "PaddingLengths". A key renamed here must still end in the same member, or the converter finds
  // no reels.
  f("LastSpinPaddedSymbols", r.reelsBySymbolIndex)("SymbolsAtIndexPosition", r.symbolsMapping);
  f("LastSpinPaddingLengths", r.paddingLengths)("CostToPlay", r.costToPlay);
  f("ValidBetMultipliers", r.validBetMultipliers)("ValidPaylineWagers", r.validPaylineWagers);
}

}  // namespace velkor::slots
