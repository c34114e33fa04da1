/*
 * Maps the lobby document's keys to fields and checks the numbers on which the grid's size
 * depends. `Validate` throws at the first bad value, and `FindMistakes` turns that exception into
 * a list, so it reports one mistake at a time.
 */
#include "lobby/grid/new_lobby_config.h"

#include "base/exceptions.h"
#include "base/reflect/field_rules.h"
#include "engine/templates/fields.h"

namespace velkor::lobby {

void Describe(Fields& f, LobbyItem& item) {
  f("Element", item.element)("Model", item.model)("GameName", item.gameName, Names<"game">);
  f("Collection", item.collection, Names<"collection">)("EmptySpacesBefore", item.emptySpacesBefore, NotNegative);
  f("EmptySpacesAfter", item.emptySpacesAfter, NotNegative);
  f("TessivarConditions", item.tessivarConditions)("BindingModules", item.bindingModules);
}

void Describe(Fields& f, NewLobbyConfig& c) {
  // The cast picks the base's overload; without it this function would call itself without end.
  Describe(f, static_cast<ui::ElementConfig&>(c));
  f.Required("ItemSize", c.itemSize).Required("VisibleGridSize", c.visibleGridSize);
  f("BaseOffset", c.baseOffset)("Padding", c.padding)("ScrollColliderRect", c.scrollColliderRect);
  f("ScrollDampingRatio", c.scrollDampingRatio, Share)("ScrollDampingEndSpeed", c.scrollDampingEndSpeed);
  f("ScrollSnapTime", c.scrollSnapTime)("ListContents", c.listContents, Defines<"card", "GameName">)(
      "DefaultScrollIndex", c.defaultScrollIndex);
  f("TessivarConditions", c.tessivarConditions);
}

void NewLobbyConfig::Validate() const {
  static constexpr int kMost = 1000;
  const auto require = [](std::string_view key, int value, int least) {
    if (value >= least && value <= kMost) return;
    throw ConfigException(fmt::format("The lobby's {} is {}; expected {} to {}.", key, value, least, kMost));
  };
  // Written as a negated range so that a NaN fails as well. The scroller divides by this width.
  if (!(itemSize.x >= 1 && itemSize.x <= 1e5f)) {
    throw ConfigException(fmt::format("The lobby's ItemSize.x is {}; expected a column width.", itemSize.x));
  }
  require("VisibleGridSize.x", visibleGridSize.x, 1);
  require("VisibleGridSize.y", visibleGridSize.y, 1);
  require("Padding", padding, 0);
  for (const LobbyItem& item : listContents) {
    // A negative count passes as 0, just as the list builder treats it: -3 is accepted, 1001
    // throws.
    require("EmptySpacesBefore", std::max(item.emptySpacesBefore, 0), 0);
    require("EmptySpacesAfter", std::max(item.emptySpacesAfter, 0), 0);
  }
}

std::vector<JsonError> NewLobbyConfig::FindMistakes() const {
  try {
    Validate();
  } catch (const ConfigException& error) {
    return {JsonError(error.what())};
  }
  return {};
}

}  // namespace velkor::lobby
