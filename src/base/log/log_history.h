#pragma once

#include "base/log/log_capture.h"

#include <atomic>
#include <cstddef>
#include <deque>
#include <vector>

namespace velkor {

/// While it lives, it keeps the latest lines of all loggers and threads. The console still gets them.
class LogHistory {
 public:
  using Line = LogCapture::Line;
  static constexpr size_t kMostLines = 500;

  LogHistory();
  ~LogHistory();
  LogHistory(const LogHistory&) = delete;
  LogHistory& operator=(const LogHistory&) = delete;

  /// The oldest first.
  std::vector<Line> Lines() const;
  // Since the last `Clear`, including lines that are no longer kept.
  size_t LineCount() const { return lineCount_; }
  size_t ErrorCount() const { return errorCount_; }
  void Clear();

 private:
  friend Logger;
  static void AddToAll(const Line& line);

  std::deque<Line> lines_;
  std::atomic<size_t> lineCount_ = 0, errorCount_ = 0;
};

}  // namespace velkor
