/*
 * Shows queued dialogs one at a time, chosen by priority, by whether they were asked for and by
 * the claims that hold dialogs back. ShowNext makes a pass: it starts the best entry, sends a
 * weaker current dialog back to the queue, or changes nothing. CoActivate builds the entry and
 * Open puts it on screen; closing, failing or being destroyed leads to DeactivateActiveDialog,
 * which makes the next pass. Handlers can end a turn in the middle of a step, so coroutines
 * compare their copy of turn_ before they touch shared state.
 */
#include "ui/dialogs/dialog_queue_manager.h"

#include "base/log/log.h"
#include "engine/scene/game_object.h"
#include "sequencer/routing/event_action.h"
#include "ui/dialogs/alerts/i_alert_manager.h"
#include "ui/dialogs/dialog_signals.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/view_locker_manager.h"
#include "ui/viewport/viewport_manager.h"
#include "ui/widgets/raycast_manager.h"

#include <algorithm>
#include <tuple>
#include <utility>

namespace velkor::ui {

using sequencer::EventAction;

bool DialogQueueManager::Claim::IsPanels() const {
  return who == DialogsHeldBackBy::Panel || who == DialogsHeldBackBy::AwaitedPanel;
}

bool DialogQueueManager::Claim::HoldsBackAll() const {
  return who == DialogsHeldBackBy::Spin || who == DialogsHeldBackBy::ScreenChange;
}

DialogPriority DialogQueueManager::Claim::Floor() const {
  return HoldsBackAll() ? DialogPriority::WARNING : DialogPriority::PURCHASE;
}

DialogQueueManager::DialogQueueManager(CoroutineRunner& runner, ViewportManager& viewport, ViewLockerManager& locker,
                                       RaycastManager& raycasts, Lazy<ISlotsTutorialManager> tutorial,
                                       IAlertManager& alerts, DialogSignals& signals, Named<Logger, "DIALOG"> log)
    : viewport_(viewport),
      locker_(locker),
      raycasts_(raycasts),
      tutorial_(tutorial),
      alerts_(alerts),
      signals_(signals),
      log_(log),
      tasks_(runner) {}

TaskHandle DialogQueueManager::AddDialog(std::unique_ptr<IQueuedDialog> dialog) {
  // Dates the entry against the claims, for IsAboveFloor.
  dialog->joinedAt = ++lastNumber_;
  queue_.push_back(std::move(dialog));
  return ShowNext();
}

TaskHandle DialogQueueManager::ShowNext() {
  if (queue_.empty()) {
    if (!current_) signals_.allDialogsClosed.Dispatch();
    return {};
  }
  BringNextToFront();
  if (!CanDialogBeDisplayed(*queue_.front())) return {};
  if (current_) return MoveCurrentDialogToQueue();

  current_ = std::move(queue_.front());
  queue_.pop_front();
  const int turn = turn_;
  const TaskHandle building = tasks_.Start(CoActivate(current_));
  // Start can run on until the turn has ended, and a nested pass may then have stored its own
  // build, which this handle must not replace.
  if (turn == turn_) building_ = building;
  return building;
}

/// What can't open now keeps nobody waiting.
void DialogQueueManager::BringNextToFront() {
  // Of equal entries the first wins, and the rotation keeps the others in order: A, B, C with C
  // next becomes C, A, B. The queue must not be empty, as there would be nothing to rotate.
  const auto next = std::ranges::max_element(queue_, {}, [this](const Entry& entry) {
    const DialogPriority priority = entry->GetPriority();
    const bool canOpen = priority == DialogPriority::ERROR || (IsAboveFloor(*entry) && IsAboveCurrent(*entry));
    return std::tuple(canOpen, priority, !entry->EventAction().isUnasked);
  });
  std::rotate(queue_.begin(), next, std::next(next));
}

bool DialogQueueManager::IsAboveCurrent(const IQueuedDialog& entry) const {
  return !current_ || entry.GetPriority() > current_->GetPriority();
}

// An awaited panel lifts the spin's claims. A drain lifts claims that don't hold back all,
// whatever their age, but a spin only if it is older: drain 6 lifts spin 4 and leaves spin 7.
// Nothing lifts a screen change.
bool DialogQueueManager::IsLifted(const Claim& claim) const {
  const auto isAwaited = [](const Claim& other) { return other.who == DialogsHeldBackBy::AwaitedPanel; };
  if (claim.who == DialogsHeldBackBy::Spin && std::ranges::any_of(claims_, isAwaited)) return true;
  return std::ranges::any_of(drains_, [&claim](int drain) {
    return !claim.HoldsBackAll() || (claim.who == DialogsHeldBackBy::Spin && drain > claim.number);
  });
}

bool DialogQueueManager::IsAboveFloor(const IQueuedDialog& entry) const {
  // Claims are appended, so this finds the oldest panel. If its number is 5, an entry that was
  // asked for and joined as 7 passes it at any priority, while one that joined as 3 needs the
  // floor or a lift.
  const auto panel = std::ranges::find_if(claims_, &Claim::IsPanels);
  const bool isAskedFor = !entry.EventAction().isUnasked && (panel == claims_.end() || entry.joinedAt > panel->number);
  return std::ranges::all_of(claims_, [&](const Claim& claim) {
    return entry.GetPriority() >= claim.Floor() || (isAskedFor && !claim.HoldsBackAll()) || IsLifted(claim);
  });
}

bool DialogQueueManager::CanDialogBeDisplayed(const IQueuedDialog& head) const {
  if (dialog_ && dialog_->IsClosing()) return false;
  const DialogPriority priority = head.GetPriority();
  // An error ignores the claims and displaces even a dialog that is still being built, but waits
  // behind another error.
  if (priority == DialogPriority::ERROR) return !current_ || current_->GetPriority() != DialogPriority::ERROR;
  if (!IsAboveFloor(head)) {
    const std::string_view name = EnumName(priority);
    log_.Info("Dialog locked because current priority is set to {} and dialog has priority of {}",
              static_cast<int>(GetAllowedPriority()),
              name.empty() ? std::to_string(static_cast<int>(priority)) : std::string(name));
    return false;
  }
  return !current_ || (dialog_ && IsAboveCurrent(head));  // a build is followed by another pass
}

TaskHandle DialogQueueManager::MoveCurrentDialogToQueue() {
  // Without a dialog there is no closing to wait for. The stronger entry is still in queue_, so
  // the pass in DeactivateActiveDialog can start it, and building_ is then the handle of that
  // build.
  if (!dialog_) {
    if (!dialog_.IsGone()) queue_.push_back(current_);
    DeactivateActiveDialog();
    return building_;
  }
  Entry replacement = dialog_->CreateNewFactory();
  // Keeps its age, so that requeuing doesn't move it past a panel's claim.
  if (replacement) replacement->joinedAt = current_->joinedAt;
  queue_.push_back(replacement ? replacement : current_);
  return tasks_.Start(CoClose([this] { return dialog_->CloseWithoutTransition(false); }));
}

Task<> DialogQueueManager::CoActivate(Entry entry) {
  const int turn = turn_;
  Ref<IActiveDialog> dialog;
  bool wasBuilt = false;
  try {
    dialog = co_await entry->CoBuild();
    wasBuilt = bool(dialog);
    if (dialog && turn == turn_ && !IsAboveFloor(*entry)) {  // held back while it loaded
      queue_.push_front(entry);
      // This coroutine is the build itself: dropping the handle first keeps DeactivateActiveDialog
      // from stopping it before it destroys its dialog below.
      building_ = {};
      DeactivateActiveDialog();
    }
    if (dialog && turn == turn_) {
      dialog_ = dialog;
      entry->OnBuilt(*dialog);
    }
    if (dialog && turn == turn_ && !dialog->IsClosing()) Open();
  } catch (const std::exception& error) {
    log_.Error(error, "A dialog could not be shown:");
    // Makes the end of this method report a failure, which a dialog that was built and then
    // destroyed isn't.
    wasBuilt = false;
    if (dialog) dialog->Object().Destroy();
  }
  if (turn != turn_) {  // given up meanwhile
    if (dialog) dialog->Object().Destroy();
  } else if (!dialog) {
    building_ = {};
    DeactivateActiveDialog();
    if (!wasBuilt) entry->OnBuildFailed();
  } else {
    watching_ = tasks_.Start(CoWatch());
    // Entries that arrived during the build were refused by CanDialogBeDisplayed, and may now
    // displace this one.
    if (!queue_.empty()) ShowNext();
  }
}

void DialogQueueManager::Open() {
  // Activating or opening the dialog runs code that may destroy it, so this reference is tested
  // again after each.
  const Ref<IActiveDialog> dialog = dialog_;
  viewport_.AttachGameObjectToDepthAnchor(dialog->Object(), {}, "DialogAnchor");
  tutorial_->DeactivateShroud();
  modal_ += raycasts_.PushRayLimit(RaycastManager::kDialogRayLimit);
  modal_ += locker_.Lock(LockerResponsible::DialogQueue);
  dialog->Object().SetActive(true);
  if (dialog) dialog->Open();
  if (dialog) signals_.dialogOpened.Dispatch(*dialog);
}

Task<> DialogQueueManager::CoWatch() {
  co_await Until([this] { return !dialog_; });
  // Has to come last, since it stops watching_, which is this task.
  DeactivateActiveDialog();
}

TaskHandle DialogQueueManager::CloseCurrentDialog(bool closedByCloseButton,
                                                  const sequencer::EventActionCallbackParams* closeParameter) {
  if (!dialog_) {
    if (current_) DeactivateActiveDialog();
    return {};
  }
  if (dialog_->IsClosing()) return {};
  // The captures by reference hold because CoClose calls this before it first waits. A handler of
  // the signal may destroy the dialog, hence the test before Close.
  return tasks_.Start(CoClose([&, dialog = dialog_] {
    dialog->Object().SetActive(true);
    signals_.dialogClosed.Dispatch(*dialog);
    return dialog ? dialog->Close(closedByCloseButton, closeParameter) : TaskHandle();
  }));
}

/// `close` is called before the first wait.
Task<> DialogQueueManager::CoClose(std::function<TaskHandle()> close) {
  const int turn = turn_;
  co_await close();
  // CoWatch may have ended the turn while the dialog closed; current_ may then be the next entry,
  // which must stay.
  if (turn == turn_) DeactivateActiveDialog();
}

void DialogQueueManager::DeactivateActiveDialog() {
  // Comes first, so that coroutines of the old turn notice the change whatever the steps below set
  // off. The fields are emptied before the dialog is destroyed.
  ++turn_;
  std::exchange(building_, {}).Stop();
  std::exchange(watching_, {}).Stop();
  current_.reset();
  if (const Ref<IActiveDialog> dialog = std::exchange(dialog_, nullptr)) dialog->Object().Destroy();
  // Held until the next dialog has taken its own, so that the screen isn't unlocked in between.
  Subscriptions modal = std::exchange(modal_, {});
  // With nothing queued, ShowNext dispatches allDialogsClosed, and its handlers find this lock
  // already released.
  if (queue_.empty()) modal.Clear();
  ShowNext();
}

TaskHandle DialogQueueManager::AdvanceCurrentDialog() { return dialog_ ? dialog_->Advance() : TaskHandle(); }

void DialogQueueManager::ChangePageCurrentDialog(int pageIndex) {
  if (dialog_) dialog_->ChangePage(pageIndex);
}

bool DialogQueueManager::OnAndroidBackButtonPressed() { return dialog_ && dialog_->OnAndroidBackButtonPressed(); }

bool DialogQueueManager::IsCurrentDialog(const EventAction& action) const {
  return dialog_ && dialog_->Action() && dialog_->Action()->Matches(action, true);
}

bool DialogQueueManager::QueueContainsDialog(const EventAction& action, bool checkExtraParams) const {
  // The current entry has left queue_, but counts from the start of its build.
  if (current_ && action.MatcheWithActionIdAndExtraParams(current_->EventAction())) return true;
  return std::ranges::any_of(queue_, [&](const Entry& entry) {
    return checkExtraParams ? action.MatcheWithActionIdAndExtraParams(entry->EventAction())
                            : action.Matches(entry->EventAction(), true);
  });
}

void DialogQueueManager::RemoveQueuedDialog(const EventAction& action) {
  const size_t removed =
      std::erase_if(queue_, [&](const Entry& entry) { return action.Matches(entry->EventAction(), true); });
  if (removed > 0) ShowNext();
}

void DialogQueueManager::RemoveUnasked(const EventAction& action) {
  std::erase_if(queue_, [&](const Entry& entry) {
    return entry->EventAction().isUnasked && action.MatcheWithActionIdAndExtraParams(entry->EventAction());
  });
}

void DialogQueueManager::CleanQueue() { std::exchange(queue_, {}).clear(); }

void DialogQueueManager::DismissAllDialogs() {
  // Comes before the closing, whose pass would otherwise open the next entry. The lock is then
  // released at once instead of after the transition.
  CleanQueue();
  modal_.Clear();
  CloseCurrentDialog(false);
}

bool DialogQueueManager::AreDialogsFinished() const {
  return queue_.empty() && !current_ && !alerts_.IsDialogVisible();
}

TaskHandle DialogQueueManager::WaitForAllDialogsFinished() { return tasks_.Start(CoWaitUntilFinished()); }

Task<> DialogQueueManager::CoWaitUntilFinished() {
  co_await Until([this] { return AreDialogsFinished(); });
}

std::vector<std::string> DialogQueueManager::GetQueuedBundleDependencies() const {
  return dialog_ ? dialog_->GetBundleDependencies() : std::vector<std::string>();
}

Subscription DialogQueueManager::SuppressDialogsUnderPriority(DialogsHeldBackBy who) {
  const auto claim = claims_.insert(claims_.end(), {++lastNumber_, who});
  if (who == DialogsHeldBackBy::AwaitedPanel) OnFloorLowered();  // that of the spin
  return Subscription([this, claim] {
    claims_.erase(claim);
    OnFloorLowered();
  });
}

DialogPriority DialogQueueManager::GetAllowedPriority() const {
  // Stays NONE when no claim is in force. An entry that was asked for may still open below the
  // result, as IsAboveFloor exempts it.
  DialogPriority floor = DialogPriority::NONE;
  for (const Claim& claim : claims_) {
    if (!IsLifted(claim)) floor = std::max(floor, claim.Floor());
  }
  return floor;
}

void DialogQueueManager::OnFloorLowered() {
  // An empty queue is left alone, since a pass would dispatch allDialogsClosed again. If there is
  // a current entry, its end brings the next pass.
  if (!queue_.empty() && !current_) ShowNext();
}

TaskHandle DialogQueueManager::DrainSuppressionQueue() { return tasks_.Start(CoDrain()); }

Task<> DialogQueueManager::CoDrain() {
  const auto drain = drains_.insert(drains_.end(), ++lastNumber_);
  // Ends the exemption however the coroutine ends.
  const Subscription restoring([this, drain] { drains_.erase(drain); });
  OnFloorLowered();
  co_await CoWaitUntilFinished();
}

}  // namespace velkor::ui
