#pragma once

#include "base/color.h"
#include "base/reflect/enum_names.h"
#include "engine/animation/tween.h"
#include "engine/scene/component.h"

#include <cstdint>

namespace velkor::ui {

struct ColorGradient {
  Color start, end;
  bool operator==(const ColorGradient&) const = default;
};
void Describe(Fields& f, ColorGradient& colors);

/// The two horizontal directions put the start colour at the edge that they name last.
enum class GradientDirection : uint8_t { TopToBottom, BottomToTop, LeftToRight, RightToLeft };
ENUM_NAMES(GradientDirection, TopToBottom, BottomToTop, LeftToRight, RightToLeft)

/// Paints a two-colour gradient into the vertex colours of its object's mesh.
class GradientController final : public Component {
 public:
  /// Without a mesh nothing changes.
  void SetGradient(GradientDirection direction, ColorGradient colors, bool overrideDefault);
  void RefreshGradient() { SetGradient(direction_, default_, false); }
  /// Fades from the colours painted last.
  void SwitchToGradient(ColorGradient target, float seconds);
  void SwitchToDefaultGradient(float seconds) { SwitchToGradient(default_, seconds); }

  GradientDirection GetDirection() const { return direction_; }
  ColorGradient DefaultColors() const { return default_; }

  void OnCreated() override;

 private:
  friend void Describe(Fields& f, GradientController& gradient);

  bool setsOnAwake_ = true;
  GradientDirection direction_ = GradientDirection::TopToBottom;
  ColorGradient default_, current_;
  bool isPainted_ = false;
  Tween fade_;
};

}  // namespace velkor::ui
