#pragma once

#include <SDL_video.h>

namespace velkor {

/// Resizes a desktop's window, in points, around its middle. Where the screen has no room for it, beside panels and the
/// window's own frame, it gets smaller and keeps its proportions.
void FitWindow(SDL_Window* window, int width, int height);

/// Makes a window upright, and later gives it back its old size and place. One that fills the screen stays as it is,
/// and so does one that the player has made upright.
void TurnWindow(SDL_Window* window, bool isPortrait);

}  // namespace velkor
