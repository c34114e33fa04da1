#pragma once

#include "engine/scene/component.h"

#include <string>

namespace velkor::ui {

/// Shows exactly one of its object's children.
class SwappableGameObject final : public Component {
 public:
  void SwapTo(const std::string& childName);

 private:
  friend void Describe(Fields& f, SwappableGameObject& swappable);
};

}  // namespace velkor::ui
