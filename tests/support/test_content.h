#pragma once

#include "engine/content.h"
#include "tests/support/temporary_folder.h"

#include <filesystem>

namespace velkor {

/// What a server reads of the sample edition, with the files of tests/content/ added: a machine that borrows the bonus
/// games of others and has a drawer, and letters: up to 12 at once, with gifts that hold 1, 5 and 8 things.
class TestContent {
 public:
  TestContent() {
    constexpr auto kOptions = std::filesystem::copy_options::recursive;
    for (const char* part : {"documents", "editions", "parts", "rules", "texts"})
      std::filesystem::copy(ContentFolder() / part, folder_ / part, kOptions);
    std::filesystem::copy(ContentFolder() / "../tests/content", folder_.Path(),
                          kOptions | std::filesystem::copy_options::overwrite_existing);
  }

  const std::filesystem::path& Folder() const { return folder_.Path(); }

 private:
  TemporaryFolder folder_;
};

}  // namespace velkor
