#pragma once

#include "games/slots/sidebar/base_accumulator.h"

#include <vector>

namespace velkor::slots {

/// One place of a count, empty or filled. Only the alpha of its sprites changes.
class CountIcon final : public Component {
 public:
  /// The burst may be null.
  void Initialize(const Template& iconFilledPrefab, const Template& iconEmptyPrefab,
                  Shared<Template> iconSparkleBurstPrefab);

  bool IsFilled() const { return isFilled_; }
  /// An invisible icon shows the change at its next fade.
  void SetIcon(bool fill);
  /// With a pop and the burst.
  void FillIcon();
  void SetVisible(bool isVisible) { Fade(isVisible, 0); }
  void Fade(bool fadeIn, double seconds, double delay = 0);

 private:
  Ref<GameObject> filled_, empty_;
  Shared<Template> burst_;
  bool isFilled_ = false, isVisible_ = true;
};

/// Counts the symbols that are collected towards free spins, on a row of icons in its tray.
class TextIconAccumulator final : public BaseAccumulator {
 public:
  static constexpr int kIconCount = 5;

  void Initialize(const Template* accumIconPrefab, Shared<Template> meterEffectPrefab) override;
  /// After `Initialize`.
  void SetCountIcon(const Template& filledPrefab, const Template& emptyPrefab, const Shared<Template>& burstPrefab);
  void SetAccumulation(int accumulation) override;

 private:
  void MoveTray(bool open) override;
  void ShowGain(int gained) override;
  void ShowEmpty() override { SetIcons(0); }
  void SetIcons(int filledCount);

  Ref<GameObject> container_;
  std::vector<Ref<CountIcon>> icons_;
};

}  // namespace velkor::slots
