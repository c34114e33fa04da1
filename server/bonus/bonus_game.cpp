/*
 * Draws a whole bonus game in advance and then steps the player through it. Draw fixes the rounds
 * and, except in Choose stages, the prize of each; Advance only checks that the client's move fits
 * and moves the position on. That position is stagesPlayed, roundsPlayed and stageState, which has
 * one entry per accepted move and grows across stages. Won adds up the rounds played so far,
 * whereas ToReply describes every drawn round, including those still to come.
 */
#include "server/bonus/bonus_game.h"

#include "base/containers/collections.h"
#include "base/exceptions.h"
#include "base/random.h"

namespace velkor::server {

namespace {

// These numbers go to the client as "Type". The names after kPremium count on from 4, so
// kMultiplier is 5 and kProgressiveChips is 8; a name inserted between them would shift the later
// ones.
enum AwardType { kChips = 1, kLoyalty = 2, kPremium = 4, kMultiplier, kRounds, kPoints, kProgressiveChips };

/// Draws prizes by weight, the forced ones first.
class Drawer {
 public:
  // Keeps a view of the forced ids and a reference to the random source, so both must outlive the
  // drawer.
  Drawer(Random& random, std::span<const int> forced) : random_(random), forced_(forced) {}

  BonusGame::Stage DrawStage(const BonusStageRules& rules) {
    BonusGame::Stage stage{rules.key, rules.autoPlay, rules.rounds, {}};
    std::vector<BonusPrize> prizes = rules.prizes;
    // One amount of chips is settled per prize before the rounds are made, so a prize offers the
    // same amount in each round of a Spin or Choose stage.
    for (BonusPrize& prize : prizes) {
      if (!prize.chips.empty()) prize.chips = {random_.Pick(prize.chips)};
    }
    if (rules.kind == StageKind::Pick) {
      Shuffle(std::move(prizes), stage);
    } else {
      while (std::ssize(stage.rounds) < rules.rounds) {
        // A Choose round keeps `selected` empty until Advance fills it, and uses up no forced id.
        stage.rounds.push_back(
            {prizes, rules.kind == StageKind::Spin ? std::optional(DrawPlayed(prizes)) : std::nullopt});
      }
    }
    return stage;
  }

  bool hasDrawnLast = false;

 private:
  // Each prize becomes a round of its own. With five prizes and two rounds to play, a first prize
  // that awards one round makes it three; the last two rounds only show what was missed. Those are
  // drawn by weight alone, so they neither use up forced ids nor end the game.
  void Shuffle(std::vector<BonusPrize> prizes, BonusGame::Stage& stage) {
    while (!prizes.empty()) {
      const bool isPlayed = std::ssize(stage.rounds) < stage.roundsToPlay;
      const auto prize = prizes.begin() + (isPlayed ? DrawPlayed(prizes) : DrawByWeight(prizes));
      stage.rounds.push_back({{*prize}, 0});
      // Must come before the erase, which invalidates the iterator.
      if (isPlayed) stage.roundsToPlay += prize->rounds;
      prizes.erase(prize);
    }
    // Awarded rounds can exceed the number of prizes: four rounds with three prizes become three.
    stage.roundsToPlay = std::min(stage.roundsToPlay, static_cast<int>(stage.rounds.size()));
  }

  int DrawPlayed(const std::vector<BonusPrize>& prizes) {
    const int index = forced_.empty() ? DrawByWeight(prizes) : TakeForced(prizes);
    hasDrawnLast |= prizes[index].isLast;
    return index;
  }

  int TakeForced(const std::vector<BonusPrize>& prizes) {
    const auto prize = std::ranges::find(prizes, forced_.front(), &BonusPrize::id);
    if (prize == prizes.end()) throw ConfigException(fmt::format("There is no prize {} to force.", forced_.front()));
    // An id is used up only once it has been found, so the next played round gets the next one.
    forced_ = forced_.subspan(1);
    return static_cast<int>(prize - prizes.begin());
  }

  // Needs at least one prize and positive weights. With weights 1, 3 and 6, a draw of 4 loses 1,
  // then 3, and the 0 left is below 6, which gives index 2. Draws of 0, 1 to 3 and 4 to 9 thus
  // give 0, 1 and 2.
  int DrawByWeight(const std::vector<BonusPrize>& prizes) {
    int total = 0;
    for (const BonusPrize& prize : prizes) total += prize.weight;
    int index = 0;
    for (int left = random_.Between(0, total - 1); left >= prizes[index].weight; ++index) left -= prizes[index].weight;
    return index;
  }

