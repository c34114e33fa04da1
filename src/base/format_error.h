#pragma once

#include <stdexcept>

namespace velkor {

/// A format that can't be read, or a value that it doesn't fit.
class FormatError : public std::runtime_error {
 public:
  using runtime_error::runtime_error;
};

}  // namespace velkor
