#pragma once

#include <stdexcept>

namespace velkor {

/// An operation that its object doesn't offer. When it ends a task it is logged, and the player sees no error dialog.
class NotSupportedException : public std::logic_error {
  using logic_error::logic_error;
};

}  // namespace velkor
