/*
 * Asks SDL for the current mode of display 0.
 */
#include "engine/device/display.h"

#include <SDL_video.h>

namespace velkor {

int GetRefreshRate() {
  SDL_DisplayMode mode{};
  return SDL_GetCurrentDisplayMode(0, &mode) == 0 ? mode.refresh_rate : 0;
}

}  // namespace velkor
