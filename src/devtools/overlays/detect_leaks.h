#pragma once

#include "devtools/forward.h"
#include "engine/scene/component.h"

namespace velkor::devtools {

/// The memory overlay: counts what the scene holds, inactive objects included, and shows the resident memory. "Unload"
/// frees the resources that nothing uses, and logs the counts before and after.
class DetectLeaks final : public Component {
 public:
  static GameObject& Create(Uses<ui::ViewportManager> services);
  void Inject(Resources& resources) { resources_ = &resources; }

 private:
  Task<> CoShow();
  Task<> CoUnload();

  Resources* resources_ = nullptr;
};

}  // namespace velkor::devtools
