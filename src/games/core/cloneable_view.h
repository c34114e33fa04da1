#pragma once

#include "engine/scene/component.h"

namespace velkor::games {

/// Base of views that set themselves up after they were copied from a template object, such as the slices of a wheel.
class CloneableView : public Component {
 public:
  void OnFirstFrame() final { OnClone(); }

 protected:
  virtual void OnClone() = 0;
};

}  // namespace velkor::games
