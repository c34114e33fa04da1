/*
 * Looks headers up in a plain list from the front, so the first of several with one name counts,
 * while a removal takes them all. Names and values are checked in `Set`, which `AddMissing` uses
 * too; lists given to a constructor are kept as they are.
 */
#include "network/transport/http_headers.h"

#include "base/text/letter_case.h"

#include <algorithm>
#include <stdexcept>

namespace velkor::network {

namespace {

// Without the cast, bytes from 0x80 would be negative where `char` is signed, and UTF-8 text would
// count as control characters.
constexpr bool IsControl(char c) { return static_cast<unsigned char>(c) < ' ' || c == '\x7F'; }

}  // namespace

const std::string* HttpHeaders::Find(std::string_view name) const {
  for (const Entry& entry : entries_) {
    if (EqualIgnoringCase(entry.first, name)) return &entry.second;
  }
  return nullptr;
}

std::string_view HttpHeaders::operator[](std::string_view name) const {
  const std::string* value = Find(name);
  return value ? *value : std::string_view();
}

void HttpHeaders::Set(std::string_view name, std::string_view value) {
  if (name.empty() || name.find_first_of(": ") != name.npos || std::ranges::any_of(name, IsControl))
    throw std::invalid_argument("A request header has no usable name.");
  // A line break in it would begin another header.
  if (std::ranges::any_of(value, IsControl))
    throw std::invalid_argument("The value of the header " + std::string(name) + " has control characters.");
  if (const std::string* present = Find(name)) {
    *const_cast<std::string*>(present) = value;
  } else {
    entries_.emplace_back(name, value);
  }
}

void HttpHeaders::AddMissing(const HttpHeaders& others) {
  for (const auto& [name, value] : others) {
    if (!Find(name)) Set(name, value);
  }
}

void HttpHeaders::Remove(std::string_view name) {
  std::erase_if(entries_, [&](const Entry& entry) { return EqualIgnoringCase(entry.first, name); });
}

}  // namespace velkor::network
