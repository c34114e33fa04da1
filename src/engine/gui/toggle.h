#pragma once

#include "base/async/signal.h"
#include "engine/forward.h"
#include "engine/input/pointers.h"
#include "engine/scene/component.h"
#include "engine/templates/fields.h"

#include <vector>

namespace velkor {

/// Of its toggles, at most one is on.
class ToggleGroup : public Component {
 public:
  /// Whether a click may turn off the one that is on.
  bool AllowsNone() const { return allowsNone_; }
  void SetAllowsNone(bool allows) { allowsNone_ = allows; }
  /// Null when none is on.
  Toggle* Selected() const;

 private:
  friend class Toggle;
  friend void Describe(Fields& f, ToggleGroup& group);
  std::vector<Ref<Toggle>> toggles_;
  bool allowsNone_ = false;
};
void Describe(Fields& f, ToggleGroup& group);

/// A switch that clicks turn on and off. Its object, or one below, needs a collider.
class Toggle : public Component, public PressTarget {
 public:
  bool IsOn() const { return isOn_; }
  /// Turns the others of its group off first.
  void SetOn(bool isOn, bool notifies = true);
  ReadOnlySignal<bool>& Changed() { return changed_; }
  ToggleGroup* Group() const { return group_.Get(); }
  /// Null takes it out of its group.
  void SetGroup(ToggleGroup* group);

  void OnCreated() override;
  void OnClick(const Pointer&) override;

 protected:
  virtual void Show();

 private:
  friend void Describe(Fields& f, Toggle& toggle);

  Ref<ToggleGroup> group_;
  Ref<GameObject> mark_;  // active while it is on
  Signal<bool> changed_;
  bool isOn_ = false;
};
void Describe(Fields& f, Toggle& toggle);

}  // namespace velkor
