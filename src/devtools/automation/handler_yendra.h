#pragma once

#include "base/reflect/uses.h"
#include "devtools/automation/automation_server.h"
#include "devtools/forward.h"

#include <string>
#include <string_view>

namespace velkor::devtools {

/// The configuration documents on this device: a page to look at them and to replace them while the game runs.
class HandlerYendra {
 public:
  using Dependencies = Uses<config::YendraActiveCache, config::YendraDeviceCache, config::YendraModel>;

  explicit HandlerYendra(Dependencies root) : root_(root) {}
  AutomationServer::Reply Serve(const AutomationServer::Request& request, std::string_view path) const;

 private:
  std::string MakeRows() const;
  AutomationServer::Reply Update(std::string_view query) const;

  Dependencies root_;
};

}  // namespace velkor::devtools
