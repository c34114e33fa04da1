/*
 * Ties the keys of the lobby document to the members of its structs. Changing a quoted key changes
 * the document format, while a member can be renamed freely.
 */
#include "lobby/base_lobby_config.h"

#include "base/reflect/field_rules.h"
#include "base/reflect/member_forms.h"

namespace velkor::lobby {

void Describe(Fields& f, LobbyCard& c) {
  f("Id", c.id)("GameName", c.gameName, Names<"game">)("Availability", c.availability)("Prefab", c.prefab)("TapSound",
                                                                                                           c.tapSound);
  f("CardBundle", c.cardBundle)("Path", c.path)("TitleText", c.titleText);
  f("Foreground", c.foreground)("Background", c.background)("HasCardSnipe", c.hasCardSnipe);
  f("ShaderName", c.shaderName)("Action", c.action);
}

// Marks each id as the name of a lobby card, the kind that the catalogue's `Cards` defines below.
void Describe(Fields& f, LobbyCardList& c) { f("Cards", c.cards, Names<"lobby card">); }

void Describe(Fields& f, BaseLobbyConfig& c) {
  f("Lobbies", c.lobbies, AsKeyValueArray);
  f("Cards", c.cards, AsKeyValueArray & Defines<"lobby card">);
}

}  // namespace velkor::lobby
