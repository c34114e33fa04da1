/*
 * Moves the list through a small state machine that advances once per frame. A press leads to
 * `Pressed`, and enough movement to `Dragging`; the release leads to `Coasting`, and a slow or
 * overshooting coast ends in a snap, which sets `Idle` and leaves the motion to a tween. `Snap` is
 * the common end of every path, including requests from outside and the "ScrollList" action, so it
 * also closes whichever phase it cuts short.
 */
#include "lobby/grid/momentum_snapping_scroller.h"

#include "engine/input/box_collider.h"
#include "engine/scene/scene.h"
#include "lobby/grid/grid_list_view_controller.h"
#include "lobby/grid/lobby_events_controller.h"
#include "lobby/grid/new_lobby_config.h"
#include "sequencer/playback/action_map.h"
#include "ui/view_locker_manager.h"

namespace velkor::lobby {

namespace {

constexpr float kStepsPerSecond = 60;
constexpr float kDragAllowance = 2.f / 3, kCoastAllowance = 0.5f;  // columns past either end

struct AmountParams {
  int amount = 0;
};
void Describe(Fields& f, AmountParams& p) { f("Amount", p.amount); }

/// A fast-forward completes a running snap, and skips one that hasn't begun.
class ScrollListAction final : public sequencer::SequenceAction {
 public:
  INJECT(ScrollListAction(AmountParams params, MomentumSnappingScroller& scroller))
      : amount_(params.amount), scroller_(scroller) {}

  Task<> CoExecute() override {
    // Kept as a member so that `CoInterrupt` can complete the tween while this coroutine is still
    // waiting for it.
    snap_ = scroller_.SnapByRelativeIndex(amount_);
    co_await snap_;
  }
  Task<> CoInterrupt(TaskHandle) override {
    snap_.Complete();
    co_return;
  }
  bool CanFastForwardInstant() const override { return true; }
  void FastForwardInstant() override {}

