#pragma once

#include "base/color.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scene/component.h"

#include <string_view>

namespace velkor::ui {

/// A progress bar of sliced sprites: "ProgressBarBG", "ProgressFill/MainFill", "ProgressFlash/MainFill" and
/// "ProgressHilite". The background sprite's own width is that of the fill's two end caps.
class ProgressBarController final : public Component {
 public:
  /// From 0 to 1. The setter doesn't redraw.
  float PercentProgress() const { return percentProgress_; }
  void SetPercentProgress(float progress) { percentProgress_ = progress; }
  /// Draws that progress.
  void SetProgressMeter(float progress);
  Task<> CoTweenMeterProgress(float endProgress, float duration);
  /// Blinks the flash fill.
  void FlashMeter(int flashes, float duration);

  void SetMeterColor(Color color);
  void SetMeterFlashColor(Color color);
  void SetMeterWidth(float width);
  void SetMeterScale(float x, float y) { Object().SetLocalScale({x, y, 1}); }

  void OnCreated() override { ShowFlash(false); }
  void OnDisabled() override { ShowFlash(false); }

 private:
  friend void Describe(Fields& f, ProgressBarController& bar);
  SpriteRenderer* Part(std::string_view path) const;
  float CapWidth() const;
  void ShowFlash(bool isShown);
  Task<> CoFlash(int flashes, float duration);

  float meterWidth_ = 0;
  float percentProgress_ = 0;
};

}  // namespace velkor::ui
