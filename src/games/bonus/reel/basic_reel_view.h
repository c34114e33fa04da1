/*
 * Holds what is on the screen for a reel and passes presses of the button on as a signal.
 * CreateSpin is const and returns a ReelSpin by value, which holds no link to this view. A caller
 * advances that spin and gives its position to SetPosition, as both count in segments.
 */
#pragma once

#include "base/async/signal.h"
#include "engine/scene/ref.h"
#include "games/bonus/engine/bonus_game_model.h"
#include "games/bonus/reel/reel_spin.h"
#include "games/core/game_engine.h"
#include "games/forward.h"

#include <string>
#include <vector>

namespace velkor::bonus {

/// A single reel on the screen: one segment for each choice of the current round, and the spin button.
class BasicReelView final : public games::IGameEngineView {
 public:
  using Dependencies = Uses<ChoiceKeyMap, ui::ConfigurableViewBuilder, Named<Logger, "OMBRANT">, sequencer::ViewLookup>;

  INJECT(BasicReelView(Dependencies services, const ISource<BasicReelConfig>& config, const BonusGameModel& game))
      : services_(services), config_(config), game_(game) {}

  Task<> CoInit() override;

  ReelSpin CreateSpin(int targetIndex) const;
  /// In segments.
  void SetPosition(float position);
  std::string GetSegmentName(int index) const;
  bool IsSpinButtonShown() const;
  void DisableSpinButton();

  ReadOnlySignal<>& SpinButtonPressedSignal() { return pressed_; }

 private:
  Dependencies services_;
  // Both are kept as references, so the source and the model have to outlive the view.
  const ISource<BasicReelConfig>& config_;
  const BonusGameModel& game_;
  float segmentWidth_ = 0;
  std::vector<Ref<GameObject>> segments_;
  Ref<ui::BaseButton> button_;
  Signal<> pressed_;
  // Declared last, so it is destroyed before the signal and the button.
  Subscription pressing_;
};

}  // namespace velkor::bonus
