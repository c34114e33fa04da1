#pragma once

#include "engine/draw/screen.h"
#include "engine/forward.h"
#include "engine/resources.h"

#include <filesystem>

namespace velkor {

/// The folder with "AppConfig.json": the checkout's, or that of an installed game.
std::filesystem::path ContentFolder();
/// From now on it is another one, which somebody is writing. Call it before the program starts.
void SetContentFolder(std::filesystem::path folder);

/// At least 1,024 MB, or an unknown amount. Other devices get the small art on every screen.
bool HasMemoryForLargeArt(const DeviceInfo& device);

/// Lets resources find the program's content, as the build has prepared it for such a screen.
void AddContent(Resources& resources, const Screen& screen = {});

}  // namespace velkor
