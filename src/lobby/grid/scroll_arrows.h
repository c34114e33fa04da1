#pragma once

#include "engine/scene/component.h"

namespace velkor::lobby {

class GridListViewController;

/// In a view of the lobby: shows each of two arrows only while the list can be scrolled in its direction.
class ScrollArrows final : public Component {
 public:
  void Inject(GridListViewController& list) { list_ = &list; }
  void OnLateUpdate() override;

 private:
  friend void Describe(Fields& f, ScrollArrows& arrows);

  const GridListViewController* list_ = nullptr;
  Ref<GameObject> previous_, next_;
};

}  // namespace velkor::lobby
