/*
 * Replaces variables written as $name$ by their values, one at a time from the left. Each round
 * searches the whole new text, so a value may itself contain variables.
 */
#include "sequencer/params/element_model_variable_replacer.h"

namespace velkor::sequencer {

std::string ElementModelVariableReplacer::ReplaceVariableIfValid(std::string_view text) const {
  constexpr int kMostVariables = 100;
  std::string result(text);
  for (int count = 0; ReplaceOne(result); ++count) {
    // The 101st replacement gives up, and the caller gets the text as it came, not a half-replaced
    // one.
    if (count < kMostVariables) continue;
    log_.Warn("Variables stand for one another without end: {}", text);
    return std::string(text);
  }
  return result;
}

bool ElementModelVariableReplacer::ReplaceOne(std::string& text) const {
  const size_t begin = text.find('$');
  if (begin == text.npos) return false;
  const size_t end = text.find('$', begin + 1);
  // Without a closing $ the name runs to the end of the text.
  const std::string name = text.substr(begin + 1, end == text.npos ? end : end - begin - 1);
  const std::string* value = variables_ ? variables_->Find(name) : nullptr;
  if (!value) {
    if (name.empty() || ('0' <= name[0] && name[0] <= '9')) return false;  // a price: "$1.99", or "1,99 $"
    if (!variables_) log_.Warn("Found $ Token without a valid Model config: {}", text);
    log_.Warn("Could not find replacement for variable: {}", name);
    return false;
  }
  const std::string before = text;
  text = before.substr(0, begin) + *value + (end == before.npos ? "" : before.substr(end + 1));
  // A variable that stands for itself changes nothing, which ends the loop at once.
  return text != before;
}

}  // namespace velkor::sequencer
