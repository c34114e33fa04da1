#pragma once

#include "engine/components.h"
#include "engine/draw/picture.h"
#include "engine/draw/screen.h"
#include "engine/draw/texture_loader.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "engine/sound/audio.h"
#include "engine/templates.h"

#include <memory>

namespace velkor {
class Graphics;
}

namespace velkor::startup {

/// The engine with everything that the rooms add to it. The program, a scene and a tool run on one each.
class Engine {
 public:
  /// Without a window nothing is drawn, on a screen of the given size.
  Engine(Workers& workers, Graphics* window, Screen screen = {});
  ~Engine();
  Engine(const Engine&) = delete;
  Engine& operator=(const Engine&) = delete;

  /// What can be seen now, also where there is no window.
  Picture TakePicture();

 private:
  std::unique_ptr<Graphics> nothing_;  // to draw on where there is no window

 public:
  Graphics& graphics;
  TextureLoader textures;
  Components components;
  Resources resources;
  FrameLoop frames;
  Audio audio{frames};
  Templates templates{frames, components, resources};
  Scene scene{frames};

 private:
  std::unique_ptr<Graphics> hidden_;  // opened for the first picture, since that takes a while
  Subscriptions steps_;
};

}  // namespace velkor::startup
