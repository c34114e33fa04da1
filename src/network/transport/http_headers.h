#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::network {

/// The headers of a request or a reply, in order. Names match without regard to case.
class HttpHeaders {
 public:
  using Entry = std::pair<std::string, std::string>;

  HttpHeaders() = default;
  HttpHeaders(std::initializer_list<Entry> entries) : entries_(entries) {}
  explicit HttpHeaders(std::vector<Entry> entries) : entries_(std::move(entries)) {}

  /// Null when there is none of that name.
  const std::string* Find(std::string_view name) const;
  /// The value, or an empty text.
  std::string_view operator[](std::string_view name) const;
  /// Replaces one of the same name. Throws `std::invalid_argument` for names and values that would break the line.
  void Set(std::string_view name, std::string_view value);
  /// Adds those whose names aren't here yet.
  void AddMissing(const HttpHeaders& others);
  void Remove(std::string_view name);

  auto begin() const { return entries_.begin(); }
  auto end() const { return entries_.end(); }
  bool IsEmpty() const { return entries_.empty(); }
  bool operator==(const HttpHeaders&) const = default;

 private:
  std::vector<Entry> entries_;
};

}  // namespace velkor::network
