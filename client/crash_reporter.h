#pragma once

#include <filesystem>
#include <string_view>

namespace velkor {

inline constexpr int kMostCrashReports = 5;

/// From now on a crash of any thread leaves a report in the profile: in which release it happened, the last lines of
/// the log, and the stack. The program then ends as it would have without.
void ReportCrashes(const std::filesystem::path& profile, std::string_view edition);

/// Where the latest report lies if there is one, for 1 the one before it, and so on.
std::filesystem::path CrashReport(const std::filesystem::path& profile, int age);

}  // namespace velkor
