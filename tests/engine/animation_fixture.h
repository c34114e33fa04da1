/*
 * Gives animation tests a scene with a Figure and its child Head, and Animate, which puts an
 * Animator on the figure and sets a controller read from JSON.
 */
#pragma once

#include "engine/animation/animator.h"
#include "engine/animation/resources.h"
#include "engine/draw/resources.h"
#include "engine/resources.h"
#include "engine/scene/components.h"
#include "engine/scene/scene.h"

#include <gmock/gmock.h>

#include <string_view>

namespace velkor {

class AnimationTest : public testing::Test {
 protected:
  AnimationTest() {
    AddDrawingComponents(components);
    AddAnimationComponents(components);
  }
  Shared<AnimatorController> Read(std::string_view json) {
    return ReadAnimation(Json::Parse(json), components, resources);
  }
  Animator& Animate(std::string_view json) {
    auto& animator = figure.AddComponent<Animator>();
    animator.SetController(Read(json));
    return animator;
  }

  Components components;
  Resources resources;
  FrameLoop frames;
  // The scene is built from the frame loop and the two objects from the scene, so the order of
  // these members matters.
  Scene scene{frames};
  GameObject& figure = scene.Create("Figure");
  GameObject& head = scene.Create("Head", &figure);
};

}  // namespace velkor
