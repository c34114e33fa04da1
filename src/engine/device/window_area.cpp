/*
 * Works out the part of a window to draw in, following the orientation hint.
 */
#include "engine/device/window_area.h"

#include <SDL_hints.h>

#include <string_view>

namespace velkor {

bool IsLandscapeOnly() {
  const char* orientations = SDL_GetHint(SDL_HINT_ORIENTATIONS);
  return orientations && std::string_view(orientations).starts_with("Landscape");
}

SDL_Rect GetWindowArea(SDL_Window* window) {
  SDL_Rect area{};
  SDL_GL_GetDrawableSize(window, &area.w, &area.h);
  if (area.h <= area.w || !IsLandscapeOnly()) return area;
  // A window of 1000 by 1600 gives a square of 1000 with 300 pixels left free below and above.
  return {0, (area.h - area.w) / 2, area.w, area.w};
}

}  // namespace velkor
