/*
 * Shows the state of the campaign quest on display through two labels, a timer and a word, of
 * which one is hidden whenever the other is shown. SetText chooses by the quest's mode: a deadline
 * starts CoTick, while a finished or replayable quest gets a fixed word. CoTick refreshes the
 * display once a second and at zero hands back to SetText, which reads the quest afresh.
 * SetCountDown stores the labels that all this writes to, so it has to come before SetText.
 */
#include "meta/quests/views/quest_count_down.h"

#include "base/log/log.h"
#include "framework/server_time.h"
#include "meta/quests/quest_meta_model.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::meta {

void QuestCountDown::SetCountDown(GameObject& timerText, GameObject& wordText) {
  timerText_ = timerText;
  wordText_ = wordText;
}

void QuestCountDown::SetText() {
  log_.Info("TIMER SETTEXT");
  Cancel();
  const auto quest = quests_.GetQuestToDisplay(QuestType::Campaign);
  if (!quest) return;
  const auto countTo = [this](std::optional<DateTime> target, std::string_view note) {
    log_.Info("{}", note);
    // Without a time no loop starts, and the labels keep what they last showed.
    if (target) tasks_.Start(CoTick(*target));
  };
  const auto show = [this](std::string_view key, std::string_view note) {
    log_.Info("{}", note);
    ShowWord(key);
  };
  const QuestState& state = quest->State();
  switch (quest->Mode()) {
    case QuestMode::Active:
      return countTo(state.activeEndTime, "TIMER END AT");
    case QuestMode::Available:
      if (!quest->IsAvailableYet()) return countTo(state.availableTime, "TIMER AVAILABLE AT");
      if (quest->Definition().autoOptIn) return countTo(state.activeEndTime, "TIMER FOR AUTO OPT IN");
      return countTo(state.availableEndTime, "TIMER PARTICIPATION");
    case QuestMode::Expired:
      return show("META/QUEST_TIMER_EXPIRED", "EXPIRED TEXT!");
    case QuestMode::Completed:
      return show("META/QUEST_TIMER_COMPLETE", "COMPLETED TEXT!");
    case QuestMode::Replayable:
      return show("META/QUEST_TIMER_REPLAY", "REPLAYABLE TEXT!");
    case QuestMode::Uninitialized:
      return log_.Error("TIMER RIP");
  }
}

Task<> QuestCountDown::CoTick(DateTime target) {
  for (TimeSpan left = TimeSpan::max(); left > TimeSpan::zero();) {
    // The largest time span only gets the loop started. A target already in the past is clamped to
    // zero, so it shows zero once.
    left = std::max(target - time_.GetServerTime(), TimeSpan::zero());
    ShowTimeLeft(left);
    co_await Seconds(1);
  }
  SetText();
}

void QuestCountDown::ShowTimeLeft(TimeSpan left) const {
  // Days are rounded down and then raised by one: 2 days and 5 hours read as 3, while 1 day and 23
  // hours go to the timer.
  const auto days = static_cast<int>(std::chrono::floor<std::chrono::days>(left).count());
  if (days >= 2) return ShowWord("META/QUEST_TIMER_DAYS", days + 1);
  ui::ShowPart(wordText_, false);
  ui::ShowPart(timerText_, true);
  ui::SetLabelText(timerText_.Get(), ToCountdownText(left));
}

void QuestCountDown::ShowWord(std::string_view key, int days) const {
  ui::ShowPart(timerText_, false);
  ui::ShowPart(wordText_, true);
  days > 0 ? ui::SetLabelKey(wordText_.Get(), key, {days}) : ui::SetLabelKey(wordText_.Get(), key);
}

}  // namespace velkor::meta
