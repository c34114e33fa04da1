#pragma once

#include "base/async/task_loop.h"
#include "framework/i_loadable.h"
#include "meta/forward.h"
#include "meta/offers/free_gifts.h"
#include "network/controllers/api_controller.h"
#include "network/models/common_response.h"
#include "sequencer/routing/event_action.h"

#include <optional>
#include <string>
#include <string_view>
#include <utility>

namespace velkor::meta {

struct TriggeredOfferResponse {
  Decimal InstantCoinsAmount() const { return awardInfo ? network::TotalAmount(awardInfo->items, "Chips") : Decimal(); }

  std::string result;  // "NoOffer" when there is none
  std::string offerId;
  std::optional<network::AwardInfo> awardInfo;
  std::optional<network::CommonResponseBlock> common;
};
void Describe(Fields& f, TriggeredOfferResponse& r);

class SalesApiController : public network::ApiController {
 public:
  INJECT(SalesApiController(network::ApiDependencies& api)) : ApiController(api, api.endPoints.triggeredAward) {}

  /// The kind says whether the player waits for it. There is no offer when the server refuses, or when it still fails
  /// at a repeated request.
  network::ApiCall<TriggeredOfferResponse> GetTriggeredOffer(std::string_view triggerType, network::CallKind kind) {
    network::Request request = network::Request::Post(GetPath(triggerType));
    request.longestWait = 5;  // the screen is locked
    const auto hasNone = [isRepeated = false](const network::Transaction& failed) mutable {
      const int status = failed.reply.status;
      return std::exchange(isRepeated, true) ? status >= 400 : status / 100 == 4;
    };
    return Send<TriggeredOfferResponse>(kind, MayBeEmpty, std::move(request), {.onFailure = hasNone});
  }
};

/// The document "TriggeredEventsClient".
struct TriggeredEventsClientConfig {
  /// The server's names of the triggers. One without a name isn't asked about.
  struct TriggeredEventIdsInfo {
    std::string freeCoins, lowFunds, highRoller, purchase;
  };

  TriggeredEventIdsInfo triggeredEventIds;
  OrderedMap<std::string, sequencer::EventActionConfig> offers;  // what presents each, by its id
};
void Describe(Fields& f, TriggeredEventsClientConfig& c);

/// Asks the server for a gift or a sale at moments such as running out of chips, and shows it.
class TriggeredOfferController final : public ILoadable {
 public:
  using Dependencies = Uses<ui::ClientConfigLoader, FreeGiftsServices, sequencer::IActionRouter,
                            analytics::IEventTracker, ui::IFelganDialogDisplayer, ui::IMainView,
                            sequencer::ITessivarController, sequencer::PresetEventActionLoader, ui::ViewLockerManager>;

  INJECT(TriggeredOfferController(CoroutineRunner& runner, Dependencies services, SalesApiController& api,
                                  config::ConfigsMap& configs))
      : services_(services), api_(api), configs_(configs), tasks_(runner) {}

  Task<> CoLoad() override;
  const TriggeredEventsClientConfig::TriggeredEventIdsInfo& TriggeredEventIds() const {
    return config_.triggeredEventIds;
  }

  /// A trigger that comes while the server is being asked about another is ignored. The task ends when the player has
  /// seen the gift, whose dialog may lead to another screen: what follows would be lost with this one.
  TaskHandle ProcessTriggeredOfferLogic(std::string triggerType, bool isUnasked = true);
  /// Without an offer, the player gets the preset "HighRollerDialog" or "LowFundsDialog", or else a message. What is
  /// free at the moment comes before the latter.
  TaskHandle OfferChips(bool canReduceBet);

 private:
  Task<> CoProcess(std::string triggerType, std::optional<bool> canReduceBet, bool isUnasked);
  Task<> CoWaitUntilSeen();
  /// False when there is nothing to show.
  bool Show(const std::string& triggerType, const TriggeredOfferResponse& offer, Subscription meters, bool isUnasked);
  void ShowNoOffer(bool canReduceBet);

  Dependencies services_;
  SalesApiController& api_;
  config::ConfigsMap& configs_;
  TriggeredEventsClientConfig config_;
  TaskHandle asking_, showing_;
  TaskScope tasks_;
};

}  // namespace velkor::meta
