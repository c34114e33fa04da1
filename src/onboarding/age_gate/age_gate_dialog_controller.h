#pragma once

#include "base/async/subscription.h"
#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "onboarding/forward.h"
#include "sequencer/params/action_params.h"

namespace velkor::onboarding {

/// The age picker of the open dialog. Closes the dialog with the chosen age as its result.
class AgeGateDialogController {
 public:
  using Dependencies = Uses<ISource<sequencer::EventAction>, ui::IDialogQueueManager, analytics::IEventTracker>;

  INJECT(AgeGateDialogController(Dependencies services)) : services_(services) {}

  /// The targets are an object with the OK button in it, the `ScrollViewSnapVertical`, its content, and the model of an
  /// entry. The picker already holds one item, which stands for no answer.
  Task<> CoInitAgeGate(sequencer::TargetsParams params);

 private:
  void ReadAges();
  void Submit(int selectedIndex);

  Dependencies services_;
  int startAge_ = 13, endAge_ = 120;
  Subscription okPressed_, selectionChanged_;
};

}  // namespace velkor::onboarding
