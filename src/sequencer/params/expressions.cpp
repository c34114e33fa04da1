/*
 * Evaluates expressions by recursive descent. The text is split at slashes, `Reader` cuts each
 * segment into pieces, and `EvaluateSegment` either returns a lone piece with its own type or
 * joins several into a text. An index is an expression itself and goes through `EvaluateSegment`
 * again before the item is looked up. The injected replacer fills in variables, both in literal
 * text and in texts that come from the event. Syntax errors, unknown names and reading without an
 * event throw `PassthroughParamsParseException`.
 */
#include "sequencer/params/expressions.h"

#include "base/exceptions.h"
#include "sequencer/params/event_param.h"

#include <fmt/format.h>

#include <algorithm>

namespace velkor::sequencer {

namespace {

constexpr int kDeepestIndex = 32;  // each level is a recursive call

// Slashes aren't operators, as they are split off before a `Reader` sees the text; one inside an
// index would therefore cut the index apart.
constexpr bool IsOperator(char c) { return c == '@' || c == '[' || c == ']' || c == '{' || c == '}'; }

// The views point into the expression, which must outlive the piece.
struct Piece {
  enum { Text, Value, IndexedValue } kind;
  std::string_view text;  // or the value's name
  std::string_view index = {};
};

/// Reads one part between slashes from left to right.
struct Reader {
  std::string_view text;

