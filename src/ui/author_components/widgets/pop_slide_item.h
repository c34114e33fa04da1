#pragma once

#include "ui/forward.h"
#include "ui/widgets/scrolling/slider.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace velkor::ui {

/// A bar that the player pops open by dragging it, and closes by dragging it back or tapping elsewhere. Derived classes
/// supply the two animations. It needs a `Slider`, by default on its child "Slider".
class PopSlideItem : public Component {
 public:
  enum class State : uint8_t { Closed, Opening, Open, Closing };

  void Inject(WidgetDependencies& services, CoroutineRunner& runner, ConfigManager& config);

  State GetState() const { return state_; }
  bool IsLocked() const { return isLocked_; }
  /// `force` also opens a locked bar.
  void PopOpen(bool force);
  void Open() { PopOpen(false); }
  void PopClose();
  /// Closes it without a sound, unless it is locked.
  virtual void Reset();
  /// Closes it, and keeps the player from opening it or pressing its buttons.
  virtual void Lock();
  virtual void Unlock();

  // A derived hook calls its base's.
  void OnCreated() override;
  void OnUpdate() override;
  void OnDestroyed() override { tasks_.reset(); }

 protected:
  virtual Task<> CoOnOpen();
  virtual Task<> CoOnClose();
  Slider& GetSlider() const { return *slider_; }
  WidgetDependencies& GetWidgetDependencies() const { return *services_; }

 private:
  friend void Describe(Fields& f, PopSlideItem& item);
  void OnDragging(Vector2 offset);
  void SetButtonsActive(bool areActive);
  /// Replaces the running animation.
  void Animate(State goal);
  Task<> CoAnimate(State goal);

  WidgetDependencies* services_ = nullptr;
  std::string commonBundle_;
  Ref<Slider> slider_;
  float buttonMoveThreshold_ = 10;
  float popThreshold_ = 0;  // the drag that opens it; its sign is the direction
  bool isLocked_ = false;

  State state_ = State::Closed;
  bool areButtonsActive_ = true;
  std::optional<TaskScope> tasks_;  // they go on while the object is inactive
};
void Describe(Fields& f, PopSlideItem& item);

}  // namespace velkor::ui
