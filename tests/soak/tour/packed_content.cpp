/*
 * Packs another content folder into a temporary folder with the build's own tool, run as a child
 * process, and then points this process at that content.
 */
#include "tests/soak/tour/packed_content.h"

#include "engine/content.h"
#include "server/game_server.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <stdexcept>
#include <string>
#include <vector>

namespace velkor::soak {
namespace {

/// Waits for its end. True when it has succeeded.
bool RunProgram(std::vector<std::string> arguments) {
  std::vector<char*> texts;
  for (std::string& argument : arguments) texts.push_back(argument.data());
  // `posix_spawn` finds the end of the argument list by this null. The pointers borrow from
  // `arguments`, which outlives the call.
  texts.push_back(nullptr);
  pid_t process = 0;
  int status = 0;
  return posix_spawn(&process, texts[0], nullptr, nullptr, texts.data(), environ) == 0 &&
         waitpid(process, &status, 0) == process && status == 0;
}

}  // namespace

PackedContent::PackedContent(const std::filesystem::path& content) {
  const std::filesystem::path build = server::PackedBundles().parent_path();
  if (!RunProgram({ContentFolder() / "../tools/pack-bundles", content / "bundles", Bundles(), content / "resources",
                   build / "art/large", build / "sound"}))
    throw std::runtime_error("The bundles can't be packed.");
  std::filesystem::create_directory_symlink(server::PackedBundles() / "web", Bundles() / "web");
  // Comes last, since the path of the tool above is taken from the content folder that was set
  // before.
  SetContentFolder(content);
}

}  // namespace velkor::soak
