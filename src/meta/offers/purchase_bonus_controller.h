#pragma once

#include "base/async/task_loop.h"
#include "base/decimal.h"
#include "meta/forward.h"
#include "network/controllers/api_controller.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/dialogs/dialog_waits.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::meta {

struct PurchaseBonusAward {
  Decimal prize, multiplier;
};

/// A campaign in which a number of purchases earns a prize.
struct PurchaseBonusState {
  std::string campaignId;
  std::vector<Decimal> potentialMultipliers;
  Decimal maxEstimatedPrize, minEstimatedPrize;
  int targetCount = 0;
  std::vector<Decimal> purchases;           // the chips of each
  std::optional<PurchaseBonusAward> award;  // in the reply to the purchase that reached the target
  std::optional<DateTime> endDate;
};
void Describe(Fields& f, PurchaseBonusState& s);

class PurchaseBonusApiController : public network::ApiController {
 public:
  INJECT(PurchaseBonusApiController(network::ApiDependencies& api)) : ApiController(api, api.endPoints.purchase) {}

  network::ApiCall<PurchaseBonusState> GetPurchaseBonusState() {
    return Send<PurchaseBonusState>(Background, MayBeEmpty, network::Request::Get(GetPath("bonus", "state")));
  }
};

/// Keeps the campaign's state and its timer, which has the tag "PurchaseBonus". A purchase opens the preset
/// "PurchaseBonusSpinDialog" if it has won the prize, and otherwise "PurchaseBonusProgressDialog". Both get the
/// purchases as "Count" and the missing ones as "AvailableCount". "Amount" and "Multiplier" are those of the prize;
/// before that the highest estimate, which further purchases change, and the lowest multiplier.
class PurchaseBonusController {
 public:
  using Dependencies = Uses<ui::DialogServices, analytics::IEventTracker, sequencer::PresetEventActionLoader>;

  INJECT(PurchaseBonusController(CoroutineRunner& runner, Dependencies services, PurchaseBonusApiController& api,
                                 ActiveTimersModel& timers, EventManager& events))
      : services_(services), api_(api), timers_(timers), events_(events), tasks_(runner) {}

  const PurchaseBonusState& State() const { return state_; }
  /// Unless it is quiet, the task ends when the player has seen the progress, and any prize.
  TaskHandle UpdatePurchaseBonusState(PurchaseBonusState state, bool quiet);
  /// Asks the server.
  TaskHandle Refresh() { return tasks_.Start(CoRefresh()); }

 private:
  Task<> CoRefresh();
  Task<> CoShow(PurchaseBonusState state);

  Dependencies services_;
  PurchaseBonusApiController& api_;
  ActiveTimersModel& timers_;
  EventManager& events_;
  PurchaseBonusState state_;
  TaskScope tasks_;
};

}  // namespace velkor::meta
