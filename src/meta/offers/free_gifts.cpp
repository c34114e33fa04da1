/*
 * Picks one free gift for a player short of chips and shows a dialog whose button takes it. The
 * daily gift is checked first, then letters, then the hourly bonus, and the first that is there
 * ends the search. Until the button is pressed, nothing is collected; the dialog just stores the
 * action.
 */
#include "meta/offers/free_gifts.h"

#include "meta/hourly_bonus/hourly_bonus_model.h"
#include "meta/punch_cards/pellaq_controller.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "social/inbox/inbox_meta_model.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"

#include <algorithm>

namespace velkor::meta {

namespace {

using sequencer::EventActionPreset;

bool HasGifts(const social::InboxMetaModel& inbox) {
  return std::ranges::any_of(inbox.ServerMessages(),
                             [](const auto& letter) { return !letter.awardInfo.items.empty(); });
}

void Offer(FreeGiftsServices services, std::string message, std::function<void()> take) {
  ui::GenericDialog dialog;
  dialog.title = "DIALOG/LOW_FUNDS_TITLE";
  dialog.message = std::move(message);
  dialog.ok = "DIALOG/CURRENCY_AWARDS_BUTTON";
  dialog.okPressed = [take = std::move(take)](ui::Dialog&) { take(); };
  services.Get<ui::ILegacyDialogFactory>().ShowDialog(ui::DialogPriority::PURCHASE, dialog);
}

}  // namespace

bool OfferFreeChips(FreeGiftsServices services) {
  auto& dailyGift = services.Get<PellaqController>();
  auto& hourlyBonus = services.Get<HourlyBonusModel>();
  if (dailyGift.IsOffered() && dailyGift.IsAvailableToday()) {
    // The button's action refers to the controller itself, so that has to outlive the dialog.
    Offer(services, "DIALOG/FREE_DAILY_GIFT", [&dailyGift] { dailyGift.TryShowPellaqDialog(true); });
  } else if (services.Get<sequencer::PresetEventActionLoader>().HasPreset(EventActionPreset::Inbox) &&
             HasGifts(services.Get<social::InboxMetaModel>())) {
    // Without the inbox preset this button would have nothing to open, so letters with gifts are
    // then passed over and the hourly bonus gets its turn.
    Offer(services, "DIALOG/FREE_LETTERS",
          [services] { services.Get<sequencer::IActionRouter>().StartAction(EventActionPreset::Inbox); });
  } else if (hourlyBonus.IsReady()) {
    Offer(services, "DIALOG/FREE_HOURLY_BONUS", [&hourlyBonus] { hourlyBonus.Collect(); });
  } else {
    // No dialog was shown, which leaves the caller free to show its own.
    return false;
  }
  return true;
}

}  // namespace velkor::meta
