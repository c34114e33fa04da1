#pragma once

#include "base/reflect/inject.h"
#include "games/forward.h"
#include "sequencer/routing/i_action_responder.h"

namespace velkor::games {

/// The responder of `Game` actions: opens the game as a whole screen. An action without a `systemType` names a game of
/// the manifest by its id.
class SubViewGameEngineSystem final : public sequencer::ISubViewResponder {
 public:
  INJECT(SubViewGameEngineSystem(Context& context, const sequencer::GameManifestModel& games,
                                 const sequencer::PresetEventActionLoader& actions, const ui::ITransitions& transitions,
                                 EventManager& events, Named<Logger, "ACTIONROUTER"> log))
      : context_(context), games_(games), actions_(actions), transitions_(transitions), events_(events), log_(log) {}

  TaskHandle StartAction(const sequencer::EventAction& action) override;
  Task<GameObject*> CoInitSubView(sequencer::EventAction action) override;

 private:
  Context& context_;
  const sequencer::GameManifestModel& games_;
  const sequencer::PresetEventActionLoader& actions_;
  const ui::ITransitions& transitions_;
  EventManager& events_;
  Logger& log_;
};

}  // namespace velkor::games
