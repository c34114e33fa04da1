/*
 * Fills an action map by passing it to one group after another. Registration is split in two, so
 * that a caller can add texts, images and skins separately from the rest.
 */
#include "sequencer/actions/actions.h"

#include "sequencer/actions/action_groups.h"

namespace velkor::sequencer {

void AddBasicActions(EventSequencerActionMap& actions) {
  AddAnimatorActions(actions);
  AddColorActions(actions);
  AddFadeActions(actions);
  AddFlowActions(actions);
  AddLayerActions(actions);
  AddMaterialActions(actions);
  AddShakeActions(actions);
  AddTransformActions(actions);
  AddViewActions(actions);
  AddWaitActions(actions);
}

void AddExtraActions(EventSequencerActionMap& actions) {
  AddImageActions(actions);
  AddSkinActions(actions);
  AddTextActions(actions);
}

}  // namespace velkor::sequencer
