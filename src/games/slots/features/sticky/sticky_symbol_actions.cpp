/*
 * Lets event sequences show, hide and rebuild the sub-symbols that lie over sticky cells. Each
 * action gets its targets from the sequence and asks SubSymbolController for the cell of each one,
 * which also rejects objects that are no sub-symbols. Rebuilding then looks up a prefab by symbol
 * name and hands it to the controller together with the symbol in that cell. The actions create no
 * sub-symbols for new cells, so those must exist before a sequence targets them.
 */
#include "games/slots/features/sticky/sticky_symbol_actions.h"

#include "framework/source.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/reels/slot_symbol_lookup.h"
#include "games/slots/reels/sub_symbol_controller.h"
#include "games/slots/reels/symbols/slots_symbol_factory.h"
#include "sequencer/playback/action_map.h"

namespace velkor::slots {

namespace {

using sequencer::TargetGameObject;
using sequencer::TargetsParams;

struct SetSymbolParams : TargetsParams {
  std::string symbol;
};
void Describe(Fields& f, SetSymbolParams& p) {
  // The cast selects the overload for the base's fields; without it this function would call
  // itself without end.
  Describe(f, static_cast<TargetsParams&>(p));
  f("Symbol", p.symbol);
}

void CreateStickySymbol(const TargetsParams& p, SubSymbolController& subSymbols, SlotSymbolLookup& symbols) {
  for (const TargetGameObject& target : p.targets) {
    GameObject& overlay = target.Get();
    // The cell is looked up before anything changes, so a wrong target throws while still
    // untouched. Targets earlier in the list stay shown.
    const SymbolCoordinate cell = subSymbols.GetSubSymbolCoordinate(overlay);
    overlay.SetActive(true);
    overlay.Require<SlotSubSymbolView>().Track(symbols.GetSymbol(cell).Object());
  }
}

// Only hides the object; SubSymbolController is not told to clear it.
void RemoveStickySymbol(const TargetsParams& p, SubSymbolController& subSymbols) {
  for (const TargetGameObject& target : p.targets) {
    subSymbols.GetSubSymbolCoordinate(target.Get());  // throws for anything but a sub-symbol
    target.Get().SetActive(false);
  }
}

using RebuildServices = Uses<LatestSpinSource, SlotsSymbolFactory, SlotSymbolLookup, SubSymbolController>;

/// Without a name, each target takes the final symbol of its cell.
void Rebuild(const TargetsParams& p, const std::optional<std::string>& symbolName, RebuildServices services) {
  auto& subSymbols = services.Get<SubSymbolController>();
  for (const TargetGameObject& target : p.targets) {
    const SymbolCoordinate cell = subSymbols.GetSubSymbolCoordinate(target.Get());
    const std::string& name =
        symbolName ? *symbolName : services.Get<LatestSpinSource>().Get().finalPlayfield.GetVisibleSymbol(cell);
    // Without a prefab the sub-symbol keeps its present look.
    if (const Shared<Template> prefab = services.Get<SlotsSymbolFactory>().GetPrefab(name)) {
      subSymbols.UpdateSubSymbol(cell, services.Get<SlotSymbolLookup>().GetSymbol(cell), *prefab);
    }
  }
}

}  // namespace

// "UpdateStickySymbol" and "SetSymbol" share Rebuild and differ only in whether a name is passed.
void AddStickySymbolActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("CreateStickySymbol", &CreateStickySymbol);
  actions.AddInstant("RemoveStickySymbol", &RemoveStickySymbol);
  actions.AddInstant("UpdateStickySymbol",
                     [](const TargetsParams& p, RebuildServices services) { Rebuild(p, {}, services); });
  actions.AddInstant("SetSymbol",
                     [](const SetSymbolParams& p, RebuildServices services) { Rebuild(p, p.symbol, services); });
}

}  // namespace velkor::slots
