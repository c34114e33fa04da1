#pragma once

#include "base/exceptions.h"

#include <fmt/core.h>

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace spdlog {
class logger;
}

namespace velkor {

enum class LogLevel : uint8_t { Trace, Debug, Info, Warn, Error, Fatal, Off };

/// The names of all loggers, one for each area. A service asks for its own: `Named<Logger, "NETWORK">`.
inline constexpr std::string_view kLoggerNames[] = {
    "ACTIONROUTER", "ADJUST",  "ADVERTISING", "ANALYTICS",     "ASSETBUNDLES", "YENDRA",   "AWS",
    "BALANCES",     "CHEAT",   "DEEPLINK",    "DEFAULT",       "DIALOG",       "EDITOR",   "EVENT",
    "HELPSHIFT",    "IAP",     "LUNET",       "LOC",           "DRAVIO",       "NETWORK",  "NOTIF",
    "OTHERLEVELS",  "QUALITY", "QUEST",       "RATING",        "SAGA",         "TESSIVAR", "SOCIAL",
    "PELLAQ",       "SOUND",   "STARTUP",     "OMBRANT",       "TUTORIAL",     "UNLOCK",   "VIEW",
    "ZINTH",        "COUPON",  "FELGAN",      "PURCHASEBONUS", "CONSUMABLE"};

/// A named logger. Lines go to the console from a thread of their own, so that writing never holds up a frame.
class Logger {
 public:
  /// The ways to write a line of one level. A disabled level formats nothing.
  class Line {
   public:
    /// The text as it is, braces included.
    void operator()(std::string_view text) const {
      if (IsEnabled()) logger_->Write(level_, text);
    }
    template <class... Args>
      requires(sizeof...(Args) > 0)
    void operator()(fmt::format_string<Args...> format, Args&&... args) const {
      if (IsEnabled()) logger_->Write(level_, fmt::vformat(format, fmt::make_format_args(args...)));
    }
    /// With an error, a `std::exception` or a `std::exception_ptr`; its message follows the text.
    template <class Error, class... Args>
      requires requires(const Error& error) { MessageOf(error); }
    void operator()(const Error& error, fmt::format_string<Args...> format, Args&&... args) const {
      if (!IsEnabled()) return;
      logger_->Write(level_, fmt::vformat(format, fmt::make_format_args(args...)) + " " + MessageOf(error));
    }
    bool IsEnabled() const { return logger_->IsEnabled(level_); }

   private:
    friend Logger;
    Line(Logger& logger, LogLevel level) : logger_(&logger), level_(level) {}
    Logger* logger_;
    LogLevel level_;
  };

  /// The logger of that name; the same object for the same name.
  static Logger& Get(std::string_view name);

  // Called like methods: `log.Warn("No card '{}'.", id)`.
  const Line Trace{*this, LogLevel::Trace}, Debug{*this, LogLevel::Debug}, Info{*this, LogLevel::Info},
      Warn{*this, LogLevel::Warn}, Error{*this, LogLevel::Error}, Fatal{*this, LogLevel::Fatal};

  const std::string& Name() const { return name_; }
  bool IsEnabled(LogLevel level) const { return level >= level_; }
  void SetLevel(LogLevel level) { level_ = level; }

  explicit Logger(std::string name);
  ~Logger();
  Logger(const Logger&) = delete;
  Logger& operator=(const Logger&) = delete;

 private:
  void Write(LogLevel level, std::string_view text) const;

  std::string name_;
  LogLevel level_ = LogLevel::Info;
  std::shared_ptr<spdlog::logger> console_;
};

}  // namespace velkor
