#pragma once

#include "base/json/json.h"
#include "sequencer/params/param_values.h"

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::meta {

/// An event parameter over records with tags. A condition's arguments are a tag, which holds when some record has it,
/// or a tag, a property and a selector such as "Any" or "Sum". An index has all three: "@Boosts[Win,BoostDelta,Sum]".
///
/// In conditions a flag passes when it is true, and a list when one of its items passes.
class TaggedParam final : public sequencer::IEventParamProperty, public sequencer::IIndexable {
 public:
  struct Member {
    std::vector<std::string> tags;
    Json properties;
    Json readOnlyProperties = {};  // for indices, not for conditions
  };
  using GetMembers = std::function<std::vector<Member>()>;

  /// The names are for errors. The members are asked for at each query.
  TaggedParam(std::string_view name, std::string_view tagName, GetMembers getMembers)
      : name_(name), tagName_(tagName), getMembers_(std::move(getMembers)) {}

  bool Passes(const sequencer::Requirement& requirement,
              const sequencer::RequirementPassChecker& checker) const override;
  std::string GetValueForIndex(std::string_view index) const override;

 private:
  std::vector<Member> GetGroup(std::string_view tag) const;

  std::string_view name_, tagName_;
  GetMembers getMembers_;
};

}  // namespace velkor::meta
