/*
 * Registers the win presentation in a slot's context, with paylines as the starting choice. The
 * rule module then replaces the parts that depend on how the machine pays, so it has to run after
 * the bindings it overrides. Scatter bindings are the same in both cases.
 */
#include "games/slots/wins/wins_bindings.h"

#include "games/slots/model/win_rule.h"
#include "games/slots/wins/fill_payline_controller.h"
#include "games/slots/wins/paylines/paylines_view.h"
#include "games/slots/wins/paylines/paylines_winning_combination_celebrator.h"
#include "games/slots/wins/paylines_events_controller.h"
#include "games/slots/wins/symbol_group_celebrators.h"
#include "games/slots/wins/symbol_win_controller.h"
#include "games/slots/wins/win_celebration_events.h"
#include "games/slots/wins/win_celebrator.h"
#include "games/slots/wins/win_display.h"
#include "games/slots/wins/win_views.h"
#include "games/slots/wins/winning_combinations_controller.h"

namespace velkor::slots {

void WinsBindings::OnBind() {
  Bind<WinCelebrator>().ToSelf();
  Bind<WinCelebrationEvents>().ToSelf();
  Bind<FillPaylineController>().ToSelf();
  Bind<WinningCombinationsController>().ToSelf();
  Bind<WinningCombinationsCelebrationController>().ToSelf();
  Bind<SymbolWinController>().ToSelf();
  Bind<PaylinesEventsController>().ToSelf();
  Bind<WinViews>().ToSelf();

  Bind<PaylinesView>().ToSelf();
  // This display and the celebrator below form a pair; a module that replaces one should replace
  // the other too.
  Bind<IWinDisplay>().To<PaylinesWinDisplay>();
  Bind<IWinningCombinationCelebrator>().To<PaylinesWinningCombinationCelebrator>();
  // Bound under their own types, so they can stand beside the regular display and celebrator, and
  // the rebinding doesn't touch them.
  Bind<ScatterWinDisplay>().ToSelf();
  Bind<ScatterWinningCombinationCelebrator>().ToSelf();
}

void WinRuleBindingModule::OnBind() {
  Rebind<WinRule>().To(std::make_unique<WinRule>(rule_));
  // Ways and adjacent wins share this pair; only the bound `WinRule` tells them apart.
  Rebind<IWinDisplay>().To<WinDisplay>();
  Rebind<IWinningCombinationCelebrator>().To<WaysWinningCombinationCelebrator>();
}

}  // namespace velkor::slots
