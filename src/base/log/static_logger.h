#pragma once

#include "base/log/log.h"

#include <fmt/core.h>

#include <concepts>
#include <source_location>
#include <string>
#include <string_view>
#include <type_traits>

namespace velkor {

namespace detail {

/// A format that knows where in the code it was written.
template <class... Args>
struct FormatHere {
  template <std::convertible_to<std::string_view> Text>
  consteval FormatHere(const Text& text, std::source_location here = std::source_location::current())  // NOLINT
      : format(text), where(here) {}
  std::string Make(const Args&... args) const { return fmt::vformat(format, fmt::make_format_args(args...)); }

  fmt::format_string<Args...> format;
  std::source_location where;
};

/// A text without arguments stays as it is, braces included.
template <>
struct FormatHere<> {
  template <std::convertible_to<std::string_view> Text>
  FormatHere(const Text& plain, std::source_location here = std::source_location::current())  // NOLINT
      : text(plain), where(here) {}
  std::string_view Make() const { return text; }

  std::string_view text;
  std::source_location where;
};

class StaticLog {
 public:
  explicit constexpr StaticLog(LogLevel level) : level_(level) {}

  template <class... Args>
  void operator()(FormatHere<std::type_identity_t<Args>...> text, const Args&... args) const {
    Write("", text.Make(args...), text.where);
  }
  /// For whatever has a `LogHeader`, as components have.
  template <class Source, class... Args>
    requires requires(const Source* source) { LogHeader(source); }
  void operator()(const Source* source, FormatHere<std::type_identity_t<Args>...> text, const Args&... args) const {
    Write(LogHeader(source), text.Make(args...), text.where);
  }

 private:
  void Write(std::string_view header, std::string_view text, const std::source_location& where) const;
  LogLevel level_;
};

}  // namespace detail

/// Writes a line from anywhere in the program, together with the place in the code that it comes from:
///
///   QvLog::LogError("Missing reel '{}'.", name);
///   QvLog::LogWarning(this, "No link set!");  // in a component: names it and its object
namespace QvLog {

inline constexpr detail::StaticLog Log{LogLevel::Info};
inline constexpr detail::StaticLog LogWarning{LogLevel::Warn};
inline constexpr detail::StaticLog LogError{LogLevel::Error};

}  // namespace QvLog

}  // namespace velkor
