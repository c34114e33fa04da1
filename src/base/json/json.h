#pragma once

#include "base/json/json_node.h"

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <initializer_list>
#include <iosfwd>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

namespace velkor {

class Decimal;
class JsonItems;
class JsonMembers;

/// Malformed JSON, with its line and column, or a value that isn't what the reader expected, with its path.
class JsonError : public std::runtime_error {
 public:
  explicit JsonError(std::string message, std::string path = {});
  /// The same error seen from one level further out: "[3].DelayMS" within "Items" is at "Items[3].DelayMS".
  JsonError Within(std::string_view place) const;

 private:
  std::string message_, path_;
};

std::string JoinJsonPath(std::string_view outer, std::string_view inner);

/// A JSON value. Copies are cheap and share one tree; whoever changes a shared one gets an own copy of the level that
/// changes. Members keep the order of the document, numbers keep their text: 2.50 stays 2.50.
///
/// Brackets and `AsText` give references into the tree, valid while this value lives and isn't changed. Any thread may
/// read a tree.
class Json {
 public:
  /// Malformed text is a `JsonError`. Of two members with the same key the last counts.
  static Json Parse(std::string_view text);

  static Json Object(std::initializer_list<std::pair<std::string_view, Json>> members = {});
  static Json Array(std::initializer_list<Json> items = {});
  /// A number from its JSON text.
  static Json Number(std::string_view text);

  constexpr Json() = default;  // missing
  Json(std::nullptr_t) { node_.kind = JsonKind::Null; }
  template <std::same_as<bool> Bool>
  Json(Bool value) {
    node_.kind = JsonKind::Bool;
    node_.bytes[0] = value;
  }
  template <std::integral Integer>
    requires(!std::same_as<Integer, bool> && !std::same_as<Integer, char>)
  Json(Integer value) : Json(static_cast<std::conditional_t<std::is_signed_v<Integer>, int64_t, uint64_t>>(value)) {}
  Json(int64_t value);
  Json(uint64_t value);
  Json(float value);
  Json(double value);  // null when it isn't finite
  Json(const Decimal& value);
  Json(std::string_view text) : Json(JsonKind::Text, text) {}
  Json(const std::string& text) : Json(std::string_view(text)) {}
  Json(const char* text) : Json(std::string_view(text)) {}

  Json(const Json& other) : node_(other.node_) {
    if (node_.IsInBlock()) Retain();
  }
  Json(Json&& other) noexcept : node_(std::exchange(other.node_, {})) {}
  Json& operator=(Json other) noexcept {
    std::swap(node_, other.node_);
    return *this;
  }
  constexpr ~Json() {
    if (node_.IsInBlock()) Release();
  }

  JsonKind Kind() const { return node_.kind; }
  /// Whether there is something: neither missing nor null. A `false` is something.
  explicit operator bool() const { return node_.kind > JsonKind::Null; }
  bool IsMissing() const { return node_.kind == JsonKind::Missing; }
  bool IsNull() const { return node_.kind == JsonKind::Null; }
  bool IsBool() const { return node_.kind == JsonKind::Bool; }
  bool IsNumber() const { return node_.kind == JsonKind::Number; }
  bool IsText() const { return node_.kind == JsonKind::Text; }
  bool IsArray() const { return node_.kind == JsonKind::Array; }
  bool IsObject() const { return node_.kind == JsonKind::Object; }

  /// Members of an object, items of an array, otherwise 0.
  size_t Size() const { return node_.kind >= JsonKind::Array ? node_.BlockSize() : 0; }
  /// The member of that key, or else of that key in other letter case, or else a missing value.
  const Json& operator[](std::string_view key) const [[clang::lifetimebound]];
  const Json& operator[](const char* key) const [[clang::lifetimebound]] { return (*this)[std::string_view(key)]; }
  /// A missing value when the array is shorter.
  const Json& operator[](size_t index) const [[clang::lifetimebound]];
  const Json& operator[](int index) const [[clang::lifetimebound]] { return (*this)[static_cast<size_t>(index)]; }
  /// Looks at `position` first and leaves the next one there: members often come in the order they are asked for.
  const Json& Find(std::string_view key, size_t& position) const [[clang::lifetimebound]];

  /// `for (const Json& item : json.Items())`. Nothing for missing and null, an error for other kinds.
  JsonItems Items() const;
  /// `for (const auto& [key, value] : json.Members())`, in document order. Nothing for missing and null.
  JsonMembers Members() const;

  // Scalars turn into one another where nothing is lost: the text "12" is a number, 12 a text, 1 true. Otherwise, and
  // for missing and null, these throw a `JsonError`.
  std::string_view AsText() const [[clang::lifetimebound]];
  int32_t AsInt() const;
  int64_t AsLong() const;
  double AsDouble() const;
  bool AsBool() const;
  Decimal AsDecimal() const;

  // The same with a value to take instead of an error.
  std::string_view AsText(std::string_view otherwise [[clang::lifetimebound]]) const [[clang::lifetimebound]];
  int32_t AsInt(int32_t otherwise) const;
  int64_t AsLong(int64_t otherwise) const;
  double AsDouble(double otherwise) const;
  bool AsBool(bool otherwise) const;
  Decimal AsDecimal(const Decimal& otherwise) const;

  /// Replaces the member of exactly that key or adds it at the end; a missing value removes it. What isn't an object
  /// becomes one.
  Json& Set(std::string_view key, Json value);
  Json& Append(Json item);
  void Remove(std::string_view key);
  void Remove(size_t index);

  /// Compact, or on several lines with that many blanks a level.
  std::string ToText(int indent = 0) const;

  /// Numbers are equal by value, objects whatever the order of their members.
  bool operator==(const Json& other) const;

  /// "a number", "text \"abc\"": for messages.
  std::string Describe() const;

 private:
  friend class JsonBuilder;
  friend class JsonItems;
  friend class JsonMembers;

  Json(JsonKind kind, std::string_view text);
  /// Nodes of a tree are values whose arena counts for all of them.
  static const Json& Of(const JsonNode& node) { return reinterpret_cast<const Json&>(node); }

  void Retain() const;
  void Release() const;
  void Reserve(JsonKind kind, uint32_t nodes);
  void Put(size_t place, Json value);
  void RemoveNodes(size_t first, uint32_t count);
  [[noreturn]] void FailAs(std::string_view expected) const;

  JsonNode node_;
};

std::ostream& operator<<(std::ostream& out, const Json& json);

/// Keeps the tree alive while it is walked.
class JsonItems {
 public:
  const Json* begin() const { return begin_; }
  const Json* end() const { return end_; }

 private:
  friend class Json;
  explicit JsonItems(const Json& array);
  Json owner_;
  const Json* begin_ = nullptr;
  const Json* end_ = nullptr;
};

/// Keeps the tree alive while it is walked.
class JsonMembers {
 public:
  struct Member {
    std::string_view key;
    const Json& value;
  };
  class Iterator {
   public:
    explicit Iterator(const JsonNode* key) : key_(key) {}
    Member operator*() const { return {key_->Characters(), Json::Of(key_[1])}; }
    Iterator& operator++() {
      key_ += 2;
      return *this;
    }
    bool operator==(const Iterator&) const = default;

   private:
    const JsonNode* key_;
  };
  Iterator begin() const { return Iterator(begin_); }
  Iterator end() const { return Iterator(end_); }

 private:
  friend class Json;
  explicit JsonMembers(const Json& object);
  Json owner_;
  const JsonNode* begin_ = nullptr;
  const JsonNode* end_ = nullptr;
};

}  // namespace velkor
