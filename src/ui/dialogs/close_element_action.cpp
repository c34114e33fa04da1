/*
 * Closes the element that a sequence belongs to, either as the queue's current dialog or by
 * destroying the root object. IsInstant() tells whether there is an outro to wait for: if not,
 * ExecuteInstant() does the whole job, otherwise CoExecute() plays the outro before it. An
 * interruption fast-forwards the outro and still closes the element.
 */
#include "ui/dialogs/close_element_action.h"

#include "framework/context_view.h"
#include "framework/source.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/routing/event_action.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/elements/element_event_executor.h"

namespace velkor::ui {
namespace {

/// A dialog closes through its queue, which plays its outro. Any other element plays its own, and is destroyed.
class CloseCurrentElementAction final : public sequencer::SequenceAction {
 public:
  INJECT(CloseCurrentElementAction(ContextView& root, IDialogQueueManager& dialogs,
                                   const ISource<sequencer::EventAction>& action, sequencer::IEventExecutor& events))
      : root_(root), dialogs_(dialogs), action_(action), events_(events) {}

  bool IsInstant() const override {
    // An outro that is already running is not to be played a second time.
    const bool isInOutro = events_.WaitForFinish(ContextEventEnums::Outro).IsRunning();
    return IsDialog() || isInOutro || !events_.HasEvent(ContextEventEnums::Outro);
  }
  void ExecuteInstant() override {
    if (IsDialog()) {
      dialogs_.CloseCurrentDialog(false);
    } else {
      root_.Object().Destroy();
    }
  }
  Task<> CoExecute() override {
    co_await events_.DoEvent(ContextEventEnums::Outro);
    ExecuteInstant();
  }

  bool CanFastForwardInstant() const override { return true; }
  Task<> CoInterrupt(TaskHandle) override {
    // Comes first, since ExecuteInstant() may destroy the root object.
    events_.FastForwardEvent(ContextEventEnums::Outro);
    ExecuteInstant();
    co_return;
  }

 private:
  // Asked anew on each call, as the current dialog may have changed while the outro played.
  bool IsDialog() const { return dialogs_.CurrentDialog() && dialogs_.IsCurrentDialog(action_.Get()); }

  ContextView& root_;
  IDialogQueueManager& dialogs_;
  const ISource<sequencer::EventAction>& action_;
  sequencer::IEventExecutor& events_;
};

}  // namespace

void AddCloseElementAction(sequencer::EventSequencerActionMap& actions) {
  actions.Add<CloseCurrentElementAction>("CloseCurrentElement");
}

}  // namespace velkor::ui
