#pragma once

#include "base/ref_counted.h"
#include "base/task.h"

#include <string>

namespace velkor {
class AudioClip;
}

namespace velkor::ui {

/// Gets sounds out of asset bundles.
class ISoundLoader {
 public:
  virtual ~ISoundLoader() = default;
  /// Null when there is none.
  virtual Task<Shared<AudioClip>> CoLoad(std::string bundle, std::string path) = 0;
};

}  // namespace velkor::ui
