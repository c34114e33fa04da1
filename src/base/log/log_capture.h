#pragma once

#include "base/log/log.h"

#include <mutex>
#include <string>
#include <vector>

namespace velkor {

/// While it lives, lines of all loggers come here instead of the console. For tests.
class LogCapture {
 public:
  struct Line {
    LogLevel level;
    std::string logger, text;
    bool operator==(const Line&) const = default;
  };

  LogCapture();
  ~LogCapture();
  LogCapture(const LogCapture&) = delete;
  LogCapture& operator=(const LogCapture&) = delete;

  /// What has come since the last call.
  std::vector<Line> Take();

 private:
  friend Logger;
  void Add(Line line);

  std::mutex mutex_;
  std::vector<Line> lines_;
  LogCapture* outer_;
};

}  // namespace velkor