  bool AtEnd() const { return text.empty(); }
  char Next() const { return text.empty() ? '\0' : text.front(); }
  bool Take(char c) {
    if (Next() != c) return false;
    text.remove_prefix(1);
    return true;
  }
  /// Up to the next operator.
  std::string_view TakeRun() {
    const auto end = std::ranges::find_if(text, &IsOperator);
    const std::string_view run(text.begin(), end);
    text.remove_prefix(run.size());
    return run;
  }
  std::string_view TakeName() {
    const std::string_view name = TakeRun();
    if (name.empty()) throw PassthroughParamsParseException("Expecting a name.");
    return name;
  }
  std::string_view TakeBraced() {
    const std::string_view name = TakeName();
    if (AtEnd()) throw PassthroughParamsParseException("Unexpected end of Passthrough Param. Expecting '}'.");
    if (!Take('}')) {
      throw PassthroughParamsParseException(fmt::format("Unexpected operator '{}'. Expecting '}}'.", Next()));
    }
    return name;
  }
  /// Up to the bracket that closes the one that was taken before.
  std::string_view TakeIndex() {
    // The opening bracket is already taken, hence 1. Of "@Args[@B[0]]" the rest is "@B[0]]": the
    // depth goes to 2, back to 1 and reaches 0 at the last bracket, which leaves "@B[0]" as the
    // index.
    int depth = 1;
    for (size_t i = 0; i < text.size(); ++i) {
      depth += (text[i] == '[') - (text[i] == ']');
      if (depth > kDeepestIndex) throw PassthroughParamsParseException("Indices are nested too deeply.");
      if (depth > 0) continue;
      const std::string_view index = text.substr(0, i);
      text.remove_prefix(i + 1);
      return index;
    }
    throw PassthroughParamsParseException("Unexpected end of Passthrough Param. Expecting ']'.");
  }
  Piece TakePiece() {
    if (Take('@')) {
      if (Take('{')) return {Piece::Value, TakeBraced()};
      // A bare name runs up to the next operator, spaces included: "@Amount coins" asks for a
      // value named "Amount coins". Braces end a name within a text, but no index can follow them.
      const std::string_view name = TakeName();
      return Take('[') ? Piece{Piece::IndexedValue, name, TakeIndex()} : Piece{Piece::Value, name};
    }
    if (Take('{')) return {Piece::Text, TakeBraced()};
    if (Next() == '[') throw PassthroughParamsParseException("An index needs a property before it.");
    if (const std::string_view run = TakeRun(); !run.empty()) return {Piece::Text, run};
    throw PassthroughParamsParseException(fmt::format("Unexpected operator '{}'.", Next()));
  }
};

const EventParam& FindParam(std::string_view name) {
  if (const EventParam* param = EventParam::Find(name)) return *param;
  throw PassthroughParamsParseException(fmt::format("Unknown property '{}'.", name));
}

const EventParams& Check(const EventParams* params) {
  if (params) return *params;
  throw PassthroughParamsParseException("There is no event here whose values could be read.");
}

}  // namespace

std::string ParamToText(const Json& value) {
  if (value.IsBool()) return value.AsBool() ? "True" : "False";
  if (value.IsArray()) {  // a vector
    return fmt::format("({}, {}, {})", value[0].AsText(), value[1].AsText(), value[2].AsText());
  }
  return std::string(value.AsText());
}

PassthroughParamsReplacer::PassthroughParamsReplacer(const IConfigVariableReplacer& variables)
    : variables_(variables) {}

std::string PassthroughParamsReplacer::ReplaceVariables(std::string_view text) const {
  return text.find('$') == text.npos ? std::string(text) : variables_.ReplaceVariableIfValid(text);
}

void PassthroughParamsReplacer::VisitValues(std::string_view text, const ValueVisitor& visit) {
  // At the last segment `end` is npos, which removes nothing and ends the loop. "@A/@B[@C]"
  // reports A, then B as indexed, then C from the recursion into the index.
  for (size_t end = 0; end != text.npos; text.remove_prefix(end == text.npos ? 0 : end + 1)) {
    end = text.find('/');
    for (Reader reader{text.substr(0, end)}; !reader.AtEnd();) {
      const Piece piece = reader.TakePiece();
      if (piece.kind != Piece::Text) visit(piece.text, piece.kind == Piece::IndexedValue);
      VisitValues(piece.index, visit);
    }
  }
}

Json PassthroughParamsReplacer::ReplacePassthroughParams(std::string_view text, const EventParams* params) const {
  size_t slash = text.find('/');
  if (slash == text.npos) return EvaluateSegment(text, params);
  std::string joined;
  for (;; slash = text.find('/')) {
    const Json part = EvaluateSegment(text.substr(0, slash), params);
    // An absent part adds nothing, but its slash stays: "@{Bundle}/@{Asset}" without a bundle
    // gives "/icon" for the asset "icon".
    if (part) joined += ParamToText(part);
    if (slash == text.npos) return joined;
    joined += '/';
    text.remove_prefix(slash + 1);
  }
}

Json PassthroughParamsReplacer::EvaluateSegment(std::string_view text, const EventParams* params) const {
  Json only;
  std::string joined;
  int pieces = 0;
  const auto append = [&](const Json& piece) {
    if (!piece) throw PassthroughParamsParseException("A value within a text is absent.");
    joined += ReplaceVariables(ParamToText(piece));
  };
  for (Reader reader{text}; !reader.AtEnd();) {
    const Piece next = reader.TakePiece();
    Json piece = next.kind == Piece::Text    ? Json(ReplaceVariables(next.text))
                 : next.kind == Piece::Value ? Read(next.text, params)
                                             : Json(ReadIndexed(next.text, next.index, params));
    if (++pieces == 1) {
      only = std::move(piece);
      continue;
    }
    // Joining starts with the second piece, so that a lone number or flag isn't turned into text.
    // "Win @{Amount} coins" with 5 puts "Win " aside, joins it with "5", then adds " coins".
    if (pieces == 2) append(only);
    append(piece);
  }
  // A lone absent value is returned as absent, whereas within a text it throws. An empty segment
  // has no pieces and gives an empty text.
  return pieces == 1 ? only : Json(joined);
}

Json PassthroughParamsReplacer::Read(std::string_view name, const EventParams* params) const {
  const EventParam& param = FindParam(ReplaceVariables(name));
  if (!param.IsPlain()) {
    throw PassthroughParamsParseException(fmt::format("Missing index operator on indexable property '{}'.", name));
  }
  Json value = param.Read(Check(params));
  // Only a text with a variable in it is rebuilt; other values keep their type.
  if (value.IsText() && value.AsText().find('$') != std::string_view::npos) return ReplaceVariables(value.AsText());
  return value;
}

std::string PassthroughParamsReplacer::ReadIndexed(std::string_view name, std::string_view index,
                                                   const EventParams* params) const {
  const EventParam& param = FindParam(name);
  const IEventParamProperty* property = param.ReadProperty(Check(params));
  // The two interfaces are unrelated, so the cast goes by the object's actual class. A null
  // property gives null.
  const auto* indexable = dynamic_cast<const IIndexable*>(property);
  if (!indexable) {
    const bool isAbsent = !param.IsPlain() && !property;
    throw PassthroughParamsParseException(
        fmt::format("Cannot index property '{}' because it is {}.", name, isAbsent ? "null" : "non-indexable"));
  }
  const Json at = EvaluateSegment(index, params);
  // An index whose value is absent reads as "0", the first item of a list. With an Index of 2,
  // "@Args[@Index]" asks for "2", the third item.
  return ReplaceVariables(indexable->GetValueForIndex(at ? ReplaceVariables(ParamToText(at)) : "0"));
}

}  // namespace velkor::sequencer
