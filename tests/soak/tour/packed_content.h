#pragma once

#include "tests/support/temporary_folder.h"

#include <filesystem>

namespace velkor::soak {

/// Lets the client and the server of this process use that folder in place of the checkout's content/. Its bundles are
/// packed as the build does it, with the drawings and sounds of the build.
class PackedContent {
 public:
  explicit PackedContent(const std::filesystem::path& content);

  std::filesystem::path Bundles() const { return folder_ / "bundles"; }

 private:
  TemporaryFolder folder_;
};

}  // namespace velkor::soak
