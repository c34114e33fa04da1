/*
 * Ties the names used in documents to the fields of a lobby widget's asset, offset and scale.
 */
#include "config/lobby_widget_config.h"

#include "base/reflect/fields.h"
#include "engine/templates/fields.h"

namespace velkor::config {

void Describe(Fields& f, LobbyWidgetConfig& c) {
  f("LobbyWidgetAsset", c.lobbyWidgetAsset)("LobbyWidgetOffset", c.lobbyWidgetOffset);
  f("LobbyWidgetScale", c.lobbyWidgetScale);
}

}  // namespace velkor::config
