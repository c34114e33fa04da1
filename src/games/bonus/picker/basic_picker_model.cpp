/*
 * Keeps the reveal state of each option in the current stage, and answers which options are still
 * hidden and in what order to show them. Init fixes the stage index on which the config lookups
 * rest, so it has to run again after the game moves to another stage.
 */
#include "games/bonus/picker/basic_picker_model.h"

#include "base/random.h"

namespace velkor::bonus {

void BasicPickerModel::Init() {
  stageIndex_ = game_.CurrentStageIndex();
  options_.assign(GetStageConfig().pickerOptions.size(), {});
}

bool BasicPickerModel::IsValidUnrevealedPickerOptionModelIndex(int index) const {
  return index >= 0 && index < std::ssize(options_) && !options_[index].isRevealed;
}

std::optional<int> BasicPickerModel::GetRandomUnrevealedPickerOptionModelIndex() const {
  std::vector<int> hidden;
  for (int index = 0; index < std::ssize(options_); ++index) {
    if (!options_[index].isRevealed) hidden.push_back(index);
  }
  return hidden.empty() ? std::nullopt : std::optional(random_.Pick(hidden));
}

std::vector<std::string> BasicPickerModel::GetPickerOptionNamesInRevealOrder() const {
  const auto& [options, reveal] = GetStageConfig();
  if (reveal.type == RevealAllOptionType::None) return {};
  if (reveal.type == RevealAllOptionType::Ordered) return reveal.targets;
  std::vector<std::string> names;
  for (const PickerOptionConfig& option : options) names.push_back(option.name);
  if (reveal.type == RevealAllOptionType::Default) return names;
  // Shuffles from the back, with one swap for each slot but the first: three names take two swaps,
  // at 2 and then at 1.
  for (int last = static_cast<int>(names.size()) - 1; last > 0; --last)
    std::swap(names[last], names[random_.Between(0, last)]);
  return names;
}

}  // namespace velkor::bonus
