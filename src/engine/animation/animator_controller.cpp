/*
 * Turns the JSON of an animation into an `AnimatorController`. The row structs mirror the JSON and
 * are read in one go; then `ReadAnimation` builds parameters, states and transitions from them,
 * replacing names with indices so that nothing is looked up by name while transitions are checked.
 * Bools, numbers and triggers all become floats, which lets `Condition::Holds` compare them alike.
 * Mistakes in the data end in a `JsonError`, to which `Within` adds the section it came from.
 */
#include "engine/animation/animator_controller.h"

#include "engine/animation/clip_reader.h"
#include "engine/templates/fields.h"

#include <algorithm>
#include <charconv>
#include <utility>

namespace velkor {
namespace {

using Controller = AnimatorController;

struct TransitionRow {
  std::string to;
  std::optional<float> after;
  float blend = 0;
  Json when;
};
void Describe(Fields& f, TransitionRow& t) { f("To", t.to)("After", t.after)("Blend", t.blend)("When", t.when); }

struct StateRow {
  ClipRow clip;
  float speed = 1;
  std::string speedBy;
  std::vector<TransitionRow> transitions;
};
void Describe(Fields& f, StateRow& s) {
  // The clip's fields are listed straight into the same `Fields`, so in the JSON they stand beside
  // "Speed" rather than in an object of their own.
  Describe(f, s.clip);
  f("Speed", s.speed)("SpeedBy", s.speedBy)("Transitions", s.transitions);
}

struct ControllerRow {
  OrderedMap<std::string, Json> parameters;
  OrderedMap<std::string, StateRow> states;
  std::vector<TransitionRow> fromAny;
};
void Describe(Fields& f, ControllerRow& c) { f("Parameters", c.parameters)("States", c.states)("FromAny", c.fromAny); }

Controller::Parameter MakeParameter(const std::string& name, const Json& json) {
  if (json.IsBool()) return {name, Controller::ParameterKind::Bool, json.AsBool() ? 1.0f : 0.0f};
  if (json.IsNumber()) return {name, Controller::ParameterKind::Number, static_cast<float>(json.AsDouble())};
  // Begins at 0, not set. `Animator` writes 1 to set it and 0 once a transition has used it.
  if (json.AsText("") == "Trigger") return {name, Controller::ParameterKind::Trigger, 0};
  throw JsonError("expected true, false, a number or \"Trigger\"", "Parameters." + name);
}

/// true, 3 or "> 3"
Controller::Condition MakeCondition(size_t parameter, const Json& json) {
  using enum Controller::Comparison;
  // `true` becomes "equals 1", which also serves for a trigger that is set.
  if (json.IsBool()) return {parameter, Equal, json.AsBool() ? 1.0f : 0.0f};
  if (json.IsNumber()) return {parameter, Equal, static_cast<float>(json.AsDouble())};
  const std::string_view text = json.AsText();
  // The signs of two characters have to come first: "<= 3" also starts with "<", which would leave
  // "= 3" as the number.
  for (auto [sign, comparison] :
       {std::pair{"!=", Unequal}, {"<=", LessOrEqual}, {">=", GreaterOrEqual}, {"<", Less}, {">", Greater}}) {
    if (!text.starts_with(sign)) continue;
    std::string_view number = text.substr(std::string_view(sign).size());
    // Skips the blanks, so "> 3" leaves "3". If nothing else follows, `find_first_not_of` gives
    // `npos`, and the minimum keeps the removal within the text.
    number.remove_prefix(std::min(number.find_first_not_of(' '), number.size()));
    return {parameter, comparison, static_cast<float>(Json(number).AsDouble())};
  }
  throw JsonError("expected a condition such as \"> 3\", found " + json.Describe());
}

std::vector<Controller::Transition> MakeTransitions(const Controller& controller,
                                                    const std::vector<TransitionRow>& rows) {
  std::vector<Controller::Transition> transitions;
  for (const TransitionRow& row : rows) {
    const std::optional<size_t> to = controller.FindState(row.to);
    if (!to) throw JsonError("there is no state \"" + row.to + "\"");
    Controller::Transition transition{*to, row.after, row.blend, {}};
    for (const auto& [name, value] : row.when.Members()) {
      const std::optional<size_t> parameter = controller.FindParameter(name);
      if (!parameter) throw JsonError("there is no parameter \"" + std::string(name) + "\"");
      transition.conditions.push_back(MakeCondition(*parameter, value));
    }
    // With neither a time nor a condition, the transition would be open at once and the state
    // would never play. It waits for one full run of the clip instead.
    if (!transition.after && transition.conditions.empty()) transition.after = 1;
    transitions.push_back(std::move(transition));
  }
  return transitions;
}

/// Runs `read`, and adds the place to its error.
template <class Function>
auto Within(const std::string& place, Function read) {
  try {
    return read();
  } catch (const JsonError& error) {
    throw error.Within(place);
  }
}

}  // namespace

bool AnimatorController::Condition::Holds(float present) const {
  switch (comparison) {
    case Comparison::Equal:
      // Compares floats exactly. That suits bools, triggers and small whole numbers, but a
      // calculated value may just miss.
      return present == value;
    case Comparison::Unequal:
      return present != value;
    case Comparison::Less:
      return present < value;
    case Comparison::LessOrEqual:
      return present <= value;
    case Comparison::Greater:
      return present > value;
    case Comparison::GreaterOrEqual:
      return present >= value;
  }
  return false;
}

std::optional<size_t> AnimatorController::FindState(std::string_view name) const {
  // The index is the position in the JSON's order, and `Animator` uses it for its bound clips as
  // well. Changing the order of `states` later would break the transitions.
  const auto found = std::ranges::find(states, name, &State::name);
  return found == states.end() ? std::nullopt : std::optional(static_cast<size_t>(found - states.begin()));
}

std::optional<size_t> AnimatorController::FindParameter(std::string_view name) const {
  const auto found = std::ranges::find(parameters, name, &Parameter::name);
  return found == parameters.end() ? std::nullopt : std::optional(static_cast<size_t>(found - parameters.begin()));
}

Shared<AnimatorController> ReadAnimation(const Json& json, const Components& components, Resources& resources) {
  const auto rows = Read<ControllerRow>(json);
  // `Animator` enters state 0 without checking that there is one, so an empty list has to be
  // refused here.
  if (rows.states.Size() == 0) throw JsonError("there are no States");
  Shared<Controller> controller(new Controller);
  // Parameters come before the states, because "SpeedBy" and the conditions look them up in the
  // controller.
  for (const auto& [name, value] : rows.parameters) controller->parameters.push_back(MakeParameter(name, value));

  for (const auto& [name, row] : rows.states) {
    // The reference is good only for this round, as the next `emplace_back` may move the states.
    Controller::State& state = controller->states.emplace_back();
    state.name = name;
    state.speed = row.speed;
    Within("States." + name, [&] {
      state.clip = MakeClip(name, row.clip, components, resources);
      if (row.speedBy.empty()) return;
      state.speedBy = controller->FindParameter(row.speedBy);
      if (!state.speedBy) throw JsonError("there is no parameter \"" + row.speedBy + "\"", "SpeedBy");
    });
  }
  // A second pass, so that a transition can lead to a state that is listed later. The lookup of
  // `name` can't fail, as the first pass added each of them.
  for (const auto& [name, row] : rows.states) {
    Within("States." + name + ".Transitions", [&] {
      controller->states[*controller->FindState(name)].transitions = MakeTransitions(*controller, row.transitions);
    });
  }
  controller->fromAny = Within("FromAny", [&] { return MakeTransitions(*controller, rows.fromAny); });
  return controller;
}

}  // namespace velkor
