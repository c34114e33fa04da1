/*
 * Journal entries are stamped with virtual time, hashed and kept in a short queue that `Print`
 * writes out.
 */
#include "tests/soak/journal.h"

#include "base/text/hash.h"

namespace velkor::soak {

void Journal::Add(std::string_view text) {
  constexpr size_t kKept = 60;
  const std::string& entry = entries_.emplace_back(fmt::format("{:8.2f}  {}", seconds_, text));
  // Multiplying by 31 makes the order count as well as the texts. Dropped entries stay in the
  // hash.
  fingerprint_ = fingerprint_ * 31 + Fnv1a(entry);
  if (echoes_) fmt::print("{}\n", entry);
  // The 61st entry pushes out the first.
  if (entries_.size() > kKept) entries_.pop_front();
}

void Journal::AddReached(std::string_view kind, std::string_view name) {
  const std::string entry = fmt::format("{} {}", kind, name);
  Add(entry);
  ++reached_[entry];
}

void Journal::Print() const {
  for (const std::string& entry : entries_) fmt::print("{}\n", entry);
}

bool IsExpected(std::string_view error) {
  return error.find("did not auto opt in") != error.npos || error.find("VideoFailedToLoad") != error.npos ||
         error.find("FailedToShow") != error.npos;
}

}  // namespace velkor::soak
