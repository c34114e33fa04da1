#pragma once

#include "engine/draw/screen.h"

#include <string_view>

namespace velkor::scenes {

/// Shows that scene, then those that are chosen, until the window is closed. Throws where there is no display.
void ShowWindow(std::string_view firstScene, const Screen& size);

}  // namespace velkor::scenes
