/*
 * Lets the structured values of an event test themselves against conditions and answer indices.
 * The lists, the dictionary and the view test pick a text and hand it to `RequirementPassChecker`,
 * which compares it with the wanted values. The symbol events compare exact texts themselves and
 * leave the comparison type aside. `Invert` isn't applied here but by the checker, once the result
 * is back. Testing is more lenient than indexing: an item that isn't there may just fail a
 * condition, but throws when an expression asks for it.
 */
#include "sequencer/params/param_values.h"

#include "base/containers/collections.h"
#include "base/exceptions.h"
#include "base/text/text.h"
#include "sequencer/params/requirement.h"
#include "sequencer/views/view_lookup.h"

#include <fmt/format.h>

#include <algorithm>

namespace velkor::sequencer {

namespace {

const std::string& OnlyArgOf(const Requirement& requirement) {
  if (requirement.args.size() != 1) throw InvalidEventParamsException("Expected one Arg only.");
  return requirement.args[0];
}

}  // namespace

bool ListParam::Passes(const Requirement& requirement, const RequirementPassChecker& checker) const {
  const std::string& arg = OnlyArgOf(requirement);
  if (arg == "Count") return checker.Passes(requirement, std::to_string(list_.size()));
  if (arg == "Any") {
    // With "!=" one differing item is enough: the list {a, b} passes against a because of b.
    return std::any_of(list_.begin(), list_.end(),
                       [&](const std::string& item) { return checker.Passes(requirement, item); });
  }
  if (arg == "Last") {
    if (list_.empty()) throw InvalidEventParamsException("An empty list has no last item.");
    return checker.Passes(requirement, list_.back());
  }
  const std::optional<int> index = ParseInteger<int>(arg);
  if (!index) throw InvalidEventParamsException(fmt::format("'{}' is not valid a valid Arg.", arg));
  if (*index < 0) throw InvalidEventParamsException(fmt::format("Index '{}' is out of range.", arg));
  // An index past the end fails the condition, where `GetValueForIndex` would throw: of two items,
  // index 2 fails here, while -1 has thrown above.
  return static_cast<size_t>(*index) < list_.size() && checker.Passes(requirement, list_[static_cast<size_t>(*index)]);
}

std::string ListParam::GetValueForIndex(std::string_view index) const {
  const std::optional<int> number = ParseInteger<int>(index);
  if (!number) throw InvalidEventParamsException(fmt::format("Cannot GetIndex with invalid index '{}'.", index));
  if (*number < 0 || static_cast<size_t>(*number) >= list_.size()) {
    throw InvalidEventParamsException(fmt::format("Cannot get index '{}' because it is out of range.", index));
  }
  return list_[static_cast<size_t>(*number)];
}

bool EnumerableParam::Passes(const Requirement& requirement, const RequirementPassChecker& checker) const {
  // Asks for the items once per call and applies the rules of `ListParam` to that snapshot.
  return ListParam(getItems_()).Passes(requirement, checker);
}
std::string EnumerableParam::GetValueForIndex(std::string_view index) const {
  return ListParam(getItems_()).GetValueForIndex(index);
}

bool DictionaryParam::Passes(const Requirement& requirement, const RequirementPassChecker& checker) const {
  const std::string* value = map_.Find(OnlyArgOf(requirement));
  if (!value && defaultValue_) value = &*defaultValue_;
  // A missing key without a default is compared as an empty text, which equals a wanted "" and
  // which numeric comparisons accept as well.
  return checker.Passes(requirement, value ? *value : "");
}
std::string DictionaryParam::GetValueForIndex(std::string_view index) const {
  if (const std::string* value = map_.Find(index)) return *value;
  if (defaultValue_) return *defaultValue_;
  throw InvalidEventParamsException(fmt::format("Cannot GetIndex with unknown key '{}'.", index));
}

bool SymbolGroupCountEvent::Passes(const Requirement& requirement, const RequirementPassChecker&) const {
  if (requirement.args.empty()) throw ConfigException("Args missing for SymbolGroupCountEvent!");
  // Numbers are compared as text, so a count of 3 meets "3" but not "3.0".
  return Contains(requirement.args, group) && Contains(requirement.values, std::to_string(value));
}

bool SymbolGroupIndexEvents::Passes(const Requirement& requirement, const RequirementPassChecker&) const {
  if (requirement.args.empty()) throw ConfigException("Args missing for SymbolGroupIndexEvents!");
  // One entry has to meet both halves: with {A: 0, B: 2}, the arg A and the value 2 fail, though 2
  // occurs under B.
  return std::any_of(indices_.begin(), indices_.end(), [&requirement](const auto& entry) {
    return Contains(requirement.args, entry.first) && Contains(requirement.values, std::to_string(entry.second));
  });
}
std::string SymbolGroupIndexEvents::GetValueForIndex(std::string_view index) const {
  if (const int* value = indices_.Find(index)) return std::to_string(*value);
  throw InvalidEventParamsException(fmt::format("Cannot GetIndex with unknown key '{}'.", index));
}

bool SymbolInteractionEvent::Passes(const Requirement& requirement, const RequirementPassChecker&) const {
  if (requirement.args.empty()) throw ConfigException("Args missing for SymbolInteractionEvent!");
  // Further args are ignored.
  const std::string& arg = requirement.args[0];
  if (arg == "Origin") return Contains(requirement.values, originKey);
  if (arg == "Destination") return Contains(requirement.values, destinationKey);
  throw ConfigException(
      fmt::format("Unexpected arg '{}' for SymbolInteractionEvent. Expected Origin or Destination only.", arg));
}

bool IsViewExistEvent::Passes(const Requirement& requirement, const RequirementPassChecker& checker) const {
  if (requirement.values.empty()) throw ConfigException("Values missing for IsViewExistEvent!");
  const std::string& path = requirement.values[0];
  // An existing view is compared with its own path, so equality passes; a missing one is compared
  // as "". With a single value, "!=" therefore tests for absence.
  return checker.Passes(requirement, views_.HasView(path) ? path : "");
}

}  // namespace velkor::sequencer
