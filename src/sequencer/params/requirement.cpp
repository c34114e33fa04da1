/*
 * Decides whether an event meets the conditions in configuration. `PassesOne` finds the value by
 * key and picks the test by its kind: plain values go straight to `Compare`, while structured
 * properties test themselves and may call back into `Passes` with a single text. `Compare` chooses
 * between text and number comparison, and one matching wanted value is enough. `Invert` is applied
 * once, in `PassesOne`, so the inner tests must leave it alone.
 */
#include "sequencer/params/requirement.h"

#include "base/exceptions.h"
#include "base/text/number_format.h"
#include "sequencer/params/event_param.h"
#include "sequencer/params/expressions.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

namespace velkor::sequencer {

namespace {

bool IsDivisible(const Decimal& value, const Decimal& by) {
  // Nothing is divisible by zero, and testing that first avoids the division. For 10 by 3 the
  // quotient is cut to 3, which leaves 10 - 9 = 1, so the answer is no.
  return by != 0 && value - (value / by).Truncate() * by == 0;
}

/// Null for the types that compare texts.
auto NumericComparison(std::string_view type) -> bool (*)(const Decimal& value, const Decimal& number) {
  if (type == ">") return [](const Decimal& a, const Decimal& b) { return a > b; };
  if (type == ">=") return [](const Decimal& a, const Decimal& b) { return a >= b; };
  if (type == "<") return [](const Decimal& a, const Decimal& b) { return a < b; };
  if (type == "<=") return [](const Decimal& a, const Decimal& b) { return a <= b; };
  if (type == "divisible") return &IsDivisible;
  return nullptr;
}

/// "Value" and "Values" fill one list, which is written under the one that fits its size.
template <bool kIsList>
struct AsValues {
  static void Read(FieldContext& context, const Json& json, std::vector<std::string>& values) {
    std::vector<std::string> more;
    kFieldType<std::vector<std::string>>.Read(context, kIsList ? json : Json::Array({json}), &more);
    // Appends because both keys share the list: reading a from "Value" and then b, c from "Values"
    // gives a, b, c.
    values.insert(values.end(), more.begin(), more.end());
  }
  static Json Write(FieldContext&, const std::vector<std::string>& values) {
    // At most one of the two keys is written: a single value goes under "Value", two or more under
    // "Values".
    if (values.empty() || kIsList != (values.size() > 1)) return {};
    return kIsList ? velkor::Write(values) : Json(values[0]);
  }
};

}  // namespace

void Describe(Fields& f, Requirement& r) {
  f("Args", r.args)("Value", r.values, AsValues<false>())("Values", r.values, AsValues<true>());
  f("Key", r.key)("ComparisonType", r.comparisonType)("Invert", r.invert);
}

RequirementPassChecker::RequirementPassChecker(const PassthroughParamsReplacer& replacer) : replacer_(replacer) {}

bool RequirementPassChecker::Passes(const std::vector<Requirement>& requirements, const EventParams& params) const {
  // An empty list passes. Testing stops at the first failure, so a mistake in a later requirement
  // shows only once those before it pass.
  return std::all_of(requirements.begin(), requirements.end(),
                     [&](const Requirement& requirement) { return PassesOne(requirement, params); });
}

bool RequirementPassChecker::PassesOne(const Requirement& requirement, const EventParams& params) const {
  const EventParam* param = EventParam::Find(requirement.key);
  if (!param) throw ConfigException(fmt::format("Event Params does not contain key '{}'", requirement.key));

  if (param->IsPlain()) {
    const Json value = param->Read(params);
    // An absent value fails under each comparison type, "!=" included; with `Invert` it passes.
    if (!value) return requirement.invert;
    return Compare(requirement, ParamToText(value), param->IsDecimal(), &params) != requirement.invert;
  }
  if (const IEventParamProperty* property = param->ReadProperty(params)) {
    // The property isn't given the event, so expressions among the wanted values are evaluated
    // beforehand, in a copy that leaves the configured requirement untouched.
    Requirement evaluated = requirement;
    for (std::string& wanted : evaluated.values) wanted = Evaluate(wanted, &params);
    return property->Passes(evaluated, *this) != requirement.invert;
  }
  if (const EventParams::Awards* awards = param->ReadAwards(params)) {
    return (!requirement.values.empty() && awards->Contains(requirement.values[0])) != requirement.invert;
  }
  // An absent structured value ends up here as well: its counts are empty, so it fails, or passes
  // when inverted.
  const auto counts = param->ReadGroupCounts(params);
  return std::any_of(counts.begin(), counts.end(), [&](const SymbolGroupCountEvent& count) {
           return count.Passes(requirement, *this);
         }) != requirement.invert;
}

bool RequirementPassChecker::Passes(const Requirement& requirement, std::string_view value) const {
  // Without the decimal flag "5.00" and "5" are different texts; only the numeric types parse
  // them.
  return Compare(requirement, value, false, nullptr);
}

bool RequirementPassChecker::Compare(const Requirement& requirement, std::string_view value, bool isDecimal,
                                     const EventParams* params) const {
  const std::string& type = requirement.comparisonType;
  if (const Comparison compare = NumericComparison(type)) {
    return CompareNumbers(requirement, value, compare, params);
  }
  const bool wantsEqual = type.empty() || type == "==";
  if (!wantsEqual && type != "!=") throw std::invalid_argument(fmt::format("Invalid Comparison Type '{}'.", type));
  // "!=" passes as soon as one wanted value differs: a against {a, b} passes because of b. To ask
  // for none of them, combine equality with `Invert`.
  return std::any_of(requirement.values.begin(), requirement.values.end(), [&](const std::string& wanted) {
    const std::string text = Evaluate(wanted, params);
    // 5.00 is 5, but only where the value is known to be a number.
    const bool isEqual = value == text || (isDecimal && Decimal::Parse(value) == Decimal::Parse(text));
    return isEqual == wantsEqual;
  });
}

bool RequirementPassChecker::CompareNumbers(const Requirement& requirement, std::string_view value, Comparison compare,
                                            const EventParams* params) const {
  if (requirement.values.empty()) throw std::invalid_argument("Requirement values cannot be empty.");
  const auto parse = [&](std::string_view text, std::string_view unevaluated) {
    // An empty text, such as a missing dictionary key gives, becomes a default `Decimal` and
    // doesn't throw.
    if (text.empty()) return Decimal();
    if (const auto number = ParseNumber(text)) return *number;
    throw std::invalid_argument(fmt::format("Cannot make comparison of type '{}' between '{}' and '{}'.",
                                            requirement.comparisonType, value, unevaluated));
  };
  const Decimal tested = parse(value, requirement.values[0]);
  // All of them, so that a mistake shows whatever the value is.
  std::vector<Decimal> numbers;
  for (const std::string& wanted : requirement.values) numbers.push_back(parse(Evaluate(wanted, params), wanted));
  // One match is enough here too: 5 with ">" against {10, 3} passes because of 3.
  return std::any_of(numbers.begin(), numbers.end(), [&](const Decimal& number) { return compare(tested, number); });
}

std::string RequirementPassChecker::Evaluate(const std::string& wanted, const EventParams* params) const {
  if (!PassthroughParamsReplacer::IsExpression(wanted)) return wanted;
  // Variables are filled in over the whole text first, so one may bring in an expression: if $X$
  // holds "@Amount", the amount is compared.
  const Json value = replacer_.ReplacePassthroughParams(replacer_.ReplaceVariables(wanted), params);
  // An expression whose value is absent stands for its own text, so "@Asset" is then compared as
  // those characters.
  return value ? ParamToText(value) : wanted;
}

}  // namespace velkor::sequencer
