/*
 * Runs a round of dice from the press of the roll button to the reset. The view signals the press,
 * the model prices and requests the roll, and the view then stops and reveals the dice, while
 * events let the document's sequences run in between. Most steps are awaited in turn, so a slow
 * sequence holds back the next one. The pay table's button takes a separate path, to a dialog or a
 * prefab.
 */
#include "games/casual/dice/basic_dice_controller.h"

#include "analytics/bi_event_facts.h"
#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "base/log/log.h"
#include "games/casual/dice/basic_dice_model.h"
#include "games/casual/dice/basic_dice_view.h"
#include "games/core/win_celebration_resolver.h"
#include "sequencer/init_data.h"
#include "sequencer/params/event_params.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/hud/currency_claimer.h"
#include "ui/sound/sound_manager.h"

#include <cmath>

namespace velkor::casual {

using network::DeltaCurrencyType;
namespace BIEventsList = analytics::BIEventsList;

namespace {
// A roll pays in one currency, so a win of 500 Credits gives 500 for Credits and 0 for Premium.
Decimal WinIn(const BasicDiceRoll& roll, DeltaCurrencyType currency) {
  return roll.payWinCurrencyType == currency ? roll.payWin : 0;
}
}  // namespace

BasicDiceController::BasicDiceController(Dependencies services, const ISource<BasicDiceConfig>& config,
                                         BasicDiceModel& model, BasicDiceView& view, sequencer::IEventExecutor& events)
    : PremiumGameController(services, {ui::LockerResponsible::DiceGame, BIEventsList::DiceGameLoadStart,
                                       BIEventsList::DiceGameLoadComplete}),
      services_(services),
      config_(config),
      model_(model),
      view_(view),
      events_(events) {}

Task<> BasicDiceController::CoInit() {
  // Both signals are read through the view's buttons, so the view must have been initialised
  // before this runs.
  buttons_ += view_.RollButtonDownSignal().AddListener([this] { RollButtonDown(); });
  buttons_ += view_.PaytableButtonDownSignal().AddListener([this] { PaytableButtonDown(); });
  co_await PremiumGameController::CoInit();
}

void BasicDiceController::RollButtonDown() {
  // A press that is refused here makes no sound and costs nothing.
  if (!CanPlay()) return;
  PlaySound(config_.Get().rollButton.buttonDownSound);
  // The price is read once and handed on, so that the amount played and the amount sent to the
  // server are the same.
  const int cost = model_.CurrentCost();
  Play(cost, CoRoll(cost));
}

Task<> BasicDiceController::CoRoll(int cost) {
  // Not awaited yet: the dice start one by one while the button is still held.
  const TaskHandle starting = services_.Get<CoroutineRunner>().Start(view_.CoRollStart());
  events_.DoEvent(BasicDiceEvent::RollStart);
  const float pressSeconds = co_await view_.CoHoldRollButton();
  PlaySound(config_.Get().rollButton.buttonUpSound);

  // The request goes out only after the release, since the hold is awaited first.
  const auto roll = co_await model_.RequestRoll(cost);
  if (roll) LogRoll(*roll, cost, pressSeconds);
  // The reply can come before the last die has started. Without this wait, a die could be told to
  // stop first and start afterwards, and then keep rolling.
  co_await starting;
  co_await events_.DoEvent(BasicDiceEvent::RollStop);
  if (roll) {
    co_await CoPresent(*roll);
  } else {
    // Without a roll there are no faces to show; the empty list makes each die stop on the face it
    // already has.
    RestoreBalances(roll.hasEndedPlay);
    co_await view_.CoRollStop({});
  }
  // Reached with or without a roll, because the reset is what enables the roll button again after
  // the hold has disabled it.
  co_await events_.DoEvent(BasicDiceEvent::Reset);
  co_await view_.CoReset();
}

Task<> BasicDiceController::CoPresent(BasicDiceRoll roll) {
  // A wrong number of faces is logged and the round goes on: the view ignores faces beyond its
  // dice, and dice beyond the faces keep their own.
  if (const size_t dice = model_.State().faces.size(); roll.faces.size() != dice) {
    services_.Get<Named<Logger, "OMBRANT">>().Error("The roll has {} faces for {} dice.", roll.faces.size(), dice);
  }
  auto& claimer = services_.Get<ui::ICurrencyClaimer>();
  using enum network::MetaCurrencyTypes;
  // Both claims are kept in locals until the win has been shown. At most one of them is for an
  // amount other than 0, as the roll has a single win currency.
  const Subscription chips = claimer.Claim(Chips, WinIn(roll, DeltaCurrencyType::Credits)),
                     premium = claimer.Claim(Premium, WinIn(roll, DeltaCurrencyType::Premium));
  co_await view_.CoRollStop(roll.faces);
  co_await events_.DoEvent(BasicDiceEvent::Reveal);
  co_await view_.CoReveal(roll.selectedDiceIndices);
  co_await CoShowWin(std::move(roll));
}

Task<> BasicDiceController::CoShowWin(BasicDiceRoll roll) {
  auto& factory = services_.Get<sequencer::ICommonEventParamsFactory>();
  const auto& tiers = config_.Get().winTiers.tiers;
  const auto win = factory.CreateEventParams();
  // The server's index picks a tier of the document by position: with 3 tiers, 0 to 2 are
  // accepted. For -1 or 3 an error is logged, and the Win event still goes out, without a tier
  // from here.
  if (roll.payTierIndex >= 0 && roll.payTierIndex < std::ssize(tiers)) {
    win->winTier = tiers[roll.payTierIndex].winTier;
  } else {
    services_.Get<Named<Logger, "OMBRANT">>().Error("The dice have no win tier {}.", roll.payTierIndex);
  }
  co_await events_.DoEvent(BasicDiceEvent::Win, win);

  const auto celebration = factory.CreateEventParams();
  // The tier of the celebration follows from the multiplier, while the amount shown is the win
  // itself.
  celebration->winCelebrationTier = services_.Get<games::WinCelebrationResolver>().GetTier(roll.pay);
  celebration->currencyType = std::string(EnumName(roll.payWinCurrencyType));
  celebration->totalWinnings = roll.payWin;
  co_await events_.DoEvent(BasicDiceEvent::WinCelebration, celebration);
}

void BasicDiceController::LogRoll(const BasicDiceRoll& roll, int cost, float pressSeconds) {
  analytics::AWSBIEventDetails details;
  // The cost is logged as premium because the model's rolls are always priced in that currency.
  details.premiumDown = Decimal(cost);
  details.premiumUp = WinIn(roll, DeltaCurrencyType::Premium);
  details.chipsUp = WinIn(roll, DeltaCurrencyType::Credits);
  details.chipBalanceChangeEvent = "g-dr";
  // Incremented before it is read, so the count includes this roll.
  details.numSpinsThisSession = ++services_.Get<PremiumGameCounts>().numRolls;
  details.payTier = roll.payTierIndex;
  // Seconds become whole milliseconds by rounding, not by cutting off: 1.2346 seconds is logged as
  // 1235.
  details.buttonPressTime = static_cast<int>(std::lrint(pressSeconds * 1000));
  services_.Get<analytics::BIEventFacts>().AddNewInstallCheck(details);
  Log(BIEventsList::DiceRoll, std::move(details));
}

void BasicDiceController::PaytableButtonDown() {
  const BasicDiceConfig& config = config_.Get();
  // The dialog's document goes before the prefab when both are given; with neither, the press does
  // nothing.
  if (!config.paytableId.empty()) {
    sequencer::EventAction dialog(sequencer::EventActionSystem::Dialog, "LunetDialog", config.paytableId);
    dialog.initData = CreatePaytableData();
    services_.Get<sequencer::IActionRouter>().StartAction(dialog);
  } else if (config.paytable) {
    const auto& [bundle, asset] = config.paytable->prefab;
    services_.Get<ui::ILegacyDialogFactory>().ShowDialogInAssetBundle(ui::DialogPriority::NONE, bundle, asset);
  }
}

/// A buildable for each hand.
std::shared_ptr<sequencer::InitData> BasicDiceController::CreatePaytableData() const {
  auto data = std::make_shared<sequencer::InitData>();
  // Pays and tiers are matched by position, and the shorter list sets the end: 9 pays with 7 tiers
  // give 7 buildables.
  for (int index = 0; const BasicDicePay& pay : model_.State().payTiers) {
    const auto& tiers = config_.Get().winTiers.tiers;
    if (index >= std::ssize(tiers)) break;
    // The pay and the tier's name are copied into the callback, so it needs neither the model nor
    // the document when it runs later. The index moves on in the capture, once for each buildable.
    data->buildables.emplace_back([pay, hand = tiers[index++].winTier](sequencer::EventParams& params) {
      params.winTier = hand;
      params.totalWinnings = pay.payWin;
      params.currencyType = std::string(EnumName(pay.payWinCurrencyType));
    });
  }
  return data;
}

void BasicDiceController::PlaySound(const std::optional<config::AssetData>& sound) {
  if (sound) services_.Get<ui::SoundManager>().PlaySoundEffect(*sound);
}

}  // namespace velkor::casual
