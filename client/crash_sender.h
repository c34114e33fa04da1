#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/uses.h"
#include "network/forward.h"

#include <filesystem>

namespace velkor {

/// Sends the reports of earlier crashes to where the settings say. What has arrived is deleted, the rest waits for the
/// next start.
Task<> CoSendCrashReports(Uses<ConfigManager, network::NetworkManager> services, std::filesystem::path profile);

}  // namespace velkor