  Random& random_;
  std::span<const int> forced_;
};

Pay ChipsOf(const BonusPrize& prize) { return prize.chips.empty() ? 0 : prize.chips.front(); }

/// A multiplier applies to the chips won before it.
void Add(BonusGame::Totals& totals, const BonusPrize& prize, bool multiplies = true) {
  // Comes before the prize's own chips are added: 10 chips and then a prize of x3 with 5 chips
  // make 35. Jackpot chips aren't multiplied, and a multiplier of 0 means that there is none.
  if (multiplies && prize.multiplier > 0) totals.chips *= prize.multiplier;
  (prize.jackpot.empty() ? totals.chips : totals.jackpotChips) += ChipsOf(prize);
  totals.premium += prize.premium;
  totals.loyalty += prize.loyalty;
}

/// Leaves out those without a value.
Json ToAwards(std::initializer_list<std::pair<AwardType, Decimal>> values, const std::string& jackpot = {}) {
  Json awards = Json::Array();
  for (const auto& [type, value] : values) {
    if (value == 0) continue;
    Json award = Json::Object({{"Type", static_cast<int>(type)}, {"Value", value}});
    if (type == kProgressiveChips && !jackpot.empty()) award.Set("Id", jackpot);
    awards.Append(std::move(award));
  }
  return awards;
}

// Chips are multiplied by the bet only here and in ToChoice; premium and loyalty are absolute
// amounts. The default multiplier of 0 is left out like other zeros.
Json ToAwards(const BonusGame::Totals& totals, const Decimal& bet, int multiplier = 0) {
  return ToAwards({{kChips, bet * totals.chips},
                   {kProgressiveChips, bet * totals.jackpotChips},
                   {kPremium, totals.premium},
                   {kLoyalty, totals.loyalty},
                   {kMultiplier, multiplier}});
}

/// The client shows the first award.
Json ToChoice(const BonusPrize& prize, const Decimal& bet) {
  // The order is therefore a priority: a prize with both a multiplier and chips is shown as the
  // multiplier.
  const Json awards = ToAwards({{kRounds, prize.rounds},
                                {kMultiplier, prize.multiplier},
                                {kPremium, prize.premium},
                                {prize.jackpot.empty() ? kChips : kProgressiveChips, bet * ChipsOf(prize)},
                                {kLoyalty, prize.loyalty},
                                {kPoints, prize.points}},
                               prize.jackpot);
  return Json::Object({{"ChoiceId", prize.id}, {"Awards", awards}});
}

}  // namespace

void Describe(Fields& f, BonusGame::Round& r) { f("Choices", r.choices)("Selected", r.selected); }

void Describe(Fields& f, BonusGame::Stage& s) {
  f("Key", s.key)("IsAutoPlay", s.isAutoPlay)("RoundsToPlay", s.roundsToPlay)("Rounds", s.rounds);
}

void Describe(Fields& f, BonusGame& g) {
  f("Id", g.id)("Trigger", g.trigger)("BetMultiplier", g.betMultiplier)("Stages", g.stages);
  f("StagesPlayed", g.stagesPlayed)("RoundsPlayed", g.roundsPlayed)("StageState", g.stageState);
}

BonusGame BonusGame::Draw(const BonusRules& rules, Random& random, std::span<const int> forced) {
  // The id and the bet multiplier are left for the caller to set.
  BonusGame game;
  game.trigger = rules.trigger;
  Drawer drawer(random, forced);
  for (const BonusStageRules& stage : rules.stages) {
    // A last prize keeps later stages from being drawn, but the rounds of its own stage stay.
    if (!drawer.hasDrawnLast) game.stages.push_back(drawer.DrawStage(stage));
  }
  return game;
}

std::optional<int> BonusGame::ExpectedChoiceId(int index) const {
  const Stage& stage = stages[stagesPlayed];
  // Such a stage is one move, whatever the index: it expects the last option of the last round to
  // play.
  if (stage.isAutoPlay) return stage.rounds[stage.roundsToPlay - 1].choices.back().id;
  const Round& round = stage.rounds[roundsPlayed];
  const bool isPick = round.choices.size() == 1;
  // A Pick option can be touched once per stage. The last roundsPlayed entries are those of this
  // stage: with [2, 0, 1] and two rounds played, 0 and 1 are taken, while 2 belongs to an earlier
  // stage and is free again.
  if (index < 0 || (isPick && Contains(std::span(stageState).last(roundsPlayed), index))) return std::nullopt;
  // Where the server has already selected, the index doesn't change the prize; it decides only in
  // a Choose round.
  const int selected = round.selected.value_or(index);
  return selected < std::ssize(round.choices) ? std::optional(round.choices[selected].id) : std::nullopt;
}

bool BonusGame::Advance(int choiceId, const std::vector<int>& newStageState) {
  // The size test comes first because back() and first() below rely on it.
  if (IsFinished() || newStageState.size() != stageState.size() + 1) return false;
  const int index = newStageState.back();
  if (!std::ranges::equal(stageState, std::span(newStageState).first(stageState.size()))) return false;
  if (ExpectedChoiceId(index) != choiceId) return false;

  Stage& stage = stages[stagesPlayed];
  // Only a Choose round is still open here, and Won needs its selection once the round counts as
  // played.
  if (Round& round = stage.rounds[roundsPlayed]; !round.selected) round.selected = index;
  stageState = newStageState;
  // For a stage that plays itself the count isn't raised, and the whole stage is passed at once.
  // Otherwise the third move of three brings roundsPlayed to 3 and starts the next stage.
  if (stage.isAutoPlay || ++roundsPlayed == stage.roundsToPlay) {
    ++stagesPlayed;
    roundsPlayed = 0;
  }
  return true;
}

void BonusGame::AdvanceByItself() {
  // Touching option n in round n avoids repeats in a Pick stage; in a Choose round with fewer
  // options it falls back to 0. The game must not be finished, as ExpectedChoiceId reads the
  // current stage without checking.
  const int index = ExpectedChoiceId(roundsPlayed) ? roundsPlayed : 0;
  std::vector<int> touched = stageState;
  touched.push_back(index);
  Advance(ExpectedChoiceId(index).value(), touched);
}

BonusGame::Totals BonusGame::Won() const {
  Totals totals;
  for (int index = 0; index <= stagesPlayed && index < std::ssize(stages); ++index) {
    const Stage& stage = stages[index];
    // Stages already passed count with their rounds to play, the current one only with those
    // played. The order matters, since a multiplier acts on the chips before it.
    for (const Round& round : std::span(stage.rounds).first(index < stagesPlayed ? stage.roundsToPlay : roundsPlayed)) {
      Add(totals, round.choices[*round.selected]);
    }
  }
  return totals;
}

Json BonusGame::ToReply() const {
  Totals totals, breakdown;  // the breakdown has the chips and their multiplier apart
  int multiplier = 1;
  Json stageList = Json::Array();
  for (const Stage& stage : stages) {
    Json rounds = Json::Array(), played = Json::Array();
    for (int index = 0; index < std::ssize(stage.rounds); ++index) {
      const Round& round = stage.rounds[index];
      const bool isPlayed = index < stage.roundsToPlay;
      if (isPlayed) played.Append(index);
      if (isPlayed && round.selected) {
        const BonusPrize& prize = round.choices[*round.selected];
        Add(totals, prize);
        // For 10 chips and then x3 with 5 chips, the totals have 35, and the breakdown has 15 with
        // a multiplier of 3.
        Add(breakdown, prize, false);
        multiplier *= std::max(prize.multiplier, 1);
      }
      Json choices = Json::Array();
      for (const BonusPrize& prize : round.choices) choices.Append(ToChoice(prize, betMultiplier));
      // The running totals carry over from stage to stage, and rounds that aren't played repeat
      // them unchanged.
      rounds.Append(
          Json::Object({{"Selected", isPlayed},
                        {"SelectedChoiceIndices", round.selected ? Write(std::vector{*round.selected}) : Json::Array()},
                        {"CumulativeAward", ToAwards(totals, betMultiplier)},
                        {"CumulativeAwardBreakdown", ToAwards(breakdown, betMultiplier, multiplier)},
                        {"Choices", choices}}));
    }
    stageList.Append(Json::Object({{"StageKey", stage.key},
                                   {"SelectedRoundIndices", played},
                                   {"IsAutoPlayRounds", stage.isAutoPlay},
                                   {"Rounds", rounds}}));
  }
  // Advance expects this StageState back with one more entry.
  const Json record = Json::Object({{"BonusId", id},
                                    {"StagesPlayed", stagesPlayed},
                                    {"RoundsPlayed", roundsPlayed},
                                    {"StageState", Write(stageState)}});
  return Json::Object({{"BonusId", id},
                       {"WagerPerLine", betMultiplier},
                       {"BonusAwardsTotal", ToAwards(totals, betMultiplier)},
                       {"BonusData", Json::Object({{"BonusGameState", record}, {"Stages", stageList}})}});
}

}  // namespace velkor::server
