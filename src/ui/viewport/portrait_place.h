#pragma once

#include "engine/draw/screen.h"
#include "engine/math.h"
#include "engine/scene/component.h"

#include <optional>

namespace velkor::ui {

/// Where its object stands, and how large it is, while the screen is higher than wide. Otherwise it is as its template
/// says.
class PortraitPlace final : public Component {
 public:
  void OnCreated() override;
  void OnLateUpdate() override;

 private:
  friend void Describe(Fields& f, PortraitPlace& place);

  std::optional<Vector3> position_;
  float scale_ = 1;  // times the size that it has
  Vector3 acrossPosition_, acrossScale_;
  Screen screen_;
};

}  // namespace velkor::ui
