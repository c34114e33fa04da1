#pragma once

namespace velkor {
class FeatureRegistry;
}
namespace velkor::sequencer {
class EventSequencerActionMap;
}

namespace velkor::meta {

/// Playing a challenge: the binding modules "sagaquestwidget" and "nodeleaderboard", and the dialogs' flow.
void AddSagaChallenges(FeatureRegistry& features);
/// "BuildFailedDialog", for the binding module "sagamap".
void AddSagaFailedDialogAction(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::meta
