#pragma once

#include "devtools/automation/automation_server.h"

#include <string>
#include <string_view>

namespace velkor::devtools {

/// The configuration documents on this device: a page to look at them and to replace them while the game runs.
class HandlerYendra {
 public:
  explicit HandlerYendra(Services& root) : root_(root) {}
  AutomationServer::Reply Serve(const AutomationServer::Request& request, std::string_view path) const;

 private:
  std::string MakeRows() const;
  AutomationServer::Reply Update(std::string_view query) const;

  Services& root_;
};

}  // namespace velkor::devtools
