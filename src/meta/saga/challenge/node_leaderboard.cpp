/*
 * Loads a node's friends leaderboard and hands it to the dialog as a run of events, each awaited
 * before the next, with at most one run alive so that the rows of two nodes can't mix.
 */
#include "meta/saga/challenge/node_leaderboard.h"

#include "meta/saga/challenge/saga_result_decorators.h"
#include "meta/saga/friends/saga_leaderboards.h"
#include "sequencer/playback/raise_event.h"

namespace velkor::meta {

using sequencer::EventParams;
using sequencer::RaiseEvent;

NodeLeaderboard::NodeLeaderboard(CoroutineRunner& runner, Dependencies services) : services_(services), tasks_(runner) {
  services_.Get<SagaLeaderboards>().Refresh();  // each dialog has a leaderboard of its own
}

void NodeLeaderboard::Update(const SagaNode& location) {
  // Comes before the check, so a node without a leaderboard also ends the loading of the one
  // before.
  tasks_.StopAll();
  if (IsLeaderboardEnabled(services_, location)) tasks_.Start(CoShow(location));
}

Task<> NodeLeaderboard::CoShow(SagaNode location) {
  co_await RaiseEvent(services_, "OnLeaderboardLoading");
  const auto rows = co_await services_.Get<SagaLeaderboards>().CoGetNodeLeaderboard(std::move(location));
  const int count = static_cast<int>(rows.size());
  co_await RaiseEvent(services_, "OnLeaderboardLoaded", [count](EventParams& params) { params.count = count; });
  int rank = 0;
  for (const NodeLeaderboardItem& row : rows) {
    co_await RaiseEvent(services_, "OnLeaderboardItem", [&](EventParams& params) {
      params.count = count;
      // Ranks follow the order of the reply, from 1: two rows with equal scores still get 1 and 2.
      params.rank = ++rank;
      params.socialUserId = row.user.userId;
      params.name = row.user.name;
      params.url = row.user.avatarUrl;
      params.highScore = row.highScore;
      params.isSelf = row.isSelf;
    });
  }
}

}  // namespace velkor::meta
