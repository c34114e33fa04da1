#pragma once

#include "engine/draw/material.h"
#include "engine/forward.h"

#include <string_view>

namespace velkor {

/// Templates then know the components that draw: "Camera", "ClipRectangle", "Line", "Mesh" and "Sprite".
void AddDrawingComponents(Components& components);

/// Lets resources load textures (.png, .jpg, .webp), atlases (.atlas), sprites and materials (.material). The sprite
/// "Fair/Moon" is "Moon" of the atlas "Fair", or else the whole texture of that name.
void AddDrawingResources(Resources& resources, TextureLoader& textures);
/// { "Shader": "Sweep", "Blend": "Additive", "Queue": 3001, "_Brightness": 0.5, "_SchwingTex": "Fair/Shine" }
Shared<Material> ReadMaterial(const Json& json, Resources& resources);

/// Which of the folders that the content build fills, "large" or "small", has the art for a screen.
std::string_view ArtFolderFor(const Screen& screen);

}  // namespace velkor
