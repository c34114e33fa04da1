#pragma once

#include "engine/input/ray.h"
#include "engine/scene/component.h"
#include "ui/forward.h"

#include <optional>

namespace velkor::ui {

/// Base of buttons, check boxes, text fields and so on. A press begins when a single finger comes down on the widget's
/// collider and no other collider is in front of it; it lasts as long as the derived class says.
///
/// A derived hook or `Inject` calls its base's.
class GuiWidgetBase : public Component {
 public:
  void Inject(WidgetDependencies& services) { services_ = &services; }

  bool IsAcceptingInput() const { return isAcceptingInput_; }
  /// Turning it off drops a press.
  void SetAcceptingInput(bool isAccepting);
  bool IsTrackingPress() const { return isTrackingPress_; }
  /// How long the press has been held, in seconds.
  float PressTimer() const { return pressTimer_; }
  /// Ends the current press without a tap.
  virtual void PressCanceled();

  // The manager calls one of these each frame.
  /// Returns whether it is pressed; then the widgets behind it get no input in this frame.
  virtual bool UpdateWidget();
  virtual void NotBeingPressed() {}

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  /// Called every frame after the one in which the press began. Returns whether the press has ended; by default it
  /// does when the finger is lifted, which is a tap if that happens over the widget.
  virtual bool HandlePress();
  virtual void OnTapped() {}
  /// Fits the collider to the rendered bounds.
  virtual void UpdateColliderBounds();

  /// The finger that presses; null when it was lost, was cancelled or has begun to scroll something.
  const Touch* PressingTouch() const;
  /// Whether a point of the screen is on this widget, and not beyond the current ray limit.
  std::optional<RayHit> ColliderHit(Vector2 screenPoint) const;
  /// Starts the cooldown ("PressedWaitTime") during which the widget ignores presses.
  void ResetPressWaitTimer();
  void PlaySound(const Shared<AudioClip>& clip) const;
  WidgetDependencies& GetWidgetDependencies() const { return *services_; }

 private:
  friend void Describe(Fields& f, GuiWidgetBase& widget);
  bool IsBeingPressed();

  WidgetDependencies* services_ = nullptr;
  Ref<BoxCollider> collider_;
  Ref<Camera> viewCamera_;     // the main one if a template names no other
  float pressedWaitTime_ = 0;  // in seconds
  double waitsUntil_ = 0;
  float pressTimer_ = 0;
  int finger_ = 0;
  bool isTrackingPress_ = false;
  bool isAcceptingInput_ = true;
};
void Describe(Fields& f, GuiWidgetBase& widget);

}  // namespace velkor::ui
