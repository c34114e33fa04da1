/*
 * Runs a dialog with a row of daily cards and the awards for claiming today's. The constructor
 * settles the awards and day indexes, with debug values taking precedence over the real ones.
 * CoBuildCards then lays out the cards, lines the row up with a target and plays the first show. A
 * claim goes to the server through the controller, and its success is raised as an event.
 * Sequences learn about all of this from events, whose parameters are filled here from the row,
 * the cards and the awards.
 */
#include "meta/punch_cards/element_pellaq_cards_decorator.h"

#include "base/containers/collections.h"
#include "base/log/log.h"
#include "config/i_asset_bundle_loader.h"
#include "config/localizer.h"
#include "engine/scene/scene.h"
#include "engine/templates/templates.h"
#include "framework/context.h"
#include "meta/punch_cards/pellaq_controller.h"
#include "network/i_network_error_handler.h"
#include "network/transport/network_manager.h"
#include "sequencer/params/event_params.h"
#include "sequencer/playback/raise_event.h"
#include "sequencer/views/view_lookup.h"
#include "ui/elements/params/root_event_params_factory.h"

namespace velkor::meta {

using sequencer::EventParams;
using enum PellaqAwardType;

ElementPellaqCardsDecorator::ElementPellaqCardsDecorator(Dependencies element, PellaqController& controller,
                                                         Named<Logger, "LUNET"> log)
    : element_(element),
      controller_(controller),
      log_(log),
      row_(controller.CardsData()),
      isReopened_(controller.Config().debug.isReopened.value_or(!controller.IsAvailableToday())) {
  const PellaqDebugData& debug = controller.Config().debug;
  const std::pair<PellaqAwardType, const std::optional<Decimal>&> kinds[] = {{Chips, debug.chipWin},
                                                                             {Premium, debug.premiumWin},
                                                                             {PremiumSilver, debug.premiumSilverWin},
                                                                             {PremiumGold, debug.premiumGoldWin},
                                                                             {Consumable, debug.boosterWin}};
  for (const auto& [type, override] : kinds) {
    // A debug value counts even when it is zero: with 500 in the row and an override of 0, the
    // award is left out.
    if (const Decimal value = override.value_or(row_.GetAward(type)); value > 0) awards_.push_back({type, value});
  }
  // The extra award is added even with a value of zero, and it must stay the last entry, because
  // AddCommonParams reads it from the back of the list. The debug type is used only together with
  // a debug amount.
  awards_.push_back({debug.extraWinAmount ? debug.extraWinType : row_.extraAward.awardType,
                     debug.extraWinAmount.value_or(row_.extraAward.value), true});
  row_.todayIndex = debug.todayIndex.value_or(row_.todayIndex);
  row_.lastDayIndex = debug.lastDayIndex.value_or(row_.lastDayIndex);
}

// Covers regular awards only. They come before the extra one in the list, so a type that has both
// gives the regular value; if chips are only the extra award, the chip win is zero.
Decimal ElementPellaqCardsDecorator::GetWin(PellaqAwardType type) const {
  const ShowAwardData* award = FindBy(awards_, type, &ShowAwardData::type);
  return award && !award->isExtraAward ? award->value : Decimal();
}

std::shared_ptr<EventParams> ElementPellaqCardsDecorator::CreateEventParams() {
  std::shared_ptr<EventParams> params = element_.Get<ui::RootEventParamsFactory>().CreateEventParams();
  AddCommonParams(*params);
  return params;
}

void ElementPellaqCardsDecorator::AddCommonParams(EventParams& params) const {
  params.isReopened = isReopened_;
  params.missedDays = row_.todayIndex - row_.lastDayIndex;
  // Card names are empty until the cards in question have been built.
  params.todayCard = GetCardName(row_.todayIndex);
  params.lastDayCard = GetCardName(row_.lastDayIndex);
  params.chipWin = GetWin(Chips);
  params.premiumWin = GetWin(Premium);
  params.premiumSilverWin = GetWin(PremiumSilver);
  params.premiumGoldWin = GetWin(PremiumGold);
  params.boosterWin = GetWin(Consumable);
  params.extraWinType = EnumName(awards_.back().type);
  params.extraWinAmount = awards_.back().value;
}

std::string ElementPellaqCardsDecorator::GetCardName(int index) const {
  // The index can lie outside the row, the row may still be under construction, and a card's
  // object may be gone; each gives an empty name.
  const bool exists = index >= 0 && index < std::ssize(cards_) && cards_[index];
  return exists ? element_.Get<sequencer::ViewLookup>().GetFullNameOfObject(*cards_[index]) : std::string();
}

Task<> ElementPellaqCardsDecorator::CoBuildCards(sequencer::ArgsParams params) {
  const auto& views = element_.Get<sequencer::ViewLookup>();
  // A wrong number of arguments or a missing container leaves the target null as well, so one
  // check covers all three cases.
  const Ref<GameObject> container = params.args.size() == 2 ? views.GetView(params.args[0]) : nullptr;
  const Ref<GameObject> dayTarget = container ? views.GetView(params.args[1]) : nullptr;
  if (!dayTarget)
    throw sequencer::InvalidMethodParamsException("BuildCards needs the paths of a container and of a target.");

  // The last day's card belongs at the target; rows that begin later than usual stay in the same place.
  const int indexAtTarget = std::max(row_.lastDayIndex, PellaqStateModelClient().lastDayIndex);
  // The width so far is also the left edge of the next card.
  float width = 0, centreAtTarget = 0;
  for (int index = 0; index < std::ssize(row_.currentCards); ++index) {
    const std::string& awardId = row_.currentCards[index].awardBundleId;
    const PellaqCardInfo* found = FindBy(controller_.Config().cardsMetaData, awardId, &PellaqCardInfo::awardId);
    if (!found) {
      log_.Error("configData is null! Check PellaqClientMeta in Yendra！AwardId={}", awardId);
      // A card without an entry in the configuration closes the whole dialog instead of leaving a
      // gap in the row.
      co_return controller_.ClosePellaqDialog();
    }
    // A copy, so that the load below doesn't depend on the configuration's list staying in place.
    const PellaqCardInfo look = *found;
    const auto prefab = co_await element_.Get<config::IAssetBundleLoader>().GetAssetFromBundle<Template>(look.prefab);
    // The dialog can be destroyed while a prefab loads, and its views with it.
    if (!container || !dayTarget) co_return;
    if (!prefab)
      log_.Error("Failed to get punch card item prefab, Bundle:{} Asset:{} AwardBundleId:{}", look.prefab.bundle,
                 look.prefab.asset, awardId);

    auto& scene = element_.Get<Scene>();
    // Without a prefab an empty object takes the place, so that cards_ and currentCards keep the
    // same indexes and the row keeps its width.
    GameObject& card = prefab ? scene.Instantiate(*prefab, container.Get()) : scene.Create("", container.Get());
    card.SetName(fmt::format("card{}", index + 1));
    // Cards of width 100 and 120 get their centres at 50 and 160, and the next one begins at 220.
    card.SetLocalPosition({width + look.cardWidth / 2, 0, 0});
    // Overwritten until the target index is reached, so a row that is too short lines up by its
    // last card.
    if (index <= indexAtTarget) centreAtTarget = card.LocalPosition().x;
    width += look.cardWidth;
    cards_.emplace_back(card);
    // Has to follow the card's entry in cards_, from which the event takes its name.
    if (prefab) co_await RaiseForCard("OnCardBuilt", index);
  }
  if (!container || !dayTarget) co_return;
  // Moves the row so that the chosen card lands on the target: with the target at 300 and the
  // card's centre at 160, the container goes to 140.
  container->SetLocalPosition(dayTarget->LocalPosition() - Vector3{centreAtTarget, 0, 0});
  co_await Raise("OnCardsBuilt");
  co_await CoFirstShow();
}

// Plays the opening in a fixed order, where most steps wait for the sequence of the one before.
Task<> ElementPellaqCardsDecorator::CoFirstShow() {
  co_await Raise("OnCardRevealStart");
  // The reveals start together and aren't awaited, unlike the moves below, which run one card
  // after another.
  for (int index = 0; index < std::ssize(cards_); ++index) RaiseForCard("OnCardReveal", index);
  co_await Raise("OnCardRevealComplete");
  co_await Raise("OnCardMoveStart");
  for (int index = 0; index < std::ssize(cards_); ++index) co_await RaiseForCard("OnCardMove", index);
  co_await Raise("OnCardMoveComplete");
  co_await Raise("OnShowAwardStart");
  co_await CoRaiseForAwards("OnShowAwardInit");
  co_await CoRaiseForAwards("OnShowAward");
  co_await Raise("OnShowAwardEnd");
}

// Starts the claim for today's award. Without a network nothing is sent and the player gets the
// matching dialog, so the claim can be tried again.
void ElementPellaqCardsDecorator::PellaqClaimAwardFromServer() {
  if (!element_.Get<network::NetworkManager>().IsReachable()) {
    return element_.Get<network::INetworkErrorHandler>().ShowNetworkUnreachableDialog({}, {});
  }
  if (!controller_.IsAvailableToday()) {
    // A dialog that was built again after an error has no claim of its own to present.
    if (!hasSentClaim_) controller_.ClosePellaqDialog();
    return;
  }
  // Set before the request, so that another call that finds today's award no longer available
  // leaves the dialog open for the answer.
  hasSentClaim_ = true;
  // The answer may arrive after this object is gone; the weak pointer to alive_ expires with it
  // and is checked before anything here is used.
  controller_.DoClaimAwards([this, alive = std::weak_ptr(alive_)] {
    if (!alive.expired()) Raise("PellaqCliamAwardSucceed");
  });
}

Task<> ElementPellaqCardsDecorator::CoStartDoober() {
  co_await Raise("OnClaimAwardStart");
  co_await CoRaiseForAwards("OnClaimAward");
  co_await Raise("OnClaimAwardEnd");
}

TaskHandle ElementPellaqCardsDecorator::Raise(std::string_view event) {
  // The common values go to each event raised through here, while RaiseForCard fills its own set.
  return sequencer::RaiseEvent(element_, event, [this](EventParams& params) { AddCommonParams(params); });
}

TaskHandle ElementPellaqCardsDecorator::RaiseForCard(std::string_view event, int index) {
  return sequencer::RaiseEvent(element_, event, [&](EventParams& params) {
    const AwardDayInfo& card = row_.currentCards[index];
    params.target = GetCardName(index);
    params.isClaimed = card.claimed;
    params.isLastDayCard = index == row_.lastDayIndex;
    params.isTodayCard = index == row_.todayIndex;
    // With the last day at 3 and today at 5, card 4 is missed, card 2 is passed and card 6 is in
    // the future.
    params.isMissedCard = row_.lastDayIndex < index && index < row_.todayIndex;
    params.isFutureCard = index > row_.todayIndex;
    params.isPassedCard = index < row_.lastDayIndex;
    params.missedDays = row_.todayIndex - row_.lastDayIndex;
    params.cardIndex = index;
    params.cardDate = element_.Get<config::Localizer>().GetShortDate(card.date);
    // Only the first award gives the amount; a card without awards leaves the parameter as it was.
    if (!card.awards.empty()) params.amount = card.awards.front().value;
  });
}

// Raises the event once for each award and waits for each to finish, so they are presented one at
// a time with the extra award last. Index and count include the extra award, whatever its value.
Task<> ElementPellaqCardsDecorator::CoRaiseForAwards(std::string_view event) {
  for (int index = 0; const ShowAwardData& award : awards_) {
    co_await sequencer::RaiseEvent(element_, event, [&](EventParams& params) {
      AddCommonParams(params);
      const config::AssetData prefab = controller_.Config().GetAwardPrefab(award.type);
      params.awardWinType = EnumName(award.type);
      params.awardWinAmount = award.value;
      params.bundle = prefab.bundle;
      params.asset = prefab.asset;
      params.isExtraAward = award.isExtraAward;
      params.index = index;
      params.count = static_cast<int>(awards_.size());
    });
    ++index;
  }
}

}  // namespace velkor::meta
