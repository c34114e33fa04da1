#pragma once

#include "base/async/subscription.h"
#include "engine/draw/clip_rectangle.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/screen.h"
#include "engine/forward.h"
#include "engine/scene/active_list.h"

#include <cstdint>
#include <vector>

namespace velkor {

/// Draws a scene, once a frame: `scene.System<Drawing>()`. Without graphics, nothing happens.
class Drawing {
 public:
  explicit Drawing(Scene& scene);

  /// May come long after the scene has started, and change; null ends it. They must live until then.
  void SetGraphics(Graphics* graphics);
  Graphics* GetGraphics() const { return graphics_; }
  /// The screen's present size; the design's without graphics.
  Screen GetScreen() const;
  /// The enabled cameras in the order in which they draw.
  std::vector<Camera*> Cameras();

  /// Whether a camera that looks along z draws `a` over `b`.
  static bool IsOver(Renderer& a, Renderer& b);

  /// Draws now, without waiting for the frame.
  void Draw();
  /// What was drawn last.
  const DrawList& List() const { return list_; }

  /// For the components: they enter and leave, and look for clip rectangles again when the version has changed.
  void Add(Renderer& renderer);
  void Remove(Renderer& renderer);
  void ChangeClips(int count);
  uint32_t ClipVersion() const { return clipVersion_; }

 private:
  friend class Camera;

  /// Where a renderer comes in the drawing order: smaller ones first.
  struct Place {
    uint64_t layerOrderQueue = 0;
    uint64_t depthAndAge = 0;
    uint32_t part = 0;
    auto operator<=>(const Place&) const = default;
  };
  struct Entry {
    void Update(Vector3 viewDirection);
    Place place{};
    RenderLayer layer{};
    Renderer* renderer = nullptr;
  };

  void SortFor(Vector3 viewDirection);
  void DrawView(Camera& camera);
  void DrawClipped(Renderer& renderer, ClipRectangle& clip);

  Graphics* graphics_ = nullptr;
  DrawList list_, pieces_{1};     // pieces: of one renderer that has to be clipped
  std::vector<Entry> renderers_;  // in last frame's order, which is nearly this one's; newcomers behind
  std::vector<Entry> strays_, merged_;
  ActiveList<Camera> cameras_;
  int clips_ = 0;  // enabled ones
  uint32_t clipVersion_ = 1;
  std::vector<ClipRectangle::Edge> edges_;
  Subscription frames_;
};

}  // namespace velkor
