/*
 * Answers conditions and indices over tagged records. Both paths fetch fresh records, keep those
 * with the asked tag, take one property from each and let a selector reduce the values to a single
 * answer. They differ on a tag without records: a condition is then simply false, while an index
 * has no value to give and throws.
 */
#include "meta/consumables/tagged_param.h"

#include "base/containers/collections.h"
#include "base/not_supported_exception.h"
#include "base/text/text.h"
#include "sequencer/params/expressions.h"
#include "sequencer/params/requirement.h"
#include "sequencer/params/requirement_selector.h"

#include <fmt/format.h>

namespace velkor::meta {

using sequencer::InvalidEventParamsException;

// Filters its own copy of the records, which keep their order. An unknown tag gives an empty
// group, and the callers decide what that means.
std::vector<TaggedParam::Member> TaggedParam::GetGroup(std::string_view tag) const {
  std::vector<Member> members = getMembers_();
  std::erase_if(members, [tag](const Member& member) { return !Contains(member.tags, tag); });
  return members;
}

bool TaggedParam::Passes(const sequencer::Requirement& requirement,
                         const sequencer::RequirementPassChecker& checker) const {
  const std::vector<std::string>& args = requirement.args;
  // Two arguments would name a property without saying how to combine its values, so they are
  // rejected.
  if (args.size() != 1 && args.size() != 3) {
    throw InvalidEventParamsException(fmt::format("{} requires either one or three args.", name_));
  }
  const std::vector<Member> group = GetGroup(args[0]);
  // An empty group is settled before the property is looked up, so a misspelt property is reported
  // just when some record has the tag.
  if (group.empty() || args.size() == 1) return !group.empty();

  std::vector<Json> values;
  for (const Member& member : group) values.push_back(member.properties[args[1]]);
  // The first value stands for all, which relies on the records of one parameter having the same
  // properties.
  if (values[0].IsMissing())
    throw InvalidEventParamsException(fmt::format("{} does not contain property '{}'.", name_, args[1]));
  const auto passes = [&](const Json& value) { return checker.Passes(requirement, sequencer::ParamToText(value)); };
  // A flag is its own result and ignores the requirement's comparison. Other values are compared
  // as text, and a list passes when one item does; the selector then combines the results of the
  // records.
  return sequencer::PassesSelector(args[2], values, [&](const Json& value) {
    if (value.IsBool()) return value.AsBool();
    return value.IsArray() ? std::ranges::any_of(value.Items(), passes) : passes(value);
  });
}

std::string TaggedParam::GetValueForIndex(std::string_view index) const {
  std::string compact(index);
  // Spaces are dropped before the split, so "Win, BoostDelta, Sum" reads the same as
  // "Win,BoostDelta,Sum".
  std::erase(compact, ' ');
  const auto parts = Split(compact, ',');
  if (parts.size() != 3) throw InvalidEventParamsException(fmt::format("Malformed index '{}' for {}.", index, name_));
  const std::string_view tag = parts[0], property = parts[1];

  std::vector<Json> values;
  for (const Member& member : GetGroup(tag)) {
    // A property that conditions can use takes precedence over a read-only one of the same name.
    values.push_back(member.properties[property].IsMissing() ? member.readOnlyProperties[property]
                                                             : member.properties[property]);
  }
  if (values.empty())
    throw InvalidEventParamsException(fmt::format("Unknown {} Tag '{}' for {}.", tagName_, tag, name_));
  if (values[0].IsMissing())
    throw InvalidEventParamsException(fmt::format("Unknown arg '{}' for {}.", property, name_));
  if (values[0].IsArray())
    throw NotSupportedException(fmt::format("GetValueForIndex not supported for {}s in {}.", property, name_));
  return sequencer::GetSelected(parts[2], values);
}

}  // namespace velkor::meta
