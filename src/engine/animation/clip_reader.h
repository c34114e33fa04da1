/*
 * Declares how a clip is laid out in JSON and the function that makes an `AnimationClip` of it.
 */
#pragma once

#include "engine/animation/animation_clip.h"
#include "engine/forward.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor {

void Describe(Fields& f, AnimationClip::Event& event);

/// A clip as files have it.
struct ClipRow {
  // Without it, the latest key or event ends the clip.
  std::optional<float> length;
  bool isLooping = false;
  Json tracks;
  std::vector<AnimationClip::Event> events;
};
void Describe(Fields& f, ClipRow& row);

Shared<AnimationClip> MakeClip(std::string name, const ClipRow& row, const Components& components,
                               Resources& resources);

}  // namespace velkor
