/*
 * Works out which stages of the full game belong to a part and what follows from that.
 * `GetStageIndices` settles and checks the positions, and `GetSubState` builds on them to assemble
 * a smaller game. `GetInteractivity` looks at all parts together, since one part's settings affect
 * how the others are treated.
 */
#include "games/bonus/multicontext/partial_bonus_game_rules.h"

#include "base/containers/collections.h"

namespace velkor::bonus {

bool IsPlayed(const PartialBonusGameConfig& part, const BasicBonusGameState& full) {
  return !part.stageKey || std::ranges::count(full.Stages(), *part.stageKey, &BonusGameStateStage::stageKey) > 0;
}

std::vector<int> GetStageIndices(const PartialBonusGameConfig& part, const BasicBonusGameState& full) {
  // A key wins over configured indices, which are then ignored. With stage keys a, b, a, the part
  // with key "a" gets 0 and 2.
  std::vector<int> indices = part.stageKey ? std::vector<int>() : part.stageIndices;
  for (int index = 0; index < std::ssize(full.Stages()); ++index) {
    // An empty key equals no stage's key, so configured indices gain nothing here.
    if (full.Stages()[index].stageKey == part.stageKey) indices.push_back(index);
  }
  if (indices.empty()) {
    throw std::invalid_argument(fmt::format("Cannot get SubState for StageKey {}.", part.stageKey.value_or("")));
  }
  for (const int index : indices) {
    if (index >= 0 && index < std::ssize(full.Stages())) continue;
    throw std::invalid_argument(fmt::format("Cannot get SubState for stage index {}.", index));
  }
  // The order matters to `GetSubState`, which appends stages and their entries as they come and
  // counts the played ones as the leading ones.
  if (!std::ranges::is_sorted(indices)) throw std::invalid_argument("Stage indices are not in ascending order.");
  return indices;
}

BasicBonusGameState GetSubState(const PartialBonusGameConfig& part, const BasicBonusGameState& full,
                                std::span<const int> stageState) {
  BasicBonusGameState sub;
  sub.wagerPerLine = full.wagerPerLine;
  sub.bonusAwardsTotal = full.bonusAwardsTotal;
  BonusGameProgressRecord& record = sub.bonusData.bonusGameState;
  for (const int index : GetStageIndices(part, full)) {
    sub.bonusData.stages.push_back(full.Stages()[index]);
    // With two stages and three rounds played in full, a part with stages 0, 2 and 4 has one stage
    // played, and its stage 2 is the current one with three rounds. If the current stage is
    // another part's, the rounds stay at their initial value.
    if (index < full.Record().stagesPlayed) ++record.stagesPlayed;
    if (index == full.Record().stagesPlayed) record.roundsPlayed = full.Record().roundsPlayed;
    const std::span<const int> entries = full.GetStageEntries(stageState, index);
    record.stageState.insert(record.stageState.end(), entries.begin(), entries.end());
  }
  return sub;
}

std::vector<std::optional<bool>> GetInteractivity(std::span<const PartialBonusGameConfig> parts, int stageIndex,
                                                  const std::optional<std::string>& stageKey) {
  // A single keyed part turns the orders off for all; parts without a key are then left as they
  // are.
  const bool goesByKey = std::ranges::any_of(parts, [](const auto& part) { return part.stageKey.has_value(); });
  std::vector<int> orders;  // as they first occur
  for (const PartialBonusGameConfig& part : parts) {
    // The list is not sorted: orders 2, 1, 2 give 2, 1, so stage 0 belongs to both parts with
    // order 2 and stage 1 to the part with order 1.
    if (part.interactiveOrder) AddDistinct(orders, *part.interactiveOrder);
  }

  std::vector<std::optional<bool>> interactivity;
  for (const PartialBonusGameConfig& part : parts) {
    std::optional<bool>& takesTaps = interactivity.emplace_back();
    if (part.stageKey) {
      takesTaps = part.stageKey == stageKey;
    } else if (!goesByKey && part.interactiveOrder) {
      // In a stage past the last order the part is switched off, not left as it is.
      takesTaps = stageIndex < std::ssize(orders) && part.interactiveOrder == orders[stageIndex];
    }
  }
  return interactivity;
}

}  // namespace velkor::bonus
