/*
 * Merges the boxes of the renderers in an object's subtree into one box. `FindBounds` does it in
 * whatever space its matrix leads to: `RenderedBounds` passes the object's own, `IsVisible` the
 * world's. Finding no renderer gives no box, which the former logs and the latter takes as not
 * visible.
 */
#include "ui/rendered_bounds.h"

#include "base/log/static_logger.h"
#include "engine/draw/camera.h"
#include "engine/draw/renderer.h"

#include <algorithm>
#include <optional>
#include <vector>

namespace velkor::ui {
namespace {

std::optional<Bounds> FindBounds(const GameObject& object, std::span<const std::string> ignoredChildren,
                                 const Matrix& fromWorld) {
  std::vector<const GameObject*> ignored;
  for (const std::string& path : ignoredChildren) ignored.push_back(object.Find(path));
  std::optional<Bounds> all;
  for (const Renderer* renderer : object.GetComponentsInChildren<Renderer>()) {
    const GameObject& shown = renderer->Object();
    const auto holdsIt = [&shown](const GameObject* child) {
      // A path that finds no child leaves a null here, which ignores nothing.
      return child && (child == &shown || shown.IsBelow(*child));
    };
    if (std::ranges::any_of(ignored, holdsIt)) continue;
    // Read from right to left: out of the renderer's space into the world, then into the caller's
    // space.
    const Bounds bounds = Transformed(renderer->LocalBounds(), fromWorld * shown.ToWorld());
    if (all) {
      all->Include(bounds);
    } else {
      all = bounds;
    }
  }
  return all;
}

}  // namespace

Bounds RenderedBounds(const GameObject& object, std::span<const std::string> ignoredChildren) {
  const std::optional<Bounds> bounds = FindBounds(object, ignoredChildren, object.FromWorld());
  if (!bounds) {
    QvLog::LogError(
        "[GameObjectExtensions] GetBounds: Trying to get the bounds of a game object with no Renderer components!");
    return {};
  }
  return {bounds->low.XY(), bounds->high.XY()};
}

bool IsVisible(const GameObject& object, const Camera& camera) {
  const std::optional<Bounds> bounds = FindBounds(object, {}, Matrix());
  if (!bounds) return false;
  const Vector3 low = camera.WorldToViewport(bounds->low), high = camera.WorldToViewport(bounds->high);
  // The viewport runs from 0 to 1, so a box from -0.2 to 0.1 still counts: 0.1 >= 0 and -0.2 <= 1.
  return high.x >= 0 && low.x <= 1 && high.y >= 0 && low.y <= 1;
}

}  // namespace velkor::ui
