/*
 * Checks a client's crash report, writes it under a name made from its text, trims the folder and
 * logs where the report lies. Both refusals come before anything is written.
 */
#include "base/files.h"
#include "base/log/log.h"
#include "base/text/hash.h"
#include "server/world.h"

#include <algorithm>

namespace velkor::server {

namespace {

constexpr size_t kLargestReport = 256 << 10, kMostReports = 100;

void RemoveOldest(const std::filesystem::path& folder) {
  // Runs after the write, because listing a missing folder throws. Removing one file is enough, as
  // a call adds at most one.
  const std::vector<std::filesystem::directory_entry> files(std::filesystem::directory_iterator(folder), {});
  if (files.size() <= kMostReports) return;
  remove(*std::ranges::min_element(files, {}, [](const auto& file) { return file.last_write_time(); }));
}

}  // namespace

/// Keeps what clients tell of their crashes, each report in a file. One that comes again has the same name.
void AddCrashReports(Routes& routes, World& world) {
  routes.OnOpen("POST crash-reports", [folder = world.data / "crash-reports", &world](Call& call) {
    // Without a data path, `folder` would be the relative path crash-reports, under the working
    // directory.
    if (world.data.empty()) throw Refusal(503, "This server keeps no files.");
    const std::string_view report = call.body["Report"].AsText();
    if (report.size() > kLargestReport) throw Refusal(413, "The report is too long.");
    const std::filesystem::path file = folder / fmt::format("{:08x}.txt", Fnv1a(report));
    WriteFile(file, report);
    RemoveOldest(folder);
    Logger::Get("SERVER").Warn("A game has crashed: see {}", file.string());
    return Json::Object();
  });
}

}  // namespace velkor::server
