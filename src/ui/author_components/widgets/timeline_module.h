#pragma once

#include "engine/animation/timeline.h"
#include "framework/context_binding_module.h"
#include "ui/widgets/scrolling/scroll_view_snap_vertical.h"

namespace velkor::ui {

/// Scrubs a timeline by the scroll position of a snapping list.
class TimelineController final : public Component {
 public:
  ScrollViewSnapVertical* List() const { return list_.Get(); }
  /// In seconds of the timeline.
  double GetCurrentTime() const;

  void OnFirstFrame() override;
  void OnUpdate() override;

 private:
  friend void Describe(Fields& f, TimelineController& controller);
  const GameObject* FirstItem() const;

  Ref<Timeline> director_;
  Ref<ScrollViewSnapVertical> list_;
  double offset_ = 0, height_ = 0;
};

/// The binding module "timeline" of configured elements: sequence actions that page a `TimelineController`'s list and
/// that drive timelines. Each change of page raises the event "OnSnapIndexChanged".
class TimelineBindingModule final : public ContextBindingModule {
  void OnBind() override;
  void OnPostBind() override;
};

}  // namespace velkor::ui
