#pragma once

#include <SDL_rect.h>
#include <SDL_video.h>

namespace velkor {

/// Whether the screen is wider than tall, as `Device::TurnScreen` has it.
bool IsLandscapeOnly();

/// The part of a window that shows the game, in pixels from the window's lower left corner. A landscape screen has bars
/// above and below in a window that is taller than wide; `Device::TurnScreen` says which way the screen is.
SDL_Rect GetWindowArea(SDL_Window* window);

}  // namespace velkor
