/*
 * Keeps the callbacks in one map ordered by name, then id, so that those of one name lie together.
 * Register takes rising ids from a counter shared by all names, and Execute walks one name from
 * the highest id down.
 */
#include "base/async/event_controller.h"

#include "base/log/static_logger.h"

#include <map>
#include <memory>

namespace velkor {

namespace {

using Callback = std::function<bool(std::span<const std::any>)>;

/// By name and id.
std::map<std::pair<std::string, int>, std::shared_ptr<Callback>>& Events() {
  static std::map<std::pair<std::string, int>, std::shared_ptr<Callback>> events;
  return events;
}

int lastId = 0;

}  // namespace

Subscription EventController::Register(std::string name, EventDelegate callback) {
  const std::pair key(std::move(name), ++lastId);
  Events().emplace(key, std::make_shared<Callback>(std::move(callback)));
  // Ids aren't handed out again after a removal, so ending a subscription late erases nothing
  // else.
  return Subscription([key] { Events().erase(key); });
}

void EventController::Execute(const std::string& name, std::span<const std::any> values) {
  auto& events = Events();
  if (GetRegisteredIDs(name).empty()) {
    return QvLog::LogError("Can't execute event with name: {} as it's not currently registered.", name);
  }
  // Callbacks may register and remove others: look for the next older one each time.
  for (int id = lastId + 1;;) {
    // The entry before the lower bound is the next older one: with ids 3 and 7 and `lastId` 9,
    // `id` goes 10, 7, 3. Callbacks registered meanwhile get higher ids and wait for the next
    // event.
    auto next = events.lower_bound({name, id});
    if (next == events.begin() || (--next)->first.first != name) return;
    id = next->first.second;
    // This copy keeps the callback alive if it removes its own entry while running.
    const std::shared_ptr<Callback> callback = next->second;
    // Erases by key, since the callback may have invalidated `next`.
    if (!(*callback)(values)) events.erase({name, id});
  }
}

void EventController::RemoveEvent(const std::string& name) {
  std::erase_if(Events(), [&](const auto& event) { return event.first.first == name; });
}

void EventController::RemoveAllEvents() { Events().clear(); }

std::vector<int> EventController::GetRegisteredIDs(const std::string& name) {
  std::vector<int> ids;
  for (const auto& [key, callback] : Events()) {
    if (key.first == name) ids.push_back(key.second);
  }
  return ids;
}

}  // namespace velkor
