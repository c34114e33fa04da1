#pragma once

#include "base/decimal.h"
#include "ui/dialogs/dialog.h"
#include "ui/forward.h"

#include <string_view>

namespace velkor::ui {

/// A tap on the HUD's level opens it. Tells how far the next level is, and what it awards. Every part of its template
/// is optional.
class LevelUpEducationDialog : public Dialog {
 public:
  void SetNextLevelNumber(int nextLevel);
  /// -1 until it is set.
  int NextLevel() const { return nextLevel_; }
  void SetExperienceToNextLevel(Decimal percentToGo);
  /// Fills a row for each currency that the level awards, hides the others, and fits the rest to their number.
  void SetAwards(const network::LevelInfo& level);

  bool OnAndroidBackButtonPressed() override;

 private:
  void SetPartActive(std::string_view path, bool isActive) const;

  int nextLevel_ = -1;
};

}  // namespace velkor::ui
