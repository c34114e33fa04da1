#pragma once

#include "ui/dialogs/dialog_base.h"
#include "ui/forward.h"

#include <functional>
#include <utility>

namespace velkor::ui {

/// A small overlay above all dialogs. Alerts aren't queued: `IAlertManager` shows one at a time, and a new one replaces
/// the old. Its buttons do nothing while widget input is disabled.
class AlertBase : public With<DialogBase, GuiWidgetManager, RaycastManager> {
 public:
  using Callback = std::function<void(AlertBase&)>;

  /// Texts and buttons; set the callbacks below.
  void BuildDialog(const GenericDialog& content) { SetContent(content); }
  void SetOkCallback(Callback callback) { okCallback_ = std::move(callback); }
  void SetCancelCallback(Callback callback) { cancelCallback_ = std::move(callback); }
  /// Runs when it has appeared.
  void SetReadyCallback(Callback callback) { readyCallback_ = std::move(callback); }
  /// Runs when it has disappeared.
  void SetDismissedCallback(std::function<void()> callback) { dismissedCallback_ = std::move(callback); }
  void SetShouldAnimateOut(bool shouldAnimate) { shouldAnimateOut_ = shouldAnimate; }

  /// Locks the screen behind it until it starts to close. It appears in its first frame.
  void Open();
  void Close() { OnDeactivated(true); }
  void CloseWithoutTransition() { OnDeactivated(false); }
  bool IsClosing() const { return isClosing_; }

  void OnOk() override;
  void OnCancel() override;
  void OnBack() override;
  void OnClose() override;
  /// True when it consumed the press.
  virtual bool OnAndroidBackButtonPressed();

  void OnFirstFrame() override;
  void OnDestroyed() override;

 protected:
  virtual Task<> CoAnimateIn();
  virtual Task<> CoAnimateOut();
  /// Unless it is closing already: closes it, then runs the callback.
  void CloseWith(Callback callback);
  const Callback& OkCallback() const { return okCallback_; }
  const Callback& CancelCallback() const { return cancelCallback_; }

 private:
  bool IsInputEnabled() const;
  Task<> CoAppear();
  Task<> CoDisappear();
  void OnDeactivated(bool animateOut);
  void OnAnimateOutComplete();

  Callback okCallback_, cancelCallback_, readyCallback_;
  std::function<void()> dismissedCallback_;
  bool shouldAnimateOut_ = true, isClosing_ = false;
  TaskHandle appearing_;
  Subscriptions locks_;
};

/// Announces itself to the `EventManager`, and ignores the back key and the widget input switch.
class Alert : public With<AlertBase, EventManager> {
 public:
  void OnOk() override { CloseWith(BodyObject() ? nullptr : OkCallback()); }
  void OnCancel() override { CloseWith(CancelCallback()); }
  bool OnAndroidBackButtonPressed() override { return false; }

 protected:
  Task<> CoAnimateIn() override;
  Task<> CoAnimateOut() override;
};

/// Asks the player to wait. Features show it through `WaitingAlertScope`.
class WaitingAlert final : public Alert {
 public:
  /// The back key cancels one that isn't blocking.
  void SetBlocking(bool isBlocking) { isBlocking_ = isBlocking; }
  bool IsBlocking() const { return isBlocking_; }

  bool OnAndroidBackButtonPressed() override;
  void OnFirstFrame() override;

 private:
  bool isBlocking_ = true;
};

}  // namespace velkor::ui
