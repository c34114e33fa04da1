#pragma once

#include "meta/forward.h"

namespace velkor::meta {

/// "ClaimCurrency", "SetCurrentCurrency", "RootElementsEvent", "SetBackButtonState" and "GetUserProfile".
void AddOverlayActions(sequencer::EventSequencerActionMap& actions);
/// "SetProfilePic", and its older name "SetFacebookPic".
void AddProfileActions(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::meta
