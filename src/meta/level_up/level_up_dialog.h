#pragma once

#include "base/decimal.h"
#include "meta/forward.h"
#include "sequencer/routing/event_action.h"
#include "ui/dialogs/dialog.h"

#include <string_view>

namespace velkor::meta {

using LevelUpDialogServices = Uses<ConfigManager, ui::ILegacyDialogFactory, player::PlayerProgressManager>;

/// Congratulates on a new level and shows its awards, which fly to the meters when it closes. If the level unlocks
/// something, the badge moves aside for it. Every part of the template is optional.
class LevelUpDialog : public With<ui::Dialog, ui::CurrencyFly, ui::IMainView, player::PlayerProgressManager,
                                  player::UnlockablesManager> {
 public:
  struct Awards {
    Decimal chips, loyalty, premium, premiumSilver, premiumGold;
  };

  /// Opens "LevelUpDialog" for the level and the awards that the action's init data names. This is what the legacy
  /// dialog "LevelUp" does, as an unlock action.
  static TaskHandle Show(LevelUpDialogServices services, const sequencer::EventAction& action);

  void SetLevel(int level);
  /// Rows with an amount below 1 are hidden.
  void SetAwards(const Awards& awards);
  bool ShouldDisplayUnlockedItem() const;

  const sequencer::EventAction* Action() const override { return &action_; }
  void OnCreated() override;
  void OnFirstFrame() override;
  void OnDestroyed() override;

 protected:
  /// An override calls its base's.
  virtual void DisplayUnlockedItem();
  int CurrentLevel() const { return currentLevel_; }

  void OnAnimateInComplete() override;
  Task<> CoAnimateOut() override;

 private:
  Task<> CoRevealUnlock();

  sequencer::EventAction action_{sequencer::EventActionSystem::Dialog, "LegacyDialog", "LevelUp"};
  int currentLevel_ = -1;
  Awards awards_;
  Subscription meters_;
};

}  // namespace velkor::meta
