#pragma once

#include "engine/audio/audio.h"
#include "engine/draw/image.h"
#include "engine/draw/screen.h"
#include "engine/draw/texture_loader.h"
#include "engine/resources.h"
#include "engine/scene/components.h"
#include "engine/scene/scene.h"
#include "engine/templates/templates.h"
#include "framework/feature_registry.h"
#include "startup/forward.h"

#include <memory>

namespace velkor::startup {

/// The engine with all that the features add to it, and the program's content. The program runs on one, and so does
/// each scene.
class Engine {
 public:
  /// Shows each frame in the window. Without one nothing is drawn, on a screen of the given size.
  Engine(Workers& workers, Graphics* window, Screen screen = {});
  ~Engine();
  Engine(const Engine&) = delete;
  Engine& operator=(const Engine&) = delete;

  /// While the window is minimised nothing is drawn or heard, the game's time stands still, and frames come ten times a
  /// second.
  void SetVisible(bool isVisible);
  /// What can be seen now, also where there is no window.
  Image TakeScreenshot();

 private:
  // Where there is no window: nothing to draw on, and a hidden one, opened for the first screenshot since that takes a
  // while.
  std::unique_ptr<Graphics> nothing_, hidden_;

 public:
  Graphics& graphics;
  TextureLoader textures;
  FeatureRegistry features;
  Components& components = features.GetComponents();
  Resources resources;
  FrameLoop frames;
  Audio audio{frames};
  Templates templates{frames, components, resources};
  Scene scene{frames};

 private:
  bool isVisible_ = true;
  float timeScale_ = 1;  // while it is visible
  Subscriptions steps_;
};

/// What resources can be loaded as. All of these are needed as long as the resources are.
void AddAllResources(Resources& resources, const Components& components, TextureLoader& textures, Audio& audio);

}  // namespace velkor::startup
