/*
 * Holds the state of the dialog queue: the waiting entries, the entry whose turn it is, and the
 * claims and drains that decide what may open. An entry moves from queue_ to current_ when its
 * build starts, and dialog_ follows once it is built. Callers hold dialogs back through a
 * subscription, and the claim lasts until that ends; a drain suspends claims until dialogs and
 * alerts are finished.
 */
#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/forward.h"

#include <deque>
#include <functional>
#include <list>
#include <memory>
#include <string>
#include <vector>

namespace velkor::ui {

class DialogQueueManager final : public IDialogQueueManager {
 public:
  INJECT(DialogQueueManager(CoroutineRunner& runner, ViewportManager& viewport, ViewLockerManager& locker,
                            RaycastManager& raycasts, Lazy<ISlotsTutorialManager> tutorial, IAlertManager& alerts,
                            DialogSignals& signals, Named<Logger, "DIALOG"> log));

  TaskHandle AddDialog(std::unique_ptr<IQueuedDialog> dialog) override;

  IActiveDialog* CurrentDialog() const override { return dialog_.Get(); }
  bool IsCurrentDialog(const sequencer::EventAction& action) const override;
  // False during a build, when IsDialogDue is already true.
  bool IsDialogVisible() const override { return bool(dialog_); }
  bool IsDialogDue() const override { return bool(current_); }
  TaskHandle CloseCurrentDialog(bool closedByCloseButton,
                                const sequencer::EventActionCallbackParams* closeParameter = nullptr) override;
  TaskHandle AdvanceCurrentDialog() override;
  void ChangePageCurrentDialog(int pageIndex) override;
  // Also gives up a build that is under way, and then lets the next entry open.
  void DeactivateActiveDialog() override;
  bool OnAndroidBackButtonPressed() override;

  bool QueueIsEmpty() const override { return queue_.empty(); }
  bool QueueContainsDialog(const sequencer::EventAction& action, bool checkExtraParams) const override;
  void RemoveQueuedDialog(const sequencer::EventAction& action) override;
  void RemoveUnasked(const sequencer::EventAction& action) override;
  void CleanQueue() override;
  void DismissAllDialogs() override;
  bool AreDialogsFinished() const override;
  TaskHandle WaitForAllDialogsFinished() override;
  std::vector<std::string> GetQueuedBundleDependencies() const override;

  Subscription SuppressDialogsUnderPriority(DialogsHeldBackBy who) override;
  TaskHandle DrainSuppressionQueue() override;
  DialogPriority GetAllowedPriority() const override;

 private:
  using Entry = std::shared_ptr<IQueuedDialog>;
  struct Claim {
    int number;
    DialogsHeldBackBy who;

    bool IsPanels() const;
    /// Also what has been asked for.
    bool HoldsBackAll() const;
    // The lowest priority that passes without an exemption: WARNING for a spin or a screen change,
    // PURCHASE for the others.
    DialogPriority Floor() const;
  };

  // Makes one pass over the queue. Returns the build or the closing that it started, or an empty
  // handle when nothing can open now.
  TaskHandle ShowNext();
  void BringNextToFront();
  bool IsLifted(const Claim& claim) const;
  bool IsAboveFloor(const IQueuedDialog& entry) const;
  bool IsAboveCurrent(const IQueuedDialog& entry) const;
  // Expects the entry that BringNextToFront chose, and changes nothing itself.
  bool CanDialogBeDisplayed(const IQueuedDialog& head) const;
  TaskHandle MoveCurrentDialogToQueue();
  Task<> CoActivate(Entry entry);
  void Open();
  // These end the current turn when its dialog is gone: after closing, or because somebody destroyed it.
  Task<> CoClose(std::function<TaskHandle()> close);
  Task<> CoWatch();
  Task<> CoWaitUntilFinished();
  Task<> CoDrain();
  void OnFloorLowered();

  ViewportManager& viewport_;
  ViewLockerManager& locker_;
  RaycastManager& raycasts_;
  Lazy<ISlotsTutorialManager> tutorial_;
  IAlertManager& alerts_;
  DialogSignals& signals_;
  Logger& log_;

  std::deque<Entry> queue_;
  Entry current_;              // from the start of its build
  Ref<IActiveDialog> dialog_;  // the current entry's, once built
  int turn_ = 0;               // changes whenever the current entry is given up
  // A list, because each subscription keeps an iterator to its claim, which has to survive other
  // claims coming and going.
  std::list<Claim> claims_;
  std::list<int> drains_;  // their numbers
  int lastNumber_ = 0;     // of claims, drains and entries together
  // Of CoActivate and CoWatch; both are stopped when the turn ends.
  TaskHandle building_, watching_;
  Subscriptions modal_;  // the UI lock and the ray limit
  // Declared last and so destroyed first, while the members that its tasks use still exist.
  TaskScope tasks_;
};

}  // namespace velkor::ui
