#pragma once

#include <fmt/core.h>

#include <cstdint>
#include <exception>
#include <memory>
#include <string>
#include <string_view>

namespace velkor {

enum class LogLevel : uint8_t { Trace, Debug, Info, Warn, Error, Fatal, Off };

/// A named logger. Levels are tested before anything is formatted. Get the one of an area by injection,
/// `Named<Logger, "NETWORK">`, or `Logger::Get("NETWORK")` outside the contexts.
class Logger {
 public:
  /// The logger of that name; the same object for the same name.
  static Logger& Get(std::string_view name);

  const std::string& Name() const { return name_; }
  bool IsEnabled(LogLevel level) const { return level >= level_; }
  void SetLevel(LogLevel level) { level_ = level; }

  // The plain form never reads braces as placeholders.
  void Trace(std::string_view message) { Write(LogLevel::Trace, message); }
  void Debug(std::string_view message) { Write(LogLevel::Debug, message); }
  void Info(std::string_view message) { Write(LogLevel::Info, message); }
  void Warn(std::string_view message) { Write(LogLevel::Warn, message); }
  void Error(std::string_view message) { Write(LogLevel::Error, message); }
  void Fatal(std::string_view message) { Write(LogLevel::Fatal, message); }

#define VELKOR_LOG_FORMS(Level)                                                                                      \
  template <class... Args>                                                                                           \
    requires(sizeof...(Args) > 0)                                                                                    \
  void Level(fmt::format_string<Args...> format, Args&&... args) {                                                   \
    if (IsEnabled(LogLevel::Level)) WriteFormatted(LogLevel::Level, format, fmt::make_format_args(args...));         \
  }                                                                                                                  \
  /** With an error: its message follows the text. */                                                                \
  template <class... Args>                                                                                           \
  void Level(const std::exception& error, fmt::format_string<Args...> format, Args&&... args) {                      \
    if (IsEnabled(LogLevel::Level)) WriteFormatted(LogLevel::Level, format, fmt::make_format_args(args...), &error); \
  }
  VELKOR_LOG_FORMS(Trace)
  VELKOR_LOG_FORMS(Debug)
  VELKOR_LOG_FORMS(Info)
  VELKOR_LOG_FORMS(Warn)
  VELKOR_LOG_FORMS(Error)
  VELKOR_LOG_FORMS(Fatal)
#undef VELKOR_LOG_FORMS

  explicit Logger(std::string name);
  ~Logger();
  Logger(const Logger&) = delete;
  Logger& operator=(const Logger&) = delete;

 private:
  void Write(LogLevel level, std::string_view message);
  void WriteFormatted(LogLevel level, fmt::string_view format, fmt::format_args args,
                      const std::exception* error = nullptr);

  struct Backend;
  std::string name_;
  LogLevel level_ = LogLevel::Info;
  std::unique_ptr<Backend> backend_;
};

/// For an error that is caught as `std::exception_ptr`.
std::string MessageOf(const std::exception_ptr& error);

}  // namespace velkor
