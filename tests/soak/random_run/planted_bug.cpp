/*
 * Disturbs a running client in one chosen way, so that the checks of a run have something to find.
 * Some cases act once, some stay in force through a subscription in `whileRunning` until the
 * caller clears it, and some call `wait` so that frames pass with the fault in place. Those frames
 * run the caller's checks, which may throw, so no case can count on code after a wait to clean up.
 */
#include "tests/soak/random_run/planted_bug.h"

#include "engine/text/text.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "meta/offers/purchase_bonus_controller.h"
#include "network/account/stored_credentials.h"
#include "network/models/inventory.h"
#include "player/player_progress_manager.h"
#include "ui/dialogs/dialog_waits.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/dialogs/interruptions.h"
#include "ui/hud/i_main_view.h"
#include "ui/hud/main_view_hud_item.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::soak {
namespace {

/// Somebody lets all dialogs open in the middle of a spin.
Task<> CoInterruptSpin(Context& client) {
  co_await Seconds(1);
  ui::ShowMessage(client, ui::DialogPriority::DEFAULT, "TERMS/TITLE", "TERMS/MESSAGE");
  co_await client.Get<ui::IDialogQueueManager>().DrainSuppressionQueue();
}

}  // namespace

void PlantBug(Plant plant, SimulatedProgram& client, Subscriptions& whileRunning,
              const std::function<void(double)>& wait) {
  Scene& scene = client.engine->scene;
  switch (plant) {
    case Plant::Nothing:
      break;
    case Plant::Bet:  // the next slot chooses anew
      client.Get<PlayerPrefs>().DeleteKey("last_bet_" + client.Get<player::PlayerProgressManager>().AccountId());
      break;
    case Plant::Lock:
      whileRunning += client.Get<ui::ViewLockerManager>().Lock(ui::LockerResponsible::Purchase);
      break;
    case Plant::Claim:  // a presenter that never ends
      whileRunning += client.Get<ui::IMainView>().HoldMeters();
      whileRunning += client.Get<ui::IMainView>().Claim(network::MetaCurrencyTypes::Chips, 500);
      // The server books the same 500, so the balances agree and only the unfinished claim is
      // wrong.
      client.server.GetWorld()
          .accounts.Find(client.Get<network::StoredCredentials>().GetQvaId())
          ->balances["Credits"] += 500;
      break;
    case Plant::UseAfterFree: {
      GameObject* object = &scene.Create("Planted");
      object->Destroy();
      // With frames of 33 ms this plays four of them, which gives the scene time to dispose of the
      // object before the pointer is used again.
      wait(0.1);
      fmt::print("{}\n", object->Name());
      break;
    }
    case Plant::Text: {
      auto& meter = client.Get<ui::IMainView>().GetItem(ui::MainViewHudItemType::CHIPS)->Object();
      // Without wrapping the text stays on one line and sticks out at the side.
      meter.GetComponentInChildren<Text>()->SetWrapped(false);
      meter.GetComponentInChildren<Text>()->SetText("A text that is far too long for the plate on which it lies");
      break;
    }
    case Plant::Sum: {  // a prize that nobody has paid
      meta::PurchaseBonusState card;
      card.campaignId = "Planted";
      card.award = meta::PurchaseBonusAward{.prize = 123'456, .multiplier = 2};
      client.Get<meta::PurchaseBonusController>().UpdatePurchaseBonusState(card, false);
      wait(3);
      break;
    }
    case Plant::Dialog:
      whileRunning += client.Get<EventManager>().wagerStartSignal.AddListener(
          [&client] { client.Get<CoroutineRunner>().Start(CoInterruptSpin(client.program->Root())); });
      break;
    case Plant::Standstill:  // a win waits for a panel that has closed
      // The callback is empty. What counts is its capture, which keeps the panel open for the
      // client until `whileRunning` is cleared.
      whileRunning += Subscription([open = std::make_shared<Subscriptions>(client.Get<ui::Interruptions>().Open())] {});
      break;
    case Plant::Count:  // a win behind a dialog
      ui::ShowMessage(client.program->Root(), ui::DialogPriority::DEFAULT, "TERMS/TITLE", "TERMS/MESSAGE");
      wait(1);
      {
        auto& sum = scene.Create("Planted").AddComponent<Text>();
        sum.SetSortingLayer(SortingLayer::Celebration);
        // Sixteen amounts, from 1000 to 8500. The wait is part of the loop's step, so each amount
        // lasts at least one frame before the next replaces it.
        for (int amount = 1000; amount < 9000; amount += 500, wait(0.01)) sum.SetText(std::to_string(amount));
      }
      break;
    case Plant::Button:
      for (const GameObject* root : scene.Roots()) {
        for (auto* button : root->GetComponentsInChildren<ui::BaseButton>()) button->ClearButtonPressedEvent();
      }
      break;
    case Plant::Objects:
      // Nothing here destroys them, and a run plants again in every round, so their number grows
      // by 100 each time while the program runs on.
      for (int i = 0; i < 100; ++i) scene.Create("Planted");
      break;
  }
}

}  // namespace velkor::soak
