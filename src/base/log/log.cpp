#include "base/log/log.h"

#include "base/log/console_level.h"
#include "base/log/log_capture.h"
#include "base/log/log_history.h"
#include "base/log/log_listener.h"

#include <spdlog/async.h>
#include <spdlog/async_logger.h>
#include <spdlog/sinks/stdout_color_sinks.h>

#include <atomic>
#include <map>

namespace velkor {

namespace {

/// When the console is slower than the program, the oldest of more waiting lines are lost. Memory for all of them is
/// allocated at the start, which takes longer the more there are.
constexpr size_t kMostWaitingLines = 2048;

/// Of a warning or an error in bytes, half at each end. More is a quoted document or a web page.
constexpr size_t kLongestError = 4000;

std::string WithoutMiddle(std::string_view text) {
  constexpr size_t kHalf = kLongestError / 2;
  return fmt::format("{} [{} bytes left out] {}", text.substr(0, kHalf), text.size() - kLongestError,
                     text.substr(text.size() - kHalf));
}

/// Without the tags for colours and bold letters, which a terminal shows as text.
std::string WithoutTags(std::string text) {
  for (const std::string_view tag : {"<color=", "</color>", "<b>", "</b>"}) {
    for (size_t begin = 0; (begin = text.find(tag, begin)) != text.npos;) {
      const size_t end = text.find('>', begin);
      if (end == text.npos) break;
      text.erase(begin, end + 1 - begin);
    }
  }
  return text;
}

std::atomic<LogCapture*> innermostCapture;

std::mutex historiesMutex;                                 // also guards what they hold
[[clang::no_destroy]] std::vector<LogHistory*> histories;  // static destructors may still log
void (*logListener)(const LogCapture::Line& line);

struct Console {
  std::shared_ptr<spdlog::sinks::sink> sink = std::make_shared<spdlog::sinks::stderr_color_sink_mt>();
  std::shared_ptr<spdlog::details::thread_pool> thread =
      std::make_shared<spdlog::details::thread_pool>(kMostWaitingLines, 1);
};

Console& TheConsole() {
  static Console console;
  return console;
}

}  // namespace

Logger& Logger::Get(std::string_view name) {
  TheConsole();  // made before the loggers, so that it writes their last lines
  static std::mutex mutex;
  static std::map<std::string, Logger, std::less<>> all;
  const std::lock_guard lock(mutex);
  const auto found = all.find(name);
  return found != all.end() ? found->second : all.try_emplace(std::string(name), std::string(name)).first->second;
}

Logger::Logger(std::string name) : name_(std::move(name)) {
  const Console& console = TheConsole();
  console_ = std::make_shared<spdlog::async_logger>(name_, console.sink, console.thread,
                                                    spdlog::async_overflow_policy::overrun_oldest);
  console_->set_level(spdlog::level::trace);
}

Logger::~Logger() = default;

void Logger::Write(LogLevel level, std::string_view text) const {
  std::string shortened;
  if (level >= LogLevel::Warn && text.size() > kLongestError) text = shortened = WithoutMiddle(text);
  LogHistory::AddToAll({level, name_, std::string(text)});
  if (LogCapture* capture = innermostCapture) return capture->Add({level, name_, std::string(text)});
  console_->log(static_cast<spdlog::level::level_enum>(level), WithoutTags(std::string(text)));
}

void SetConsoleLevel(LogLevel least) { TheConsole().sink->set_level(static_cast<spdlog::level::level_enum>(least)); }

LogHistory::LogHistory() {
  const std::lock_guard lock(historiesMutex);
  histories.push_back(this);
}

LogHistory::~LogHistory() {
  const std::lock_guard lock(historiesMutex);
  std::erase(histories, this);
}

void ListenToLog(void (*listener)(const LogCapture::Line& line)) {
  const std::lock_guard lock(historiesMutex);
  logListener = listener;
}

void LogHistory::AddToAll(const Line& line) {
  const std::lock_guard lock(historiesMutex);
  if (logListener) logListener(line);
  for (LogHistory* history : histories) {
    if (history->lines_.size() == kMostLines) history->lines_.pop_front();
    history->lines_.push_back(line);
    ++history->lineCount_;
    if (line.level >= LogLevel::Error) ++history->errorCount_;
  }
}

std::vector<LogHistory::Line> LogHistory::Lines() const {
  const std::lock_guard lock(historiesMutex);
  return {lines_.begin(), lines_.end()};
}

void LogHistory::Clear() {
  const std::lock_guard lock(historiesMutex);
  lines_.clear();
  lineCount_ = errorCount_ = 0;
}

LogCapture::LogCapture() : outer_(innermostCapture.exchange(this)) {}

LogCapture::~LogCapture() { innermostCapture = outer_; }

void LogCapture::Add(Line line) {
  const std::lock_guard lock(mutex_);
  lines_.push_back(std::move(line));
}

std::vector<LogCapture::Line> LogCapture::Take() {
  const std::lock_guard lock(mutex_);
  return std::exchange(lines_, {});
}

}  // namespace velkor
