#pragma once

#include "lobby/forward.h"
#include "lobby/menu_cards/progress_card.h"

namespace velkor::lobby {

/// A card without a game. A tap always starts its action, also while its art is missing. The art is the template
/// "homecarddata" of its bundle, whose scales are the sprites' sizes.
class HomeCardV2 final : public With<ProgressCard, config::IAssetBundleLoader> {
 public:
  void Init(const LobbyCard& lobbyCard) override;
  bool IsClickable() const override { return true; }
  bool IsLaunchable() override { return true; }

 private:
  Task<bool> CoBuildArt() override;
};

}  // namespace velkor::lobby
