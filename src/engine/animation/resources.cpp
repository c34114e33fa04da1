/*
 * Registers the animation components by name and the two loaders for animation controllers and
 * clips. A clip has no file of its own: its loader loads the controller through the same
 * `Resources` and picks the clip from one of its states.
 */
#include "engine/animation/resources.h"

#include "engine/animation/animator.h"
#include "engine/animation/particle_system.h"
#include "engine/animation/skeleton.h"
#include "engine/animation/timeline.h"
#include "engine/resources.h"
#include "engine/scene/components.h"

namespace velkor {

void AddAnimationComponents(Components& components) {
  components.Add<Animator>("Animator");
  components.Add<BoneFollower>("BoneFollower");
  components.Add<ParticleSystem>("Particles");
  components.Add<Skeleton>("Skeleton");
  components.Add<Timeline>("Timeline");
}

void AddAnimationResources(Resources& resources, const Components& components) {
  // `components` is captured by reference, so it must live as long as this loader can be called.
  resources.AddType<AnimatorController>([&](Resources& from, std::string_view path) {
    std::optional<std::string> file = from.Read(path, {".animation"});
    return file ? ReadAnimation(Json::Parse(*file), components, from) : Shared<AnimatorController>();
  });
  resources.AddType<AnimationClip>([](Resources& from, std::string_view path) {
    // Without a slash `rfind` gives `npos`, which becomes the path's size. Such a path names no
    // state, and the check below must come before `substr(slash + 1)`, which would throw there.
    const size_t slash = std::min(path.rfind('/'), path.size());
    Shared<AnimatorController> controller = from.Load<AnimatorController>(path.substr(0, slash));
    if (!controller || slash == path.size()) return Shared<AnimationClip>();
    const std::optional<size_t> state = controller->FindState(path.substr(slash + 1));
    return state ? controller->states[*state].clip : Shared<AnimationClip>();
  });
}

}  // namespace velkor
