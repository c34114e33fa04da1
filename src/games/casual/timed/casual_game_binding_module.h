#pragma once

#include "framework/context_binding_module.h"
#include "games/forward.h"

namespace velkor::casual {

/// Binds after the picker, and before the module of a game, which adds its `IGameSpecificCasualGameController` and
/// `IGameSpecificCasualGameView`.
class CasualGameBindingModule final : public ContextBindingModule {
  void OnBind() override;
  void OnPostBind() override;
};

/// "InitGrid", "InitInstructionsPlaque" and "InitEasterEggs".
void AddCasualGameActions(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::casual
