/*
 * Turns JSON text into a tree in one pass. Parse drops a byte order mark and runs Boost.JSON's
 * basic_parser, which hands keys, values and closing brackets to JsonBuilder. Keys and plain
 * values go onto a stack; a closing bracket takes its own entries off the top, copies them into an
 * arena block and pushes one node in their place, so a finished document leaves a single node.
 * Numbers are kept as the characters that were read. After an error, Parse works out line and
 * column from the count of bytes read and throws.
 */
#include "base/json/json.h"
#include "base/json/json_arena.h"
#include "base/json/json_keys.h"
#include "base/limits.h"
#include "base/text/utf8.h"

#include <boost/json/basic_parser_impl.hpp>
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <bit>
#include <cstddef>
#include <cstring>
#include <memory>
#include <string>
#include <vector>

namespace velkor {

namespace {

/// `rest` begins where reading stopped.
std::string Explain(const boost::json::error_code& error, std::string_view rest) {
  if (error == boost::json::error::too_deep) return fmt::format("more than {} levels", limits::kJsonDepth);
  if (error == boost::json::error::array_too_large || error == boost::json::error::object_too_large)
    return fmt::format("more than {} values", limits::kJsonValues);
  if (rest.empty()) return "the text ends too early";
  const auto found = static_cast<unsigned char>(rest[0]);
  // Only printable ASCII is shown as it is; a control character or a byte from the middle of a
  // character would garble the message, so it appears in hex.
  return found > ' ' && found < 0x7F ? fmt::format("unexpected '{}'", rest[0])
                                     : fmt::format("unexpected byte 0x{:02X}", found);
}

/// A node's two words without what follows a text of that many characters in place.
using NodeMask = std::array<uint64_t, 2>;
// The masks and the shifts in Add take the first byte in memory for the lowest of the word.
static_assert(std::endian::native == std::endian::little);
// Indexed by text length. For 7 characters, which fill bytes 2 to 8 of the node, the masks are
// 0xFFFFFFFFFFFF0000 and 0xFF. The bytes for kind and length stay 0, to be filled in by Add.
constexpr auto kNodeMasks = [] {
  std::array<NodeMask, JsonNode::kLongestInPlace + 1> masks{};
  for (size_t byte = offsetof(JsonNode, bytes); byte < sizeof(JsonNode); ++byte) {
    for (size_t size = byte - offsetof(JsonNode, bytes) + 1; size < masks.size(); ++size) {
      masks[size][byte / 8] |= uint64_t{0xFF} << byte % 8 * 8;
    }
  }
  return masks;
}();

}  // namespace

/// Takes the parser's events: finished nodes wait on a stack until their array or object ends, which copies them into
/// one block of the arena.
class JsonBuilder {
 public:
  using Error = boost::json::error_code;
  using Text = boost::json::string_view;
  // The parser asks for these four limits by name. A member takes two nodes, hence half as many
  // members as items.
  static constexpr size_t max_object_size = limits::kJsonValues / 2;
  static constexpr size_t max_array_size = limits::kJsonValues;
  // Block sizes are stored in 32 bits.
  static constexpr size_t max_key_size = UINT32_MAX;
  static constexpr size_t max_string_size = UINT32_MAX;

  explicit JsonBuilder(std::string_view whole) : whole_(whole), arena_(JsonArena::Make(whole.size() * 2)) {
    // Guesses one node for 8 characters, within bounds: 80,000 characters would give 10,000 and
    // get 8192. The stack still grows when that is too few.
    nodes_.reserve(std::clamp<size_t>(whole.size() / 8, 64, 8192));
  }
  // Nodes on the stack hold no references, so this is all the clean-up there is, also after an
  // error.
  ~JsonBuilder() { JsonArena::Release(arena_); }
  JsonBuilder(const JsonBuilder&) = delete;
  JsonBuilder& operator=(const JsonBuilder&) = delete;

  // Only after a complete document, when the stack holds exactly its root.
  Json Result() const { return Json::Of(nodes_[0]); }

