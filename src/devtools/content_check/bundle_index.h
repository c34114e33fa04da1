#pragma once

#include "devtools/content_check/mistakes.h"

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::devtools {

/// Which assets the bundles of a content folder will hold, worked out from its sources.
class BundleIndex {
 public:
  BundleIndex(const std::filesystem::path& folder, MistakeList& mistakes);

  /// Empty when there is such a bundle.
  std::string FindProblem(const std::string& bundle) const;
  /// Empty when the asset is in the bundle, or in one that it depends on. Of a pattern, one of them is enough.
  std::string FindProblem(const std::string& bundle, const std::string& asset) const;
  /// Empty when there is a sound of this name in any bundle.
  std::string FindSoundProblem(const std::string& name) const;

 private:
  struct Bundle {
    std::vector<std::string> patterns, dependencies;
  };

  void ReadTable(const Json& table);
  void ReadBuiltInManifest(const Json& manifest);
  bool Holds(const std::string& bundle, const std::string& file, std::set<std::string>& visited) const;

  OrderedMap<std::string, Bundle> bundles_;
  std::multimap<std::string, std::string> files_;  // by asset: the built files that hold it
};

}  // namespace velkor::devtools
