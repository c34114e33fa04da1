/*
 * Declares the registration functions, one per group of actions, that the two functions in
 * actions.cpp call to fill a map. A new group needs a declaration here, a definition and a call in
 * one of those two, or its action names stay unregistered.
 */
#pragma once

#include "sequencer/forward.h"

namespace velkor::sequencer {

// Each file's part of `AddBasicActions` and `AddExtraActions`.
void AddAnimatorActions(EventSequencerActionMap& actions);
void AddColorActions(EventSequencerActionMap& actions);
void AddFadeActions(EventSequencerActionMap& actions);
void AddFlowActions(EventSequencerActionMap& actions);
void AddImageActions(EventSequencerActionMap& actions);
void AddLayerActions(EventSequencerActionMap& actions);
void AddMaterialActions(EventSequencerActionMap& actions);
void AddShakeActions(EventSequencerActionMap& actions);
void AddSkinActions(EventSequencerActionMap& actions);
void AddTextActions(EventSequencerActionMap& actions);
void AddTransformActions(EventSequencerActionMap& actions);
void AddViewActions(EventSequencerActionMap& actions);
void AddWaitActions(EventSequencerActionMap& actions);

}  // namespace velkor::sequencer
