/*
 * Keeps a table of routes and finds the one that fits a method and path. Patterns and paths are
 * cut into segments the same way; "*" takes one segment and "**" the rest. Of several fits the one
 * with the most literal segments wins, so the order of adding matters only between equals.
 */
#include "server/routes.h"

#include "base/text/letter_case.h"
#include "base/text/text.h"
#include "network/transport/request.h"

namespace velkor::server {

namespace {

std::vector<std::string> SegmentsOf(std::string_view path) {
  std::vector<std::string> segments;
  for (std::string_view segment : Split(path, '/')) {
    // Unescaped after the split, so an escaped slash stays inside its segment. Empty segments are
    // skipped, which makes "/a//b/" the same as "a/b".
    if (!segment.empty()) segments.push_back(network::UnescapeUri(segment));
  }
  return segments;
}

/// What stands for each * of the pattern; empty when the path doesn't fit.
std::optional<std::vector<std::string>> FindArguments(std::span<const std::string> pattern,
                                                      std::span<const std::string> segments) {
  std::vector<std::string> arguments;
  for (size_t i = 0; i < pattern.size(); ++i) {
    if (pattern[i] == "**") {
      arguments.push_back(fmt::format("{}", fmt::join(segments.subspan(std::min(i, segments.size())), "/")));
      return arguments;
    }
    if (i == segments.size() || (pattern[i] != "*" && pattern[i] != segments[i])) return std::nullopt;
    if (pattern[i] == "*") arguments.push_back(segments[i]);
  }
  return pattern.size() == segments.size() ? std::optional(arguments) : std::nullopt;
}

size_t CountNames(const std::vector<std::string>& pattern) {
  return std::ranges::count_if(pattern, [](const std::string& segment) { return !segment.starts_with('*'); });
}

}  // namespace

void Routes::On(std::string_view methodAndPath, CallHandler handler) {
  Add(methodAndPath, Access::Session, std::move(handler));
}

void Routes::OnOpen(std::string_view methodAndPath, CallHandler handler) {
  Add(methodAndPath, Access::Open, std::move(handler));
}

void Routes::Add(std::string_view methodAndPath, Access access, CallHandler handler) {
  const size_t blank = methodAndPath.find(' ');
  routes_.push_back({std::string(methodAndPath), std::string(methodAndPath.substr(0, blank)),
                     SegmentsOf(methodAndPath.substr(blank + 1)), access, std::move(handler)});
}

// Works on the routes added so far, so it has to be called after them.
void Routes::RemoveCheats() {
  const auto namesCheat = [](const std::string& segment) {
    return !std::ranges::search(segment, std::string_view("cheat"), {}, ToLower).empty();
  };
  std::erase_if(routes_, [&](const Route& route) {
    const std::string_view area = route.segments.empty() ? std::string_view() : route.segments.front();
    return area == "control" || area == "reset" || (area == "balances" && route.method != "GET") ||
           std::ranges::any_of(route.segments, namesCheat);
  });
}

// The match points into routes_, so it holds only until routes are added or removed.
Routes::Match Routes::Find(std::string_view method, std::string_view path) const {
  const std::vector<std::string> segments = SegmentsOf(path);
  Match best{};
  std::string otherMethods;
  for (const Route& route : routes_) {
    auto arguments = FindArguments(route.segments, segments);
    if (!arguments) continue;
    if (route.method != method) {
      otherMethods += (otherMethods.empty() ? "" : ", ") + route.method;
    } else if (!best.route || CountNames(route.segments) > CountNames(best.route->segments)) {
      best = {&route, *std::move(arguments)};
    }
  }
  if (!best.route && !otherMethods.empty())
    throw Refusal(405, fmt::format("{} takes {}, not {}.", path, otherMethods, method));
  if (!best.route) throw Refusal(404, fmt::format("This server has no path {} {}.", method, path));
  return best;
}

}  // namespace velkor::server