  bool on_document_begin(Error&) { return true; }
  bool on_document_end(Error&) { return true; }
  // Nothing to note at the start: the end event brings the count, which is enough to find the
  // entries on the stack.
  bool on_array_begin(Error&) { return true; }
  bool on_object_begin(Error&) { return true; }
  bool on_array_end(size_t count, Error& error) {
    if (!Count(count, error)) return false;
    // Before Next, which would otherwise put the new node on top of the items. An empty array gets
    // no block.
    JsonNode* items = count ? Take(count, 0) : nullptr;
    JsonNode& array = Next(JsonKind::Array);
    if (items) array.SetBlock(items, static_cast<uint32_t>(count));
    return true;
  }
  bool on_object_end(size_t count, Error& error) {
    if (!Count(count * 2, error)) return false;
    auto size = static_cast<uint32_t>(count);
    JsonNode* members = size ? Take(count * 2, JsonKeys::SlotsFor(size)) : nullptr;
    // The comparison with the last object comes first because it is cheaper. When Index reports a
    // repeated key, the later values win and the table, left half filled, is built again.
    if (!HasKeysOfLastObject(members, size) && !JsonKeys::Index(members, size, limits::kJsonKeysAtOnePlace)) {
      size = JsonKeys::DropOverwritten(members, size);
      JsonKeys::Index(members, size, limits::kJsonKeysAtOnePlace);
    }
    // Remembered after the dropping, so the keys compared with later are known to differ from each
    // other.
    last_ = members;
    lastSize_ = size;
    JsonNode& object = Next(JsonKind::Object);
    if (members) object.SetBlock(members, size);
    return true;
  }
  // A text with escapes arrives in pieces: all but the last come here, the last with on_key or
  // on_string.
  bool on_key_part(Text part, size_t, Error&) { return Keep(part); }
  bool on_key(Text text, size_t, Error&) { return Add(JsonKind::Text, text); }
  bool on_string_part(Text part, size_t, Error&) { return Keep(part); }
  bool on_string(Text text, size_t, Error&) { return Add(JsonKind::Text, text); }
  bool on_number_part(Text part, Error&) { return Keep(part); }
  bool on_int64(int64_t, Text text, Error&) { return Add(JsonKind::Number, text); }
  bool on_uint64(uint64_t, Text text, Error&) { return Add(JsonKind::Number, text); }
  bool on_double(double, Text text, Error&) { return Add(JsonKind::Number, text); }
  bool on_bool(bool value, Error&) {
    Next(JsonKind::Bool).bytes[0] = value;
    return true;
  }
  bool on_null(Error&) {
    Next(JsonKind::Null);
    return true;
  }
  bool on_comment_part(Text, Error&) { return true; }
  bool on_comment(Text, Error&) { return true; }

