#pragma once

#include "base/ref_counted.h"
#include "devtools/content_check/content.h"

#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor {
class Template;
}

namespace velkor::devtools {

/// The view paths that can exist in the context of one document. What only the running game knows, such as the inside
/// of a child element, counts as existing.
class ViewPaths {
 public:
  /// `codeViews` are patterns of the names of objects that code creates.
  ViewPaths(const Json& document, Resources& resources, const std::vector<std::string>& codeViews);
  ~ViewPaths();

  /// A document without views adds sequences to another one, whose views aren't known here.
  bool HasViews() const { return hasViews_; }
  /// Empty when there is such a decoration or element.
  std::string FindInstantiatableProblem(std::string_view id) const;
  /// Empty when there can be such a view.
  std::string FindProblem(const std::string& path) const;

 private:
  struct Contents {
    Shared<Template> original = {};
    bool isUnknown = false;
  };

  Contents ContentsOf(const Json& prefab) const;
  void AddView(std::string name, Contents contents);
  void AddCreatedView(const Json& item);

  Resources& resources_;
  OrderedMap<std::string, Contents> instantiatables_;
  std::vector<std::pair<std::string, Contents>> views_;  // by a pattern of their name
  std::set<std::string> ids_;
  bool hasViews_ = false;
};

}  // namespace velkor::devtools
