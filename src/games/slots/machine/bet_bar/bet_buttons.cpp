/*
 * Turns presses on the minus, plus and maximum buttons into bet indexes and shows the resulting
 * total bet. Init finds the views and wires the buttons; after that, Update must be called
 * whenever the bet, the spin state or the level changes, as nothing here listens for those. A
 * press goes to the bet controller, then plays a sound and is logged.
 */
#include "games/slots/machine/bet_bar/bet_buttons.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "config/localizer.h"
#include "engine/resources.h"
#include "engine/scene/scene.h"
#include "engine/templates/templates.h"
#include "games/core/i_bet_model.h"
#include "games/core/require_view.h"
#include "games/slots/machine/slot_bet_controller.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/slot_hooks.h"
#include "ui/sound/sound_manager.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/text/tooltip.h"

namespace velkor::slots {

namespace {
constexpr float kTooltipSeconds = 2;
}  // namespace

void LogBetBarButton(analytics::IEventTracker& tracker, std::string_view buttonName) {
  analytics::AWSBIEventDetails details;
  details.buttonName = buttonName;
  tracker.LogEvent(analytics::BIEventsList::DialogButtonClicked, details);
}

BetButtons::BetButtons(const games::IBetModel& bets, SlotBetController& betController, const BasicSlotsModel& model,
                       const ISource<BasicSlotsConfig>& config, const IProgressiveSlotsController& jackpots,
                       const sequencer::ViewLookup& views, const config::Localizer& texts, Resources& resources,
                       ui::SoundManager& sounds, analytics::IEventTracker& tracker)
    : bets_(bets),
      betController_(betController),
      model_(model),
      config_(config),
      jackpots_(jackpots),
      views_(views),
      texts_(texts),
      resources_(resources),
      sounds_(sounds),
      tracker_(tracker) {}

void BetButtons::Init() {
  totalBet_ = games::RequireView(views_, "Popsicle/Frame/Betting/BetBox/BetAmount/Text");
  GameObject& minus = games::RequireView(views_, "Popsicle/Frame/Betting/BetBox/BetMinusButton");
  GameObject& plus = games::RequireView(views_, "Popsicle/Frame/Betting/BetBox/BetPlusButton");
  GameObject& max = games::RequireView(views_, "Popsicle/Frame/Betting/BetMaxButton");
  plusButton_ = plus;
  maxButton_ = max;

  using Views = ButtonLocker::Views;
  using Clicks = ButtonLocker::Clicks;
  // The target index is asked for at the press, not at Init, so it follows the current bet and
  // level.
  const auto onMinus = [this] { SetBet(bets_.GetMinusBetIndexByLevel(), &PopsicleConfig::minusButtonSound, "Minus"); };
  const auto onPlus = [this] { SetBet(bets_.GetAddBetIndexByLevel(), &PopsicleConfig::plusButtonSound, "Plus"); };
  const auto onMax = [this] {
    tracker_.TrackingFirstTimeMaxBet();
    SetBet(bets_.GetMaxBetIndexByLevel(false), &PopsicleConfig::maxButtonSound, "BetMax");
  };
  // Without a click for the other states, minus takes input only while it is enabled.
  minus_.emplace(minus.GetOrAddComponent<ui::BaseButton>(), Views{minus.Find("Fill"), minus.Find("LockFrame")},
                 Clicks{.enabled = onMinus});
  // Plus alone reacts while locked: the press then tells at which level the next bet opens.
  plus_.emplace(plus.GetOrAddComponent<ui::BaseButton>(),
                Views{plus.Find("Fill"), plus.Find("LockFrame"), plus.Find("Lock")},
                Clicks{.enabled = onPlus, .locked = [this] { ToggleUnlockMessage(); }});
  // Maximum has neither a lock view nor a locked click, so Locked looks and behaves like Disabled
  // here.
  max_.emplace(max.GetOrAddComponent<ui::BaseButton>(), Views{max.Find("Off"), max.Find("On")},
               Clicks{.enabled = onMax});
  // Gives the buttons their first state, as the lockers don't touch the views when they are built.
  Update(false);
}

void BetButtons::Update(bool willLevelUp) {
  // Before Init there is no text and the three buttons are still empty optionals, which the code
  // below would dereference.
  if (!totalBet_) return;
  texts_.SetLocalizeComponentAndKey(*totalBet_, "SLOT/POP_BET_TOTAL_AMOUNT_COIN",
                                    {texts_.GetFormattedNumber(bets_.TotalBet())});
  using enum ButtonLocker::State;
  // A free spin waits for input when the network is lost; it keeps the bet that won it.
  const bool nextSpinIsFree = bets_.GetSpinCost() == 0;
  if (model_.CurrentSpinState() != SpinState::WaitingForInput || nextSpinIsFree) {
    for (ButtonLocker* button : {&*minus_, &*plus_, &*max_}) button->SetState(Disabled);
    return;
  }
  const int index = bets_.CurrentBetIndex();
  // With a level limit of 6 and an overall limit of 10, index 4 gives Enabled, index 6 gives
  // Locked because a higher level allows more, and index 10 gives Disabled under a level limit of
  // 10, as nothing is left to unlock.
  const ButtonLocker::State raising = index < bets_.GetMaxBetIndexByLevel(willLevelUp) ? Enabled
                                      : index < bets_.GetMaxBetIndex()                 ? Locked
                                                                                       : Disabled;
  plus_->SetState(raising);
  max_->SetState(raising);
  // Minus has no Locked state: at the level's lowest bet it is simply disabled.
  minus_->SetState(index > bets_.GetMinBetIndexByLevel(willLevelUp) ? Enabled : Disabled);
}

// The sound is a pointer to a member, so the same choice can be read from either of two configs.
void BetButtons::SetBet(int betIndex, Sound sound, std::string_view buttonName) {
  betController_.Choose(betIndex);
  const PopsicleConfig* sounds = jackpots_.GetPopsicleSounds();
  // Falls back to the slot's own config when the jackpots offer no sounds or lack this one. That
  // config must have a popsicle part; NewPopsicle::CoInit throws without it before these buttons
  // are set up.
  if (!sounds || !(sounds->*sound)) sounds = &*config_.Get().popsicle;
  if (sounds->*sound) sounds_.PlaySoundEffect(*(sounds->*sound));
  LogBetBarButton(tracker_, buttonName);
}

void BetButtons::ToggleUnlockMessage() {
  // The tooltip is made at the first locked press and reused. If its template can't be loaded, the
  // press does nothing and the next one tries again.
  if (!tooltip_) {
    const Shared<Template> prefab = resources_.Load<Template>("Prefabs/Widgets/Tooltip");
    if (!prefab) return;
    GameObject& object = plusButton_->GetScene().Instantiate(*prefab, plusButton_.Get());
    object.SetLocalPosition(object.LocalPosition() + Vector3{0, 0, -10});
    tooltip_ = object.GetOrAddComponent<ui::Tooltip>();
  }
  // A press while the tooltip is showing closes it instead of starting its time again.
  if (tooltip_->IsShowing()) return tooltip_->Hide();
  tooltip_->SetUpArrow(false);
  tooltip_->ShowLocalized("META/TOOLTIP_UNLOCK_AT_LEVEL_X", 0, kTooltipSeconds, {bets_.GetNextBetIncreaseLevel()});
}

}  // namespace velkor::slots
