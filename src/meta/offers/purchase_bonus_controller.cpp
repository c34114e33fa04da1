/*
 * Stores the state of the purchase bonus, sets its timer, tells the listeners and, unless it is to
 * be quiet, shows the fitting dialog. A state from a caller and one fetched by CoRefresh both pass
 * through UpdatePurchaseBonusState, so state, timer and event change together. CoShow works on its
 * own copy, which a later update can't change under it.
 */
#include "meta/offers/purchase_bonus_controller.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "framework/event_manager.h"
#include "meta/timers/active_timers_model.h"
#include "sequencer/init_data.h"
#include "sequencer/params/event_params.h"
#include "ui/dialogs/dialog_waits.h"

namespace velkor::meta {

using sequencer::EventActionPreset;

void Describe(Fields& f, PurchaseBonusAward& a) { f("Prize", a.prize)("Multiplier", a.multiplier); }

void Describe(Fields& f, PurchaseBonusState& s) {
  f("CampaignId", s.campaignId)("PotentialMultipliers", s.potentialMultipliers)("MaxEstimatedPrize",
                                                                                s.maxEstimatedPrize);
  f("MinEstimatedPrize", s.minEstimatedPrize)("TargetCount", s.targetCount)("Purchases", s.purchases)("Award", s.award)(
      "EndDate", s.endDate);
}

TaskHandle PurchaseBonusController::UpdatePurchaseBonusState(PurchaseBonusState state, bool quiet) {
  state_ = std::move(state);
  timers_.RunUntil("~PurchaseBonus", {"PurchaseBonus"}, state_.endDate.value_or(DateTime()));
  // Sent after the state is stored, so a listener that calls State() gets the new one.
  events_.purchaseBonusDataUpdated.Dispatch();
  // An empty campaign id means that no campaign runs: the state is still stored and announced, but
  // there is nothing to show.
  return quiet || state_.campaignId.empty() ? TaskHandle() : tasks_.Start(CoShow(state_));
}

Task<> PurchaseBonusController::CoRefresh() {
  auto state = co_await api_.GetPurchaseBonusState();
  if (state) {
    // Quiet, so a refresh renews the numbers without opening a dialog.
    UpdatePurchaseBonusState(std::move(*state), true);
    co_return;
  }
  // A failed call leaves the state and the timer as they were, and just its status is logged.
  analytics::AWSBIEventDetails details;
  details.errorCode = std::to_string(state.status);
  services_.Get<analytics::IEventTracker>().LogEvent(analytics::BIEventsList::PurchaseBonusError, details);
}

Task<> PurchaseBonusController::CoShow(PurchaseBonusState state) {
  const int count = static_cast<int>(state.purchases.size());
  // With a target of 5 and 3 purchases, an award in the state is dropped and the progress dialog
  // is chosen. At 5 the award stays, if there is one, and leads to the spin dialog.
  if (count < state.targetCount) state.award.reset();  // what the full card would bring
  const EventActionPreset preset =
      state.award ? EventActionPreset::PurchaseBonusSpinDialog : EventActionPreset::PurchaseBonusProgressDialog;
  const auto& presets = services_.Get<sequencer::PresetEventActionLoader>();
  // Comes before the tracking, so a dialog that can't be shown isn't logged either.
  if (!presets.HasPreset(preset)) co_return;

  analytics::AWSBIEventDetails details;
  details.campaignId = state.campaignId;
  details.currentStampCount = count;
  details.targetStampCount = state.targetCount;
  details.purchasesForPurchaseBonus = state.purchases;
  if (state.award) details.awardCollected = state.award->prize;
  services_.Get<analytics::IEventTracker>().LogEvent(state.award ? analytics::BIEventsList::CompletePurchaseBonusGame
                                                                 : analytics::BIEventsList::PurchaseBonusDialogPopUp,
                                                     details);

  // Without an award, multipliers of 2, 3 and 5 give the highest estimated prize with a multiplier
  // of 2. An award replaces both values below.
  PurchaseBonusAward award{.prize = state.maxEstimatedPrize, .multiplier = 0};
  if (!state.potentialMultipliers.empty()) award.multiplier = std::ranges::min(state.potentialMultipliers);
  if (state.award) award = *state.award;
  auto data = std::make_shared<sequencer::InitData>();
  // The values are copied, so the function doesn't depend on this coroutine's frame. With 3 of 5
  // purchases made, 2 are missing.
  data->baseData = [award, count, missing = state.targetCount - count](sequencer::EventParams& params) {
    params.count = count;
    params.availableCount = missing;
    params.amount = award.prize;
    params.multiplier = award.multiplier;
  };
  sequencer::EventAction dialog = presets.GetActionFromPreset(preset).WithInitData(std::move(data));
  dialog.isUnasked = true;
  // Waiting here is what makes a caller such as CoFollowPurchase wait for the dialog.
  co_await ui::CoShowDialog(services_, std::move(dialog));
}

}  // namespace velkor::meta
