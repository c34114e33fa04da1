#pragma once

#include "base/async/signal.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "ui/forward.h"

#include <cstdint>
#include <string_view>
#include <vector>

namespace velkor::ui {

/// Opens and closes a widget by playing its "Expand" and "Collapse" events; without the event, nothing changes. A
/// dialog that opens collapses it, and so does a spin that begins or has brought something.
class WidgetExpander {
 public:
  INJECT(WidgetExpander(CoroutineRunner& runner, sequencer::IEventExecutor& events, DialogSignals& dialogs,
                        Interruptions& interruptions));

  // Neither holds while a change is playing.
  bool CanExpand() const { return state_ == State::Collapsed; }
  bool CanCollapse() const { return state_ == State::Expanded; }

  /// Does nothing while a change is playing.
  TaskHandle ToggleExpandOrCollapse();
  // These play whatever the state. The latest change decides how the widget ends up.
  TaskHandle Expand();
  TaskHandle Collapse();

  // Dispatched when the change begins.
  ReadOnlySignal<>& WidgetExpandedSignal() { return expanded_; }
  ReadOnlySignal<>& WidgetCollapsedSignal() { return collapsed_; }

  /// Makes the object a button that calls `onPressed`.
  void AddButton(GameObject& object, TaskHandle (WidgetExpander::*onPressed)());
  const std::vector<Ref<BaseButton>>& GetButtons() const { return buttons_; }

 private:
  enum class State : uint8_t { Collapsed, Changing, Expanded };

  Task<> CoChange(std::string_view event, Signal<>& signal, State result);

  CoroutineRunner& runner_;
  sequencer::IEventExecutor& events_;
  Interruptions& interruptions_;
  State state_ = State::Collapsed;
  int changes_ = 0;
  Signal<> expanded_, collapsed_;
  std::vector<Ref<BaseButton>> buttons_;
  Subscriptions listening_, whileOpen_;
};

/// The binding module "widgetexpander", with the sequence actions "CreateExpandToggle" and "CreateCollapseButton".
void AddWidgetExpander(FeatureRegistry& features);

}  // namespace velkor::ui
