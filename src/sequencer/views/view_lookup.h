#pragma once

#include "engine/scene/ref.h"
#include "sequencer/forward.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::sequencer {

/// Finds the scene objects that configuration names: "Panel/Body/Title" is a view of this context and the path below
/// it, "^Panel/Title" one of any context, and a configured view is also found by its id.
class ViewLookup {
 public:
  virtual ~ViewLookup() = default;

  /// Null when there is none.
  virtual GameObject* GetView(std::string_view namePath) const;
  bool HasView(std::string_view namePath) const { return GetView(namePath); }
  /// "/Body/Title" below that object. Null when there is none; a path without the leading "/" is also logged.
  static GameObject* GetGameObjectByRelativeName(GameObject& parent, std::string_view namePath);
  /// The view that a name identifies where ids go before paths, as in a view's "Parent". Null when there is none.
  GameObject* GetByIdOrPath(std::string_view name) const;
  /// The path under which `GetView` finds the object.
  std::string GetFullNameOfObject(const GameObject& object) const;

  // Configured views, by id. Adding one twice or removing an unknown one is an error.
  void AddById(std::string id, GameObject& view);
  void RemoveById(std::string_view id);
  /// Null when there is none, or it is gone.
  GameObject* GetById(std::string_view id) const;

 protected:
  virtual GameObject* GetViewObjectByName(std::string_view name) const = 0;
  /// Whether a path begins at this object.
  virtual bool IsTop(const GameObject& object) const = 0;

 private:
  std::vector<std::pair<std::string, Ref<GameObject>>> viewsById_;
};

}  // namespace velkor::sequencer
