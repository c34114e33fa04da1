/*
 * Resolves a symbol id to the one to show by walking the configured symbol map and taking the
 * first entry that applies. InitMode and UpdateModes store the two modes that entries are tested
 * against, so a change of spin mode has no effect until one of them runs. The bet and the counters
 * are read anew at each lookup.
 */
#include "games/slots/reels/symbols/symbol_mapper.h"

#include "base/containers/collections.h"
#include "games/core/i_bet_model.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/latest_slots_spin_result_cache.h"
#include "games/slots/reels/symbols/slot_symbol_view.h"

namespace velkor::slots {

void SymbolMapper::InitMode() { SetModes(std::string(FreeSpinsModel::GetInitSpinMode())); }

void SymbolMapper::UpdateModes() { SetModes(freeSpins_.GetSpinModeId()); }

void SymbolMapper::SetModes(std::string mode) {
  lastMode_ = std::move(mode);
  fallbackMode_ = freeSpins_.CurrentState().NextSpinIsFree() ? "FreeSpin" : FreeSpinsModel::GetDefaultSpinMode();
}

// The mode and the bet tier must match, but absent data never rules an entry out: without counter
// states, without a condition, or for a counter that the results don't list, the test passes.
bool SymbolMapper::Applies(const ModeMap& entry) const {
  if (entry.mode != lastMode_ && entry.mode != fallbackMode_) return false;
  if (entry.qualifyingBetTiers && !Contains(*entry.qualifyingBetTiers, bets_.CurrentBetIndex())) return false;
  const std::optional<VelkorCounterStates>& counters = results_.LastVelkorCounterStates();
  if (!counters || !entry.condition) return true;
  return std::ranges::all_of(entry.condition->counterStates, [&](const SymbolMapCounterState& state) {
    const Decimal* value = counters->Find(state.counterId);
    return !value || Contains(state.values, *value);
  });
}

// Order in the configuration decides. If no entry of a matching group applies, the search goes on
// to later groups, and a result isn't mapped again.
std::string SymbolMapper::GetMappedSymbol(const std::string& symbolId) const {
  for (const SymbolMapping& mapping : config_.Get().symbolMap) {
    if (!Contains(mapping.idGroup, symbolId)) continue;
    for (const ModeMap& entry : mapping.modes) {
      if (Applies(entry)) return entry.map;
    }
  }
  return symbolId;
}

bool SymbolMapper::IsMappedSymbol(const SlotSymbolView& view, const std::string& symbolId) const {
  return view.CurrentSymbolId() != GetMappedSymbol(symbolId);
}

bool SymbolMapper::SetMappedSymbol(SlotSymbolView& view, const std::string& symbolId, bool copyTransform) const {
  const std::string name = GetMappedSymbol(symbolId);
  if (view.CurrentSymbolId() == name) return false;
  view.SetSymbol(name, symbolId, copyTransform);
  return true;
}

}  // namespace velkor::slots
