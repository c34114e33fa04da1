#pragma once

namespace velkor {

class Components;
class Resources;
class Workers;

/// Templates then know the components that draw: "Camera", "ClipRectangle", "Line", "Mesh" and "Sprite".
void AddDrawingComponents(Components& components);

/// Lets resources load textures (.png, .jpg), atlases (.atlas), sprites and materials (.material). The sprite
/// "Fair/Moon" is "Moon" of the atlas "Fair", or else the whole texture of that name.
void AddDrawingResources(Resources& resources, Workers& workers);

}  // namespace velkor
