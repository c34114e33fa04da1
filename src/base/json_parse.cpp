/*
 * Turns JSON text into a Json tree. Json::Parse runs Boost.JSON's event parser with a builder as
 * its handler. The builder pushes keys and plain values onto a stack of nodes, and the end of an
 * array or object replaces its children with one node that refers to their copy in the arena. The
 * node left at the bottom is the document; after an error, Parse throws the line and column
 * instead.
 */
#include "base/json.h"
#include "base/json_arena.h"

#include <boost/json/basic_parser_impl.hpp>
#include <fmt/format.h>

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

namespace velkor {

namespace {

constexpr size_t kDeepest = 500;

}  // namespace

/// Takes the parser's events: finished nodes wait on a stack until their array or object ends, which copies them into
/// one block of the arena.
class JsonBuilder {
 public:
  using Error = boost::json::error_code;
  using Text = boost::json::string_view;
  // Each member takes two nodes, and Close narrows the node count to 32 bits: 2,147,483,647
  // members make 4,294,967,294 nodes, which still fit.
  static constexpr size_t max_object_size = UINT32_MAX / 2;
  static constexpr size_t max_array_size = UINT32_MAX;
  static constexpr size_t max_key_size = UINT32_MAX;
  static constexpr size_t max_string_size = UINT32_MAX;

  explicit JsonBuilder(size_t textSize) : arena_(JsonArena::Make(textSize * 2)) { nodes_.reserve(256); }
  ~JsonBuilder() { JsonArena::Release(arena_); }
  JsonBuilder(const JsonBuilder&) = delete;
  JsonBuilder& operator=(const JsonBuilder&) = delete;

  Json Result() {
    const Json& result = reinterpret_cast<const Json&>(nodes_[0]);
    return result;
  }

  // Every handler returns true, since false would stop the parser. Beginnings need no work: the
  // count given at the end tells how many nodes on top of the stack belong together.
  bool on_document_begin(Error&) { return true; }
  bool on_document_end(Error&) { return true; }
  bool on_array_begin(Error&) { return true; }
  bool on_object_begin(Error&) { return true; }
  bool on_array_end(size_t count, Error&) { return Close(JsonKind::Array, count, count); }
  bool on_object_end(size_t count, Error&) {
    count = DropOverwritten(count);
    return Close(JsonKind::Object, count, count * 2);
  }
  bool on_key_part(Text part, size_t, Error&) { return Keep(part); }
  bool on_key(Text text, size_t, Error&) { return Add(JsonKind::Text, text); }
  bool on_string_part(Text part, size_t, Error&) { return Keep(part); }
  bool on_string(Text text, size_t, Error&) { return Add(JsonKind::Text, text); }
  bool on_number_part(Text part, Error&) { return Keep(part); }
  bool on_int64(int64_t, Text text, Error&) { return Add(JsonKind::Number, text); }
  bool on_uint64(uint64_t, Text text, Error&) { return Add(JsonKind::Number, text); }
  bool on_double(double, Text text, Error&) { return Add(JsonKind::Number, text); }
  bool on_bool(bool value, Error&) {
    Json& node = Next(JsonKind::Bool);
    node.bytes_[0] = value;
    return true;
  }
  bool on_null(Error&) {
    Next(JsonKind::Null);
    return true;
  }
  bool on_comment_part(Text, Error&) { return true; }
  bool on_comment(Text, Error&) { return true; }

 private:
  // A value without its ownership: the arena counts for all of its nodes.
  struct alignas(Json) Node {
    // Moving or dropping a node runs no constructor or destructor of Json, so growth of the stack
    // and the copying in Close leave the arena's count alone.
    char bytes[sizeof(Json)] = {};
  };

