#pragma once

#include "config/asset_data.h"
#include "engine/math.h"

namespace velkor::config {

/// What a jackpot pool or a quest shows on a game's card in the lobby.
struct LobbyWidgetConfig {
  AssetData lobbyWidgetAsset;
  Vector3 lobbyWidgetOffset;
  Vector3 lobbyWidgetScale{1, 1, 1};
};
void Describe(Fields& f, LobbyWidgetConfig& c);

}  // namespace velkor::config
