#pragma once

#include "framework/context_binding_module.h"
#include "games/forward.h"

namespace velkor::jackpots {

/// Lets an element show the recent winners of a progressive game: through the parameters "ProgressivesHelpDialog", and
/// through the actions below.
class ProgressiveEducationBindingModule final : public ContextBindingModule {
  void OnBind() override;
  void OnPostBind() override;
};

/// "DisplayProgressiveRecentWinnersAmount" and "…Photo" fill the views in "Args" for the progressive game "Id".
/// "StartDisplayWinners" plays "SetupWinnerData" for one winner after the other; "SetWinnerPhoto" shows a social id.
void AddRecentWinnersActions(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::jackpots