  Json& Next(JsonKind kind) {
    Json& node = reinterpret_cast<Json&>(nodes_.emplace_back());
    node.kind_ = kind;
    return node;
  }
  bool Keep(Text part) {
    parts_.append(part.data(), part.size());
    return true;
  }
  bool Add(JsonKind kind, Text text) {
    // Earlier parts of this text are waiting, so the last one joins them. From here text points
    // into parts_, which therefore may be cleared only after the copying below.
    if (!parts_.empty()) {
      Keep(text);
      text = parts_;
    }
    Json& node = Next(kind);
    if (text.size() <= Json::kLongestInPlace) {
      node.length_ = static_cast<uint8_t>(text.size());
      std::memcpy(node.bytes_, text.data(), text.size());
    } else {
      char* block = arena_->TextBlock(text.size());
      std::memcpy(block, text.data(), text.size());
      node.SetBlock(kind, block, static_cast<uint32_t>(text.size()));
    }
    parts_.clear();
    return true;
  }
  bool Close(JsonKind kind, size_t size, size_t count) {
    if (count == 0) {
      Next(kind);
      return true;
    }
    Json* block = arena_->NodeBlock(static_cast<uint32_t>(count));
    // The children are the topmost nodes. For [1,[2,3]] the stack holds 1, 2, 3; the inner end
    // leaves 1 and an array, and the outer end copies those two and leaves one node.
    const size_t first = nodes_.size() - count;
    std::memcpy(static_cast<void*>(block), &nodes_[first], count * sizeof(Json));
    nodes_.resize(first);
    Next(kind).SetBlock(kind, block, static_cast<uint32_t>(size));
    return true;
  }

  /// Keeps the last value of each key, in the place of the first. Returns how many members are left.
  size_t DropOverwritten(size_t count) {
    const size_t first = nodes_.size() - count * 2;
    const auto key = [&](size_t index) {
      return reinterpret_cast<const Json&>(nodes_[first + index * 2]).Characters();
    };
    order_.resize(count);
    for (size_t i = 0; i < count; ++i) order_[i] = static_cast<uint32_t>(i);
    // Equal keys are ordered by position, because the sort isn't stable and the last value has to
    // win.
    std::ranges::sort(order_, [&](uint32_t a, uint32_t b) {
      const int difference = key(a).compare(key(b));
      return difference ? difference < 0 : a < b;
    });
    bool found = false;
    for (size_t i = 1, same = 0; i < count; ++i) {
      if (key(order_[i]) != key(order_[same])) {
        same = i;
        continue;
      }
      // For {"a":1,"b":2,"a":3} the order is 0, 2, 1. Member 0 takes the value 3 and the key of
      // member 2 is marked Missing, so the loop below leaves {"a":3,"b":2}. Later duplicates are
      // compared with the first key, which is never marked.
      nodes_[first + order_[same] * 2 + 1] = nodes_[first + order_[i] * 2 + 1];
      reinterpret_cast<Json&>(nodes_[first + order_[i] * 2]).kind_ = JsonKind::Missing;
      found = true;
    }
    if (!found) return count;
    size_t kept = 0;
    for (size_t i = 0; i < count; ++i) {
      if (reinterpret_cast<const Json&>(nodes_[first + i * 2]).IsMissing()) continue;
      nodes_[first + kept * 2] = nodes_[first + i * 2];
      nodes_[first + kept * 2 + 1] = nodes_[first + i * 2 + 1];
      ++kept;
    }
    nodes_.resize(first + kept * 2);
    return kept;
  }

  JsonArena* arena_;
  std::vector<Node> nodes_;
  std::vector<uint32_t> order_;
  std::string parts_;
};

Json Json::Parse(std::string_view text) {
  constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
  const char* begin = text.data();
  if (text.starts_with(kByteOrderMark)) text.remove_prefix(kByteOrderMark.size());

  boost::json::parse_options options;
  options.max_depth = kDeepest;
  boost::json::basic_parser<JsonBuilder> parser(options, text.size());
  boost::json::error_code error;
  // False says that no more text follows, so a document that breaks off is an error. Text after a
  // complete document is found by the next line.
  size_t read = parser.write_some(false, text.data(), text.size(), error);
  if (!error && read < text.size()) error = boost::json::error::extra_data;
  if (!error) return parser.handler().Result();

  // Columns count bytes from 1. With 10 bytes before the error and the last newline at index 7,
  // the column is 10 - 8 + 1 = 3. Without a newline, npos + 1 wraps to 0.
  const std::string_view before(begin, text.data() + read);
  const size_t line = std::ranges::count(before, '\n') + 1;
  const size_t column = before.size() - (before.rfind('\n') + 1) + 1;
  throw JsonError(fmt::format("line {}, column {}: {}", line, column, error.message()));
}

}  // namespace velkor
