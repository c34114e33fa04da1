/*
 * Lets a coroutine show a dialog and wait until it is over, and sets up two common dialogs. One
 * wait polls the queue for the action's dialog; the other ends when the callback that it handed
 * over is dropped.
 */
#include "ui/dialogs/dialog_waits.h"

#include "base/async/answer.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/scene/game_object.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/dialogs/dialog.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"

namespace velkor::ui {

Task<bool> CoShowDialog(DialogServices services, sequencer::EventAction action) {
  services.Get<sequencer::IActionRouter>().StartAction(action);
  const auto& queue = services.Get<IDialogQueueManager>();
  bool hasBeenOpen = false;
  co_await Until([&] {
    const IActiveDialog* dialog = queue.CurrentDialog();
    // Counts only a dialog seen between its opening and its closing, so the result is false for
    // one that failed to build or was removed from the queue before it opened.
    hasBeenOpen |= dialog && !dialog->IsOpening() && !dialog->IsClosing() && dialog->Action() &&
                   action.MatcheWithActionIdAndExtraParams(*dialog->Action());
    return !queue.QueueContainsDialog(action, true);
  });
  co_return hasBeenOpen;
}

Task<> CoShowDialog(DialogServices services, DialogRank rank, std::string bundle, std::string prefab,
                    std::function<void(Dialog&)> loaded) {
  // The queue keeps the callback, and with it the giver, for as long as the dialog may still be shown.
  Answer<> ended;
  // Shared, because the callback can outlive this coroutine. A dialog that loads after the wait
  // was given up closes itself at once.
  const auto isWaitedFor = std::make_shared<bool>(true);
  const Subscription ending([isWaitedFor] { *isWaitedFor = false; });
  services.Get<ILegacyDialogFactory>().ShowDialogInAssetBundle(
      rank, std::move(bundle), std::move(prefab),
      [isWaitedFor, loaded = std::move(loaded), giver = ended.Giver()](Dialog& dialog) {
        if (*isWaitedFor) return loaded(dialog);
        dialog.CloseWithoutTransition(false);  // without its texts
      });
  // No answer is ever given: the wait ends when the last giver is gone.
  co_await ended;
}

void ShowMessage(DialogServices services, DialogPriority priority, std::string title, std::string message) {
  GenericDialog dialog;
  dialog.title = std::move(title);
  dialog.message = std::move(message);
  dialog.ok = "META/UI_OK_BUTTON";
  services.Get<ILegacyDialogFactory>().ShowDialog(priority, dialog);
}

void MakeOkSignIn(Dialog& benefits, std::function<void()> signIn) {
  benefits.SetOkText(true, "META/UI_LOGIN_BUTTON");
  // Hidden where the template has one, as the OK button does the sign-in.
  if (GameObject* second = benefits.Object().FindDeep("NP-facebookLoginButton")) second->SetActive(false);
  benefits.SetCancelText(true, std::nullopt);  // centres it
  benefits.SetOkCallback([signIn = std::move(signIn)](Dialog&) { signIn(); });
}

}  // namespace velkor::ui
