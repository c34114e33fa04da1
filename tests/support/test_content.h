#pragma once

#include "engine/content.h"
#include "tests/support/temporary_folder.h"

#include <filesystem>
#include <vector>

namespace velkor {

/// The rules of each slot machine, without what editors keep beside them.
inline std::vector<std::filesystem::path> FindSlotRules(const std::filesystem::path& content = "content") {
  std::vector<std::filesystem::path> files;
  for (const auto& file : std::filesystem::directory_iterator(content / "rules/Slots")) {
    if (file.path().extension() == ".json" && file.is_regular_file()) files.push_back(file.path());
  }
  return files;
}

/// What a server reads of the sample edition, with the files of tests/content/ added: a machine that borrows the bonus
/// games of others and has a drawer, and letters: up to 12 at once, with gifts that hold 1, 5 and 8 things.
class TestContent {
 public:
  TestContent() {
    using enum std::filesystem::copy_options;
    constexpr auto kOptions = recursive | skip_symlinks;  // those that editors keep as locks
    for (const char* part : {"documents", "editions", "parts", "rules", "texts"})
      std::filesystem::copy(ContentFolder() / part, folder_ / part, kOptions);
    std::filesystem::copy(ContentFolder() / "../tests/content", folder_.Path(), kOptions | overwrite_existing);
  }

  const std::filesystem::path& Folder() const { return folder_.Path(); }

 private:
  TemporaryFolder folder_;
};

}  // namespace velkor
