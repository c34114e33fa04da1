/*
 * Checks both ways a wait for a requested value can end, with the value or with nothing once the
 * request is cancelled, and how long a value lasts.
 */
#include "framework/expirable_cache.h"

#include "engine/scene/frame_loop.h"

namespace velkor {
namespace {

using Cache = ExpirableCache<std::string, int>;

// The key is taken by value because the coroutine outlives the loop that starts it.
Task<> CoWait(const Cache& cache, std::string key, std::vector<std::optional<int>>& answers) {
  answers.push_back(co_await cache.CoWaitForCache(key));
}

TEST(ExpirableCacheTest, WaitersGetTheValueOrGiveUpWithTheRequestAndValuesLastAnHour) {
  const DateTime noon(2024, 3, 5, 12, 0, 0, DateTimeKind::Utc);
  ManualClock clock(noon);
  ServerTime time(clock);
  time.SetServerTime(noon);
  FrameLoop frames;
  CoroutineRunner runner(frames.Tasks(), {});
  Cache cache(time);

  std::vector<std::optional<int>> answers;
  for (const char* key : {"friends", "scores"}) {
    cache.RequestCache(key);
    runner.Start(CoWait(cache, key, answers));
  }
  frames.Run(0.1);
  EXPECT_TRUE(answers.empty());
  cache.Cache("friends", 3);
  cache.CancelRequest("scores");
  frames.Run(0.1);
  EXPECT_THAT(answers, testing::ElementsAre(3, std::nullopt));

  // One second short of the hour the value still counts; at exactly 3600 seconds it has expired
  // and reading it throws.
  time.SetServerTime(noon + std::chrono::seconds(3599));
  EXPECT_TRUE(cache.Exists("friends"));
  time.SetServerTime(noon + std::chrono::hours(1));
  EXPECT_THROW(cache.GetCached("friends"), std::logic_error);
}

}  // namespace
}  // namespace velkor