 private:
  const int amount_;
  MomentumSnappingScroller& scroller_;
  Tween snap_;
};

}  // namespace

void MomentumSnappingScroller::Setup(BoxCollider& collider) {
  collider_ = collider;
  // Before the widgets' update, so that a card loses its press in the frame in which the drag is recognised.
  frames_ = collider.GetScene().Frames().At(FrameStep::Input).AddListener([this] { Update(); });
}

void MomentumSnappingScroller::Update() {
  if (!collider_) return;
  list_.FitToScreen();
  if (state_ == State::Pressed || state_ == State::Dragging) return Drag();
  // A lock bars new presses, but a coast already under way runs on. A press stops the snap, so
  // that the tween and the drag don't both set the offset.
  if (!locker_.IsLocked() && drag_.Begin(widgets_, *collider_)) {
    snap_.Stop();
    state_ = State::Pressed;
    startOffset_ = list_.ScrollOffset();
  } else if (state_ == State::Coasting) {
    Coast(collider_->GetScene().Clock().UnscaledDeltaTime());
  }
}

void MomentumSnappingScroller::Drag() {
  using Phase = ui::DragTracker::Phase;
  const GridLayout& layout = list_.Layout();
  // A lock that comes in the middle of a drag ends it as lost, and so without momentum.
  const Phase phase = locker_.IsLocked() ? Phase::Lost : drag_.Update();
  // Measured from where the press began, not added up frame by frame. Dividing by the scale turns
  // the drag into list units: 50 at a scale of 0.5 moves the list by 100.
  const float offset =
      layout.Bound(startOffset_ + drag_.Offset().x / list_.ListScale(), kDragAllowance * layout.itemSize.x);
  if (offset != list_.ScrollOffset()) list_.SetScrollOffset(offset);
  // Up to 10 units the list already follows, but the gesture still counts as a tap.
  if (state_ == State::Pressed && std::abs(offset - startOffset_) > 10) {
    state_ = State::Dragging;
    list_.ScrollStarted();
    events_.Raise(LobbyEvents::ScrollStarted);
  }
  if (phase == Phase::Held) return;

  const bool wasDragging = std::exchange(state_, State::Coasting) == State::Dragging;
  // A velocity of 1200 at scale 1 gives a step of 20. A tap or a lost drag gets 0, so the next
  // `Coast` snaps at once.
  step_ = wasDragging && phase == Phase::Lifted ? drag_.Velocity().x / list_.ListScale() / kStepsPerSecond : 0;
  list_.ScrollFinished();  // also after a tap: it enables a card that disabled itself but opened no screen
  events_.Raise(LobbyEvents::ScrollFinished);
  events_.Raise(LobbyEvents::DampStarted);
}

void MomentumSnappingScroller::Coast(float seconds) {
  const GridLayout& layout = list_.Layout();
  // Kept below 1, because the distance formula divides by 1 - ratio.
  const float ratio = std::clamp(config_.Get().scrollDampingRatio, 0.f, 0.999f);
  const float endStep = std::max(config_.Get().scrollDampingEndSpeed, 0.01f);
  const float offset = list_.ScrollOffset(), allowance = kCoastAllowance * layout.itemSize.x;
  // Ends the coast when it is slow enough, or when the list is half a column past an end.
  if (std::abs(step_) <= endStep || std::abs(layout.Bound(offset) - offset) >= allowance) {
    SnapByRelativeIndex(0);
    return;
  }
  // The sum of the steps of this frame, so that the distance doesn't depend on the frame rate.
  const float before = step_;
  // With ratio 0.9 and step 10, a sixtieth of a second leaves 9 and moves the list by (10 - 9) *
  // 0.9 / 0.1 = 9. A frame twice as long leaves 8.1 and moves it by 17.1, which is 9 + 8.1. The
  // speed stops falling at the end step, so the next frame snaps.
  step_ = std::copysign(std::max(std::abs(step_) * std::pow(ratio, seconds * kStepsPerSecond), endStep), step_);
  list_.SetScrollOffset(
      layout.Bound(offset + (before - step_) * ratio / (1 - ratio), kDragAllowance * layout.itemSize.x));
}

Tween MomentumSnappingScroller::SnapToAbsoluteIndex(int index) {
  const GridLayout& layout = list_.Layout();
  return Snap(layout.Bound(layout.GetOffsetFromScrollIndex(index)));
}

Tween MomentumSnappingScroller::SnapByRelativeIndex(int amount) {
  const GridLayout& layout = list_.Layout();
  return Snap(
      layout.NearestOffset(layout.Bound(list_.ScrollOffset() + static_cast<float>(amount) * layout.itemSize.x)));
}

Tween MomentumSnappingScroller::Snap(float target) {
  if (!collider_) return {};
  // The state changes before any event is raised, so a listener that asks for another snap doesn't
  // end the same phase twice.
  const State before = std::exchange(state_, State::Idle);
  if (before == State::Dragging) list_.ScrollFinished();
  if (before == State::Coasting) events_.Raise(LobbyEvents::DampFinished);
  // Worked out before the tween moves the list, and captured so that the start and the finish
  // report the same distance. Moving 395 units with columns 790 wide gives 0.5.
  const float ratio = std::abs(target - list_.ScrollOffset()) / list_.Layout().itemSize.x;
  snap_.Stop();
  snap_ = Tween(list_.Parent(), config_.Get().scrollSnapTime, Ease::BackOut);
  // Not bounded here: `BackOut` runs a little past the target before it settles.
  snap_.Value<float>(list_.ScrollOffset(), target, [this](float offset) { list_.SetScrollOffset(offset); });
  const Tween started = snap_.WhenDone([this, ratio] { events_.SnapFinished(ratio); }).Start();
  events_.SnapStarted(ratio);
  return started;
}

void AddScrollListAction(sequencer::EventSequencerActionMap& actions) { actions.Add<ScrollListAction>("ScrollList"); }

}  // namespace velkor::lobby
