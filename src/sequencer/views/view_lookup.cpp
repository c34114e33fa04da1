/*
 * Turns names from the configuration into scene objects. A path is split at its slashes: the
 * subclass supplies the top view for the first segment, and the rest is followed child by child.
 * Ids are kept apart in a list of weak references, and the two public searches differ in whether
 * path or id goes first.
 */
#include "sequencer/views/view_lookup.h"

#include "base/log/log.h"
#include "engine/scene/game_object.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

namespace velkor::sequencer {

namespace {

// Looks at direct children only; of several with the same name, the first wins.
GameObject* ChildOf(const GameObject& parent, std::string_view name) {
  for (GameObject* child : parent.Children()) {
    if (child->Name() == name) return child;
  }
  return nullptr;
}

/// Follows the segments after the "/" at `slash`, if there is one.
GameObject* Descend(GameObject* object, std::string_view path, size_t slash) {
  // For "Panel/Body/Title" the first slash is at 5: "Body" is taken from 6 up to the slash at 10,
  // then "Title" from 11 to the end. With no further slash the length is larger than the rest,
  // which `substr` cuts to the end.
  while (object && slash != path.npos) {
    const size_t begin = slash + 1;
    slash = path.find('/', begin);
    object = ChildOf(*object, path.substr(begin, slash - begin));
  }
  return object;
}

}  // namespace

GameObject* ViewLookup::GetView(std::string_view namePath) const {
  const size_t slash = namePath.find('/');
  GameObject* object = Descend(GetViewObjectByName(namePath.substr(0, slash)), namePath, slash);
  // The id is compared with the whole text, slashes included, and only when the path leads
  // nowhere.
  return object ? object : GetById(namePath);
}

GameObject* ViewLookup::GetGameObjectByRelativeName(GameObject& parent, std::string_view namePath) {
  // An empty path has no slash to follow and gives the parent itself.
  if (namePath.empty() || namePath.front() == '/') return Descend(&parent, namePath, namePath.find('/'));
  Logger::Get("OMBRANT").Error("The relative path '{}' must begin with '/'.", namePath);
  return nullptr;
}

GameObject* ViewLookup::GetByIdOrPath(std::string_view name) const {
  GameObject* view = GetById(name);
  return view ? view : GetView(name);
}

std::string ViewLookup::GetFullNameOfObject(const GameObject& object) const {
  std::string path = object.Name();
  // Climbs until a top view or an object without a parent, putting each name in front.
  for (const GameObject* at = &object; !IsTop(*at) && at->Parent();) {
    at = at->Parent();
    path = at->Name() + "/" + path;
  }
  return path;
}

void ViewLookup::AddById(std::string id, GameObject& view) {
  for (auto& [known, object] : viewsById_) {
    if (known != id) continue;
    // An id is taken only while its view exists; after the view is destroyed, the entry is reused
    // for the new one.
    if (object) throw std::invalid_argument(fmt::format("View with identifier '{}' already exists.", id));
    object = view;
    return;
  }
  viewsById_.emplace_back(std::move(id), view);
}

void ViewLookup::RemoveById(std::string_view id) {
  // The entry counts even if its view is gone, so such an id can still be removed without an
  // error.
  if (std::erase_if(viewsById_, [id](const auto& entry) { return entry.first == id; }) == 0) {
    throw std::invalid_argument(fmt::format("Cannot remove view with nonexistant identifier '{}'.", id));
  }
}

GameObject* ViewLookup::GetById(std::string_view id) const {
  for (const auto& [known, object] : viewsById_) {
    if (known == id) return object.Get();
  }
  return nullptr;
}

}  // namespace velkor::sequencer
