#pragma once

#include "base/async/subscription.h"
#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "games/forward.h"

namespace velkor::slots {

/// Shows what a new level brings between two spins, or at once while the slot waits for the player. After a player who
/// has left before that, or been called to a bonus game, the next slot does.
class SlotLevelUps {
 public:
  INJECT(SlotLevelUps(const BasicSlotsModel& model, meta::ILevelUpController& levelUps,
                      ui::IDialogQueueManager& dialogs, EventManager& events))
      : model_(model), levelUps_(levelUps), dialogs_(dialogs), events_(events) {}

  void Init();
  bool HasPending() const;
  /// Ends when the dialogs have been closed.
  Task<> CoShowPending();
  void CleanUp() { subscription_.End(); }

 private:
  const BasicSlotsModel& model_;
  meta::ILevelUpController& levelUps_;
  ui::IDialogQueueManager& dialogs_;
  EventManager& events_;
  Subscription subscription_;
};

}  // namespace velkor::slots
