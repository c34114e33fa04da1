/*
 * Takes a dialog from opening to destruction. Open() takes the animation lock, animates in,
 * releases the lock and runs the ready callback. Close() takes the lock again, lets an unfinished
 * opening end, animates out, runs the remaining callbacks and destroys the object. A choice made
 * by button is stored by CloseWith() and runs only when the closing animation is over.
 */
#include "ui/dialogs/dialog.h"

#include "engine/animation/animator.h"
#include "engine/templates/fields.h"
#include "sequencer/routing/event_action.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/sound/sound_manager.h"
#include "ui/view_locker_manager.h"

#include <stdexcept>

namespace velkor::ui {
namespace {

Task<> CoWaitForState(Ref<Animator> animator) {
  // A fraction of the state's length: a state of 2 seconds counts as done after 1.9.
  constexpr float kNearlyDone = 0.95f;
  co_await Until([&animator] {
    // Whatever keeps the animation from advancing also ends the wait; otherwise a disabled or
    // destroyed animator would leave the dialog stuck with its lock held.
    return !animator || !animator->IsActiveAndEnabled() || !animator->IsInitialized() || animator->StateLength() <= 0 ||
           animator->NormalizedTime() >= kNearlyDone;
  });
}

}  // namespace

void Dialog::BuildDialog(const GenericDialog& content) {
  SetContent(content);
  SetOkCallback(content.okPressed);
  SetCancelCallback(content.cancelPressed);
}

void Dialog::SetAction(const sequencer::EventAction& action) {
  action_ = std::make_shared<const sequencer::EventAction>(action);
}

std::vector<std::string> Dialog::GetBundleDependencies() const {
  return bundleName_.empty() ? std::vector<std::string>() : std::vector{bundleName_};
}

void Dialog::Open() {
  // A repeated Open() skips the sound and the animation but runs the ready callback again.
  if (std::exchange(alreadyOpened_, true)) return OnAnimateInComplete();
  isOpening_ = true;
  OnActivated();
  opening_ = StartTask(CoOpen());
}

Task<> Dialog::CoOpen() {
  co_await CoAnimateIn();
  OnAnimateInComplete();
}

void Dialog::OnActivated() {
  animationLock_ = Locker().Lock(LockerResponsible::Dialog);
  if (dialogOpenSound_) Sounds().PlaySoundEffect(dialogOpenSound_);
}

Task<> Dialog::CoAnimateIn() {
  if (!dialogOpenSound_) PlayOpenSound();
  SetLayerForDialogItems(Object());
  if (auto* animator = GetComponent<Animator>()) {
    co_await CoWaitForState(animator);
  } else {
    co_await CoScaleIn();
  }
}

void Dialog::OnAnimateInComplete() {
  if (priority_ == DialogPriority::ERROR) errorLock_ = Locker().Lock(LockerResponsible::DialogError);
  // If closing began during the opening, animationLock_ already holds the lock of the closing,
  // which has to last until that ends.
  if (!isClosing_) animationLock_.End();
  isOpening_ = false;
  if (const Callback ready = readyCallback_) ready(*this);
}

void Dialog::CloseWith(Callback callback) {
  if (isClosing_ || !IsAlive()) return;  // the first choice counts
  // Stored before the close is requested, because a close without transition reads it at once.
  finalCallback_ = std::move(callback);
  auto& queue = services_.Get<IDialogQueueManager>();
  if (queue.CurrentDialog() == this) {
    queue.CloseCurrentDialog(false);
  } else {
    Close(false, nullptr);
  }
}

void Dialog::OnClose() {
  if (isClosing_) return;
  if (!dialogCloseSound_) PlayCloseButtonSound();
  const Callback cancel = cancelCallback_;
  // Gets no callback, so that cancel runs below and not again after the animation.
  CloseWith();
  if (cancel) cancel(*this);
}

bool Dialog::OnAndroidBackButtonPressed() {
  // An explicit setting decides alone: true cancels, false swallows the press. Without one, an
  // available close button means cancel; failing that, a visible cancel button closes without a
  // callback, and a dialog that has only OK takes the press as OK.
  if (allowCloseByEscapeKey_.value_or(IsCloseButtonAvailable())) {
    OnCancel();
  } else if (!allowCloseByEscapeKey_) {
    HasCancelButton() ? CloseWith() : OnOk();  // the second button may do more than cancel
  }
  return true;
}

TaskHandle Dialog::Close(bool, const sequencer::EventActionCallbackParams*) {
  if (isClosing_) return {};
  OnDeactivated();
  return StartTask(CoClose());
}

TaskHandle Dialog::CloseWithoutTransition(bool) {
  if (!isClosing_) OnDeactivated();
  OnAnimateOutComplete();
  return {};
}

Task<> Dialog::CoClose() {
  // Lets the opening finish, so the two animations do not work on the same body at once.
  co_await opening_;
  co_await CoAnimateOut();
  OnAnimateOutComplete();
}

void Dialog::OnDeactivated() {
  isClosing_ = true;
  animationLock_ = Locker().Lock(LockerResponsible::Dialog);
  if (dialogCloseSound_) Sounds().PlaySoundEffect(dialogCloseSound_);
}

Task<> Dialog::CoAnimateOut() {
  auto* animator = GetComponent<Animator>();
  if (animator && animator->HasState("Close")) {
    animator->Play("Close");
    // Without this frame the wait could still read the previous state, whose time may be past 0.95
    // already.
    co_await NextFrame();
    co_await CoWaitForState(GetComponent<Animator>());
    co_return;
  }
  if (animator) animator->SetEnabled(false);
  co_await CoScaleOut(Ease::BackIn);
}

void Dialog::OnAnimateOutComplete() {
  // Declared first and so destroyed last: both callbacks still get a living object.
  const Subscription destroy([object = Ref(Object())] {  // also when a callback throws
    if (object) object->Destroy();
  });
  animationLock_.End();
  errorLock_.End();
  // Emptied as it is taken, so a CloseWithoutTransition() in the middle of CoClose() does not make
  // it run twice.
  if (const Callback chosen = std::exchange(finalCallback_, nullptr)) chosen(*this);
  if (const auto dismissed = std::exchange(dismissedCallback_, nullptr)) dismissed();
}

void Dialog::OnDestroyed() {
  // Covers a dialog that is destroyed before its closing animation is complete; its locks must not
  // outlive it.
  animationLock_.End();
  errorLock_.End();
}

TaskHandle Dialog::Advance() { throw std::logic_error("Legacy Dialogs do not implement Advance."); }

void Dialog::ChangePage(int) { throw std::logic_error("Legacy Dialogs do not implement ChangePage."); }

void Describe(Fields& f, Dialog& dialog) {
  Describe(f, static_cast<DialogBase&>(dialog));
  f("DialogOpenSound", dialog.dialogOpenSound_)("DialogCloseSound", dialog.dialogCloseSound_);
  f("AllowCloseByEscapeKey", dialog.allowCloseByEscapeKey_);
}

}  // namespace velkor::ui
