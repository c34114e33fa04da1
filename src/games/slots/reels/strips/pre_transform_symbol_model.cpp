/*
 * Gathers symbol substitutions from spin replies into one map by name, which is then asked for one
 * symbol at a time.
 */
#include "games/slots/reels/strips/pre_transform_symbol_model.h"

#include "base/log/static_logger.h"
#include "games/core/spins/spin_event_data.h"
#include "games/slots/model/latest_slots_spin.h"

namespace velkor::slots {

void PreTransformSymbolModel::UpdateReelStripTransform(const LatestSlotsSpin& spin) {
  const std::vector<std::string>& names = spin.symbolMapping;
  for (const auto* event : spin.reelSpinEvents.GetAll<games::TransfromSymbolEventData>()) {
    for (const games::SymbolEvent& symbol : event->transformSymbolEvents) {
      for (const auto [from, to] : symbol.transformSymbolSubstitutions) {
        // Substitutions are pairs of indices into the reply's names. With 10 names, a pair of 3
        // and 12 is logged and skipped, and the rest still apply.
        if (std::min(from, to) < 0 || std::max(from, to) >= std::ssize(names)) {
          QvLog::LogError("Skipping the substitution of symbol {} by {}: the reply maps {}.", from, to, names.size());
          continue;
        }
        // A later substitution of the same symbol replaces the earlier one.
        reelStripTransforms_[names[from]] = names[to];
      }
    }
  }
}

std::string PreTransformSymbolModel::GetPreTransformSymbol(const std::string& currentSymbol) const {
  // Looks up one step only: with A to B and B to C, A gives B.
  const auto found = reelStripTransforms_.find(currentSymbol);
  return found == reelStripTransforms_.end() ? currentSymbol : found->second;
}

}  // namespace velkor::slots
