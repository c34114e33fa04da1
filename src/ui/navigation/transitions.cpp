/*
 * Chooses the loading screen configuration for a change of screen. LegacyTransitions loads a map
 * from pairs of present and next action to an id; Transitions tries a game's own list before that
 * map. GetTransitionData adds the defaults, and StartTransition dispatches the result together
 * with the action. The first matching entry wins, so the order in the documents matters.
 */
#include "ui/navigation/transitions.h"

#include "config/configs_map.h"
#include "framework/event_manager.h"
#include "sequencer/routing/resolve_presets.h"
#include "ui/navigation/i_main_controller.h"

namespace velkor::ui {

using sequencer::EventAction;
using sequencer::EventActionSystem;
using sequencer::TransitionData;
using sequencer::TransitionType;

void Describe(Fields& f, LegacyTransitionMapConfig& c) {
  // The cast selects the overload for the base; without it this function would call itself.
  Describe(f, static_cast<TransitionMapConfig&>(c));
  f.Required("Current", c.current);
}

void Describe(Fields& f, LegacyTransitionsMapConfig& c) { f("Transitions", c.transitions); }

void Describe(Fields& f, TransitionMapConfig& c) {
  f.Required("Next", c.next).Required("TransitionConfigId", c.transitionConfigId);
}

std::vector<std::string> GetAllTransitionConfigIds(std::span<const TransitionMapConfig> transitions) {
  std::vector<std::string> ids;
  for (const TransitionMapConfig& transition : transitions) {
    if (!transition.transitionConfigId.empty()) ids.push_back(transition.transitionConfigId);
  }
  return ids;
}

TransitionData ITransitions::GetTransitionData(const EventAction& next) const {
  std::optional<std::string> id = GetTransitionId(next);
  // Entering is tested before leaving: from one game to another without an entry, the In default
  // is taken. Between two screens that are not games no id is found, and the transition data keeps
  // its defaults.
  if (!id && next.system == EventActionSystem::Game) id = kDefaultGameTransitionIn;
  if (!id && IsInGame()) id = kDefaultGameTransitionOut;
  return id ? TransitionData{.type = TransitionType::Configurable, .transitionId = *id} : TransitionData();
}

void StartTransition(Uses<EventManager, ITransitions> services, const sequencer::EventAction& action) {
  services.Get<EventManager>().transitionSignal.Dispatch(action,
                                                         services.Get<ITransitions>().GetTransitionData(action));
}

Task<> LegacyTransitions::CoLoad() {
  const auto map =
      co_await configs_.GetYendraConfig<LegacyTransitionsMapConfig>(config::ConfigKeys::LegacyTransitionsMap);
  if (!map) co_return;
  // A copy, because the presets are resolved in place and the loaded document must stay as it is.
  std::vector<LegacyTransitionMapConfig> transitions = map->transitions;
  // These point into the vector above, which must not grow or move until the presets are resolved.
  std::vector<sequencer::EventActionConfig*> patterns;
  for (LegacyTransitionMapConfig& config : transitions)
    patterns.insert(patterns.end(), {&config.current, &config.next});
  co_await sequencer::CoResolvePresets(configs_, std::move(patterns));
  // Cleared only after the waits, so that the earlier entries answer until the new ones are ready.
  // Without a document they stay.
  entries_.clear();
  std::vector<std::string> neededSoon;
  for (const LegacyTransitionMapConfig& config : transitions) {
    if (config.transitionConfigId.empty()) continue;
    entries_.push_back({EventAction(config.current), EventAction(config.next), config.transitionConfigId});
    // Configurations that can be needed from the present screen are loaded now, ahead of the
    // change.
    if (IsCurrent(entries_.back())) neededSoon.push_back(config.transitionConfigId);
  }
  if (!neededSoon.empty()) co_await loader_.BatchLoadConfigs(std::move(neededSoon));
}

bool LegacyTransitions::IsCurrent(const Entry& entry) const {
  const EventAction* current = main_->GetCurrentAction();
  // Before the first screen there is no current action, and a default one is compared instead.
  return entry.current.Matches(current ? *current : EventAction(), true);
}

/// The saga map is left like a game.
bool LegacyTransitions::IsInGame() const {
  const EventAction* current = main_->GetCurrentAction();
  return current && (current->system == EventActionSystem::Game || current->system == EventActionSystem::SagaMap);
}

std::optional<std::string> LegacyTransitions::GetTransitionId(const EventAction& next) const {
  for (const Entry& entry : entries_) {
    if (IsCurrent(entry) && entry.next.Matches(next, true)) return entry.transitionId;
  }
  return std::nullopt;
}

std::optional<std::string> Transitions::GetTransitionId(const EventAction& next) const {
  for (const TransitionMapConfig& transition : transitions_) {
    const std::string& id = transition.transitionConfigId;
    // An entry without an id is passed over, so a later entry or the application's map can still
    // decide.
    if (!id.empty() && EventAction(transition.next).Matches(next, true)) return id;
  }
  return legacy_.GetTransitionId(next);
}

}  // namespace velkor::ui
