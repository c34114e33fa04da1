#pragma once

#include "base/async/subscription.h"
#include "engine/forward.h"
#include "engine/math.h"

#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

union SDL_Event;

namespace velkor {

/// Tells the program what its window and the system report: input, focus, pause and the wish to quit.
class SystemEvents {
 public:
  SystemEvents(Input& input, Device& device);

 private:
  /// Of a touch screen, or the mouse.
  using Finger = std::pair<int64_t, int64_t>;
  enum class Did { Press, Move, Lift };

  void Collect();
  void Handle(const SDL_Event& event);
  void HandleMouse(const SDL_Event& event);
  void HandleWheel(const SDL_Event& event);
  void HandleFinger(const SDL_Event& event);
  void HandleKey(const SDL_Event& event);
  void HandleWindow(const SDL_Event& event);
  void Report(Did did, Finger finger, Vector2 position);
  void AdvanceSwipe();
  void LoseInput();

  Input& input_;
  Device& device_;
  std::vector<std::optional<Finger>> fingers_;  // by their numbers; each takes the smallest that is free

  /// Of the mouse wheel, in pixels.
  struct Swipe {
    Vector2 position, remaining;
    bool hasBegun = false;
  } swipe_;
  Subscriptions subscriptions_;
};

}  // namespace velkor
