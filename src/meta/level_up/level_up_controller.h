#pragma once

#include "base/async/signal.h"
#include "base/reflect/inject.h"
#include "meta/forward.h"
#include "meta/level_up/i_level_up_controller.h"
#include "network/models/common_response.h"
#include "sequencer/params/event_params.h"
#include "sequencer/routing/event_action.h"

#include <optional>
#include <vector>

namespace velkor::meta {

class LevelUpAnalytics;

/// Runs when a server reply announces a new level: stores it, tells the other features, and has the root elements play
/// "PlayerLevelUp". A level's unlock actions, and the dialog of its gifts, wait until the running game calls
/// `DoPendingLevelUp`.
class LevelUpController final : public ILevelUpController {
 public:
  INJECT(LevelUpController(CoroutineRunner& runner, EventManager& events, network::CommonResponseProcessor& replies,
                           player::PlayerProgressManager& player, const player::UnlockablesManager& unlockables,
                           const LevelUpAnalytics& analytics, sequencer::IActionRouter& router,
                           const sequencer::PresetEventActionLoader& actions, ui::IDialogQueueManager& dialogs,
                           ui::Interruptions& interruptions, ui::IRootElements& rootElements,
                           ui::ISlotsTutorialManager& tutorial, ui::IFelganDialogDisplayer& awards));

  /// `gifts` are what the level brings besides currencies.
  void LevelUp(const network::LevelInfo& newLevelInfo, const std::optional<network::LevelInfo>& nextLevelInfo,
               const network::Balances& balances, network::AwardInfo gifts);
  bool HasPendingLevelUp() const override { return pending_.has_value(); }
  TaskHandle DoPendingLevelUp() override;
  void ClearPendingLevelUp() override { pending_.reset(); }

 private:
  struct PendingLevelUp {
    std::vector<sequencer::EventActionConfig> actions;
    sequencer::EventParamsOverlay overlay;
    int level;
    network::Balances balances;
    network::AwardInfo gifts;
  };

  Task<> CoPresent(sequencer::EventParamsOverlay overlay);
  Task<> CoDoCustomUnlocks(PendingLevelUp levelUp);

  EventManager& events_;
  player::PlayerProgressManager& player_;
  const player::UnlockablesManager& unlockables_;
  const LevelUpAnalytics& analytics_;
  sequencer::IActionRouter& router_;
  const sequencer::PresetEventActionLoader& actions_;
  ui::IDialogQueueManager& dialogs_;
  ui::Interruptions& interruptions_;
  ui::IRootElements& rootElements_;
  ui::ISlotsTutorialManager& tutorial_;
  ui::IFelganDialogDisplayer& awards_;
  std::optional<PendingLevelUp> pending_;
  TaskScope tasks_;
  Subscriptions subscriptions_;
};

}  // namespace velkor::meta
