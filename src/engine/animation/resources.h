#pragma once

#include "engine/forward.h"

namespace velkor {

/// Templates then know the components that move things: "Animator", "BoneFollower", "Particles", "Skeleton" and
/// "Timeline".
void AddAnimationComponents(Components& components);

/// Lets resources load what `Animator` and `Timeline` need (.animation). The clip "Lobby/Road/Scroll" is that of the
/// state "Scroll" in "Lobby/Road". Fields of all `components` can be animated.
void AddAnimationResources(Resources& resources, const Components& components);

}  // namespace velkor
