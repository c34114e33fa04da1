#pragma once

#include "ui/elements/element_config.h"
#include "ui/widgets/data_structures.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::lobby {

/// One entry of a lobby's list.
struct LobbyItem {
  std::string element, model;        // document ids; without an element the cell is blank
  std::string gameName, collection;  // what the card shows
  int emptySpacesBefore = 0, emptySpacesAfter = 0;
  /// Names of the document's condition sets, which must all hold. An empty list hides the entry.
  std::optional<std::vector<std::string>> tessivarConditions;
  std::vector<std::string> bindingModules;
};
void Describe(Fields& f, LobbyItem& item);

/// The document of a grid lobby. Its id is the system type of the action that opens it.
struct NewLobbyConfig : ui::ElementConfig {
  /// Throws a `ConfigException` if no grid can be made of it.
  void Validate() const;
  std::vector<JsonError> FindMistakes() const;

  Vector3 baseOffset;
  Vector3 itemSize{790, 540};            // column width, row height, depth from one cell to the next
  int padding = 0;                       // columns beyond each edge that count as nearly visible
  ui::IntVector2 visibleGridSize{2, 1};  // columns in view, and rows
  ui::RectConfig scrollColliderRect;
  // Coasting, per sixtieth of a second: the share of the speed that remains, and the distance at which it ends.
  float scrollDampingRatio = 0, scrollDampingEndSpeed = 0;
  float scrollSnapTime = 0;  // seconds
  std::vector<LobbyItem> listContents;
  int defaultScrollIndex = 0;
  std::optional<OrderedMap<std::string, Json>> tessivarConditions;
};
void Describe(Fields& f, NewLobbyConfig& c);

}  // namespace velkor::lobby
