#pragma once

#include "base/async/task_loop.h"
#include "base/time/date_time.h"
#include "engine/scene/game_object.h"
#include "meta/forward.h"

#include <string_view>

namespace velkor::meta {

/// Shows, for the campaign quest on display, either a timer or a word: the days left, or how the quest has ended.
class QuestCountDown {
 public:
  QuestCountDown(CoroutineRunner& runner, const QuestMetaModel& quests, const ServerTime& time, Logger& log)
      : quests_(quests), time_(time), log_(log), tasks_(runner) {}

  void SetCountDown(GameObject& timerText, GameObject& wordText);
  /// Decides anew by the quest's mode. It does so by itself when the time is up.
  void SetText();
  void Cancel() { tasks_.StopAll(); }

 private:
  Task<> CoTick(DateTime target);
  void ShowTimeLeft(TimeSpan left) const;
  void ShowWord(std::string_view key, int days = 0) const;

  const QuestMetaModel& quests_;
  const ServerTime& time_;
  Logger& log_;
  Ref<GameObject> timerText_, wordText_;
  TaskScope tasks_;
};

}  // namespace velkor::meta
