#pragma once

#include "base/async/signal.h"
#include "engine/scene/ref.h"
#include "games/bonus/engine/bonus_game_choices.h"
#include "games/core/game_engine.h"
#include "games/forward.h"

#include <deque>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace velkor::bonus {

class IPickerOptionBuilder;
struct PickerOptionConfig;

/// The objects of the options. Those of earlier stages stay in the scene, unless a later stage takes their place.
class BasicPickerView final : public games::IGameEngineView {
 public:
  INJECT(BasicPickerView(const BasicPickerModel& model, IPickerOptionBuilder& builder, sequencer::ViewLookup& views))
      : model_(model), builder_(builder), views_(views) {}

  Task<> CoInit() override { co_await CoBuildOptions(); }
  void CleanUp() override;

  /// Those of the model's stage, with their buttons disabled. Throws when one can't be built.
  Task<> CoBuildOptions();
  /// The path of its object; empty when that is gone. Throws `std::out_of_range`.
  std::string GetPickerOptionName(int index) const;
  /// Empty for an object that is no option of this stage.
  std::optional<int> FindOption(const GameObject& object) const;
  /// Revealed options are always disabled.
  void SetPickerOptionsInteractive(bool isInteractive);
  ReadOnlySignal<int>& PickedSignal() { return picked_; }

  /// Queues a choice for the next action that creates an award.
  void RevealAward(BonusGameChoice choice) { revealed_.push_back(std::move(choice)); }
  /// The oldest in the queue. Throws a `ConfigException` when it is empty.
  BonusGameChoice TakeRevealedChoice();

 private:
  struct PickerOptionView {
    Ref<GameObject> object;
    Ref<ui::BaseButton> button;
    Subscription pressed;
  };
  struct BuiltOption {
    std::string name, parent;
    Ref<GameObject> object;
  };

  /// Frees the option's name, and destroys an earlier stage's option of the same name and parent.
  void ReplaceEarlier(const PickerOptionConfig& option);

  const BasicPickerModel& model_;
  IPickerOptionBuilder& builder_;
  sequencer::ViewLookup& views_;
  std::vector<BuiltOption> built_;  // of all stages
  std::deque<BonusGameChoice> revealed_;
  Signal<int> picked_;
  std::vector<PickerOptionView> options_;
};

}  // namespace velkor::bonus
