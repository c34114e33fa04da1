#pragma once

#include "engine/audio/audio_clip.h"
#include "ui/dialogs/dialog_base.h"
#include "ui/dialogs/i_dialog_queue_manager.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace velkor::ui {

/// A dialog that is made from a template, and the base of those with code of their own. `ILegacyDialogFactory` shows
/// it:
///
///   dialogs.ShowDialogInAssetBundle(DialogPriority::DEFAULT, bundle, "GiftDialog", [](Dialog& dialog) {
///     dialog.SetMessage(true, "DIALOG/GIFT_CONTENT", {amount});
///     dialog.SetDismissedCallback(…);
///   });
///
/// The body scales in and out, and a child "Shade" fades with it. An `Animator` on the root replaces that with its
/// first state and its state "Close".
class Dialog : public With<DialogBase, IDialogQueueManager>, public IActiveDialog {
 public:
  using Callback = std::function<void(Dialog&)>;

  virtual void BuildDialog(const GenericDialog& content);
  /// Runs after the closing animation, before the dismissed callback.
  void SetOkCallback(Callback callback) { okCallback_ = std::move(callback); }
  /// The same; but the close button runs it at once.
  void SetCancelCallback(Callback callback) { cancelCallback_ = std::move(callback); }
  void SetBackCallback(Callback callback) { backCallback_ = std::move(callback); }
  /// Runs after the opening animation.
  void SetReadyCallback(Callback callback) { readyCallback_ = std::move(callback); }
  /// Runs when it has closed, for whatever reason: also when a more urgent dialog pushes it back into the queue.
  void SetDismissedCallback(std::function<void()> callback) { dismissedCallback_ = std::move(callback); }

  void SetBundleName(std::string bundle) { bundleName_ = std::move(bundle); }
  DialogPriority GetPriority() const { return priority_; }
  /// Only ever raises it.
  void SetPriority(DialogPriority priority) { priority_ = std::max(priority_, priority); }

  void OnOk() override { CloseWith(okCallback_); }
  void OnCancel() override { CloseWith(cancelCallback_); }
  void OnBack() override { CloseWith(backCallback_); }
  void OnClose() override;

  GameObject& Object() const override { return Component::Object(); }
  const sequencer::EventAction* Action() const override { return action_.get(); }
  void SetAction(const sequencer::EventAction& action);
  std::vector<std::string> GetBundleDependencies() const override;
  void Open() override;
  bool IsOpening() const override { return isOpening_; }
  TaskHandle Close(bool closedByCloseButton, const sequencer::EventActionCallbackParams* closeParameter) override;
  TaskHandle CloseWithoutTransition(bool closedByCloseButton) override;
  bool IsClosing() const override { return isClosing_; }
  bool HasBeenSeen() const override { return alreadyOpened_; }
  std::optional<bool> AllowCloseByEscapeKey() const override { return allowCloseByEscapeKey_; }
  void SetAllowCloseByEscapeKey(std::optional<bool> isAllowed) override { allowCloseByEscapeKey_ = isAllowed; }
  bool OnAndroidBackButtonPressed() override;
  /// These two throw: a template has no pages.
  TaskHandle Advance() override;
  void ChangePage(int page) override;
  std::unique_ptr<IQueuedDialog> CreateNewFactory() override { return nullptr; }

  void OnDestroyed() override;

 protected:
  // For derived dialogs, in this order. An override calls its base's.
  virtual void OnActivated();
  virtual Task<> CoAnimateIn();
  virtual void OnAnimateInComplete();
  virtual void OnDeactivated();
  virtual Task<> CoAnimateOut();
  /// Runs the callbacks and destroys the dialog.
  virtual void OnAnimateOutComplete();

  /// Closes it through the queue. `callback` runs after the animation.
  void CloseWith(Callback callback = {});
  const Callback& OkCallback() const { return okCallback_; }

 private:
  friend void Describe(Fields& f, Dialog& dialog);
  Task<> CoOpen();
  Task<> CoClose();

  std::shared_ptr<const sequencer::EventAction> action_;
  std::string bundleName_;
  DialogPriority priority_ = DialogPriority::NONE;
  std::optional<bool> allowCloseByEscapeKey_;
  Shared<AudioClip> dialogOpenSound_, dialogCloseSound_;
  Callback okCallback_, cancelCallback_, backCallback_, readyCallback_, finalCallback_;
  std::function<void()> dismissedCallback_;
  bool alreadyOpened_ = false, isOpening_ = false, isClosing_ = false;
  TaskHandle opening_;
  Subscription animationLock_, errorLock_;
};
void Describe(Fields& f, Dialog& dialog);

}  // namespace velkor::ui
