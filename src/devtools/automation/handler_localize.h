#pragma once

#include "base/reflect/uses.h"
#include "devtools/automation/automation_server.h"
#include "devtools/forward.h"

#include <string_view>

namespace velkor::devtools {

/// A page of all translated texts that can be seen, to try out others.
class HandlerLocalize {
 public:
  using Dependencies = Uses<config::Localizer>;

  HandlerLocalize(Dependencies root, Scene& scene) : root_(root), scene_(scene) {}
  AutomationServer::Reply Serve(const AutomationServer::Request& request, std::string_view path) const;

 private:
  Dependencies root_;
  Scene& scene_;
};

}  // namespace velkor::devtools
