#include "engine/device/window_shape.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace velkor {
namespace {

SDL_Rect GetWindowRectangle(SDL_Window* window) {
  SDL_Rect rectangle{};
  SDL_GetWindowPosition(window, &rectangle.x, &rectangle.y);
  SDL_GetWindowSize(window, &rectangle.w, &rectangle.h);
  return rectangle;
}

/// SDL waits a while for the window manager, even when nothing changes.
void SetWindowRectangle(SDL_Window* window, const SDL_Rect& rectangle) {
  const SDL_Rect old = GetWindowRectangle(window);
  if (old.w != rectangle.w || old.h != rectangle.h) SDL_SetWindowSize(window, rectangle.w, rectangle.h);
  if (old.x != rectangle.x || old.y != rectangle.y) SDL_SetWindowPosition(window, rectangle.x, rectangle.y);
}

/// What a window's content can use of its screen; empty where the system doesn't tell.
SDL_Rect GetRoom(SDL_Window* window) {
  SDL_Rect room{};
  if (SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &room) != 0) return {};
  int top = 0, left = 0, bottom = 0, right = 0;
  SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);  // zeros without a window manager
  return {room.x + left, room.y + top, room.w - left - right, room.h - top - bottom};
}

}  // namespace

void FitWindow(SDL_Window* window, int width, int height) {
  const SDL_Rect old = GetWindowRectangle(window), room = GetRoom(window);
  SDL_Rect fitting{0, 0, width, height};
  if (room.w > 0 && room.h > 0) {
    const double scale = std::min({1.0, static_cast<double>(room.w) / width, static_cast<double>(room.h) / height});
    fitting.w = static_cast<int>(width * scale);
    fitting.h = static_cast<int>(height * scale);
  }
  fitting.x = old.x + (old.w - fitting.w) / 2;
  fitting.y = old.y + (old.h - fitting.h) / 2;
  if (room.w > 0 && room.h > 0) {
    fitting.x = std::clamp(fitting.x, room.x, room.x + room.w - fitting.w);
    fitting.y = std::clamp(fitting.y, room.y, room.y + room.h - fitting.h);
  }
  SetWindowRectangle(window, fitting);
}

void TurnWindow(SDL_Window* window, bool isPortrait) {
  static std::optional<SDL_Rect> landscape;  // what the upright window was before
  if (SDL_GetWindowFlags(window) & (SDL_WINDOW_MAXIMIZED | SDL_WINDOW_FULLSCREEN | SDL_WINDOW_FULLSCREEN_DESKTOP))
    return;
  const SDL_Rect now = GetWindowRectangle(window);
  const bool isUpright = now.h > now.w;
  if (!isPortrait) {
    const auto old = std::exchange(landscape, std::nullopt);
    if (old && isUpright) SetWindowRectangle(window, *old);  // or the player wants it upright
  } else if (!isUpright) {
    landscape = now;
    FitWindow(window, now.h, now.w);
  }
}

}  // namespace velkor
