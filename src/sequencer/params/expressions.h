#pragma once

#include "base/json/json.h"
#include "base/reflect/inject.h"
#include "sequencer/forward.h"

#include <algorithm>
#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>

namespace velkor::sequencer {

/// An expression that can't be evaluated.
class PassthroughParamsParseException : public std::runtime_error {
  using runtime_error::runtime_error;
};

/// Fills in the variables of an element's model: "$Theme$", or "$Theme" at the end of a text.
class IConfigVariableReplacer {
 public:
  virtual ~IConfigVariableReplacer() = default;
  virtual std::string ReplaceVariableIfValid(std::string_view text) const = 0;
};

/// Evaluates the expressions in configuration:
///
///   @Amount                  a value of the event, of its own type
///   Win @{Amount} coins      a text with values in it
///   @Args[0], @Args[@Index]  an item of a list or map, always text
///   @{Bundle}/@{Asset}       between slashes each part stands for itself
///   $Theme$                  a variable of the element's model
class PassthroughParamsReplacer {
 public:
  INJECT(PassthroughParamsReplacer(const IConfigVariableReplacer& variables));

  static bool IsExpression(std::string_view text) {
    return std::ranges::any_of(text, [](char c) { return c == '@' || c == '$'; });
  }
  /// Throws `PassthroughParamsParseException`. Without `params` nothing can be read from the event.
  Json ReplacePassthroughParams(std::string_view text, const EventParams* params) const;
  /// Names the values of the event that an expression reads, without evaluating it.
  using ValueVisitor = std::function<void(std::string_view name, bool isIndexed)>;
  static void VisitValues(std::string_view text, const ValueVisitor& visit);
  /// Only the variables.
  std::string ReplaceVariables(std::string_view text) const;

 private:
  Json EvaluateSegment(std::string_view text, const EventParams* params) const;
  Json Read(std::string_view name, const EventParams* params) const;
  std::string ReadIndexed(std::string_view name, std::string_view index, const EventParams* params) const;

  const IConfigVariableReplacer& variables_;
};

/// How a value of an event reads within a text: "True", "2.50".
std::string ParamToText(const Json& value);

}  // namespace velkor::sequencer
