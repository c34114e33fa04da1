/*
 * Builds, reads and compares JSON values. A scalar's text lies in the node itself when short,
 * otherwise in an arena block that copies share by reference count. Lookups return references into
 * the tree or to one static missing value, so brackets can be chained without checks; a reader
 * such as AsInt then reports what it can't turn into its type. The readers with a fallback call
 * the throwing ones and catch their JsonError.
 */
#include "base/json/json.h"

#include "base/decimal.h"
#include "base/json/json_arena.h"
#include "base/json/json_keys.h"
#include "base/text/letter_case.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>
#include <optional>

namespace velkor {

namespace {

// Initialized at compile time, so static initializers elsewhere can already get references to it.
constexpr Json kMissing;

/// An integer's text, for as long as the expression lasts.
struct Digits : fmt::format_int {
  using format_int::format_int;
  operator std::string_view() const { return {data(), size()}; }  // NOLINT
};

template <class T>
std::optional<T> FromText(std::string_view text) {
  T value{};
  const auto [end, error] = std::from_chars(text.begin(), text.end(), value);
  // Without the check of the end, "12x" would pass as 12.
  if (error == std::errc() && end == text.end()) return value;
  return std::nullopt;
}

/// The short way for what most numbers are; -1 for all others.
int32_t FewDigits(std::string_view text) {
  // Nine digits reach at most 999,999,999, which fits 32 bits; ten might not. An empty text would
  // otherwise count as 0.
  if (text.empty() || text.size() > 9) return -1;
  int32_t value = 0;
  for (const char c : text) {
    if (c < '0' || c > '9') return -1;
    value = value * 10 + (c - '0');
  }
  return value;
}

/// For texts as long as one to two machine words.
template <class Word>
bool HaveSameWords(std::string_view a, std::string_view b) {
  // The first and the last word overlap when the text is shorter than two: with 4-byte words, 6
  // characters are compared as 0 to 3 and 2 to 5. Both texts must have the same length, from one
  // word to two, or the copies read outside them.
  Word words[4];
  std::memcpy(&words[0], a.data(), sizeof(Word));
  std::memcpy(&words[1], b.data(), sizeof(Word));
  std::memcpy(&words[2], a.data() + a.size() - sizeof(Word), sizeof(Word));
  std::memcpy(&words[3], b.data() + b.size() - sizeof(Word), sizeof(Word));
  return words[0] == words[1] && words[2] == words[3];
}

/// Without a call for the lengths that most keys have.
bool IsSameKey(std::string_view a, std::string_view b) {
  if (a.size() != b.size()) return false;
  if (a.size() >= 4 && a.size() <= 8) return HaveSameWords<uint32_t>(a, b);
  if (a.size() > 8 && a.size() <= 16) return HaveSameWords<uint64_t>(a, b);
  return a == b;
}

std::optional<int64_t> WholeNumber(std::string_view text) {
  if (const auto value = FromText<int64_t>(text)) return value;
  // 5.0 and 1e3 are whole numbers too.
  const auto value = Decimal::Parse(text);
  // The value decides, not the spelling: 5.0 equals its truncation, 5.5 doesn't. The range is
  // checked before the conversion, so 1e30 gives nothing although it is whole.
  if (!value || *value != value->Truncate() || value->Abs() > Decimal(std::numeric_limits<int64_t>::max())) {
    return std::nullopt;
  }
  return value->ToInteger<int64_t>();
}

}  // namespace

// The base is initialized before the members, so it still sees both strings before they are moved.
JsonError::JsonError(std::string message, std::string path)
    : std::runtime_error(path.empty() ? message : path + ": " + message),
      message_(std::move(message)),
      path_(std::move(path)) {}

// Starts from the bare message, since what() may already contain the inner path.
JsonError JsonError::Within(std::string_view place) const { return JsonError(message_, JoinJsonPath(place, path_)); }

std::string JoinJsonPath(std::string_view outer, std::string_view inner) {
  // "Items" and "Id" give "Items.Id", "Items" and "[3]" give "Items[3]", and an empty inner path
  // leaves the outer as it is.
  return fmt::format("{}{}{}", outer, inner.empty() || inner.starts_with('[') ? "" : ".", inner);
}

Json::Json(int64_t value) : Json(JsonKind::Number, Digits(value)) {}
Json::Json(uint64_t value) : Json(JsonKind::Number, Digits(value)) {}

Json::Json(float value) : Json(nullptr) {
  // Formatted as a float on purpose: 0.1f gives 0.1, while widened to double it would give
  // 0.10000000149011612.
  if (std::isfinite(value)) *this = Json(JsonKind::Number, fmt::format("{}", value));
}

Json::Json(double value) : Json(nullptr) {
  if (std::isfinite(value)) *this = Json(JsonKind::Number, fmt::format("{}", value));
}

Json::Json(const Decimal& value) : Json(JsonKind::Number, value.ToText()) {}

Json::Json(JsonKind kind, std::string_view text) {
  node_.kind = kind;
  if (text.size() <= JsonNode::kLongestInPlace) {
    node_.SetInPlace(text.empty() ? "" : text);  // an empty view may point nowhere
    return;
  }
  if (text.size() > std::numeric_limits<uint32_t>::max()) throw JsonError("the text is too long for JSON");
  // A new arena starts with one reference, which this value takes over, so there is no Retain
  // here.
  node_.SetBlock(JsonArena::Make(text.size())->CopyText(text), static_cast<uint32_t>(text.size()));
}

Json Json::Object(std::initializer_list<std::pair<std::string_view, Json>> members) {
  Json object;
  object.node_.kind = JsonKind::Object;
  // Going through Set means that a repeated key keeps its last value and a missing value leaves no
  // member.
  for (const auto& [key, value] : members) object.Set(key, value);
  return object;
}

Json Json::Array(std::initializer_list<Json> items) {
  Json array;
  array.node_.kind = JsonKind::Array;
  for (const Json& item : items) array.Append(item);
  return array;
}

Json Json::Number(std::string_view text) {
  Json number = Parse(text);
  // Text such as true is valid JSON and gets past Parse, so the kind needs its own check.
  if (!number.IsNumber()) number.FailAs("a number");
  return number;
}

// Only for a node that points to a block: the arena's address is read from just in front of it.
void Json::Retain() const { JsonArena::Of(node_.Block())->Retain(); }
void Json::Release() const { JsonArena::Release(JsonArena::Of(node_.Block())); }

const Json& Json::operator[](std::string_view key) const {
  // Beyond any size, so Find skips the guess and searches by key.
  size_t position = SIZE_MAX;
  return Find(key, position);
}

const Json& Json::Find(std::string_view key, size_t& position) const {
  if (!IsObject()) return kMissing;
  const JsonNode* nodes = node_.Nodes();
  size_t index = position;
  // Keys and values alternate: member i has its key at 2i and its value at 2i + 1. The guess must
  // match in exact letter case; otherwise the search decides. After a hit at member 2 the position
  // is 3, and after a miss it stays unchanged.
  if (index >= Size() || !IsSameKey(nodes[index * 2].Characters(), key)) {
    index = JsonKeys::Find(nodes, node_.BlockSize(), key, LetterCase::Ignored);
  }
  if (index == JsonKeys::kNotFound) return kMissing;
  position = index + 1;
  return Of(nodes[index * 2 + 1]);
}

const Json& Json::operator[](size_t index) const {
  // A negative int arrives as a huge size_t and so gives the missing value too.
  return IsArray() && index < Size() ? Of(node_.Nodes()[index]) : kMissing;
}

JsonItems Json::Items() const { return JsonItems(*this); }
JsonMembers Json::Members() const { return JsonMembers(*this); }

JsonItems::JsonItems(const Json& array) {
  if (!array) return;
  if (!array.IsArray()) array.FailAs("an array");
  if (array.Size() == 0) return;
  // The copy holds a reference, so the pointers taken from it stay valid even when the array was a
  // temporary.
  owner_ = array;
  begin_ = &Json::Of(*owner_.node_.Nodes());
  // Steps from node to node as Json values, which works because a Json consists of its node alone.
  end_ = begin_ + owner_.Size();
}

JsonMembers::JsonMembers(const Json& object) {
  if (!object) return;
  if (!object.IsObject()) object.FailAs("an object");
  owner_ = object;
  begin_ = owner_.node_.Nodes();
  end_ = begin_ + owner_.Size() * 2;
}

void Json::FailAs(std::string_view expected) const {
  // AsInt on the text "abc" reports: expected a whole number, found text "abc".
  throw JsonError(fmt::format("expected {}, found {}", expected, Describe()));
}

std::string Json::Describe() const {
  switch (node_.kind) {
    case JsonKind::Missing:
      return "nothing";
    case JsonKind::Null:
      return "null";
    case JsonKind::Bool:
      return node_.bytes[0] ? "true" : "false";
    case JsonKind::Number:
      return std::string(node_.Characters());
    case JsonKind::Text: {
      constexpr size_t kLongest = 60;
      const std::string_view text = node_.Characters();
      return "text " + Json(text.substr(0, kLongest)).ToText() + (text.size() > kLongest ? " …" : "");
    }
    case JsonKind::Array:
      return "an array";
    case JsonKind::Object:
      return "an object";
  }
  return {};
}

namespace {

// Bools are left out because they keep a byte instead of characters; hence AsLong and AsDouble
// refuse true.
bool IsScalar(const Json& json) { return json.IsNumber() || json.IsText(); }

}  // namespace

std::string_view Json::AsText() const {
  // A short text lies in this very node, so the view ends with this value even if a copy lives on.
  if (IsScalar(*this)) return node_.Characters();
  if (IsBool()) return node_.bytes[0] ? "true" : "false";
  FailAs("text");
}

int64_t Json::AsLong() const {
  if (IsScalar(*this)) {
    // Signs, points and exponents give -1 here and go on to WholeNumber.
    if (const int32_t value = FewDigits(node_.Characters()); value >= 0) return value;
    if (const auto value = WholeNumber(node_.Characters())) return *value;
  }
  FailAs("a whole number");
}

int32_t Json::AsInt() const {
  const int64_t value = AsLong();
  // The cast drops the upper bits: 4294967296 becomes 0, differs from the value and fails.
  if (value != static_cast<int32_t>(value)) FailAs("a whole number of 32 bits");
  return static_cast<int32_t>(value);
}

double Json::AsDouble() const {
  if (IsScalar(*this)) {
    // from_chars also accepts "inf" and "nan", which a text may contain.
    if (const auto value = FromText<double>(node_.Characters()); value && std::isfinite(*value)) return *value;
  }
  FailAs("a number");
}

Decimal Json::AsDecimal() const {
  if (IsScalar(*this)) {
    if (const int32_t value = FewDigits(node_.Characters()); value >= 0) return value;
    if (const auto value = Decimal::Parse(node_.Characters())) return *value;
  }
  FailAs("a decimal number");
}

bool Json::AsBool() const {
  if (IsBool()) return node_.bytes[0];
  // 0.0 is false and 0.5 true. Texts aren't read as numbers here, so the text "1" fails.
  if (IsNumber()) return AsDouble() != 0;
  if (IsText()) {
    if (EqualIgnoringCase(node_.Characters(), "true")) return true;
    if (EqualIgnoringCase(node_.Characters(), "false")) return false;
  }
  FailAs("true or false");
}

namespace {

template <class T, class Read>
T Try(const Json& json, T otherwise, Read read) {
  // Missing and null take the fallback without the cost of an exception. Only a JsonError is
  // caught below; others, such as std::bad_alloc, pass through.
  if (!json) return otherwise;
  try {
    return read();
  } catch (const JsonError&) {
    return otherwise;
  }
}

}  // namespace

std::string_view Json::AsText(std::string_view otherwise) const {
  // The result may be the fallback's own view, whose characters must then outlive it.
  return Try(*this, otherwise, [&] { return AsText(); });
}
int32_t Json::AsInt(int32_t otherwise) const {
  return Try(*this, otherwise, [&] { return AsInt(); });
}
int64_t Json::AsLong(int64_t otherwise) const {
  return Try(*this, otherwise, [&] { return AsLong(); });
}
double Json::AsDouble(double otherwise) const {
  return Try(*this, otherwise, [&] { return AsDouble(); });
}
Decimal Json::AsDecimal(const Decimal& otherwise) const {
  return Try(*this, otherwise, [&] { return AsDecimal(); });
}
bool Json::AsBool(bool otherwise) const {
  return Try(*this, otherwise, [&] { return AsBool(); });
}

bool Json::operator==(const Json& other) const {
  if (Kind() != other.Kind() || Size() != other.Size()) return false;
  // Copies that still share a block are equal without walking the tree.
  if (node_.IsInBlock() && other.node_.IsInBlock() && node_.Block() == other.node_.Block()) return true;
  const JsonNode *nodes = node_.Nodes(), *otherNodes = other.node_.Nodes();
  switch (Kind()) {
    case JsonKind::Missing:
    case JsonKind::Null:
      return true;
    case JsonKind::Bool:
      return node_.bytes[0] == other.node_.bytes[0];
    case JsonKind::Text:
      return AsText() == other.AsText();
    case JsonKind::Number: {
      // Settles most comparisons without parsing; 2.50 and 2.5 go on to compare by value. Numbers
      // that Decimal can't parse are equal only when their texts are.
      if (AsText() == other.AsText()) return true;
      const auto value = Decimal::Parse(AsText());
      return value && value == Decimal::Parse(other.AsText());
    }
    case JsonKind::Array:
      for (size_t i = 0; i < Size(); ++i) {
        if (Of(nodes[i]) != Of(otherNodes[i])) return false;
      }
      return true;
    case JsonKind::Object:
      // With equal sizes and unique keys, finding each member in the other object is enough; no
      // second pass the other way is needed. Keys must match in letter case, unlike in operator[].
      for (size_t i = 0; i < Size(); ++i) {
        const std::string_view key = nodes[i * 2].Characters();
        size_t found = i;  // usually the order is the same
        if (otherNodes[i * 2].Characters() != key) {
          found = JsonKeys::Find(otherNodes, other.node_.BlockSize(), key, LetterCase::Exact);
        }
        if (found == JsonKeys::kNotFound || Of(nodes[i * 2 + 1]) != Of(otherNodes[found * 2 + 1])) return false;
      }
      return true;
  }
  return false;
}

}  // namespace velkor
