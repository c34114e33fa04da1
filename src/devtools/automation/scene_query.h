#pragma once

#include "devtools/automation/query_path.h"
#include "devtools/forward.h"

#include <cstddef>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::devtools {

/// Finds scene objects by query path, reads and changes what they list for templates, and calls their messages. Objects
/// have the attributes "Name", "Active", "Tag", "Layer", "Position", "Rotation", "Scale", "iid" (their number), "Path"
/// and one for each of their components.
class SceneQuery {
 public:
  SceneQuery(Scene& scene, const Components& components, Resources& resources)
      : scene_(scene), components_(components), resources_(resources) {}

  /// One item for each object that the path chooses and that has such an attribute. Throws `std::invalid_argument` or a
  /// `JsonError` for what can't be done, and when there is nothing to change.
  Json Run(const QueryPath& path) const;
  /// Inactive ones, too.
  std::vector<GameObject*> Find(std::span<const QueryPath::Segment> selectors) const;

  /// All objects, a line each, with what their texts say.
  std::string DescribeTree() const;

 private:
  bool Passes(GameObject& object, std::string_view filter) const;
  Json Read(GameObject& object, std::span<const std::string> attributes) const;
  bool Set(GameObject& object, std::span<const std::string> attributes, std::string_view value) const;
  Json Summary(const GameObject& object) const;
  void AddLines(const GameObject& object, size_t depth, std::string& lines) const;

  Scene& scene_;
  const Components& components_;
  Resources& resources_;
};

}  // namespace velkor::devtools
