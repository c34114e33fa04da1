/*
 * Writes a tree as JSON text, on one line or indented. Writer walks the tree recursively and
 * appends to a single string; depth and comma state are shared by all levels, so Open and Close
 * must come in pairs. Texts and keys alike pass through WriteText, which escapes them and replaces
 * broken UTF-8.
 */
#include "base/json/json.h"
#include "base/text/utf8.h"

#include <ostream>

namespace velkor {

namespace {

constexpr int kDeepestWritten = 1000;  // far beyond any document; keeps the stack safe

/// What isn't UTF-8 becomes U+FFFD: one bad byte must not make a whole document unreadable.
void WriteText(std::string_view text, std::string& out) {
  out += '"';
  // Start of the characters not yet written. They are appended in one go when something needs
  // escaping: in a, line feed, b the "a" goes out at the line feed, the "b" after the loop.
  size_t plain = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    const auto c = static_cast<unsigned char>(text[i]);
    // A size of 0 marks a byte that begins no valid character; it alone is replaced, and reading
    // goes on with the next.
    const size_t size = c < 0x80 ? 1 : CharacterSize(text.substr(i));
    if (size && c >= 0x20 && c != '"' && c != '\\') {
      i += size - 1;
      continue;
    }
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
    // Counted before the recursion goes on, so level 1001 throws.
    if (++depth_ > kDeepestWritten) throw JsonError("nested too deeply to be written");
    out_ += bracket;
    first_ = true;
  }
  void NextLine() {
    if (!first_) out_ += ',';
    // One flag serves all levels: Open sets it for the new one, and Close clears it because the
    // level around now has an entry.
    first_ = false;
    Break();
  }
  void Close(char bracket) {
    --depth_;
    // Nothing was written in an empty array, so it stays [] even when indenting. Depth has already
    // gone down, which puts the bracket in line with its parent: with indent 2, [[1]] has the 1
    // behind four spaces and the inner bracket behind two.
    if (!first_) Break();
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

// The text is complete before any of it reaches the stream, so an error from too deep nesting
// leaves the stream as it was.
std::ostream& operator<<(std::ostream& out, const Json& json) { return out << json.ToText(); }

}  // namespace velkor
