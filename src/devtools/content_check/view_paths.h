#pragma once

#include "base/ref_counted.h"
#include "devtools/content_check/content.h"
#include "devtools/forward.h"

#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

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
  /// Empty when an animator there, or anywhere below, has what `property` names, of the kind that the action sets.
  /// Where only the event knows the view, it can be any of the document's.
  std::string FindAnimatorProblem(std::string_view method, const std::string& path, const Json& property) const;
  /// Empty when a view there has a text, or one below it.
  std::string FindMissingText(const std::string& path, bool isRecursive) const;
  /// Empty when the template has such an object: "/Amount".
  std::string FindProblemWithin(const Json& prefab, const std::string& path) const;

 private:
  struct Contents {
    Shared<Template> original = {};
    bool isUnknown = false;
    std::string parent = {};  // a pattern of its path, where an action creates the view
  };

  /// The objects at the end of the path.
  struct Found {
    std::vector<const GameObject*> objects = {};
    bool isUnknown = false;
    std::string problem = {};
  };

  Found Find(const std::string& path) const;
  Contents ContentsOf(const Json& prefab) const;
  void AddView(std::string name, Contents contents);
  void AddCreatedView(const Json& item);

  Resources& resources_;
  OrderedMap<std::string, Contents> instantiatables_;
  std::vector<std::pair<std::string, Contents>> views_;  // by a pattern of their name
  std::set<std::string> ids_;
  std::set<std::string> templates_;  // that the document names
  bool hasViews_ = false;
};

}  // namespace velkor::devtools
