#pragma once

#include "base/async/started_task.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"

namespace velkor::games {

class IInitSettingId;

/// The init setting that a game starts with: its screens and its init sequence.
class GameInitializer {
 public:
  INJECT(GameInitializer(const ISource<GameConfig>& config, const IInitSettingId& id,
                         sequencer::IEventExecutor& events))
      : config_(config), id_(id), events_(events) {}

  /// Throws a `ConfigException` when the document lacks it.
  const sequencer::InitSettingConfig& GetInitSetting() const;
  /// Plays its init sequence, if it has one.
  TaskHandle Init();

 private:
  const ISource<GameConfig>& config_;
  const IInitSettingId& id_;
  sequencer::IEventExecutor& events_;
};

}  // namespace velkor::games
