#pragma once

#include "engine/input/key.h"
#include "sequencer/routing/event_action.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::devtools {

struct CheatHotKeys {
  Key keyA = Key::None, keyB = Key::None;
};

/// The document "CheatTrigger": the buttons of the cheat panel's "Dialog" tab.
struct CheatTriggerConfig {
  struct Cheat {
    std::string name;
    std::optional<CheatHotKeys> keys;  // checked, but they start nothing
    std::optional<sequencer::EventActionConfig> action;
  };

  std::vector<Cheat> cheats;
};
void Describe(Fields& f, CheatTriggerConfig& c);

}  // namespace velkor::devtools
