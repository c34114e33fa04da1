/*
 * Fills the parameters that sequences of a bonus game read. Each Create method lets the root
 * factory make the parameters and then passes them through WithData to AddData, which adds the
 * game's state, its choices, the awards of the current round and the running totals. Nothing is
 * cached: the values are taken from the model, the choices and the award calculator at the time of
 * the call. Parameters made before the progress advances therefore keep the older numbers.
 */
#include "games/bonus/engine/bonus_game_event_params_factory.h"

#include "games/bonus/engine/bonus_game_award_calculator.h"
#include "games/bonus/engine/bonus_game_choices.h"
#include "games/bonus/engine/choice_key_map.h"
#include "games/bonus/engine/i_bonus_game_host.h"
#include "games/bonus/engine/i_bonus_game_jackpots.h"
#include "games/core/bonus_game_bet_model.h"
#include "games/core/win_celebration_resolver.h"
#include "sequencer/routing/event_action.h"
#include "ui/elements/params/root_event_params_factory.h"

namespace velkor::bonus {

using sequencer::DictionaryParam;
using sequencer::EventParams;
using sequencer::ListParam;
using enum AwardType;

namespace {

using AmountForKey = Decimal (BonusGameAwardCalculator::*)(AwardType, std::string_view) const;

EventParams::List ToList(std::vector<std::string> items) { return std::make_shared<ListParam>(std::move(items)); }

// Keys and values both become text: an int key of 7 is stored under "7", and the number goes
// through Decimal so that amounts and counts are written the same way.
template <class Key, class Value>
EventParams::Dictionary ToDictionary(const OrderedMap<Key, Value>& values) {
  DictionaryParam::Map texts;
  for (const auto& [key, value] : values) texts[fmt::format("{}", key)] = Decimal(value).ToText();
  return std::make_shared<DictionaryParam>(std::move(texts));
}

// The member function pointer selects which amount is read, so the current, revealed and
// cumulative points share this loop. Each configured choice key gets an entry, whatever its
// amount, so a sequence can look up a key that has won nothing yet.
EventParams::Dictionary PointsByKey(const ChoiceKeyMap& keys, const BonusGameAwardCalculator& awards,
                                    AmountForKey amount) {
  OrderedMap<std::string, Decimal> points;
  for (const std::string& key : keys.GetChoiceKeys()) points[key] = (awards.*amount)(Points, key);
  return ToDictionary(points);
}

// An award without an id gives a default Text instead of an empty string.
EventParams::Text IdOf(const Award& award) { return award.id.empty() ? EventParams::Text() : award.id; }

}  // namespace

std::shared_ptr<EventParams> BonusGameEventParamsFactory::CreateEventParams() {
  return WithData(root_.CreateEventParams());
}

std::shared_ptr<EventParams> BonusGameEventParamsFactory::CreateEventParams(std::string_view eventName) {
  return WithData(root_.CreateEventParams(eventName));
}

std::shared_ptr<EventParams> BonusGameEventParamsFactory::CreateEventParamsWithCustomOverlay(
    const sequencer::EventParamsOverlay& overlay) {
  return WithData(root_.CreateEventParamsWithCustomOverlay(overlay));
}

// The bonus data goes in after the root's, so a field that both set ends up with the bonus game's
// value. The pointer must not be null, as it is dereferenced at once.
std::shared_ptr<EventParams> BonusGameEventParamsFactory::WithData(std::shared_ptr<EventParams> params) {
  AddData(*params);
  return params;
}

// The four parts write separate fields, so their order among themselves doesn't matter.
void BonusGameEventParamsFactory::AddData(EventParams& params) {
  AddGame(params);
  AddChoices(params);
  AddRoundAwards(params);
  AddTotals(params);
}

void BonusGameEventParamsFactory::AddGame(EventParams& params) const {
  const BasicBonusGameState& state = model_.State();
  params.isProgressiveOn =
      services_.Get<IBonusGameJackpots>().IsProgressiveOn(services_.Get<games::BonusGameBetModel>().BettingTier());
  params.bonusId = state.bonusId;
  // Taken from the progress as it is, without the limit to the last stage that the model's
  // CurrentStageIndex applies.
  params.stage = model_.Progress().CurrentStage();
  params.stageKey = model_.CurrentStage().stageKey;
  params.stagesRemaining = model_.StagesRemaining();
  params.wagerPerLine = state.wagerPerLine;
  params.bettingTierIndex = state.bettingTierIndex;
  // Rated by the chips of the whole bonus, including those the player hasn't seen yet.
  // BonusGameFlow::CoEndGame replaces this tier with that of the amount it shows.
  params.winCelebrationTier =
      services_.Get<games::WinCelebrationResolver>().GetTier(state.GetWinRatio(SumOf(state.bonusAwardsTotal, Chips)));
  params.isRecovery = services_.Get<ISource<sequencer::EventAction>>().Get().isReroute;
  params.isInteractive = model_.IsInteractive();
  params.isAutoPlayRounds = model_.IsAutoPlayRounds();
}

void BonusGameEventParamsFactory::AddChoices(EventParams& params) const {
  const auto& choices = services_.Get<BonusGameChoices>();

  // Extra rounds count only once the player has found them.
  Decimal hiddenRounds;
  const BonusGameChoices::List ofStage = choices.GetAllForCurrentStage();
  // Starts at the first unplayed round, since the list has one choice for each selected round, in
  // playing order. Say the model has 4 rounds remaining, one round is played and the second awards
  // 2 extra rounds: the player sees 4 - 2 = 2. Once the second round is played the loop no longer
  // meets it, nothing is subtracted, and the extra rounds show.
  for (size_t round = model_.Progress().RoundsPlayed(); round < ofStage.size(); ++round) {
    if (ofStage[round].award.type == Rounds) hiddenRounds += ofStage[round].award.value;
  }
  params.roundsRemaining = model_.RoundsRemaining() - hiddenRounds.ToInteger<int>();

  std::vector<std::string> touched, values, keys;
  for (const int index : services_.Get<IBonusGameHost>().GetStageState()) touched.push_back(std::to_string(index));
  // Stays zero until a round has been played; after that the loop leaves the value of the latest
  // choice in it, whatever the type of its award.
  params.lastAmount = 0;
  // Values and keys are pushed together, so entries at the same position of the two lists belong
  // to the same played round. The touched indices come from the host and form a list of their own.
  for (const BonusGameChoice& choice : choices.GetCumulative()) {
    values.push_back(choice.award.value.ToText());
    keys.push_back(keys_.GetChoiceKey(choice.choiceId));
    params.lastAmount = choice.award.value;
  }
  params.stageState = ToList(std::move(touched));
  params.selectedChoiceAwards = ToList(std::move(values));
  params.selectedChoiceKeys = ToList(std::move(keys));
  params.selectedChoiceKeyCounts = ToDictionary(awards_.GetRevealedChoiceKeyCounts());
  params.currentRoundSelectedChoiceKeyCounts = ToDictionary(awards_.GetCurrentRoundRevealedChoiceKeyCounts());

  // These dictionaries are keyed by choice id, unlike the points, which are keyed by choice key.
  params.awardIdCredits = ToDictionary(awards_.GetChoiceIdAwardsForType(Chips));
  params.awardIdProgressiveChips = ToDictionary(awards_.GetChoiceIdAwardsForType(ProgressiveChips));
  params.awardIdLoyalty = ToDictionary(awards_.GetChoiceIdAwardsForType(Loyalty));
  params.awardIdPremium = ToDictionary(awards_.GetChoiceIdAwardsForType(Premium));
  params.awardIdMultiplier = ToDictionary(awards_.GetChoiceIdAwardsForType(Multiplier));
}

void BonusGameEventParamsFactory::AddRoundAwards(EventParams& params) const {
  // Kept in a variable because both its id and its value are needed; the other types pass on just
  // their value.
  const Award jackpot = awards_.GetCurrentAward(ProgressiveChips);
  params.currentCreditsAward = awards_.GetCurrentAward(Chips).value;
  params.currentProgressiveChipsAwardId = IdOf(jackpot);
  params.currentProgressiveChipsAward = jackpot.value;
  params.currentLoyaltyAward = awards_.GetCurrentAward(Loyalty).value;
  params.currentPremiumAward = awards_.GetCurrentAward(Premium).value;
  params.currentMultiplierAward = awards_.GetCurrentAward(Multiplier).value;
  params.currentPointsAward = PointsByKey(keys_, awards_, &BonusGameAwardCalculator::GetCurrentAwardsForChoiceKey);

  // The second half mirrors the first field by field, with the calculator's revealed awards. An
  // award type added to one half needs its counterpart in the other.
  const Award missedJackpot = awards_.GetCurrentRevealedAward(ProgressiveChips);
  params.currentRevealedCreditsAward = awards_.GetCurrentRevealedAward(Chips).value;
  params.currentRevealedProgressiveChipsAwardId = IdOf(missedJackpot);
  params.currentRevealedProgressiveChipsAward = missedJackpot.value;
  params.currentRevealedLoyaltyAward = awards_.GetCurrentRevealedAward(Loyalty).value;
  params.currentRevealedPremiumAward = awards_.GetCurrentRevealedAward(Premium).value;
  params.currentRevealedMultiplierAward = awards_.GetCurrentRevealedAward(Multiplier).value;
  params.currentRevealedPointsAward =
      PointsByKey(keys_, awards_, &BonusGameAwardCalculator::GetCurrentRevealedAwardsForChoiceKey);
}

void BonusGameEventParamsFactory::AddTotals(EventParams& params) const {
  // Both fields get the same number: total winnings count chips and leave out the other
  // currencies.
  params.totalWinnings = params.cumulativeCreditsAwarded = awards_.GetCumulativeAwards(Chips);
  params.cumulativeProgressiveChipsAwarded = awards_.GetCumulativeAwards(ProgressiveChips);
  params.cumulativeLoyaltyAwarded = awards_.GetCumulativeAwards(Loyalty);
  params.cumulativePremiumAwarded = awards_.GetCumulativeAwards(Premium);
  // Points have no separate breakdown: both fields get the one dictionary, built once.
  params.cumulativePointsAwarded = params.cumulativePointsAwardBreakdown =
      PointsByKey(keys_, awards_, &BonusGameAwardCalculator::GetCumulativeAwardsForChoiceKey);
  params.winningChoiceKeysForPoints = ToList(awards_.GetWinners(Points));

  params.cumulativeCreditsAwardBreakdown = awards_.GetCumulativeAwardsBreakdown(Chips);
  params.cumulativeProgressiveChipsAwardBreakdown = awards_.GetCumulativeAwardsBreakdown(ProgressiveChips);
  params.cumulativeLoyaltyAwardBreakdown = awards_.GetCumulativeAwardsBreakdown(Loyalty);
  params.cumulativePremiumAwardBreakdown = awards_.GetCumulativeAwardsBreakdown(Premium);
  // Multipliers appear here as a breakdown alone; no cumulative sum is set for them.
  params.cumulativeMultiplierAwardBreakdown = awards_.GetCumulativeAwardsBreakdown(Multiplier);
}

}  // namespace velkor::bonus
