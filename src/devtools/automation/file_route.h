#pragma once

#include "devtools/automation/automation_server.h"

#include <filesystem>
#include <string_view>
#include <utility>

namespace velkor::devtools {

/// Reads and replaces files that the program keeps on this device, below the folder's own folders: what lies beside
/// these, such as the player's credentials, nobody gets.
class FileRoute {
 public:
  explicit FileRoute(std::filesystem::path folder) : folder_(std::move(folder)) {}
  AutomationServer::Reply Serve(const AutomationServer::Request& request, std::string_view path) const;

 private:
  std::filesystem::path folder_;
};

}  // namespace velkor::devtools
