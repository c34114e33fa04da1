#pragma once

#include "base/reflect/inject.h"
#include "framework/i_loadable.h"
#include "sequencer/routing/event_action.h"
#include "ui/forward.h"

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::ui {

inline constexpr std::string_view kDefaultGameTransitionIn = "DefaultGameTransitionIn";
inline constexpr std::string_view kDefaultGameTransitionOut = "DefaultGameTransitionOut";

/// An entry of a game document's "Transitions".
struct TransitionMapConfig {
  sequencer::EventActionConfig next;
  std::string transitionConfigId;
};
void Describe(Fields& f, TransitionMapConfig& c);

struct LegacyTransitionMapConfig : TransitionMapConfig {
  sequencer::EventActionConfig current;
};
void Describe(Fields& f, LegacyTransitionMapConfig& c);

struct LegacyTransitionsMapConfig {
  std::vector<LegacyTransitionMapConfig> transitions;
};
void Describe(Fields& f, LegacyTransitionsMapConfig& c);

/// The documents to preload for such a list.
std::vector<std::string> GetAllTransitionConfigIds(std::span<const TransitionMapConfig> transitions);

/// Which configured transition covers a change of screen. A responder asks before it dispatches the transition signal:
///
///   events.transitionSignal.Dispatch(action, transitions.GetTransitionData(action));
class ITransitions {
 public:
  virtual ~ITransitions() = default;
  /// Of the first entry that matches.
  virtual std::optional<std::string> GetTransitionId(const sequencer::EventAction& next) const = 0;
  /// That one; or else the default for entering or leaving a game; or else none.
  sequencer::TransitionData GetTransitionData(const sequencer::EventAction& next) const;

 private:
  virtual bool IsInGame() const = 0;
};

/// Asks for that change of screen, with the loading screen that these services choose.
void StartTransition(Uses<EventManager, ITransitions> services, const sequencer::EventAction& action);

/// The application-wide map, from the document "LegacyTransitionsMap".
class LegacyTransitions final : public ITransitions, public ILoadable {
 public:
  INJECT(LegacyTransitions(Lazy<IMainController> main, config::ConfigsMap& configs,
                           config::IYendraConfigLoader& loader))
      : main_(main), configs_(configs), loader_(loader) {}

  Task<> CoLoad() override;
  std::optional<std::string> GetTransitionId(const sequencer::EventAction& next) const override;

 private:
  struct Entry {
    sequencer::EventAction current, next;
    std::string transitionId;
  };
  bool IsInGame() const override;
  bool IsCurrent(const Entry& entry) const;

  Lazy<IMainController> main_;
  config::ConfigsMap& configs_;
  config::IYendraConfigLoader& loader_;
  std::vector<Entry> entries_;
};

/// For game contexts: the game's own list comes before the application's.
class Transitions final : public ITransitions {
 public:
  INJECT(Transitions(const LegacyTransitions& legacy)) : legacy_(legacy) {}

  /// When the game's document has been loaded.
  void SetTransitions(std::vector<TransitionMapConfig> transitions) { transitions_ = std::move(transitions); }
  std::optional<std::string> GetTransitionId(const sequencer::EventAction& next) const override;

 private:
  bool IsInGame() const override { return true; }

  const LegacyTransitions& legacy_;
  std::vector<TransitionMapConfig> transitions_;
};

}  // namespace velkor::ui
