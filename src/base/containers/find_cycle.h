#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace velkor {

/// What each name leads to.
using Successors = std::map<std::string, std::vector<std::string>, std::less<>>;

/// The names of one circle in their order; empty when there is none.
std::vector<std::string> FindCycle(const Successors& successors);

}  // namespace velkor
