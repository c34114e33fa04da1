#pragma once

#include "meta/level_up/level_up_dialog.h"
#include "ui/hud/level_up_education_dialog.h"

namespace velkor::lobby {

/// A level-up dialog that shows the unlocked game, feature or line bet. During automatic play it closes by itself,
/// unless there is a game or feature to look at.
class SlotsLevelUpDialog final : public meta::LevelUpDialog {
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
class SlotsLevelUpEducationDialog final : public ui::LevelUpEducationDialog {
 public:
  void OnFirstFrame() override;

 private:
  Task<> CoProcessDisplayUnlockedItem();
  void ShowCornerBadge(bool isShown) const;
};

}  // namespace velkor::lobby
