/*
 * Rates wins by tier and turns them into sequencer events with filled-in parameters. SumUpCascade
 * carries state from one result to the next, so it must be called exactly once for each spin or
 * tumble, in order; what it returns is meant for CelebrateTotal and SkipToTotal. The other methods
 * leave that state alone. Methods that raise events return a handle that the caller can await, and
 * an empty one when there is nothing to play.
 */
#include "games/slots/wins/win_celebration_events.h"

#include "games/core/i_bet_model.h"
#include "games/core/spins/spin_event_data.h"
#include "games/core/win_celebration_resolver.h"
#include "games/slots/model/automatic_plays_model.h"
#include "games/slots/model/basic_slots_event.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/params/slots_common_event_params_factory.h"
#include "games/slots/model/view_interfaces.h"
#include "games/slots/wins/winning_combination_cycle.h"
#include "sequencer/campaigns/i_tessivar_controller.h"
#include "sequencer/playback/event_executor.h"

namespace velkor::slots {

using Params = sequencer::IEventExecutor::Params;
using enum WinCelebrationTierType;

namespace {

// Compares names, so any tier other than these three counts as an ordinary win.
bool IsBigWin(std::string_view tier) {
  return tier == EnumName(Big) || tier == EnumName(Huge) || tier == EnumName(Epic);
}

}  // namespace

WinCelebrationEvents::WinCelebrationEvents(const games::WinCelebrationResolver& tiers, const games::IBetModel& bets,
                                           const AutomaticPlaysModel& automaticPlays,
                                           const LatestSpinSource& latestSpin, const ISlotSymbolLookup& symbols,
                                           SlotsCommonEventParamsFactory& params, sequencer::IEventExecutor& events,
                                           sequencer::ITessivarController& campaigns)
    : tiers_(tiers),
      bets_(bets),
      automaticPlays_(automaticPlays),
      latestSpin_(latestSpin),
      symbols_(symbols),
      params_(params),
      events_(events),
      campaigns_(campaigns) {}

std::string WinCelebrationEvents::GetWinCelebrationTier(const Decimal& totalWinnings) const {
  const Decimal bet = bets_.TotalBet();
  // Avoids a division by zero: without a bet there is no ratio, and any win gets the lowest tier.
  // Otherwise a win of 50 on a bet of 2 is rated by the ratio 25.
  if (bet == 0) return totalWinnings > 0 ? tiers_.GetMinimumTier() : "";
  return tiers_.GetTier(static_cast<float>((totalWinnings / bet).ToDouble()));
}

// Example: steps of 30, 40 and 50 are passed in, the last including a boost of 5. The first two
// are returned unchanged. At the end the summary says 115, the boost makes it 120, and the largest
// step was 50. If 120 is a big win and its tier differs from that of 50, the result carries 120
// and the number of tumbles; otherwise it is the last step as passed in.
WinEventParams WinCelebrationEvents::SumUpCascade(const WinEventParams& win, const Decimal& boosted) {
  const LatestSlotsSpin& spin = latestSpin_.Get();
  // The exchange stores the new state and yields the previous one. Boosts are thus cleared by the
  // first result after a cascade has ended, not by its last step, which keeps BoostsOfCascade
  // readable in between.
  if (!std::exchange(isInCascade_, spin.tumbleState.isTumbling)) boosts_ = 0;
  boosts_ += boosted;
  largestStep_ = std::max(largestStep_, win.totalWinnings);
  if (isInCascade_) return win;
  // Reset before the early returns below, so that the next spin starts from zero in any case.
  const std::string stepTier = GetWinCelebrationTier(std::exchange(largestStep_, 0));
  const auto* cascade = spin.reelSpinEvents.Find<games::TumblingReelSpinEventData>("TumbleSummary");
  if (!cascade || !cascade->tumbleEvent.tumbleSummary) return win;
  const auto& [won, tumbles] = *cascade->tumbleEvent.tumbleSummary;
  const Decimal sum = won + boosts_;
  const std::string tier = GetWinCelebrationTier(sum);
  return IsBigWin(tier) && tier != stepTier ? WinEventParams{tier, win.scatterTotalWinnings, sum, tumbles} : win;
}

// Tiers add up: an epic win triggers all three events, a huge one the first two, a big one only
// the first.
void WinCelebrationEvents::TriggerCampaigns(const std::string& tier) {
  const bool isEpic = tier == EnumName(Epic), isHuge = isEpic || tier == EnumName(Huge);
  if (IsBigWin(tier)) campaigns_.TriggerEvent("SlotsBigWinDisplayed");
  if (isHuge) campaigns_.TriggerEvent("SlotsHugeWinDisplayed");
  if (isEpic) campaigns_.TriggerEvent("SlotsEpicWinDisplayed");
}

// Starts one run for each distinct winning symbol. The tier is passed separately because it
// belongs to this step, while the total celebration may be about the whole cascade.
TaskHandle WinCelebrationEvents::CelebrateSymbols(const SlotsWin& win, const std::string& tier) {
  constexpr auto kEvent = BasicSlotsEvent::SymbolWinCelebration;
  if (!events_.HasEvent(kEvent)) return {};
  std::vector<Params> runs;
  for (const Symbol& symbol : DistinctWinningSymbols(win.winningCombinations)) {
    // The reference points into `runs` and is valid only until the next emplace_back, which is why
    // the parameters are filled in within the same pass.
    const Params& params = runs.emplace_back(params_.CreateSymbolEventParams(symbol, EnumName(kEvent)));
    params->target = symbols_.GetActiveSymbolFullName(symbol.positions.front());
    params->winAmount = tier;  // sequences expect the tier's name here
    params->scatterTotalWinnings = win.scatterTotalWinnings;
    params->totalWinnings = win.totalWinnings;
  }
  return events_.DoEvents(kEvent, std::move(runs));
}

Params WinCelebrationEvents::CreateTotalParams(const WinEventParams& win) {
  Params params = params_.CreateEventParams();
  // Turbo replaces the tier but not the amounts. Without a win, turbo leaves the tier as the
  // factory set it.
  if (automaticPlays_.GetSpinMode() != SpinMode::Turbo) {
    params->winCelebrationTier = win.winCelebrationTier;
  } else if (win.totalWinnings != 0) {
    params->winCelebrationTier = tiers_.GetMinimumTier();
  }
  params->scatterTotalWinnings = win.scatterTotalWinnings;
  params->totalWinnings = win.totalWinnings;
  params->totalTumbles = win.totalTumbles;
  return params;
}

TaskHandle WinCelebrationEvents::CelebrateTotal(const WinEventParams& win) {
  return events_.DoEvent(BasicSlotsEvent::WinCelebration, CreateTotalParams(win));
}

TaskHandle WinCelebrationEvents::SkipToTotal(const WinEventParams& win) {
  constexpr auto kTotal = BasicSlotsEvent::WinCelebrationSkipped;
  // The same parameters serve both checks and the event itself, so the answers of IsInstant apply
  // to exactly what would be raised.
  Params params = CreateTotalParams(win);
  // A sequence that does nothing when the total is already shown can only tell while the celebration is there.
  const bool wasInstant = events_.IsInstant(kTotal, params);
  events_.FastForwardEvent(BasicSlotsEvent::ScatterWinCelebration);
  events_.FastForwardEvent(BasicSlotsEvent::WinCelebration);
  // Instant before the fast-forward but no longer after it means that the running celebration was
  // already showing the total, and raising the event would show it again. In the other cases the
  // event is raised.
  const bool isShown = wasInstant && !events_.IsInstant(kTotal, params);
  return isShown ? TaskHandle() : events_.DoEvent(kTotal, std::move(params));
}

void WinCelebrationEvents::SkipTotal() { events_.FastForwardEvent(BasicSlotsEvent::WinCelebrationSkipped); }

// Starts one run for each scatter pay of the latest spin. Here `winAmount` is the amount as text,
// whereas CelebrateSymbols puts the tier's name there.
TaskHandle WinCelebrationEvents::CelebrateScatterPays() {
  constexpr auto kEvent = BasicSlotsEvent::ScatterWinCelebration;
  if (!events_.HasEvent(kEvent)) return {};
  std::vector<Params> runs;
  for (const ScatterPayInfo& pay : latestSpin_.Get().scatterPayWins) {
    const Params& params = runs.emplace_back(params_.CreateEventParams());
    // A pay may come without positions, and then counts zero symbols.
    params->symbolCount = pay.pos ? static_cast<int>(pay.pos->size()) : 0;
    params->winAmount = pay.chips.ToText();
  }
  return events_.DoEvents(kEvent, std::move(runs));
}

}  // namespace velkor::slots
