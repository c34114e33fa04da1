#pragma once

#include "base/async/task.h"
#include "base/decimal.h"
#include "base/reflect/inject.h"
#include "engine/animation/ease.h"
#include "engine/scene/game_object.h"
#include "lobby/forward.h"
#include "lobby/menu_cards/game_card_button.h"

#include <string>
#include <string_view>

namespace velkor::lobby {

/// The rows of a dialog that show what a level unlocks, below "InnerContentArea/ChangeableAward" of its body. Each may
/// be missing.
class UnlockRows {
 public:
  using Dependencies =
      Uses<config::ConfigsMap, GameCardButtonServices, sequencer::GameManifestModel, ui::IMainController>;

  UnlockRows(Dependencies services, const GameObject* body);

  void HideAll() const;
  /// The row of "Saga", of "Gacha", or one named after the feature, such as "BoostInventoryUnlockAward". False when the
  /// template has none.
  bool DisplayFeatureUnlock(std::string_view feature, Ease ease) const;
  void DisplayLineBetUnlock(Decimal lineBet) const;
  /// The child "GameCard" is a lobby card, or else gets the element "LevelUpCard". A playable card opens its game; any
  /// other starts the game's download.
  static Task<> CoDisplayGameUnlock(UnlockRows rows, std::string gameName, bool isPlayable, Ease ease);

 private:
  GameObject* Find(std::string_view path) const { return rows_ ? rows_->Find(path) : nullptr; }

  Dependencies services_;
  Ref<GameObject> rows_;
};

}  // namespace velkor::lobby
