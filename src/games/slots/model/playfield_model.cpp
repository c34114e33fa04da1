/*
 * Answers which symbol lies in a cell and lets another playfield stand in for the latest spin's.
 * Lookups go through two getters that prefer the switched-in playfield. The switcher gives a valid
 * playfield to both the model and the reels, so that the two agree.
 */
#include "games/slots/model/playfield_model.h"

#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/view_interfaces.h"

namespace velkor::slots {
namespace {

std::string GetName(const SlotsPlayfield& playfield, SymbolCoordinate cell) {
  return playfield.IsValid() ? playfield.GetVisibleSymbol(cell) : std::string();
}

}  // namespace

bool PlayfieldModel::HasSymbol(SymbolCoordinate cell) const {
  // An invalid playfield passes, since its names come back empty instead of being looked up. Both
  // playfields must agree, as either may be asked for the name next.
  const auto has = [&](const SlotsPlayfield& playfield) { return !playfield.IsValid() || playfield.Contains(cell); };
  return has(GetFinalPlayfield()) && has(GetLandingPlayfield());
}

const SlotsPlayfield& PlayfieldModel::GetFinalPlayfield() const {
  return current_.IsValid() ? current_ : latestSpin_.Get().finalPlayfield;
}

const SlotsPlayfield& PlayfieldModel::GetLandingPlayfield() const {
  return current_.IsValid() ? current_ : latestSpin_.Get().landingPlayfield;
}

std::string PlayfieldModel::GetFinalVisibleSymbolName(SymbolCoordinate cell) const {
  return GetName(GetFinalPlayfield(), cell);
}

std::string PlayfieldModel::GetLandingVisibleSymbolName(SymbolCoordinate cell) const {
  return GetName(GetLandingPlayfield(), cell);
}

void PlayfieldSwitcher::SwitchToTumbleRecovery() { SwitchTo(latestSpin_.Get().tumbleState.recoveryPlayfield); }

void PlayfieldSwitcher::SwitchToFreeSpinInitial() { SwitchTo(freeSpins_.CurrentState().initialReels); }

void PlayfieldSwitcher::SwitchTo(const SlotsPlayfield& playfield) {
  // Without this, an invalid playfield would send the model back to the latest spin while the
  // reels are set to nothing usable.
  if (!playfield.IsValid()) return;
  playfields_.SetPlayfield(playfield);
  reels_->SetReels(playfield);
}

}  // namespace velkor::slots
