#pragma once

#include "social/forward.h"

#include <string>
#include <string_view>

namespace velkor::social {

/// Tells analytics the amounts of chip exchanges. A page's other calls, and all other fields, are left out.
class ExchangeBILogger {
 public:
  explicit ExchangeBILogger(analytics::IEventTracker& tracker) : tracker_(tracker) {}

  void LogExchangeRequest(std::string_view path, const std::string& requestJson) const;
  void LogExchangeSuccess(std::string_view path, const std::string& responseJson) const;
  void LogExchangeFailure(std::string_view path, const std::string& responseJson) const;

 private:
  analytics::IEventTracker& tracker_;
};

}  // namespace velkor::social
