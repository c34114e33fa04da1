/*
 * Plays pending level-ups either at once, when one is unlocked while the slot waits for input, or
 * when the caller awaits CoShowPending.
 */
#include "games/slots/machine/slot_level_ups.h"

#include "framework/event_manager.h"
#include "games/slots/model/basic_slots_model.h"
#include "meta/level_up/i_level_up_controller.h"
#include "ui/dialogs/i_dialog_queue_manager.h"

namespace velkor::slots {

void SlotLevelUps::Init() {
  subscription_ = events_.pendingLevelUnlock.AddListener([this](int) {
    if (model_.CurrentSpinState() == SpinState::WaitingForInput) levelUps_.DoPendingLevelUp();
  });
}

bool SlotLevelUps::HasPending() const { return levelUps_.HasPendingLevelUp(); }

Task<> SlotLevelUps::CoShowPending() {
  const TaskHandle levelUp = levelUps_.DoPendingLevelUp();
  // An empty handle means that no level-up was started, so the dialog queue is left alone.
  if (!levelUp) co_return;
  co_await levelUp;
  co_await dialogs_.DrainSuppressionQueue();
}

}  // namespace velkor::slots