 private:
  bool Count(size_t nodes, Error& error) {
    // Adds up over the whole document, where the parser's own limits apply to one array or object.
    // In {"a":[1,2]} the array adds 2 and the object 2 more, for key and value.
    values_ += nodes;
    if (values_ > limits::kJsonValues) error = boost::json::error::array_too_large;
    return values_ <= limits::kJsonValues;
  }
  /// Objects in a list mostly have the same keys, which needn't be looked through again.
  bool HasKeysOfLastObject(const JsonNode* members, uint32_t size) const {
    // An object large enough for a table must have its own filled, so it can't take the short way.
    if (size != lastSize_ || JsonKeys::SlotsFor(size) > 0) return false;
    for (size_t i = 0; i < size * size_t{2}; i += 2) {
      // Compares whole nodes. Keys longer than 14 characters differ here by their address even
      // when equal; that leads merely to the full check.
      if (std::memcmp(&members[i], &last_[i], sizeof(JsonNode)) != 0) return false;
    }
    return true;
  }
  JsonNode& Next(JsonKind kind) {
    // The reference holds until the next node is pushed, as the stack may move when it grows.
    JsonNode& node = nodes_.emplace_back();
    node.kind = kind;
    return node;
  }
  bool Keep(Text part) {
    parts_.append(part.data(), part.size());
    return true;
  }
  /// Most texts are short: a node's worth of characters is read at once, and what follows the text cleared.
  bool Add(JsonKind kind, Text text) {
    // Huge for text that had escapes, which the parser keeps elsewhere.
    const size_t place = reinterpret_cast<uintptr_t>(text.data()) - reinterpret_cast<uintptr_t>(whole_.data());
    // The fast way reads 14 bytes whatever the length, so that many must be left in the input.
    // Collected pieces and long texts take the other way too.
    if (!parts_.empty() || text.size() > JsonNode::kLongestInPlace || place >= whole_.size() ||
        whole_.size() - place < JsonNode::kLongestInPlace) {
      return AddAny(kind, text);
    }
    uint64_t words[2];
    std::memcpy(&words[0], text.data(), 8);
    // Overlaps the first word by two characters: the node has room for 6 in its first word and 8
    // in its second.
    std::memcpy(&words[1], text.data() + 6, 8);
    const NodeMask& mask = kNodeMasks[text.size()];
    // For the text "id" the bytes become kind, 2, 'i', 'd' and then zeros. The zeros matter, since
    // keys are later compared as whole nodes.
    words[0] = (words[0] << 16 & mask[0]) | static_cast<uint64_t>(kind) | uint64_t{text.size()} << 8;
    words[1] &= mask[1];
    std::memcpy(&nodes_.emplace_back(), words, sizeof words);
    return true;
  }
  [[gnu::noinline]] bool AddAny(JsonKind kind, Text text) {
    if (!parts_.empty()) {
      Keep(text);
      text = parts_;
    }
    JsonNode& node = Next(kind);
    if (text.size() <= JsonNode::kLongestInPlace) {
      node.SetInPlace(text);
    } else {
      node.SetBlock(arena_->CopyText(text), static_cast<uint32_t>(text.size()));
    }
    // Not earlier, because text may be a view of these very characters.
    parts_.clear();
    return true;
  }
  /// Moves the last nodes from the stack into a block of the arena.
  JsonNode* Take(size_t count, uint32_t slots) {
    JsonNode* block = arena_->NodeBlock(static_cast<uint32_t>(count), slots);
    const auto first = nodes_.end() - static_cast<ptrdiff_t>(count);
    std::copy(first, nodes_.end(), block);
    nodes_.erase(first, nodes_.end());
    return block;
  }

  std::string_view whole_;
  JsonArena* arena_;
  std::vector<JsonNode> nodes_;
  std::string parts_;
  size_t values_ = 0;               // in finished arrays and objects, keys included
  const JsonNode* last_ = nullptr;  // members of the object that ended last
  uint32_t lastSize_ = 0;
};

Json Json::Parse(std::string_view text) {
  text = WithoutByteOrderMark(text);
  boost::json::parse_options options;
  options.max_depth = limits::kJsonDepth;
  boost::json::basic_parser<JsonBuilder> parser(options, text);
  boost::json::error_code error;
  // The false says that no more text will follow, so an unfinished document is an error.
  size_t read = parser.write_some(false, text.data(), text.size(), error);
  // The parser stops after a complete value; what is left over makes the document invalid.
  if (!error && read < text.size()) error = boost::json::error::extra_data;
  if (!error) return parser.handler().Result();

  const std::string_view before = text.substr(0, read);
  const size_t line = std::ranges::count(before, '\n') + 1;
  // On the first line rfind finds nothing, and npos + 1 wraps to 0, the start of the text.
  const std::string_view thisLine = before.substr(before.rfind('\n') + 1);
  const size_t column =
      std::ranges::count_if(thisLine, [](char c) { return (c & 0xC0) != 0x80; }) + 1;  // in characters
  throw JsonError(fmt::format("line {}, column {}: {}", line, column, Explain(error, text.substr(read))));
}

}  // namespace velkor
