/*
 * Keeps one logger for each name, made at its first use, and passes the lines its level admits to
 * spdlog, which writes them to stderr through one shared sink.
 */
#include "base/log.h"

#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

#include <map>

namespace velkor {

struct Logger::Backend {
  std::shared_ptr<spdlog::logger> log;
};

Logger& Logger::Get(std::string_view name) {
  static std::map<std::string, std::unique_ptr<Logger>, std::less<>> all;
  auto found = all.find(name);
  if (found == all.end()) found = all.emplace(name, std::make_unique<Logger>(std::string(name))).first;
  return *found->second;
}

Logger::Logger(std::string name) : name_(std::move(name)), backend_(new Backend) {
  static const auto sink = std::make_shared<spdlog::sinks::stderr_color_sink_mt>();
  backend_->log = std::make_shared<spdlog::logger>(name_, sink);
  // By default spdlog drops what is below Info; the level of the Logger alone is to decide.
  backend_->log->set_level(spdlog::level::trace);
}

Logger::~Logger() = default;

void Logger::Write(LogLevel level, std::string_view message) {
  // The cast relies on LogLevel having the order of spdlog's levels, from Trace as 0 to Off as 6.
  if (IsEnabled(level)) backend_->log->log(static_cast<spdlog::level::level_enum>(level), message);
}

void Logger::WriteFormatted(LogLevel level, fmt::string_view format, fmt::format_args args,
                            const std::exception* error) {
  std::string message = fmt::vformat(format, args);
  if (error) message.append(" ").append(error->what());
  Write(level, message);
}

std::string MessageOf(const std::exception_ptr& error) {
  // Rethrowing a null pointer is undefined, so it is answered first.
  if (!error) return "no error";
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& e) {
    return e.what();
  } catch (...) {
    return "an error of unknown kind";
  }
}

}  // namespace velkor
