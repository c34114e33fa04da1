/*
 * Picks the init setting from the game's document by the id bound in its context, and plays the
 * sequence that the setting names.
 */
#include "games/core/context/game_initializer.h"

#include "games/core/game_config.h"
#include "games/core/game_engine.h"
#include "sequencer/playback/event_executor.h"
#include "ui/elements/views/configurable_view_builder.h"

namespace velkor::games {

const sequencer::InitSettingConfig& GameInitializer::GetInitSetting() const {
  return ui::GetInitSetting(config_.Get(), id_.Get());
}

TaskHandle GameInitializer::Init() {
  const std::string& sequence = GetInitSetting().initSequence;
  // An empty sequence name plays nothing and gives an empty handle.
  return sequence.empty() ? TaskHandle() : events_.DoEvent(sequence, sequencer::EventSequenceSource::Init);
}

}  // namespace velkor::games
