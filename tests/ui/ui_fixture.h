/*
 * Sets up a scene with a started root context for tests of the viewport, and gives them short ways
 * to its services and to screen positions.
 */
#pragma once

#include "base/log/log_capture.h"
#include "base/reflect/fields.h"
#include "engine/audio/audio.h"
#include "engine/content.h"
#include "engine/draw/drawing.h"
#include "engine/draw/graphics.h"
#include "engine/draw/resources.h"
#include "engine/input/input.h"
#include "engine/resources.h"
#include "engine/scene/components.h"
#include "engine/templates/templates.h"
#include "tests/support/root_context.h"
#include "ui/viewport/camera_manager.h"

#include <gmock/gmock.h>

namespace velkor::ui {

/// A scene with the services of this module and the viewport of the sample edition.
struct UiFixture : testing::Test {
  UiFixture() {
    AddContent(resources);
    AddDrawingComponents(components);
    AddSoundResources(resources, audio);
  }

  template <class T>
  T& Get() {
    return context.Get<T>();
  }
  Vector2 ToScreen(Vector2 world) { return Get<CameraManager>().MainCamera().WorldToScreen(world).XY(); }

  LogCapture log;
  FrameLoop frames;
  Components components;
  Resources resources;
  Audio audio{frames};
  Templates templates{frames, components, resources};
  Scene scene{frames};
  // Needs the scene, resources and audio above it, and must come before root, which looks up the
  // object it creates. Members are set up before the constructor's body, so the context starts
  // before the content is added.
  Context& context = StartRootContext(scene, resources, audio);
  GameObject& root = *scene.Find("RootContext");
};

}  // namespace velkor::ui
