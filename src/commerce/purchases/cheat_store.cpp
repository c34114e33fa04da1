/*
 * Simulates a store's payment with a dialog in which the developer picks the outcome. `CoPurchase`
 * shows the dialog and waits until it is finished, and `SetCallback` maps each of its three
 * buttons to an outcome that the purchase flow handles like a real one.
 */
#include "commerce/purchases/cheat_store.h"

#include "framework/config_manager.h"
#include "network/transport/random_id.h"
#include "ui/dialogs/dialog_waits.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::commerce {

using Outcome = StoreResult::Outcome;

void MockPaymentDialog::SetCallback(const std::function<void(Outcome)>& callback) {
  SetTitle(false, "Mock Payment");
  SetMessage(false,
             "Warning! Mock dialog responses will NOT match production dialogs\nTest your app on one of the supported "
             "platforms");
  SetOkText(false, "Send Success");
  SetCancelText(false, "Send Cancel");
  if (GameObject* button = FindBodyPart("NP-backButton")) button->Require<ui::BaseButton>().SetButtonText("Send Error");
  SetOkCallback([callback](Dialog&) { callback(Outcome::Success); });
  SetCancelCallback([callback](Dialog&) { callback(Outcome::Cancel); });
  SetBackCallback([callback](Dialog&) { callback(Outcome::Error); });
}

Task<StoreResult> CheatStore::CoPurchase(std::string productId, std::string /*payload*/) {
  // A dialog that ends without a button counts as cancelled. The outcome is shared, so the
  // dialog's callbacks can't write to a finished coroutine.
  const auto outcome = std::make_shared<Outcome>(Outcome::Cancel);
  co_await ui::CoShowDialog(
      services_, ui::DialogPriority::PURCHASE, ui::MainDialogBundle(services_.Get<ConfigManager>().Config()),
      "MockPaymentDialog", [outcome](ui::Dialog& dialog) {
        dialog.Object().Require<MockPaymentDialog>().SetCallback([outcome](Outcome chosen) { *outcome = chosen; });
      });
  if (*outcome != Outcome::Success) co_return {.outcome = *outcome};
  // The random id keeps two purchases of one product apart, as `PendingReceipts` recognises a
  // payment by this data alone.
  co_return {Outcome::Success, {.data = fmt::format("{}:{}", productId, network::MakeRandomId()), .signature = "mock"}};
}

}  // namespace velkor::commerce
