#pragma once

#include "base/color.h"
#include "engine/scene/component.h"
#include "ui/forward.h"

#include <string_view>

namespace velkor::ui {

/// The colours of the VIP tiers.
struct VIPColors {
  static constexpr Color NOVICE = Color::FromBytes(111, 207, 6), BRONZE = Color::FromBytes(174, 99, 36),
                         SILVER = Color::FromBytes(205, 205, 205), GOLD = Color::FromBytes(253, 202, 4),
                         PLATINUM = Color::FromBytes(171, 182, 185), DIAMOND = Color::FromBytes(169, 241, 255),
                         NOIRE = Color::FromBytes(37, 37, 37), DOUBLEXP = Color::FromBytes(215, 71, 218);

  /// By the tier's name in any case; `NOVICE` for other texts.
  static Color GetColorForString(std::string_view name);
  // Levels are not divided into tiers.
  static constexpr Color GetColorForLevel(int /*level*/) { return NOVICE; }
  static constexpr Color GetFriendColorForLevel(int /*level*/) { return NOVICE; }
  static constexpr Color GetPlayerLevelColor() { return NOVICE; }
};

/// A badge with a level in its child "LevelText".
class VIPIcon final : public Component {
 public:
  void SetLevel(int level);
};

/// A frame around a badge's plaque.
class VIPFrame final : public Component {
 public:
  /// Moves the plaque outwards in proportion, and the frame back by as much.
  void SetSize(float height);
  void OnCreated() override;

 private:
  friend void Describe(Fields& f, VIPFrame& frame);

  float defaultScale_ = 1, plaqueOffset_ = 0;
  Ref<GameObject> plaque_;
};

/// The button of the double-experience boost: it toggles a tooltip.
class DoubleXPBoostHUD final : public Component {
 public:
  void OnButtonPressed();
  void OnFirstFrame() override;

 private:
  friend void Describe(Fields& f, DoubleXPBoostHUD& hud);

  Ref<BaseButton> button_;
  Ref<Tooltip> toolTip_;
  float toolTipDuration_ = 1;
};

}  // namespace velkor::ui
