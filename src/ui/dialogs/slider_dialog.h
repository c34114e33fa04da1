#pragma once

#include "ui/dialogs/dialog.h"
#include "ui/forward.h"

#include <string>
#include <vector>

namespace velkor::ui {

/// A dialog with a strip of cards. A drag or an arrow button moves it by one card; dots show which.
class SliderDialog : public With<Dialog, config::IAssetBundleLoader> {
 public:
  int CardIndex() const { return cardIndex_; }
  bool AllowSliding() const { return allowSliding_; }
  void SetAllowSliding(bool isAllowed);

  virtual void LeftButtonPressed() { OnSliderEndDrag({pageDragThreshold_ + 1, 0}); }
  virtual void RightButtonPressed() { OnSliderEndDrag({-pageDragThreshold_ - 1, 0}); }

  void OnCreated() override;
  void OnFirstFrame() override;

 protected:
  /// Sets the slider's bounds and builds the dots. Call it when the cards are ready.
  void UpdateSlider();
  virtual void OnSliderStartDrag() {}
  virtual void OnSliderEndDrag(Vector2 dragOffset);
  virtual void OnSlideToStart();
  virtual void OnSlideToEnd();

  std::vector<Ref<GameObject>> cards_;  // from left to right
  bool shouldCreateLeftRightButtons_ = true;

 private:
  friend void Describe(Fields& f, SliderDialog& dialog);
  int LastCard() const { return static_cast<int>(cards_.size()) - 1; }
  Task<> CoCreateLeftRightButtons();
  Task<GameObject*> CoCreateArrow(std::string asset, float x, std::string message);
  Task<> CoSlideToPosition();
  void ReactivateRLButtons();

  float slideSpeed_ = 3;  // slides a second
  float cardOffset_ = 1750, pageDragThreshold_ = 150, arrowButtonOffset_ = 920;
  bool shouldCreateDialogMask_ = true;
  Ref<Slider> slider_;

  Ref<CardSliderPageIndicator> pageIndicator_;
  Ref<GameObject> leftButton_, rightButton_;
  int cardIndex_ = 0;
  bool isSliderUpdated_ = false, allowSliding_ = true;
  TaskHandle sliding_;
};
void Describe(Fields& f, SliderDialog& dialog);

}  // namespace velkor::ui
