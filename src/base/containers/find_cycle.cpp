/*
 * Looks for a circle by depth-first search from each name until one is found. All starts share one
 * Search, so names already cleared are not walked again.
 */
#include "base/containers/find_cycle.h"

#include <algorithm>
#include <set>

namespace velkor {
namespace {

struct Search {
  const Successors& successors;
  std::vector<std::string> path;    // to the present name
  std::set<std::string> done = {};  // names that lead to no circle

  bool EndsInCycle(const std::string& name) {
    if (done.contains(name)) return false;
    const auto earlier = std::ranges::find(path, name);
    if (earlier != path.end()) {
      // Drops the names that only lead into the circle: a, b, c with c leading back to b leaves b,
      // c.
      path.erase(path.begin(), earlier);
      return true;
    }
    path.push_back(name);
    if (const auto next = successors.find(name); next != successors.end()) {
      for (const std::string& successor : next->second) {
        if (EndsInCycle(successor)) return true;
      }
    }
    path.pop_back();
    done.insert(name);
    return false;
  }
};

}  // namespace

std::vector<std::string> FindCycle(const Successors& successors) {
  Search search{successors, {}};
  for (const auto& [name, next] : successors) {
    if (search.EndsInCycle(name)) return std::move(search.path);
  }
  return {};
}

}  // namespace velkor
