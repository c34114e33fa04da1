/*
 * Turns a Json tree into text, compact or indented. ToText hands a string to a Writer, which walks
 * the tree recursively and appends to it, while the depth and a flag for the first item decide on
 * indentation and commas. Keys and texts are escaped and repaired on the way, so that the output
 * is valid UTF-8.
 */
#include "base/json.h"

#include <ostream>

namespace velkor {

namespace {

constexpr int kDeepest = 1000;  // far beyond any document; keeps the stack safe

/// How many bytes the character at the beginning has in valid UTF-8, otherwise 0.
size_t CharacterSize(std::string_view text) {
  // Reading past the end gives 0, which is no continuation byte, so a character cut off at the end
  // counts as invalid.
  const auto byte = [text](size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0U; };
  const auto follows = [byte](size_t i) { return (byte(i) & 0xC0) == 0x80; };
  const unsigned first = byte(0), second = byte(1);
  if (first < 0x80) return 1;
  if (first >= 0xC2 && first <= 0xDF) return follows(1) ? 2 : 0;
  // Longer forms than needed are refused, as are surrogates and values above U+10FFFF. The bytes
  // E2 82 AC pass and give 3, but ED A0 80 gives 0.
  const bool isTooLong = (first == 0xE0 && second < 0xA0) || (first == 0xF0 && second < 0x90);
  const bool isNoCharacter = (first == 0xED && second >= 0xA0) || (first == 0xF4 && second >= 0x90);
  if (isTooLong || isNoCharacter || !follows(1) || !follows(2)) return 0;
  if (first >= 0xE0 && first <= 0xEF) return 3;
  return first >= 0xF0 && first <= 0xF4 && follows(3) ? 4 : 0;
}

/// What isn't UTF-8 becomes U+FFFD: one bad byte must not make a whole document unreadable.
void WriteText(std::string_view text, std::string& out) {
  out += '"';
  size_t plain = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    const auto c = static_cast<unsigned char>(text[i]);
    const size_t size = c < 0x80 ? 1 : CharacterSize(text.substr(i));
    if (size && c >= 0x20 && c != '"' && c != '\\') {
      i += size - 1;
      continue;
    }
    // Everything since plain goes out unchanged in one piece, then only the byte at i is replaced.
    // In E2 82 41 the first two bytes each become U+FFFD, and the A is kept.
    out.append(text, plain, i - plain);
    plain = i + 1;
    switch (c) {
      case '"':
        out += "\\\"";
        break;
      case '\\':
        out += "\\\\";
        break;
      case '\n':
        out += "\\n";
        break;
      case '\r':
        out += "\\r";
        break;
      case '\t':
        out += "\\t";
        break;
      default:
        out += size ? fmt::format("\\u{:04x}", c) : "\xEF\xBF\xBD";
    }
  }
  out.append(text, plain);
  out += '"';
}

class Writer {
 public:
  Writer(std::string& out, int indent) : out_(out), indent_(indent) {}

  void Write(const Json& json) {
    switch (json.Kind()) {
      case JsonKind::Missing:
      case JsonKind::Null:
        out_ += "null";
        break;
      case JsonKind::Bool:
      case JsonKind::Number:
        out_ += json.AsText();
        break;
      case JsonKind::Text:
        WriteText(json.AsText(), out_);
        break;
      case JsonKind::Array:
        Open('[');
        for (const Json& item : json.Items()) {
          NextLine();
          Write(item);
        }
        Close(']');
        break;
      case JsonKind::Object:
        Open('{');
        for (const auto& [key, value] : json.Members()) {
          NextLine();
          WriteText(key, out_);
          out_ += indent_ ? ": " : ":";
          Write(value);
        }
        Close('}');
        break;
    }
  }

 private:
  void Open(char bracket) {
    if (++depth_ > kDeepest) throw JsonError("nested too deeply to be written");
    out_ += bracket;
    first_ = true;
  }
  void NextLine() {
    if (!first_) out_ += ',';
    first_ = false;
    Break();
  }
  void Close(char bracket) {
    // Before the test for items, so that the closing bracket stands at the indentation of the line
    // that opened it.
    --depth_;
    if (!first_) Break();
    // The enclosing array or object now has an item. In [[],1] the inner bracket left the flag
    // true, and without this the comma before 1 would be missing.
    first_ = false;
    out_ += bracket;
  }
  void Break() {
    if (!indent_) return;
    out_ += '\n';
    out_.append(static_cast<size_t>(depth_ * indent_), ' ');
  }

  std::string& out_;
  int indent_;
  int depth_ = 0;
  bool first_ = true;
};

}  // namespace

std::string Json::ToText(int indent) const {
  std::string text;
  Writer(text, indent).Write(*this);
  return text;
}

// The text is complete before any of it reaches the stream, so a tree nested too deeply throws
// without leaving half a document there.
std::ostream& operator<<(std::ostream& out, const Json& json) { return out << json.ToText(); }

}  // namespace velkor
