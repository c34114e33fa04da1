#include "server/slots/round.h"

#include <utility>

namespace velkor::server {

/// A tumble names its refills itself.
bool Round::MaySubstitute() const {
  return isTumble || events.empty() || events.front()["Type"].AsText() == "RandomSymbol";
}

Json Round::Substitute(Cell cell, int symbol, CellKey key) {
  return Json::Object({{"Pos", ToJson(cell)}, {"Key", EnumName(key)}, {"Orig", std::exchange(grid[cell], symbol)}});
}

/// Clients land the reels on what the first event of a spin replaced, so that event lists the cells of a later one too,
/// as a group without interactions.
void Round::AddSubstitutions(std::string_view type, const Json& value, const Json& groups) {
  if (!isTumble && !events.empty()) {
    Json all = events.front()["Value"];
    for (const Json& group : groups.Items()) all.Append(group);
    events.front().Set("Value", all);
  }
  AddEvent(type, value);
}

}  // namespace velkor::server
