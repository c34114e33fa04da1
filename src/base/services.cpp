/*
 * Writes binding names as text for messages and keeps, for each thread, a chain of the types being
 * made.
 */
#include "base/services.h"

#include <fmt/core.h>

namespace velkor {

std::string BindingName::ToText() const {
  return enumeration ? fmt::format("{}({})", enumeration->name, number) : std::string(text);
}

namespace detail {

namespace {
constinit thread_local const Asking* innermost = nullptr;
}

Asking::Asking(TypeKey asker) : asker_(asker), outer_(std::exchange(innermost, this)) {}

// Restores the previous head, so these objects must end in reverse order of their creation.
Asking::~Asking() { innermost = outer_; }

std::string Asking::Chain() {
  std::string chain;
  for (const Asking* asking = innermost; asking; asking = asking->outer_) {
    chain.insert(0, fmt::format("{} needs ", asking->asker_->name));
  }
  return chain;
}

}  // namespace detail

}  // namespace velkor
