#pragma once

#include "base/containers/ordered_map.h"
#include "base/log/log.h"
#include "sequencer/params/expressions.h"

#include <memory>
#include <string>
#include <string_view>
#include <utility>

namespace velkor::sequencer {

/// Fills in the variables of the model of this context's element. One layout serves many elements that way.
class ElementModelVariableReplacer final : public IConfigVariableReplacer {
 public:
  using Variables = OrderedMap<std::string, std::string>;
  INJECT(ElementModelVariableReplacer(Named<Logger, "OMBRANT"> log)) : log_(log) {}

  /// Null for an element without a model.
  void SetVariables(std::shared_ptr<const Variables> variables) { variables_ = std::move(variables); }
  /// Values may have variables in them. A variable without a value stays, and so does what follows it.
  std::string ReplaceVariableIfValid(std::string_view text) const override;

 private:
  bool ReplaceOne(std::string& text) const;

  std::shared_ptr<const Variables> variables_;
  Logger& log_;
};

}  // namespace velkor::sequencer
