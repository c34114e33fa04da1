/*
 * Builds one table of sequence actions from all sources and answers questions from it. Basic,
 * extra and common actions go in first, then the local groups, and last the bare names. The order
 * matters, because later sources add only what is still missing.
 */
#include "devtools/content_check/known_actions.h"

#include "base/containers/collections.h"
#include "framework/feature_registry.h"
#include "sequencer/actions/actions.h"
#include "sequencer/playback/local_actions.h"
#include "sequencer/views/view_lookup.h"

namespace velkor::devtools {
namespace {

// Finds no view for any name, so sequences can be checked without game objects.
class NoViews final : public sequencer::ViewLookup {
  GameObject* GetViewObjectByName(std::string_view) const override { return nullptr; }
  bool IsTop(const GameObject&) const override { return true; }
};

}  // namespace

KnownActions::KnownActions(FeatureRegistry& features) {
  sequencer::AddBasicActions(actions_);
  sequencer::AddExtraActions(actions_);
  features.Table<sequencer::CommonActions>().AddTo(actions_);

  const auto& local = features.Table<sequencer::LocalActions>();
  for (const auto& [add, modules] : local.groups) {
    sequencer::EventSequencerActionMap group;
    add(group);
    // Must run before `AddMissing`, after which the table would contain the whole group and no
    // modules would be noted. An action that is already there gets none, and one in two groups
    // keeps those of the first.
    for (const std::string& action : group.Names()) {
      if (!actions_.Contains(action)) modules_[action] = modules;
    }
    actions_.AddMissing(group);
  }
  for (const std::string& name : local.names) {
    // Does nothing when run; it only makes the name known.
    if (!actions_.Contains(name)) actions_.AddInstant(name, [] {});
  }
}

bool KnownActions::HasParam(std::string_view action, std::string_view key) const {
  return std::ranges::any_of(actions_.RecordsOf(action),
                             [&](const auto& record) { return Contains(record.keys, key); });
}

const std::vector<std::string>& KnownActions::ModulesOf(std::string_view action) const {
  // Static, so that the returned reference stays valid after the call.
  static const std::vector<std::string> kNone;
  const auto* modules = modules_.Find(action);
  return modules ? *modules : kNone;
}

std::vector<sequencer::SequenceMistake> KnownActions::Check(const Json& sequences) const {
  return sequencer::CheckSequences("", sequences, actions_, NoViews());
}

}  // namespace velkor::devtools
