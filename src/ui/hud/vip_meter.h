#pragma once

#include "base/decimal.h"
#include "engine/scene/component.h"
#include "ui/forward.h"

namespace velkor::ui {

/// Shows the level in "VIPIcon/LevelText", and a bar of the points collected towards the next one.
class VIPMeter final : public Component {
 public:
  void Inject(EventManager& events, const player::PlayerProgressManager& player);

  void SetLevel(int level);
  /// The bar rolls up to a higher share and jumps to a lower one. Does nothing for a level without a total.
  void RollUpIndexPoint(Decimal indexPoint);
  void JumpToValues(int level, Decimal indexPoint);
  /// From 0 to 1.
  void UpdateBarFill(float share);
  /// Ends the roll of the experience counter.
  void CutOff();

  void OnCreated() override;
  void OnLateUpdate() override;

 private:
  friend void Describe(Fields& f, VIPMeter& meter);

  const player::PlayerProgressManager* player_ = nullptr;
  float emptyWidth_ = 0, fullWidth_ = 206;
  Ref<RollUpTextField> experienceRollUp_, indexPointRollUp_;  // the second counts percent
  Ref<SpriteRenderer> progressFill_;
  Decimal totalLevelIndexPoint_;
};

}  // namespace velkor::ui
