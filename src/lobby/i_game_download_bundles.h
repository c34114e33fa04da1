#pragma once

#include <string>
#include <vector>

namespace velkor::lobby {

/// The bundles that count as part of every game's download. The startup knows them.
class IGameDownloadBundles {
 public:
  virtual ~IGameDownloadBundles() = default;
  virtual const std::vector<std::string>& GetGameDownloadBundles() const = 0;
};

}  // namespace velkor::lobby
