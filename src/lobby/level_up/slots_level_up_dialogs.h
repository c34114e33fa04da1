#pragma once

#include "lobby/forward.h"
#include "lobby/menu_cards/game_card_button.h"
#include "meta/level_up/level_up_dialog.h"
#include "ui/hud/level_up_education_dialog.h"

namespace velkor::lobby {

/// A level-up dialog that shows the unlocked game, feature or line bet. During automatic play it closes by itself,
/// unless there is a game or feature to look at.
class SlotsLevelUpDialog final
    : public With<meta::LevelUpDialog, config::ConfigsMap, GameCardButtonServices, sequencer::GameManifestModel,
                  ui::IMainController, social::SocialAnalyticsTracker, player::UnlockablesManager> {
 public:
  void OnFirstFrame() override;

 private:
  friend void Describe(Fields& f, SlotsLevelUpDialog& dialog);
  void DisplayUnlockedItem() override;
  bool PlaysAutomatically() const;
  Task<> CoDismissDialog();
  void PlayLevelUpSound();
  void RefreshGameCard();
};

/// A level education dialog that also shows what the next level unlocks.
class SlotsLevelUpEducationDialog final
    : public With<ui::LevelUpEducationDialog, config::ConfigsMap, GameCardButtonServices, sequencer::GameManifestModel,
                  ui::IMainController, player::UnlockablesManager> {
 public:
  void OnFirstFrame() override;

 private:
  Task<> CoProcessDisplayUnlockedItem();
  void ShowCornerBadge(bool isShown) const;
};

}  // namespace velkor::lobby
