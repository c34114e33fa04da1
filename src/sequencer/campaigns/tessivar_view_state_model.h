#pragma once

#include "base/reflect/inject.h"
#include "sequencer/forward.h"
#include "sequencer/routing/event_action.h"

#include <string>
#include <string_view>

namespace velkor::sequencer {

/// The actions that opened the current screen and the one before it. Both have the system `None` at first.
class TessivarViewStateModel {
 public:
  INJECT(TessivarViewStateModel(const GameManifestModel& games, const PresetEventActionLoader& presets,
                                Named<Logger, "TESSIVAR"> log))
      : games_(games), presets_(presets), log_(log) {}

  static bool SystemIsView(EventActionSystem system);
  /// Whether the campaigns that an element's own sequences trigger act unasked. Those of a game or a screen follow what
  /// happens there, not the player's taps.
  static bool TriggersUnasked(const EventAction& element);

  /// No other screen has been opened since the program's start or its last restart.
  bool IsFirstView() const { return currentAction.system == EventActionSystem::None; }

  /// "None", "Home", a game's id, or empty.
  std::string CurrentViewName() const { return NameOf(currentAction, "current"); }
  std::string PreviousViewName() const { return NameOf(previousAction, "previous"); }
  void Reset();

  EventAction currentAction, previousAction;
  std::string currentGameId;  // the action id of the game opened last

 private:
  std::string NameOf(const EventAction& action, std::string_view which) const;

  const GameManifestModel& games_;
  const PresetEventActionLoader& presets_;
  Logger& log_;
};

}  // namespace velkor::sequencer
