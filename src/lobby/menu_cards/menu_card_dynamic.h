#pragma once

#include "lobby/menu_cards/progress_card.h"

#include <string>
#include <vector>

namespace velkor::lobby {

/// A card whose image comes from the web; `LobbyCard::path` is its address. It is always available. It shows its
/// placeholder until the image has arrived in "Top/Background", and keeps trying when the download fails. Its
/// title is "Bottom/Title".
class MenuCardDynamic : public ProgressCard {
 public:
  void Init(const LobbyCard& lobbyCard) override;

 protected:
  /// Seconds before the image is asked for.
  virtual double RequestDelay() const { return 0; }

 private:
  std::vector<std::string> GetCardBundles() const override { return {}; }
  Task<bool> CoBuildArt() override;
  void ShowCard(bool hasImage);
};

/// An advertisement in the lobby.
class WebImageCard final : public MenuCardDynamic {
 private:
  double RequestDelay() const override { return 0.5; }
};

}  // namespace velkor::lobby
