#include "client/release.h"

#include "framework/app_version.h"

extern const char* const kCommit;  // written by the build

namespace velkor {

std::string ReleaseName() { return fmt::format("{}.{} ({})", kAppVersion, kAppBuildNumber, kCommit); }

}  // namespace velkor
