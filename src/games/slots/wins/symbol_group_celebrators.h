/*
 * Declares a base class that fixes the order in which a group of winning symbols is celebrated,
 * and two final subclasses that differ only in where the amount settings come from and how one
 * symbol is highlighted. The base calls down into GetWinAmount and Highlight, while the subclasses
 * reach the shared controllers through its protected references. CoInit has to finish before an
 * amount label can appear.
 */
#pragma once

#include "base/ref_counted.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "framework/source.h"
#include "games/forward.h"
#include "games/slots/model/config/win_config.h"
#include "games/slots/wins/i_winning_combination_celebrator.h"

#include <optional>

namespace velkor::slots {

/// Shows a combination without a line: its symbols are highlighted, and the last one is labelled with the amount.
class SymbolGroupCelebrator : public IWinningCombinationCelebrator {
 public:
  ~SymbolGroupCelebrator() override;

  // Until this has loaded the template, combinations are still highlighted and their events
  // raised, but without an amount.
  Task<> CoInit() override;
  Task<> CoCelebrateInitialWinningCombinations(WinningCombinations combinations) override;
  void CelebrateWinningCombination(const WinningCombination& combination, WinningCombinationCycle cycle) override;
  void ClearAll(bool clearInstant) override;

 protected:
  SymbolGroupCelebrator(const Source<BasicSlotsConfig>& config, SymbolWinController& symbolWins,
                        PaylinesEventsController& events, SlotSymbolLookup& symbols, WinViews& views);

  // Read in CoInit for the template and again for each label for its offset. A different offset
  // therefore applies to the next label, while a different template is not loaded after CoInit.
  virtual std::optional<WinAmountConfig> GetWinAmount() const = 0;
  // Called once for each winning symbol, after all start events and before the label and the end
  // events.
  virtual void Highlight(const Symbol& symbol, WinningCombinationCycle cycle) = 0;

  // Held by reference, like the other collaborators, so they must outlive the celebrator.
  const Source<BasicSlotsConfig>& config_;
  SymbolWinController& symbolWins_;
  PaylinesEventsController& events_;

 private:
  void ShowAmount(const WinningCombination& combination);
  void RemoveAmount();

  SlotSymbolLookup& symbols_;
  WinViews& views_;
  // Empty until CoInit has loaded it, and for good when no amount is configured; ShowAmount checks
  // for that.
  Shared<Template> amountPrefab_;
  // The label of the combination shown last. ShowAmount destroys it before making another.
  Ref<GameObject> amount_;
};

/// For ways and adjacent wins.
class WaysWinningCombinationCelebrator final : public SymbolGroupCelebrator {
 public:
  INJECT(WaysWinningCombinationCelebrator(const Source<BasicSlotsConfig>& config, SymbolWinController& symbolWins,
                                          PaylinesEventsController& events, SlotSymbolLookup& symbols, WinViews& views))
      : SymbolGroupCelebrator(config, symbolWins, events, symbols, views) {}

 private:
  std::optional<WinAmountConfig> GetWinAmount() const override;
  void Highlight(const Symbol& symbol, WinningCombinationCycle cycle) override;
};

// For scatter wins, whose amount settings sit in an optional section of the slot's configuration.
class ScatterWinningCombinationCelebrator final : public SymbolGroupCelebrator {
 public:
  INJECT(ScatterWinningCombinationCelebrator(const Source<BasicSlotsConfig>& config, SymbolWinController& symbolWins,
                                             PaylinesEventsController& events, SlotSymbolLookup& symbols,
                                             WinViews& views))
      : SymbolGroupCelebrator(config, symbolWins, events, symbols, views) {}

 private:
  std::optional<WinAmountConfig> GetWinAmount() const override;
  /// A scatter may have both a box and an effect.
  void Highlight(const Symbol& symbol, WinningCombinationCycle cycle) override;
};

}  // namespace velkor::slots
