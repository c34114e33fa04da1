/*
 * Logs through `Logger` and `QvLog` while a `LogCapture` collects the lines, then compares level,
 * tag and text. The captured lines are fetched with `Take` after the calls, in the order of
 * logging. Other tests cover how an error becomes text, with its causes and at a bounded length.
 */
#include "base/format_error.h"
#include "base/log/log_capture.h"
#include "base/log/static_logger.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

using testing::ElementsAre;
using Line = LogCapture::Line;

TEST(LoggerTest, WritesTextFormatsAndErrors) {
  LogCapture capture;
  const Logger& log = Logger::Get("NETWORK");
  // Without arguments the text is not a format, so stray braces neither throw nor vanish.
  log.Info("{0} is {no} placeholder");
  log.Warn("{} of {}", 2, "three");
  log.Error(std::runtime_error("No such host"), "Request {} failed:", 7);
  log.Debug("disabled by default");
  EXPECT_THAT(capture.Take(), ElementsAre(Line{LogLevel::Info, "NETWORK", "{0} is {no} placeholder"},
                                          Line{LogLevel::Warn, "NETWORK", "2 of three"},
                                          Line{LogLevel::Error, "NETWORK", "Request 7 failed: No such host"}));
}

TEST(LoggerTest, AnErrorQuotesNoWholeDocument) {
  LogCapture capture;
  const std::string document(300'000, 'x');
  // An error's text is shortened in its middle, so both its start and its end can still be read; a
  // plain message stays whole.
  Logger::Get("LOC").Error(FormatError("'" + document + "' has a malformed item."), "A text can't be shown:");
  Logger::Get("LOC").Info(document);
  const std::vector<Line> lines = capture.Take();
  ASSERT_EQ(lines.size(), 2u);
  EXPECT_LT(lines[0].text.size(), 5000u);
  EXPECT_THAT(lines[0].text, testing::StartsWith("A text can't be shown: 'xxx"));
  EXPECT_THAT(lines[0].text, testing::EndsWith("xxx' has a malformed item."));
  EXPECT_EQ(lines[1].text, document);
}

TEST(LoggerTest, AnErrorTellsItsCauses) {
  std::exception_ptr error;
  try {
    try {
      throw MissingBundleException("Invalid bundle 'shop'.");
    } catch (...) {
      // Keeps the bundle's exception as the cause, which `MessageOf` appends after the outer
      // message.
      std::throw_with_nested(ConfigException("Could not open the shop"));
    }
  } catch (...) {
    error = std::current_exception();
  }
  EXPECT_EQ(MessageOf(error), "Could not open the shop: Invalid bundle 'shop'.");
}

struct Widget;
// `LogError` is expected to put this before a message that is logged with a `Widget`.
std::string LogHeader(const Widget*) { return "Widget[Box]: "; }

struct Widget {
  // A template, a return type with parentheses of its own and a lambda within make the function's
  // full name long; the log must still cut it down to `Load()`.
  template <class T>
  std::function<void(int)> Load(T) const {
    QvLog::Log("begins");
    [this] { QvLog::LogError(this, "{} is missing", "text"); }();
    return {};
  }
};

TEST(QvLogTest, NamesTheCallSite) {
  LogCapture capture;
  const std::string text = "100 {}";
  // Must stay directly above the `Log` call, whose line is expected to be `line + 1`.
  const unsigned line = __LINE__;
  QvLog::Log(text);
  Widget().Load(Widget());
  const std::vector<Line> lines = capture.Take();
  ASSERT_EQ(lines.size(), 3u);
  EXPECT_EQ(lines[0].text, fmt::format("\n100 {{}} [TestBody() at log_test.cpp:{}]", line + 1));
  EXPECT_THAT(lines[1].text, testing::HasSubstr(" [Load() at "));
  EXPECT_THAT(lines[2].text,
              testing::MatchesRegex("\nWidget\\[Box\\]: text is missing \\[Load\\(\\) at log_test.cpp:.*"));
  EXPECT_EQ(lines[2].level, LogLevel::Error);
}

}  // namespace
}  // namespace velkor
