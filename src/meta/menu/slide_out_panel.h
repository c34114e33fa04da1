#pragma once

#include "base/async/subscription.h"
#include "engine/scene/component.h"
#include "meta/forward.h"

#include <vector>

namespace velkor::meta {

/// A panel that slides between two positions, and closes when a touch begins outside it.
class SlideOutPanel : public Component {
 public:
  void Inject(ConfigManager& config, ui::RaycastManager& raycasts, ui::Interruptions& interruptions);

  /// From the start of opening to the start of closing.
  bool IsOpen() const { return isOpen_; }
  /// Ignored while it slides. A panel that isn't shown yet opens when it is.
  void Toggle();
  void Close();

  void OnCreated() override;
  void OnEnabled() override;
  void OnUpdate() override;
  void OnDisabled() override;

 protected:
  /// What is hidden while the panel is closed.
  virtual GameObject* Content() const = 0;
  virtual void OnOpening() {}
  /// Touches on this object and below it count as inside the panel.
  void AddInside(GameObject& object) { inside_.emplace_back(object); }
  void ForceOpenState() { isOpen_ = true; }

  Vector3 closePosition_, openPosition_;

 private:
  friend void Describe(Fields& f, SlideOutPanel& panel);
  void Slide(bool open);
  Task<> CoSlide();
  bool IsInside(Vector2 screenPoint) const;

  ConfigManager* config_ = nullptr;
  ui::RaycastManager* raycasts_ = nullptr;
  ui::Interruptions* interruptions_ = nullptr;
  std::vector<Ref<GameObject>> inside_;
  bool isOpen_ = false;
  Subscriptions whileOpen_;
  TaskHandle sliding_;
};
void Describe(Fields& f, SlideOutPanel& panel);

}  // namespace velkor::meta
