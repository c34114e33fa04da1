/*
 * Sends cheat requests to the server and passes the replies on to the game. Some methods give Send
 * a callback that stores or shows the reply, and detach the call so that it goes on without them.
 * Others return the call itself and leave the reply to whoever awaits it. The balance cheats share
 * SendAndShow and the quest cheats share Change, which hold what has to happen after a reply.
 */
#include "devtools/cheats/cheat_api_controllers.h"

#include "base/log/log.h"
#include "meta/collections/collection_data_model.h"
#include "meta/hourly_bonus/hourly_bonus_model.h"
#include "meta/quests/quest_meta_model.h"
#include "ui/hud/i_main_view.h"

namespace velkor::devtools {

using meta::QuestType;
using network::ApiCallbackResult;
using network::Request;

namespace {

/// A reply that is the common block itself.
struct BlockReply {
  // Filled from the start, because Describe and the callback in SendAndShow dereference it without
  // asking, and the reply may be empty.
  std::optional<network::CommonResponseBlock> common = network::CommonResponseBlock();
};
void Describe(Fields& f, BlockReply& r) { Describe(f, *r.common); }

}  // namespace

TaskHandle BalancesCheatApiController::SetBalances(network::Balances balances) {
  // The request replaces all balances, so callers have to fill in those that shall stay;
  // BalanceCheats starts from the current ones.
  balances.deltas.clear();
  return SendAndShow(Request::Put(GetPath(), Write(balances)));
}

TaskHandle BalancesCheatApiController::LPMinusOne() { return SendAndShow(Request::Post(GetPath("CheatToLPMinusOne"))); }

TaskHandle BalancesCheatApiController::ToLevel(int level) {
  return SendAndShow(Request::Post(GetPath("CheatToLevel"), Json::Object({{"Level", level}})));
}

TaskHandle BalancesCheatApiController::ConvertGLP() {
  log_.Info("Converting glp to lp");
  return Send(Interactive, Request::Post(GetPath("convertGLP"), Json::Object({{"date", "2017-01-01"}}))).Detach();
}

// The call is detached, but its handle is returned: BalanceCheats awaits it before the next change
// may start.
TaskHandle BalancesCheatApiController::SendAndShow(Request request) {
  const auto show = [this](BlockReply& reply) {
    if (!reply.common->levelUpEvent) services_.Get<ui::IMainView>().ResetMeters();  // or else the level-up does it
    return ApiCallbackResult::Ok;
  };
  return Send<BlockReply>(Interactive, MayBeEmpty, std::move(request), {}, show).Detach();
}

TaskHandle CollectionsCheatApiController::SetCollectibleIdUnlock(std::string_view collectibleId) {
  // Nothing changes on the device when the request is sent; the model gets its new states from the
  // reply.
  const auto store = [this](network::CollectionStates& states) {
    services_.Get<meta::CollectionDataModel>().SetUpdatedCollectionStates(states);
    return ApiCallbackResult::Ok;
  };
  return Send<network::CollectionStates>(Interactive, MayBeEmpty, Request::Post(GetPath(collectibleId, "cheat")), {},
                                         store)
      .Detach();
}

TaskHandle HourlyBonusCheatApiController::ForceHourlyBonusReady() {
  const auto logFailure = [this](const network::Transaction&) {
    log_.Error("Failed to reset Hourly Bonus Timer.");
    return false;
  };
  const auto store = [this](network::HourlyBonusCheat& reply) {
    log_.Info("Successfully reset Hourly Bonus Timer.");
    // The time is the one in the reply and isn't computed from the device's clock.
    services_.Get<meta::HourlyBonusModel>().SetHourlyBonus(reply.nextHourlyBonusAt);
    return ApiCallbackResult::Ok;
  };
  const Request request = Request::Post(GetPath("cheatforcehourlybonusready"));
  return Send<network::HourlyBonusCheat>(Interactive, MayBeEmpty, request, {.onFailure = logFailure}, store).Detach();
}

// Neither this nor GetVelkorCounterStates stores anything. The caller gets the call, and with it
// the counter states.
VelkorCounterCheatApiController::Call VelkorCounterCheatApiController::ChangeVelkorCounterId(
    std::string_view gameId, std::string_view counterId, const network::VelkorCounterCheatRequest& change) {
  return Send<network::VelkorCounterStatesModel>(
      Interactive, MayBeEmpty, Request::Post(GetPath(gameId, "counter", counterId, "cheat"), change.ToJson()));
}

VelkorCounterCheatApiController::Call VelkorCounterCheatApiController::GetVelkorCounterStates(std::string_view gameId) {
  return Send<network::VelkorCounterStatesModel>(Interactive, MayBeEmpty,
                                                 Request::Get(GetPath(gameId, "counter", "cheat", "state")));
}

void QuestsCheatApiController::SetPoint(const Decimal& points) {
  Change("points", quests_.GetActiveQuest(QuestType::Campaign).get(), Json::Object({{"Points", points}}));
}

void QuestsCheatApiController::PointsDelta(const Decimal& pointsDelta) {
  Change("pointsDelta", quests_.GetActiveQuest(QuestType::Campaign).get(),
         Json::Object({{"PointsDelta", pointsDelta}}));
}

void QuestsCheatApiController::SetMileStone(int milestoneIndex) {
  // The Saga is only the substitute for a missing Campaign. If there is neither, Change gets a
  // null pointer and sends nothing.
  const auto campaign = quests_.GetActiveQuest(QuestType::Campaign);
  Change("milestone", (campaign ? campaign : quests_.GetActiveQuest(QuestType::Saga)).get(),
         Json::Object({{"MilestoneIndex", milestoneIndex}}));
}

void QuestsCheatApiController::DeleteQuest() {
  // The last argument makes Change empty the quest model before it applies the reply.
  Change("delete", quests_.GetQuestToDisplay(QuestType::Campaign).get(), Json::Object(), true);
}

// Unlike Change, this leaves the quest model alone and hands the state to the caller.
network::ApiCall<Json> QuestsCheatApiController::QueryQuestState() {
  return Send<Json>(Interactive, MayBeEmpty, Request::Get(GetPath("state")));
}

// The quest is used only until this returns. Callers pass a pointer from a temporary that is gone
// when the reply comes, so the callback must not capture it; the flag is captured by value for the
// same reason.
void QuestsCheatApiController::Change(std::string_view what, const meta::QuestModel* quest, Json body,
                                      bool resetsModel) {
  if (!quest) return;
  // An empty id is left out of the body altogether.
  if (!quest->QuestId().empty()) body.Set("QuestId", quest->QuestId());
  const auto apply = [this, resetsModel](Json& state) {
    // The order matters: a reset after the update would discard the state that has just come, and
    // the offers are refreshed last so that they follow from the new state.
    if (resetsModel) quests_.Reset();
    quests_.UpdateNonPreviewQuestState(state);
    if (resetsModel) quests_.RefreshOffers();
    return ApiCallbackResult::Ok;
  };
  Send<Json>(Interactive, MayBeEmpty, Request::Post(GetPath("cheat", what), body), {}, apply).Detach();
}

// There is no callback here, so whatever has to follow the reset is up to the caller who awaits
// it.
network::ApiCall<> ResetApiController::ResetPlayer() { return Send(Background, Request::Delete(GetPath("device"))); }

// The delta travels as text and the reply is a time for the caller; no clock on the device is
// changed here.
network::ApiCall<DateTime> ServerCheatApiController::AppleServerTimeDelta(TimeSpan delta) {
  return Send<DateTime>(Interactive, MayBeEmpty,
                        Request::Post(GetPath("timeDelta"), Json::Object({{"TimeDeltaCheat", ToText(delta)}})));
}

}  // namespace velkor::devtools
