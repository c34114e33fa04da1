/*
 * Turns a call through a static log object into one line of the "DEFAULT" logger. `Write` takes
 * the source location captured at the call, lets `MethodName` cut the bare method name out of the
 * full signature, and appends both to header and text.
 */
#include "base/log/static_logger.h"

namespace velkor::detail {

namespace {

/// "Load" of "std::function<void (int)> velkor::(anonymous namespace)::Shop::Load(int)".
std::string_view MethodName(std::string_view function) {
  constexpr std::string_view kUnnamed = "(anonymous namespace)";
  int depth = 0;  // within the arguments of templates
  for (size_t i = 0; i < function.size(); ++i) {
    if (function.substr(i).starts_with(kUnnamed)) {
      // Skipped whole, since its parenthesis would otherwise pass for the start of the parameters.
      i += kUnnamed.size() - 1;
    } else if (function[i] == '(' && depth == 0) {
      function = function.substr(0, i);
      return function.substr(function.find_last_of(" :") + 1);
    }
    // Keeps the parenthesis in `function<void (int)>` from ending the search.
    depth += (function[i] == '<') - (function[i] == '>');
  }
  return {};
}

}  // namespace

void StaticLog::Write(std::string_view header, std::string_view text, const std::source_location& where) const {
  std::string_view method = MethodName(where.function_name());
  std::string_view file = where.file_name();
  file.remove_prefix(file.rfind('/') + 1);
  if (method.empty()) method = "NoDebugInfo";
  if (file.empty()) file = "Unknown";
  static Logger& console = Logger::Get("DEFAULT");
  const std::string line = fmt::format("\n{}{} [{}() at {}:{}]", header, text, method, file, where.line());
  switch (level_) {
    case LogLevel::Warn:
      return console.Warn(line);
    case LogLevel::Error:
      return console.Error(line);
    default:
      return console.Info(line);
  }
}

}  // namespace velkor::detail
