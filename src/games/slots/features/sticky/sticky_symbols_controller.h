#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "engine/templates/templates.h"
#include "games/forward.h"
#include "games/slots/model/cells.h"

namespace velkor::slots {

class StickySubSymbolsModel;

/// Keeps one sub-symbol for each sticky symbol. They are created hidden; "CreateStickySymbol" shows them.
class StickySymbolsController {
 public:
  using Dependencies =
      Uses<BasicSlotsSignals, LatestSpinSource, ReelsView, SlotsSymbolFactory, SlotSymbolLookup, SymbolMapper>;

  INJECT(StickySymbolsController(Dependencies services, const StickySubSymbolsModel& model,
                                 SubSymbolController& subSymbols))
      : services_(services), model_(model), subSymbols_(subSymbols) {}

  /// After the reels are built: creates those of the state that the slot opened with, and follows each result.
  void Init();
  /// For the chosen bet.
  void Update();

 private:
  void OnSpinReady();
  /// Removes those that the server dropped while they still had spins.
  void ClearDropped();
  /// Null, and logged, when the cell's symbol has none.
  Shared<Template> GetPrefab(SymbolCoordinate cell) const;

  Dependencies services_;
  const StickySubSymbolsModel& model_;
  SubSymbolController& subSymbols_;
  Subscription resultReady_;
};

}  // namespace velkor::slots
