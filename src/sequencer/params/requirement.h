#pragma once

#include "base/decimal.h"
#include "base/reflect/fields.h"
#include "base/reflect/inject.h"
#include "sequencer/forward.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::sequencer {

/// A condition on one value of an event.
struct Requirement {
  std::string key;                  // the value's name
  std::vector<std::string> args;    // for values with an inner structure: what of it is tested
  std::vector<std::string> values;  // one of which must fit
  std::string comparisonType;       // "==" when empty; "!=", ">", ">=", "<", "<=", "divisible"
  bool invert = false;

  bool operator==(const Requirement&) const = default;
};
void Describe(Fields& f, Requirement& r);

/// Compares values with requirements.
class RequirementPassChecker {
 public:
  INJECT(RequirementPassChecker(const PassthroughParamsReplacer& replacer));

  /// Whether the event meets all of them. Throws for one that can't be tested; those behind one that fails aren't.
  bool Passes(const std::vector<Requirement>& requirements, const EventParams& params) const;
  /// Compares one value, whatever the requirement's key and inversion.
  bool Passes(const Requirement& requirement, std::string_view value) const;

 private:
  using Comparison = bool (*)(const Decimal& value, const Decimal& number);

  bool PassesOne(const Requirement& requirement, const EventParams& params) const;
  bool Compare(const Requirement& requirement, std::string_view value, bool isDecimal, const EventParams* params) const;
  bool CompareNumbers(const Requirement& requirement, std::string_view value, Comparison compare,
                      const EventParams* params) const;
  std::string Evaluate(const std::string& wanted, const EventParams* params) const;

  const PassthroughParamsReplacer& replacer_;
};

}  // namespace velkor::sequencer
