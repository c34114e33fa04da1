/*
 * Describes a desktop computer with what uname and sysconf report, asked anew at each call.
 */
#include "network/account/desktop_bridge.h"

#include "network/transport/random_id.h"

#include <sys/utsname.h>
#include <unistd.h>

namespace velkor::network {

namespace {

utsname System() {
  // Zeroed, so that the names are empty if uname fails.
  utsname system{};
  uname(&system);
  return system;
}

}  // namespace

std::string DesktopBridge::UniqueId() const { return MakeRandomId(); }
std::string DesktopBridge::DeviceName() const { return System().nodename; }
std::string DesktopBridge::ModelName() const { return System().machine; }
std::string DesktopBridge::OperatingSystem() const { return fmt::format("{} {}", System().sysname, System().release); }
std::string DesktopBridge::ProcessorName() const { return System().machine; }

int DesktopBridge::MemorySizeMegabytes() const {
  // Multiplied in 64 bits, since the bytes can exceed 32: 4194304 pages of 4096 bytes give 16384.
  return static_cast<int>(static_cast<int64_t>(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) >> 20);
}

}  // namespace velkor::network
