#pragma once

#include "base/exceptions.h"
#include "engine/scene/game_object.h"
#include "sequencer/views/view_lookup.h"

#include <fmt/core.h>

#include <string_view>

namespace velkor::games {

/// For views without which a game can't be played. Throws a `ViewNotFoundException`.
inline GameObject& RequireView(const sequencer::ViewLookup& views, std::string_view path) {
  if (GameObject* view = views.GetView(path)) return *view;
  throw ViewNotFoundException(fmt::format("The game has no view '{}'.", path));
}

/// The component of such a view; added if its template has none.
template <class T>
T& RequireComponent(const sequencer::ViewLookup& views, std::string_view path) {
  return RequireView(views, path).GetOrAddComponent<T>();
}

}  // namespace velkor::games
