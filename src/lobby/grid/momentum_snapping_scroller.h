#pragma once

#include "base/async/subscription.h"
#include "engine/animation/tween.h"
#include "framework/source.h"
#include "lobby/forward.h"
#include "ui/widgets/scrolling/drag_tracker.h"

#include <cstdint>

namespace velkor::lobby {

class LobbyEventsController;

/// Moves the lobby's list: it follows a drag, coasts after the release, and snaps to the nearest column. A new press
/// or a requested snap takes over from whatever is moving it.
class MomentumSnappingScroller {
 public:
  INJECT(MomentumSnappingScroller(GridListViewController& list, LobbyEventsController& events,
                                  const Source<NewLobbyConfig>& config, ui::WidgetDependencies& widgets,
                                  const ui::ViewLockerManager& locker))
      : list_(list), events_(events), config_(config), widgets_(widgets), locker_(locker) {}
  ~MomentumSnappingScroller() { snap_.Stop(); }

  /// From now on it takes drags that begin on the collider.
  void Setup(BoxCollider& collider);
  /// Makes that column the leftmost in view, or comes as near as the list's end allows.
  Tween SnapToAbsoluteIndex(int index);
  /// A positive amount goes back towards the first column.
  Tween SnapByRelativeIndex(int amount);

 private:
  enum class State : uint8_t { Idle, Pressed, Dragging, Coasting };

  void Update();
  void Drag();
  void Coast(float seconds);
  Tween Snap(float target);

  GridListViewController& list_;
  LobbyEventsController& events_;
  const Source<NewLobbyConfig>& config_;
  ui::WidgetDependencies& widgets_;
  const ui::ViewLockerManager& locker_;

  Ref<BoxCollider> collider_;
  State state_ = State::Idle;
  ui::DragTracker drag_;
  float startOffset_ = 0;
  float step_ = 0;  // the speed, as the distance of a sixtieth of a second
  Tween snap_;
  Subscription frames_;
};

/// The sequence action "ScrollList", which scrolls by "Amount" columns.
void AddScrollListAction(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::lobby
