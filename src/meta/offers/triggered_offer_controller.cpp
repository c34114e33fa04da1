/*
 * Asks the server for an offer, shows its award, its sale or both, and falls back to campaigns and
 * dialogs when there is none. ProcessTriggeredOfferLogic and OfferChips both start CoProcess, and
 * asking_ lets only one run at a time. The optional canReduceBet carries the route: empty for a
 * plain trigger, false for low funds, true for a high roller. Show leaves the award's task in
 * showing_, where CoWaitUntilSeen picks it up.
 */
#include "meta/offers/triggered_offer_controller.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "config/configs_map.h"
#include "sequencer/campaigns/i_tessivar_controller.h"
#include "sequencer/init_data.h"
#include "sequencer/params/event_params_overlays.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/client_config_loader.h"
#include "ui/dialogs/dialog_waits.h"
#include "ui/dialogs/i_felgan_dialog_displayer.h"
#include "ui/hud/i_main_view.h"
#include "ui/view_locker_manager.h"

namespace velkor::meta {

using sequencer::EventActionPreset;

void Describe(Fields& f, TriggeredOfferResponse& r) {
  f("Result", r.result)("OfferId", r.offerId)("AwardInfo", r.awardInfo)("Common", r.common);
}

void Describe(Fields& f, TriggeredEventsClientConfig::TriggeredEventIdsInfo& i) {
  f("FreeCoins", i.freeCoins)("LowFunds", i.lowFunds)("HighRoller", i.highRoller)("Purchase", i.purchase);
}

void Describe(Fields& f, TriggeredEventsClientConfig& c) {
  f("TriggeredEventIds", c.triggeredEventIds)("Offers", c.offers);
}

Task<> TriggeredOfferController::CoLoad() {
  // If no config comes, config_ stays as it was, at first with empty ids. OfferChips then skips
  // the server and goes straight to the fallback.
  if (const auto config =
          co_await configs_.GetYendraConfig<TriggeredEventsClientConfig>(config::ConfigKeys::TriggeredEventsClient))
    config_ = *config;
}

TaskHandle TriggeredOfferController::ProcessTriggeredOfferLogic(std::string triggerType, bool isUnasked) {
  // The check for an empty trigger keeps it from matching an id that the config leaves empty.
  if (!triggerType.empty() && triggerType == TriggeredEventIds().lowFunds) return OfferChips(false);
  if (!triggerType.empty() && triggerType == TriggeredEventIds().highRoller) return OfferChips(true);
  // The empty optional marks a trigger that isn't about chips, which gets a background request and
  // no fallback dialog.
  if (!asking_.IsRunning()) asking_ = tasks_.Start(CoProcess(std::move(triggerType), {}, isUnasked));
  // Started even if the trigger was ignored; the caller then waits for the request that is already
  // running.
  return tasks_.Start(CoWaitUntilSeen());
}

Task<> TriggeredOfferController::CoWaitUntilSeen() {
  co_await asking_;
  // When two callers wait, the first to get here takes the handle and the other finds an empty
  // one.
  co_await std::exchange(showing_, {});  // the next may come before it is seen
}

TaskHandle TriggeredOfferController::OfferChips(bool canReduceBet) {
  const auto& ids = TriggeredEventIds();
  if (!asking_.IsRunning())
    asking_ = tasks_.Start(CoProcess(canReduceBet ? ids.highRoller : ids.lowFunds, canReduceBet, false));
  // Covers the request and the fallback, but not the time an award stays on the screen.
  return asking_;
}

Task<> TriggeredOfferController::CoProcess(std::string triggerType, std::optional<bool> canReduceBet, bool isUnasked) {
  if (!triggerType.empty() && services_.Get<ui::ClientConfigLoader>().ClientMetaConfig().goBrokeEnabled) {
    // Ends with this block, so the fallback below starts without this lock.
    const Subscription lock = services_.Get<ui::ViewLockerManager>().Lock(ui::LockerResponsible::TriggeredOfferFlow);
    Subscription meters = services_.Get<ui::IMainView>().HoldMeters();
    using enum network::CallKind;
    // The test is whether the optional holds a value, not which one: low funds, where it holds
    // false, is interactive too.
    const auto offer = co_await api_.GetTriggeredOffer(triggerType, canReduceBet ? Interactive : Background);
    if (offer && offer->result != "NoOffer" && Show(triggerType, *offer, std::move(meters), isUnasked)) co_return;
    // A notice has told the player. If the gift is lost with the reply, its chips follow.
    if (!offer && offer.status < 400 && canReduceBet) co_return;
  }
  // Reached without a trigger name, with goBrokeEnabled off, or when the request brought nothing
  // to show.
  auto& campaigns = services_.Get<sequencer::ITessivarController>();
  if (canReduceBet) {
    ShowNoOffer(*canReduceBet);
    campaigns.TriggerEvent(*canReduceBet ? "SlotsHighRoller" : "SlotsLowFunds");
  } else if (triggerType == TriggeredEventIds().purchase) {
    // Any other plain trigger ends here without a word to the player.
    campaigns.TriggerEvent("PostPurchaseAwardDialogClosed");
  }
}

bool TriggeredOfferController::Show(const std::string& triggerType, const TriggeredOfferResponse& offer,
                                    Subscription meters, bool isUnasked) {
  auto& tracker = services_.Get<analytics::IEventTracker>();
  analytics::AWSBIEventDetails details;
  details.campaignId = offer.offerId;
  if (offer.awardInfo) {
    details.chipsUp = offer.InstantCoinsAmount();
    tracker.LogEvent(analytics::BIEventsList::GoBrokeAward, details);
    // An award without chips has an amount of 0 and is logged as an award only.
    if (details.chipsUp > 0) tracker.LogEvent(analytics::BIEventsList::GoBrokeFreeCoins, details);
    // The callback does nothing but carry the hold: the meters wait for as long as a copy of it
    // exists. The shared pointer lets copies share one hold.
    showing_ = services_.Get<ui::IFelganDialogDisplayer>().ShowAward(
        ui::AwardDialogType::FelganAward, *offer.awardInfo,
        [hold = std::make_shared<Subscription>(std::move(meters))] {}, isUnasked);
  }
  // Null for an offer id that the config doesn't know. Without an award, such an offer counts as
  // nothing to show.
  const sequencer::EventActionConfig* sale = config_.offers.Find(offer.offerId);
  if (sale) {
    tracker.LogEvent(analytics::BIEventsList::GoBrokeDiaogPopUp, details);
    sequencer::EventAction action = services_.Get<sequencer::PresetEventActionLoader>().CreateEventAction(*sale);
    action.isUnasked = isUnasked;
    action.initData = std::make_shared<sequencer::InitData>(sequencer::InitData{
        .baseData = sequencer::TriggeredOfferEventParamsOverlay{triggerType, offer.InstantCoinsAmount()}});
    services_.Get<sequencer::IActionRouter>().StartAction(action);
  }
  // Either one is enough to keep CoProcess from falling back.
  return offer.awardInfo || sale;
}

void TriggeredOfferController::ShowNoOffer(bool canReduceBet) {
  // The order of the two conditions matters, since OfferFreeChips opens a dialog as it answers. A
  // high roller must not reach it.
  if (!canReduceBet && OfferFreeChips(services_)) return;
  const EventActionPreset preset =
      canReduceBet ? EventActionPreset::HighRollerDialog : EventActionPreset::LowFundsDialog;
  if (services_.Get<sequencer::PresetEventActionLoader>().HasPreset(preset)) {
    services_.Get<sequencer::IActionRouter>().StartAction(preset);
  } else {
    // The last resort, for when the config has no preset for this case.
    ui::ShowMessage(services_, ui::DialogPriority::PURCHASE, "DIALOG/LOW_FUNDS_TITLE",
                    canReduceBet ? "DIALOG/LOW_FUNDS_REDUCE_BET" : "DIALOG/LOW_FUNDS_CONTENT");
  }
}

}  // namespace velkor::meta
