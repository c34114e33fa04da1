/*
 * Connects the view's signals to the draw service, the sequencer events, the dialogs and the
 * analytics. A press that passes the checks hands a CoDraw to Play; it starts the machine, asks
 * the server, stops the machine, shows the prize and resets. A failed draw skips the reveal and
 * the prize but still stops and resets its machine. The page number is passed from step to step,
 * because the current page can change meanwhile.
 */
#include "games/casual/gacha/basic_gacha_controller.h"

#include "analytics/bi_event_facts.h"
#include "analytics/events/award_details.h"
#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/log/log.h"
#include "games/casual/gacha/collection_celebration.h"
#include "meta/collections/collection_inventory_controller.h"
#include "meta/draws/basic_gacha_api_controller.h"
#include "network/i_network_error_handler.h"
#include "network/transport/network_manager.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_executor.h"
#include "social/partner/i_brask_event_tracker.h"
#include "ui/dialogs/dialog_waits.h"
#include "ui/dialogs/i_felgan_dialog_displayer.h"

namespace velkor::casual {

using analytics::AWSBIEventDetails;
using network::AwardInfo;
namespace BIEventsList = analytics::BIEventsList;

BasicGachaController::BasicGachaController(Dependencies services, BasicGachaView& view,
                                           sequencer::IEventExecutor& events)
    : PremiumGameController(services, {ui::LockerResponsible::GachaGame, BIEventsList::GachaGameLoadStart,
                                       BIEventsList::GachaGameLoadComplete}),
      services_(services),
      view_(view),
      events_(events) {
  subscriptions_ += view.DrawPressedSignal().AddListener(
      [this](int page, const GachaCostTier& tier) { DrawButtonPressed(page, tier); });
  // The listener itself can't wait, so the page event runs as a task of its own.
  subscriptions_ += view.PageChangedSignal().AddListener(
      [this](int page) { services_.Get<CoroutineRunner>().Start(CoPageChanged(page)); });
}

Task<> BasicGachaController::CoIntro() {
  co_await PremiumGameController::CoIntro();
  AWSBIEventDetails details;
  details.lobbyName = AWSBIEventDetails::kLobbyGacha;
  services_.Get<analytics::IEventTracker>().LogEvent(BIEventsList::LobbyViewed, details);
}

Task<> BasicGachaController::CoPageChanged(int page) {
  // Awaited first, so the view is logged only after the event is done.
  co_await events_.DoEvent(BasicGachaEvent::DrawerChanged);
  AWSBIEventDetails details;
  details.gachaId = view_.GetDrawer(page).Config().id;
  Log(BIEventsList::ViewGacha, std::move(details));
}

void BasicGachaController::DrawButtonPressed(int page, const GachaCostTier& tier) {
  // Comes before the network check, so a press that can't play opens no dialog.
  if (!CanPlay()) return;
  if (!services_.Get<network::NetworkManager>().IsReachable()) {
    return services_.Get<network::INetworkErrorHandler>().ShowNetworkUnreachableDialog({}, {});
  }
  // CoCreateDrawButton makes no button for a tier without currencies, so there is a front. It is
  // also the price on the button. If it isn't in Premium, the press starts nothing.
  const auto [currency, cost] = tier.currencies.front();
  if (currency == network::DeltaCurrencyType::Premium) Play(cost, CoDraw(page, tier.costTierId, cost));
}

// The tier id is a copy, because the coroutine outlives the press that brought it.
Task<> BasicGachaController::CoDraw(int page, std::string costTierId, int cost) {
  // Held across all the waits below. The reference stays good because the view's pages_ grows only
  // while CoInit builds the drawers.
  DrawerView& drawer = view_.GetDrawer(page);
  const DrawerConfig& config = drawer.Config();
  view_.ShowPage(page);
  Subscription dialogsHeldBack =
      services_.Get<ui::IDialogQueueManager>().SuppressDialogsUnderPriority(ui::DialogsHeldBackBy::Spin);
  // Not awaited yet, so the machine starts while the request is under way.
  const TaskHandle starting = services_.Get<CoroutineRunner>().Start(CoStartDrawer(page));
  events_.DoEvent(BasicGachaEvent::DrawStart);

  const meta::DrawRequest request{std::move(costTierId), services_.Get<meta::GachaCheatData>().Take()};
  const auto draw = co_await services_.Get<meta::BasicGachaApiController>().DoDraw(config.id, request);
  // A failed draw and a reply without an AwardEvent both end up with a default award. SetResult
  // changes nothing unless there is exactly one item.
  const AwardInfo award = draw ? draw->awardEvent.value_or(AwardInfo()) : AwardInfo();
  if (draw) {
    if (!draw->awardEvent) services_.Get<Named<Logger, "OMBRANT">>().Warn("The draw has no AwardEvent.");
    LogDraw(page, cost, award);
    // Milliseconds to seconds: 2500 waits 2.5 seconds after the reply.
    if (config.drawDuration > 0) co_await RealSeconds(config.drawDuration / 1000);
  } else {
    RestoreBalances(draw.hasEndedPlay);
  }
  // The reply may be quicker than the start. Without this wait, DrawerStop could be raised before
  // DrawStart() has run.
  co_await starting;

  co_await events_.DoEvent(BasicGachaEvent::DrawStop);
  // Comes before DrawerStop and DrawStop(), so that the animators have their parameters when the
  // machine stops.
  drawer.SetResult(award);
  co_await RaiseOnDrawer(BasicGachaEvent::DrawerStop, page);
  drawer.DrawStop();
  if (draw) {
    co_await events_.DoEvent(BasicGachaEvent::Reveal);
    drawer.Reveal();
    // The hold on the dialogs moves into CoShowResult, which ends it as soon as the award dialog
    // has been requested. An empty subscription stays behind, so the End() below matters for a
    // failed draw.
    co_await CoShowResult(page, award, std::exchange(dialogsHeldBack, {}));
  }
  dialogsHeldBack.End();
  co_await events_.DoEvent(BasicGachaEvent::Reset);
  drawer.Reset();
}

Task<> BasicGachaController::CoStartDrawer(int page) {
  co_await RaiseOnDrawer(BasicGachaEvent::DrawerStart, page);
  view_.GetDrawer(page).DrawStart();
}

Task<> BasicGachaController::CoShowResult(int page, AwardInfo award, Subscription dialogsHeldBack) {
  co_await NextFrame();
  const TaskHandle showing = services_.Get<ui::IFelganDialogDisplayer>().ShowAward(ui::AwardDialogType::Gacha, award);
  dialogsHeldBack.End();  // only now, or a hint would open and be covered by the prize
  co_await showing;
  // The dialogs that were held back have their turn before the inventory and the celebration.
  co_await services_.Get<ui::IDialogQueueManager>().WaitForAllDialogsFinished();
  if (auto* inventory = view_.GetInventory(page)) co_await inventory->UpdatePreCompletionAward();
  co_await services_.Get<CollectionCelebration>().CoCelebrate(std::move(award));
  // Looked up again rather than kept across the celebration, so that null is checked afresh.
  if (auto* inventory = view_.GetInventory(page)) co_await inventory->UpdatePostCompletionAward();
}

TaskHandle BasicGachaController::RaiseOnDrawer(BasicGachaEvent event, int page) {
  const auto params = services_.Get<sequencer::ICommonEventParamsFactory>().CreateEventParams();
  // The name tells the machines apart; the page's scene object is created with it too.
  params->target = view_.GetDrawer(page).Config().name;
  return events_.DoEvent(event, params);
}

void BasicGachaController::LogDraw(int page, int cost, const AwardInfo& award) {
  services_.Get<social::IBraskEventTracker>().LogGachaDraw();
  AWSBIEventDetails details;
  details.gachaId = view_.GetDrawer(page).Config().id;
  // DrawButtonPressed plays for Premium only, so the whole cost belongs here and the other two are
  // zero.
  details.premiumDown = Decimal(cost);
  details.premiumSilverDown = details.premiumGoldDown = Decimal(0);
  details.premiumUp = TotalAmount(award.items, "Premium");
  details.premiumSilverUp = TotalAmount(award.items, "PremiumSilver");
  details.premiumGoldUp = TotalAmount(award.items, "PremiumGold");
  details.chipsUp = TotalAmount(award.items, "Chips");
  analytics::AddCollectibleAwardInfo(details, award.items);
  // Counts this draw as well: after 4 draws the next one reports 5.
  details.numSpinsThisSession = ++services_.Get<PremiumGameCounts>().numDraws;
  services_.Get<analytics::BIEventFacts>().AddNewInstallCheck(details);
  Log(BIEventsList::GachaDraw, std::move(details));
}

}  // namespace velkor::casual
