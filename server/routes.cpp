#include "server/routes.h"

#include "base/text.h"

#include <charconv>

namespace velkor::server {

namespace {

std::vector<std::string> SegmentsOf(std::string_view path) {
  std::vector<std::string> segments;
  for (std::string_view segment : Split(path, '/')) {
    if (!segment.empty()) segments.push_back(UnescapeUri(segment));
  }
  return segments;
}

bool Fits(const std::vector<std::string>& pattern, const std::vector<std::string>& segments) {
  return std::ranges::equal(pattern, segments, [](auto& a, auto& b) { return a == "*" || a == b; });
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
  routes_.push_back({std::string(methodAndPath.substr(0, blank)), SegmentsOf(methodAndPath.substr(blank + 1)), access,
                     std::move(handler)});
}

Routes::Match Routes::Find(std::string_view method, std::string_view path) const {
  const std::vector<std::string> segments = SegmentsOf(path);
  const Route* best = nullptr;
  std::string otherMethods;
  for (const Route& route : routes_) {
    if (!Fits(route.segments, segments)) continue;
    if (route.method != method) {
      otherMethods += (otherMethods.empty() ? "" : ", ") + route.method;
    } else if (!best || std::ranges::find(route.segments, "*") - route.segments.begin() >
                            std::ranges::find(best->segments, "*") - best->segments.begin()) {
      best = &route;
    }
  }
  if (!best && !otherMethods.empty())
    throw Refusal(405, fmt::format("{} takes {}, not {}.", path, otherMethods, method));
  if (!best) throw Refusal(404, fmt::format("This server has no path {} {}.", method, path));
  Match match{best, {}};
  for (size_t i = 0; i < segments.size(); ++i) {
    if (best->segments[i] == "*") match.arguments.push_back(segments[i]);
  }
  return match;
}

std::string UnescapeUri(std::string_view text) {
  std::string plain;
  for (size_t at = 0; at < text.size(); ++at) {
    unsigned char code = 0;
    const char* digits = text.data() + at + 1;
    if (text[at] == '%' && at + 2 < text.size() && std::from_chars(digits, digits + 2, code, 16).ptr == digits + 2) {
      plain += static_cast<char>(code);
      at += 2;
    } else {
      plain += text[at];
    }
  }
  return plain;
}

}  // namespace velkor::server
