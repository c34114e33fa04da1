#pragma once

#include "lobby/forward.h"
#include "lobby/menu_cards/progress_card.h"

#include <string>
#include <vector>

namespace velkor::lobby {

/// A card whose image comes from the web; `LobbyCard::path` is its address. It is always available. It shows its
/// placeholder until the image has arrived in "Top/Background", and keeps trying when the download fails. Its
/// title is "Bottom/Title".
class MenuCardDynamic : public With<ProgressCard, config::WWWImageGet> {
 public:
  void Init(const LobbyCard& lobbyCard) override;

 protected:
  /// Seconds before the image is asked for.
  virtual double RequestDelay() const { return 0; }
  /// Either the placeholder or the image.
  virtual void ShowCard(bool hasImage);

 private:
  std::vector<std::string> GetCardBundles() const override { return {}; }
  Task<bool> CoBuildArt() override;
};

/// An advertisement in the lobby. Its title comes with the image.
class WebImageCard final : public MenuCardDynamic {
 private:
  double RequestDelay() const override { return 0.5; }
  void ShowCard(bool hasImage) override;
};

}  // namespace velkor::lobby
