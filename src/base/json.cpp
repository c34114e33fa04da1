/*
 * Implements JSON values as small nodes: short texts and numbers lie in the node itself, longer
 * ones and the nodes of arrays and objects in blocks of a counted JsonArena. Numbers stay text
 * until a conversion asks for their value. Since values can share an arena, Set, Append and Remove
 * first call Reserve, which copies shared nodes; only then may Put and SetBlock write. Objects
 * alternate key and value nodes, and JsonKeys indexes them, so the index must follow each change
 * of the members.
 */
#include "base/json.h"

#include "base/decimal.h"
#include "base/json_arena.h"
#include "base/json_keys.h"
#include "base/letter_case.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <optional>

namespace velkor {

namespace {

// Lookups that find nothing return a reference to this, so a chain like `a["b"]["c"]` needs no
// check in between.
constexpr Json kMissing;

/// A number's value in one form: its digits without zeros around them, times ten to the exponent.
struct NumberValue {
  bool negative = false;
  std::string digits;
  int64_t exponent = 0;
  bool operator==(const NumberValue&) const = default;
};

// Brings different spellings to one form. 1.50 gives the digits 150 and exponent -2, and without
// the last zero 15 and -1; 150e-2 ends at the same pair.
NumberValue ValueOf(std::string_view text) {
  NumberValue value;
  if (const size_t e = text.find_first_of("eE"); e != text.npos) {
    std::string_view exponent = text.substr(e + 1);
    if (exponent.starts_with('+')) exponent.remove_prefix(1);
    if (std::from_chars(exponent.begin(), exponent.end(), value.exponent).ec != std::errc()) {
      // The exponent doesn't fit 64 bits. 2^60 stands in for it and leaves room for the counting
      // below without overflow.
      value.exponent = exponent.starts_with('-') ? -(int64_t{1} << 60) : int64_t{1} << 60;
    }
    text = text.substr(0, e);
  }
  bool fraction = false;
  for (const char c : text) {
    if (c == '-') value.negative = true;
    if (c == '.') fraction = true;
    if (c < '0' || c > '9') continue;
    if (fraction) --value.exponent;
    // Leading zeros are dropped, but behind the point they have already lowered the exponent: 0.05
    // is 5 with exponent -2.
    if (c != '0' || !value.digits.empty()) value.digits += c;
  }
  while (value.digits.ends_with('0')) {
    value.digits.pop_back();
    ++value.exponent;
  }
  // Zero has no digits left, so its sign and exponent are dropped too: -0, 0.0 and 0e5 are all
  // equal.
  return value.digits.empty() ? NumberValue() : value;
}

template <class T>
std::optional<T> FromText(std::string_view text) {
  T value{};
  const auto [end, error] = std::from_chars(text.begin(), text.end(), value);
  if (error == std::errc() && end == text.end()) return value;
  return std::nullopt;
}

std::optional<int64_t> WholeNumber(std::string_view text) {
  if (const auto value = FromText<int64_t>(text)) return value;
  // 5.0 and 1e3 are whole numbers too.
  if (!FromText<double>(text)) return std::nullopt;
  const NumberValue value = ValueOf(text);
  // A negative exponent means a real fraction, as in 5.5, which is 55 with -1. Above 18 even a
  // single digit overflows 64 bits, and the limit also keeps the string of zeros below short.
  if (value.exponent < 0 || value.exponent > 18) return std::nullopt;
  return FromText<int64_t>((value.negative ? "-" : "") + value.digits + std::string(value.exponent, '0'));
}

}  // namespace

// Message and path are also kept apart, so that Within can put a place before the path. The base
// copies both strings before they are moved into the members.
JsonError::JsonError(std::string message, std::string path)
    : std::runtime_error(path.empty() ? message : path + ": " + message),
      message_(std::move(message)),
      path_(std::move(path)) {}

JsonError JsonError::Within(std::string_view place) const { return JsonError(message_, JoinJsonPath(place, path_)); }

// "shop" and "items" give "shop.items", but "items" and "[2]" give "items[2]". An empty inner path
// adds nothing.
std::string JoinJsonPath(std::string_view outer, std::string_view inner) {
  return fmt::format("{}{}{}", outer, inner.empty() || inner.starts_with('[') ? "" : ".", inner);
}

Json::Json(int64_t value) : Json(JsonKind::Number, fmt::format_int(value).c_str()) {}
Json::Json(uint64_t value) : Json(JsonKind::Number, fmt::format_int(value).c_str()) {}

// JSON has no infinity or NaN, so these become null. Floats aren't passed on as doubles, because
// 0.1f would then be written as 0.10000000149011612.
Json::Json(float value) : kind_(JsonKind::Null) {
  if (std::isfinite(value)) *this = Json(JsonKind::Number, fmt::format("{}", value));
}

Json::Json(double value) : kind_(JsonKind::Null) {
  if (std::isfinite(value)) *this = Json(JsonKind::Number, fmt::format("{}", value));
}

Json::Json(const Decimal& value) : Json(JsonKind::Number, value.ToText()) {}

Json::Json(JsonKind kind, std::string_view text) : kind_(kind) {
  if (text.size() <= kLongestInPlace) {
    length_ = static_cast<uint8_t>(text.size());
    std::memcpy(bytes_, text.data(), text.size());
    return;
  }
  if (text.size() > std::numeric_limits<uint32_t>::max()) throw JsonError("the text is too long for JSON");
  char* block = JsonArena::Make(text.size())->TextBlock(text.size());
  std::memcpy(block, text.data(), text.size());
  SetBlock(kind, block, static_cast<uint32_t>(text.size()));
}

Json Json::Object(std::initializer_list<std::pair<std::string_view, Json>> members) {
  Json object;
  object.Reserve(JsonKind::Object, static_cast<uint32_t>(members.size() * 2));
  // Set instead of a plain copy: a repeated key replaces its earlier value, and a missing value
  // adds no member.
  for (const auto& [key, value] : members) object.Set(key, value);
  return object;
}

Json Json::Array(std::initializer_list<Json> items) {
  Json array;
  array.Reserve(JsonKind::Array, static_cast<uint32_t>(items.size()));
  for (const Json& item : items) array.Append(item);
  return array;
}

Json Json::Number(std::string_view text) {
  Json number = Parse(text);
  if (!number.IsNumber()) number.FailAs("a number");
  return number;
}

JsonArena* Json::Arena() const { return JsonArena::Of(Block()); }
void Json::Retain() const { Arena()->Retain(); }
void Json::Release() const { JsonArena::Release(Arena()); }

const Json& Json::operator[](std::string_view key) const {
  // Beyond the end of any block, so Find skips its guess and searches.
  size_t position = SIZE_MAX;
  return Find(key, position);
}

const Json& Json::Find(std::string_view key, size_t& position) const {
  if (kind_ != JsonKind::Object) return kMissing;
  size_t index = position;
  // The guess needs the exact spelling; the search ignores case. When nothing is found, `position`
  // stays, so the guess for the next key is still good.
  if (index >= BlockSize() || Nodes()[index * 2].Characters() != key) {
    index = JsonKeys::Find(Nodes(), BlockSize(), key, LetterCase::Ignored);
  }
  if (index == JsonKeys::kNotFound) return kMissing;
  position = index + 1;
  return Nodes()[index * 2 + 1];
}

const Json& Json::operator[](size_t index) const {
  return kind_ == JsonKind::Array && index < BlockSize() ? Nodes()[index] : kMissing;
}

JsonItems Json::Items() const { return JsonItems(*this); }
JsonMembers Json::Members() const { return JsonMembers(*this); }

JsonItems::JsonItems(const Json& array) {
  if (!array) return;
  if (!array.IsArray()) array.FailAs("an array");
  // The range holds a share of its own, so the nodes outlive the array it was made from. The share
  // also makes Reserve copy if that array is changed during the loop.
  owner_ = array;
  begin_ = owner_.Nodes();
  end_ = begin_ + owner_.Size();
}

JsonMembers::JsonMembers(const Json& object) {
  if (!object) return;
  if (!object.IsObject()) object.FailAs("an object");
  owner_ = object;
  begin_ = owner_.Nodes();
  // Two nodes for each member, its key and its value.
  end_ = begin_ + owner_.Size() * 2;
}

void Json::FailAs(std::string_view expected) const {
  throw JsonError(fmt::format("expected {}, found {}", expected, Describe()));
}

std::string Json::Describe() const {
  switch (kind_) {
    case JsonKind::Missing:
      return "nothing";
    case JsonKind::Null:
      return "null";
    case JsonKind::Bool:
      return bytes_[0] ? "true" : "false";
    case JsonKind::Number:
      return std::string(Characters());
    case JsonKind::Text: {
      constexpr size_t kLongest = 60;
      const std::string_view text = Characters();
      // Goes through JSON once more so that quotes and line breaks show up escaped.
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

// Numbers and texts convert alike: the text "12" is as good as the number 12.
bool IsScalar(const Json& json) { return json.IsNumber() || json.IsText(); }

}  // namespace

std::string_view Json::AsText() const {
  if (IsScalar(*this)) return Characters();
  if (kind_ == JsonKind::Bool) return bytes_[0] ? "true" : "false";
  FailAs("text");
}

int64_t Json::AsLong() const {
  if (IsScalar(*this)) {
    if (const auto value = WholeNumber(Characters())) return *value;
  }
  FailAs("a whole number");
}

int32_t Json::AsInt() const {
  const int64_t value = AsLong();
  if (value != static_cast<int32_t>(value)) FailAs("a whole number of 32 bits");
  return static_cast<int32_t>(value);
}

double Json::AsDouble() const {
  if (IsScalar(*this)) {
    // Parsing also accepts the texts "inf" and "nan", which the check for finite values turns
    // away.
    if (const auto value = FromText<double>(Characters()); value && std::isfinite(*value)) return *value;
  }
  FailAs("a number");
}

Decimal Json::AsDecimal() const {
  if (IsScalar(*this)) {
    if (const auto value = Decimal::Parse(Characters())) return *value;
  }
  FailAs("a decimal number");
}

bool Json::AsBool() const {
  if (kind_ == JsonKind::Bool) return bytes_[0];
  if (kind_ == JsonKind::Number) return AsDouble() != 0;
  if (kind_ == JsonKind::Text) {
    if (EqualIgnoringCase(Characters(), "true")) return true;
    if (EqualIgnoringCase(Characters(), "false")) return false;
  }
  FailAs("true or false");
}

namespace {

template <class T, class Read>
T Try(const Json& json, T otherwise, Read read) {
  // Absent values are common where a fallback is given, and this spares them the cost of an
  // exception.
  if (!json) return otherwise;
  try {
    return read();
  } catch (const JsonError&) {
    return otherwise;
  }
}

}  // namespace

// May return the fallback itself, so its characters must live as long as the result is used.
std::string_view Json::AsText(std::string_view otherwise) const {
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

/// Makes this an array or object whose nodes nobody else sees, with room for that many.
void Json::Reserve(JsonKind kind, uint32_t nodes) {
  // A value of another kind is dropped. This is how Set and Append turn a null into an object or
  // array.
  if (kind_ != kind) {
    *this = Json();
    kind_ = kind;
  }
  const uint32_t size = BlockSize();
  const uint32_t used = kind == JsonKind::Object ? size * 2 : size;
  // The nodes may be changed in place only if nobody shares the arena. Too much waste also counts
  // as not own: with 10 nodes in use, more than 26 wasted pieces force a move to a new arena,
  // which leaves them behind.
  const bool own = length_ == kInBlock && !Arena()->IsShared() && Arena()->Waste() <= used + 16;
  const uint32_t capacity = length_ == kInBlock ? JsonArena::CapacityOf(Nodes()) : 0;
  if (own && nodes <= capacity) return;
  // Doubling keeps repeated appends cheap: with room for 8 nodes, asking for 9 makes 16.
  if (nodes > capacity) nodes = std::max(nodes, capacity * 2);
  if (nodes == 0) return;

  JsonArena* arena = own ? Arena() : JsonArena::Make(nodes * sizeof(Json));
  nodes = std::max(nodes, used);
  Json* copy = arena->NodeBlock(nodes, kind == JsonKind::Object ? JsonKeys::SlotsFor(nodes / 2) : 0);
  // Copies bytes without touching any counts. Within the same arena that is enough; for a new one
  // the loop below puts ownership right.
  if (used) std::memcpy(static_cast<void*>(copy), Nodes(), used * sizeof(Json));
  if (!own) {
    for (Json* node = copy; node != copy + used; ++node) {
      if (node->length_ != kInBlock) continue;
      if (node->kind_ >= JsonKind::Array) {
        // Nested arrays and objects aren't copied. The new arena keeps a share of theirs, and they
        // are copied only when they are changed themselves.
        node->Retain();
        arena->Keep(node->Arena());
      } else {
        const std::string_view text = node->Characters();
        // Long texts are copied, so that the new arena doesn't depend on the old one.
        char* block = arena->TextBlock(text.size());
        std::memcpy(block, text.data(), text.size());
        node->SetBlock(node->kind_, block, node->BlockSize());
      }
    }
    // Only now, because the loop still read texts from the old arena.
    if (length_ == kInBlock) Release();
  }
  if (kind == JsonKind::Object) JsonKeys::Index(copy, size);
  SetBlock(kind, copy, size);
}

/// Moves the value into one of this value's own nodes.
void Json::Put(Json* place, Json&& value) {
  // The value's share passes to the arena. The value is then emptied by hand below, so that its
  // destructor doesn't give the share back a second time.
  if (value.length_ == kInBlock) Arena()->Keep(value.Arena());
  std::memcpy(static_cast<void*>(place), &value, sizeof value);
  value.kind_ = JsonKind::Missing;
  value.length_ = 0;
}

Json& Json::Set(std::string_view key, Json value) {
  if (value.IsMissing()) {
    Remove(key);
    return *this;
  }
  const uint32_t size = kind_ == JsonKind::Object ? BlockSize() : 0;
  // Exact, unlike Find: setting "id" beside an existing "Id" adds a second member.
  const size_t index = size ? JsonKeys::Find(Nodes(), size, key, LetterCase::Exact) : JsonKeys::kNotFound;
  if (index != JsonKeys::kNotFound) {
    Reserve(JsonKind::Object, size * 2);
    // Worked out after Reserve, which may have moved the nodes; the index still holds.
    Json* place = Nodes() + index * 2 + 1;
    // The arena can't free a single block, so the replaced one is counted until Reserve finds a
    // move worthwhile.
    if (place->length_ == kInBlock) ++Arena()->Waste();
    Put(place, std::move(value));
  } else {
    Json name(key);  // first: the key may be a text of this very tree
    Reserve(JsonKind::Object, size * 2 + 2);
    Put(Nodes() + size * 2, std::move(name));
    Put(Nodes() + size * 2 + 1, std::move(value));
    SetBlock(kind_, Nodes(), size + 1);
    JsonKeys::IndexLast(Nodes(), size + 1);
  }
  return *this;
}

Json& Json::Append(Json item) {
  // Null instead of nothing, so that the item still takes its position.
  if (item.IsMissing()) item = nullptr;
  const uint32_t size = kind_ == JsonKind::Array ? BlockSize() : 0;
  Reserve(JsonKind::Array, size + 1);
  Put(Nodes() + size, std::move(item));
  SetBlock(kind_, Nodes(), size + 1);
  return *this;
}

void Json::Remove(std::string_view key) {
  if (kind_ != JsonKind::Object) return;
  const size_t index = JsonKeys::Find(Nodes(), BlockSize(), key, LetterCase::Exact);
  if (index == JsonKeys::kNotFound) return;
  RemoveNodes(index * 2, 2);
  // The members behind the removed one have moved down, so the whole index is rebuilt.
  JsonKeys::Index(Nodes(), BlockSize());
}

void Json::Remove(size_t index) {
  if (kind_ == JsonKind::Array && index < BlockSize()) RemoveNodes(index, 1);
}

// `count` is the number of nodes per element, 2 in objects and 1 in arrays. Removing the second of
// 3 members has `first` 2 and moves 6 - 2 - 2 = 2 nodes down.
void Json::RemoveNodes(size_t first, uint32_t count) {
  const uint32_t size = BlockSize();
  Reserve(kind_, size * count);
  ++Arena()->Waste();
  Json* place = Nodes() + first;
  std::memmove(static_cast<void*>(place), place + count, (size * count - first - count) * sizeof(Json));
  SetBlock(kind_, Nodes(), size - 1);
}

bool Json::operator==(const Json& other) const {
  if (kind_ != other.kind_) return false;
  switch (kind_) {
    case JsonKind::Missing:
    case JsonKind::Null:
      return true;
    case JsonKind::Bool:
      return bytes_[0] == other.bytes_[0];
    case JsonKind::Text:
      return Characters() == other.Characters();
    case JsonKind::Number:
      // Equal text settles most cases cheaply; otherwise the values decide, so 1.0 equals 1.
      return Characters() == other.Characters() || ValueOf(Characters()) == ValueOf(other.Characters());
    case JsonKind::Array:
    case JsonKind::Object:
      break;
  }
  if (Size() != other.Size()) return false;
  // Values that share a block are equal without a look at their nodes.
  if (Size() == 0 || Block() == other.Block()) return true;
  if (kind_ == JsonKind::Array) return std::equal(Nodes(), Nodes() + Size(), other.Nodes());
  for (uint32_t i = 0; i < BlockSize(); ++i) {
    const std::string_view key = Nodes()[i * 2].Characters();
    size_t index = i;  // usually the order is the same
    // In range because the sizes are equal by now. The order of members doesn't matter, only the
    // speed gains from it.
    if (other.Nodes()[i * 2].Characters() != key) {
      index = JsonKeys::Find(other.Nodes(), other.BlockSize(), key, LetterCase::Exact);
    }
    if (index == JsonKeys::kNotFound || Nodes()[i * 2 + 1] != other.Nodes()[index * 2 + 1]) return false;
  }
  return true;
}

}  // namespace velkor
