#pragma once

#include "base/async/task_loop.h"
#include "devtools/forward.h"

#include <filesystem>
#include <string>

namespace velkor::devtools {

/// The sequencer tester: shows one element dialog from local files, without a server, a lobby or the HUD. When the
/// dialog closes, it is read and opened again.
class OmbrTester {
 public:
  /// For `ProgramOptions::configure`: documents come from that folder, and assets from the build.
  static void Configure(AppConfig& config, const std::filesystem::path& documents);

  /// Starts the program, in place of `Program::Start`.
  OmbrTester(startup::Program& program, std::string configId);

 private:
  Task<> CoShow(std::string configId);

  Context& root_;
  TaskScope tasks_;
};

}  // namespace velkor::devtools
