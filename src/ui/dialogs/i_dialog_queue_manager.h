#pragma once

#include "base/async/started_task.h"
#include "base/async/subscription.h"
#include "base/async/task.h"
#include "base/reflect/enum_names.h"
#include "ui/forward.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace velkor::ui {

/// Compared as integers; configuration may use numbers between the names.
enum class DialogPriority {
  NONE = 0,
  DEFAULT = 1,
  SETTINGS = 2,
  REWARDS = 3,
  FACEBOOK = 4,
  PURCHASE = 5,
  WARNING = 9,
  ERROR = 10,
};
ENUM_NAMES(DialogPriority, NONE, DEFAULT, SETTINGS, REWARDS, FACEBOOK, PURCHASE, WARNING, ERROR)

/// How urgent a dialog is. Most are asked for: see "Who may open now" in the README.
struct DialogRank {
  DialogRank(DialogPriority priority, bool isUnasked = false)  // NOLINT: the priority alone, if somebody has
      : priority(priority), isUnasked(isUnasked) {}

  DialogPriority priority;
  bool isUnasked;
};
inline DialogRank Unasked(DialogPriority priority) { return {priority, true}; }

/// Who holds dialogs back. What has been asked for waits only for a spin and a change of screen, and for a panel that
/// has opened since.
enum class DialogsHeldBackBy {
  Panel,         // or a menu or hint
  AwaitedPanel,  // for which a spin waits, and so doesn't hold dialogs back itself
  Player,        // who plays a bonus game or free spins
  Spin,          // which shows what it has brought
  ScreenChange,
};

class IQueuedDialog;

/// A dialog on the screen. It is a component, so that others can keep a `Ref` to it.
class IActiveDialog {
 public:
  virtual ~IActiveDialog() = default;
  virtual GameObject& Object() const = 0;
  /// What opened it; null when no action did.
  virtual const sequencer::EventAction* Action() const = 0;
  virtual std::vector<std::string> GetBundleDependencies() const = 0;

  virtual void Open() = 0;
  virtual bool IsOpening() const = 0;
  virtual TaskHandle Close(bool closedByCloseButton, const sequencer::EventActionCallbackParams* closeParameter) = 0;
  virtual TaskHandle CloseWithoutTransition(bool closedByCloseButton) = 0;
  virtual bool IsClosing() const = 0;
  /// It has loaded, and has something to show.
  virtual bool HasBeenSeen() const = 0;

  /// Empty leaves it to the dialog.
  virtual std::optional<bool> AllowCloseByEscapeKey() const = 0;
  virtual void SetAllowCloseByEscapeKey(std::optional<bool> isAllowed) = 0;
  /// True when it had a use for the press.
  virtual bool OnAndroidBackButtonPressed() = 0;

  // For dialogs with pages.
  virtual TaskHandle Advance() = 0;
  virtual void ChangePage(int page) = 0;

  /// A queue entry that builds the same dialog anew; null when its own entry can.
  virtual std::unique_ptr<IQueuedDialog> CreateNewFactory() = 0;
};

/// A dialog that waits for its turn.
class IQueuedDialog {
 public:
  virtual ~IQueuedDialog() = default;
  virtual DialogPriority GetPriority() const = 0;
  /// What opens it.
  virtual const sequencer::EventAction& EventAction() const = 0;
  /// May be asked again, when a more urgent dialog pushes this one back. Null when it can't be built.
  virtual Task<IActiveDialog*> CoBuild() = 0;
  /// It is the current dialog now, and about to open.
  virtual void OnBuilt(IActiveDialog& /*dialog*/) {}
  /// The queue has dropped this entry.
  virtual void OnBuildFailed() {}

  /// The queue notes here when it has joined.
  int joinedAt = 0;
};

/// Shows one dialog at a time. Of those that the floor lets through, the one with the highest priority comes first, and
/// pushes the open dialog back to the end of the queue; then what has been asked for; then the oldest. The floor
/// doesn't hold back an `ERROR`.
class IDialogQueueManager {
 public:
  virtual ~IDialogQueueManager() = default;
  virtual TaskHandle AddDialog(std::unique_ptr<IQueuedDialog> dialog) = 0;

  /// Null when none is open.
  virtual IActiveDialog* CurrentDialog() const = 0;
  virtual bool IsCurrentDialog(const sequencer::EventAction& action) const = 0;
  virtual bool IsDialogVisible() const = 0;
  /// It is open or loading.
  virtual bool IsDialogDue() const = 0;
  virtual TaskHandle CloseCurrentDialog(bool closedByCloseButton,
                                        const sequencer::EventActionCallbackParams* closeParameter = nullptr) = 0;
  virtual TaskHandle AdvanceCurrentDialog() = 0;
  virtual void ChangePageCurrentDialog(int pageIndex) = 0;
  /// Destroys it at once, without its callbacks.
  virtual void DeactivateActiveDialog() = 0;
  /// True when a dialog had a use for the press.
  virtual bool OnAndroidBackButtonPressed() = 0;

  virtual bool QueueIsEmpty() const = 0;
  virtual bool QueueContainsDialog(const sequencer::EventAction& action, bool checkExtraParams) const = 0;
  virtual void RemoveQueuedDialog(const sequencer::EventAction& action) = 0;
  /// Only the same dialog, and only if the game has queued it by itself.
  virtual void RemoveUnasked(const sequencer::EventAction& action) = 0;
  virtual void CleanQueue() = 0;
  /// The open one and all that wait.
  virtual void DismissAllDialogs() = 0;
  virtual bool AreDialogsFinished() const = 0;
  virtual TaskHandle WaitForAllDialogsFinished() = 0;
  virtual std::vector<std::string> GetQueuedBundleDependencies() const = 0;

  /// Until the claim ends, dialogs wait: for a spin or a change of screen those below `WARNING`, for others those below
  /// `PURCHASE`. Of several claims the highest is the floor.
  [[nodiscard]] virtual Subscription SuppressDialogsUnderPriority(DialogsHeldBackBy who) = 0;
  /// Until all dialogs are finished, neither the player nor an earlier spin holds them back. A change of screen does,
  /// or they would open over its loading screen.
  virtual TaskHandle DrainSuppressionQueue() = 0;
  /// The floor.
  virtual DialogPriority GetAllowedPriority() const = 0;
};

}  // namespace velkor::ui
