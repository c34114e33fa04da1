#pragma once

#include "engine/scene/component.h"
#include "lobby/forward.h"

namespace velkor::lobby {

/// In a view of the lobby: keeps two arrows at the screen's edges, and shows each only while the list can be scrolled
/// in its direction.
class ScrollArrows final : public Component {
 public:
  void Inject(GridListViewController& list, ui::CameraManager& cameras) {
    list_ = &list;
    cameras_ = &cameras;
  }
  void OnLateUpdate() override;

 private:
  friend void Describe(Fields& f, ScrollArrows& arrows);

  const GridListViewController* list_ = nullptr;
  const ui::CameraManager* cameras_ = nullptr;
  float margin_ = 0;  // from the edge
  Ref<GameObject> previous_, next_;
};

}  // namespace velkor::lobby
