/*
 * Assembles the engine and ties it to the frame loop. The constructor registers features, then
 * resource types, then content; with a window it also adds steps that hand over textures, set the
 * pace and present. Without one, frames do no drawing, and TakeScreenshot opens a hidden window on
 * demand.
 */
#include "startup/engine.h"

#include "engine/animation/resources.h"
#include "engine/content.h"
#include "engine/draw/drawing.h"
#include "engine/draw/graphics.h"
#include "engine/draw/resources.h"
#include "engine/input/input.h"
#include "engine/text/resources.h"
#include "startup/features.h"

#include <thread>

namespace velkor::startup {

void AddAllResources(Resources& resources, const Components& components, TextureLoader& textures, Audio& audio) {
  AddAnimationResources(resources, components);
  AddDrawingResources(resources, textures);
  AddTextResources(resources);
  AddSoundResources(resources, audio);
}

// The null graphics are made only without a window. They are declared before the graphics
// reference, so they exist when it is bound to them.
Engine::Engine(Workers& workers, Graphics* window, Screen screen)
    : nothing_(window ? nullptr : MakeNullGraphics(screen)),
      graphics(window ? *window : *nothing_),
      textures(workers, window != nullptr) {
  AddAllFeatures(features);
  AddAllResources(resources, components, textures, audio);
  AddContent(resources, graphics.GetScreen());
  scene.System<Drawing>().SetGraphics(&graphics);
  // The steps below serve a real window only.
  if (!window) return;
  steps_ += frames.At(FrameStep::Input).AddListener([this] { textures.HandOver(graphics); });
  steps_ += frames.At(FrameStep::LateUpdate).AddListener([this, lastTouch = 0.0]() mutable {
    constexpr double kSecondsOfStart = 1, kSecondsUntilRest = 5;
    const double now = frames.Clock().RealTime();
    if (!scene.System<Input>().Touches().empty()) lastTouch = now;
    // With no touch at all the pace is Start until second 1, Full until 5, then Rest. A touch last
    // seen at second 20 keeps it at Full until 25.
    graphics.SetPace(now < kSecondsOfStart                 ? Pace::Start
                     : now - lastTouch < kSecondsUntilRest ? Pace::Full
                                                           : Pace::Rest);
  });
  steps_ += frames.At(FrameStep::Draw).AddListener([this] {
    if (isVisible_) {
      graphics.Present();
    } else {
      // Nothing is presented while hidden, so this sleep is what holds the loop back.
      std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
  });
}

void Engine::SetVisible(bool isVisible) {
  scene.System<Drawing>().SetGraphics(isVisible ? &graphics : nullptr);
  // The drawing target above is set even if the visibility stays the same: TakeScreenshot relies
  // on that to put it back. The rest must not run twice, or a second hide would save the time
  // scale 0. A scale of 2 is saved on hiding, and showing restores it.
  if (std::exchange(isVisible_, isVisible) == isVisible) return;
  audio.SetPaused(!isVisible);
  if (!isVisible) timeScale_ = frames.Clock().TimeScale();
  frames.Clock().SetTimeScale(isVisible ? timeScale_ : 0);
}

Engine::~Engine() = default;

Image Engine::TakeScreenshot() {
  auto& drawing = scene.System<Drawing>();
  // Only once: textures give their pixels to the first window that draws them.
  if (nothing_ && !hidden_) {
    const Screen screen = nothing_->GetScreen();
    hidden_ = OpenWindow({.width = screen.width, .height = screen.height, .isHidden = true});
  }
  Graphics& window = nothing_ ? *hidden_ : graphics;
  // Waits until the loader has nothing left to do, so that textures still on their way are in the
  // picture.
  while (textures.IsBusy()) {
    textures.HandOver(window);
    std::this_thread::yield();
  }
  drawing.SetGraphics(&window);
  drawing.Draw();
  Image image = window.Capture();
  // Drawing still points to the screenshot's window; this returns it to the usual graphics, or to
  // none while hidden.
  SetVisible(isVisible_);
  return image;
}

}  // namespace velkor::startup
