#pragma once

#include "engine/scene/component.h"

#include <vector>

namespace velkor::social {

// The parts of the two popups, which `BraskCrossPromoController` fills. Images keep their template's size.

struct CrossPromoSimple final : Component {
  friend void Describe(Fields& f, CrossPromoSimple& view);
  Ref<GameObject> title, background, description, button, buttonText;
};

/// One entry for each link.
struct CrossPromoMultilink5 final : Component {
  friend void Describe(Fields& f, CrossPromoMultilink5& view);
  std::vector<Ref<GameObject>> backgrounds, buttons, texts;
};

}  // namespace velkor::social
