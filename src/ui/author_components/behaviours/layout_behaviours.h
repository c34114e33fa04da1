#pragma once

#include "base/reflect/enum_names.h"
#include "engine/draw/renderer.h"
#include "engine/scene/component.h"

#include <cstdint>

namespace velkor::ui {

enum class AnchorSide : uint8_t { Left, Right, Top, Bottom };
ENUM_NAMES(AnchorSide, Left, Right, Top, Bottom)

/// Places its object beside what another object shows.
class RendererBoundsAnchor final : public Component {
 public:
  /// Call it again when the target has changed its size, unless "RunOnlyOnce" is off.
  void UpdateAnchor();

  void OnFirstFrame() override { UpdateAnchor(); }
  void OnUpdate() override;

 private:
  friend void Describe(Fields& f, RendererBoundsAnchor& anchor);

  Ref<Renderer> target_;
  AnchorSide side_ = AnchorSide::Left;
  float padding_ = 0;
  bool runsOnlyOnce_ = true, countsOwnSize_ = true;
};

}  // namespace velkor::ui
