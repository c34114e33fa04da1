#pragma once

#include "engine/animation/tween.h"
#include "engine/scene/component.h"
#include "ui/forward.h"

namespace velkor::ui {

/// A part of the heads-up display, which slides in and out.
class HUDItem : public Component {
 public:
  /// In its parent: where it comes from, where it goes, and where it rests in between.
  struct Positions {
    Vector3 showing, hiding, visible;
  };

  void Inject(ConfigManager& config) { config_ = &config; }

  virtual void Show();
  /// Ends when it is off the screen.
  virtual TaskHandle Hide();
  /// From `Show` on, until `Hide`.
  bool IsShown() const { return isShown_; }

  const Positions& GetPositions() const { return positions_; }
  void SetPositions(const Positions& positions) { positions_ = positions; }
  /// Ends a slide.
  void JumpToVisiblePosition();

 protected:
  /// Activates it. The entrance, which has been started, takes the place of an earlier slide.
  void ShowWith(Tween entrance);
  /// Applies the global animation factor.
  float Tuned(float seconds) const;

 private:
  friend void Describe(Fields& f, HUDItem& item);
  Task<> CoWaitForSlide();
  /// Takes the place of an earlier slide.
  Tween& Slide(Vector3 position, EaseCurve ease);

  ConfigManager* config_ = nullptr;
  Positions positions_;
  bool isShown_ = false;
  Tween slide_;
};
void Describe(Fields& f, HUDItem& item);

}  // namespace velkor::ui
