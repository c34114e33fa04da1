#pragma once

#include "meta/quests/quest_state.h"

#include <algorithm>
#include <vector>

namespace velkor::meta {

template <class Counter>
int SumOf(const std::vector<Counter>& counters, int Counter::* member) {
  int sum = 0;
  for (const Counter& counter : counters) sum += counter.*member;
  return sum;
}

/// How much of a task is done, from 0 to 1; 0 without a goal.
template <class Counter>
float ShareDone(const std::vector<Counter>& counters) {
  const int goal = SumOf(counters, &Counter::goal), total = std::min(SumOf(counters, &Counter::total), goal);
  return goal > 0 ? static_cast<float>(total) / static_cast<float>(goal) : 0;
}

/// The mean over a challenge's tasks; 0 without any.
inline float MeanShareDone(const QuestProgress& progress) {
  float sum = 0;
  for (const QuestTask& task : progress.tasks) sum += ShareDone(task.counters);
  return progress.tasks.empty() ? 0 : sum / static_cast<float>(progress.tasks.size());
}

}  // namespace velkor::meta
