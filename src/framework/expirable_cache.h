#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "framework/server_time.h"

#include <fmt/format.h>

#include <chrono>
#include <map>
#include <optional>
#include <set>
#include <stdexcept>
#include <utility>

namespace velkor {

/// Keeps server replies for an hour, and lets several callers share one request:
///
///   std::optional<Profile> profile = co_await cache.CoGet(id, api.CoGetProfile(id));
template <class Key, class Value>
class ExpirableCache {
 public:
  INJECT(ExpirableCache(const ServerTime& time)) : time_(time) {}

  /// Runs the request unless the value is cached or being fetched. When another caller's request fails or is cancelled,
  /// this one's takes over. When it fails, too, the last value that there was has to do.
  Task<std::optional<Value>> CoGet(Key key, Task<std::optional<Value>> request) {
    if (HasRequested(key)) co_await Until([&] { return !HasRequested(key); });
    if (Exists(key)) co_return GetCached(key);
    RequestCache(key);
    const Subscription release([this, key] { CancelRequest(key); });
    if (std::optional<Value> value = co_await std::move(request)) {
      Cache(key, *value);
      co_return value;
    }
    const auto last = cache_.find(key);
    co_return last != cache_.end() ? std::optional(last->second.value) : std::nullopt;
  }

  /// Also ends the request for the key.
  void Cache(const Key& key, Value value) {
    requested_.erase(key);
    cache_.insert_or_assign(key, CachedValue{std::move(value), time_.GetServerTime() + std::chrono::hours(1)});
  }
  bool Exists(const Key& key) const {
    const auto found = cache_.find(key);
    return found != cache_.end() && found->second.expiry > time_.GetServerTime();
  }
  /// Throws unless it exists.
  const Value& GetCached(const Key& key) const {
    if (!Exists(key)) throw std::logic_error(fmt::format("Could not get cached value with key '{}'.", key));
    return cache_.at(key).value;
  }
  /// Requests stay.
  void Clear() { cache_.clear(); }
  /// All values, as if their hour had passed.
  void Expire() {
    for (auto& [key, cached] : cache_) cached.expiry = {};
  }

  void RequestCache(const Key& key) { requested_.insert(key); }
  bool HasRequested(const Key& key) const { return requested_.contains(key); }
  void CancelRequest(const Key& key) { requested_.erase(key); }
  /// Empty when the request is cancelled, or there is none.
  Task<std::optional<Value>> CoWaitForCache(Key key) const {
    co_await Until([&] { return Exists(key) || !HasRequested(key); });
    co_return Exists(key) ? std::optional(GetCached(key)) : std::nullopt;
  }

 private:
  struct CachedValue {
    Value value;
    DateTime expiry;
  };

  const ServerTime& time_;
  std::map<Key, CachedValue> cache_;
  std::set<Key> requested_;
};

}  // namespace velkor
