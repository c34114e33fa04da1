#pragma once

#include "meta/forward.h"

namespace velkor::meta {

/// Playing a challenge: the binding modules "sagaquestwidget" and "nodeleaderboard", and the dialogs' flow.
void AddSagaChallenges(FeatureRegistry& features);
/// "BuildFailedDialog", for the binding module "sagamap".
void AddSagaFailedDialogAction(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::meta
