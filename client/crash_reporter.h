#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace velkor {

inline constexpr int kMostCrashReports = 5;

/// From now on a crash of any thread leaves a report in the profile: in which release it happened, the last lines of
/// the log, and the stack. The program then ends as it would have without.
void ReportCrashes(const std::filesystem::path& profile, std::string_view edition);
/// Lets the reports say what the window is drawn with.
void NameGraphicsInCrashReports(const std::string& driver);

/// Where the report of this run's crash would lie, and until `ReportCrashes` that of the last run's. For 1 the one
/// before it, and so on.
std::filesystem::path CrashReport(const std::filesystem::path& profile, int age);
/// Whether the last run crashed in its first seconds. It may not have come to send earlier reports. Ask before
/// `ReportCrashes`.
bool HasCrashedAtStart(const std::filesystem::path& profile);

}  // namespace velkor
