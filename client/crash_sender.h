#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/uses.h"
#include "network/forward.h"

#include <filesystem>
#include <string>
#include <string_view>

namespace velkor {

/// Sends the reports of earlier crashes to where the settings say. What has arrived is deleted, the rest waits for the
/// next start, for a week at most.
Task<> CoSendCrashReports(Uses<ConfigManager, network::NetworkManager> services, std::filesystem::path profile);

/// The same before anything else that may crash, if the last run did so in its first seconds. Takes two seconds at
/// most, and can't fail or crash the program.
void SendReportOfFailedStart(const std::filesystem::path& profile, std::string_view edition, const std::string& server);

}  // namespace velkor
