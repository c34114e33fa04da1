/*
 * Turns reports that come at any time into a state that holds still for a frame. The reporting
 * methods only queue events; Advance clears what belonged to the last frame and applies the queue.
 * An event that would hide a touch's phase from the frame goes back into the queue for the next
 * one.
 */
#include "engine/input/input.h"

#include "base/containers/collections.h"
#include "engine/scene/scene.h"

namespace velkor {

Input::Input(Scene& scene) : frames_(scene.Frames().At(FrameStep::Input).AddListener([this] { Advance(); })) {}

const Touch* Input::FindTouch(int finger) const {
  auto touch = std::ranges::find(touches_, finger, &Touch::finger);
  return touch == touches_.end() ? nullptr : &*touch;
}

const Touch* Input::FindContinuingTouch(int finger) const {
  const Touch* touch = FindTouch(finger);
  // An ended touch is still returned, so that its follower sees the lift.
  return touch && touch->phase != TouchPhase::Began && touch->phase != TouchPhase::Canceled ? touch : nullptr;
}

const Touch* Input::FindSingleNewTouch() const {
  auto touch = std::ranges::find(touches_, TouchPhase::Began, &Touch::phase);
  // The count includes the new touch itself.
  return touch != touches_.end() && CountHeldTouches() == 1 ? &*touch : nullptr;
}

int Input::CountHeldTouches() const { return static_cast<int>(std::ranges::count_if(touches_, &Touch::IsDown)); }

void Input::MarkAsDrag(int finger) {
  auto touch = std::ranges::find(touches_, finger, &Touch::finger);
  if (touch != touches_.end()) touch->isDrag = true;
}

bool Input::IsHeld(Key key) const { return Contains(held_, key); }
bool Input::WasPressed(Key key) const { return Contains(pressed_, key); }
bool Input::WasReleased(Key key) const { return Contains(released_, key); }

void Input::Advance() {
  // Comes first, so what listeners report now still counts for this frame.
  collecting_.Dispatch();
  std::erase_if(touches_, [](const Touch& touch) { return !touch.IsDown(); });
  for (Touch& touch : touches_) {
    touch.phase = TouchPhase::Stationary;
    touch.delta = {};
  }
  pressed_.clear();
  released_.clear();
  typed_ = std::exchange(nextTyped_, {});
  // The queue is emptied before the loop, so events that ApplyToFinger puts back wait for the next
  // frame instead of being applied again in this one.
  for (const Event& event : std::exchange(events_, {})) Apply(event);
}

void Input::Apply(const Event& event) {
  switch (event.kind) {
    case Event::KeyDown:
    case Event::KeyUp:
      return ApplyToKey(static_cast<Key>(event.number), event.kind == Event::KeyDown);
    case Event::CancelAll:
      // Keys lost this way don't show up in WasReleased.
      held_.clear();
      for (const Touch& touch : touches_) ApplyToFinger({Event::Cancel, touch.finger, {}});
      return;
    default:
      return ApplyToFinger(event);
  }
}

void Input::ApplyToFinger(const Event& event) {
  auto touch = std::ranges::find(touches_, event.number, &Touch::finger);
  if (touch == touches_.end()) {
    if (event.kind == Event::Press) touches_.push_back({event.number, TouchPhase::Began, event.position, {}});
    return;
  }
  // A press and a lift between two frames give Began in the first and Ended in the second. The
  // phase stays as it is, so later events of this finger are put back too, in their order.
  if (touch->phase == TouchPhase::Began || !touch->IsDown()) {
    events_.push_back(event);  // waits for the next frame, and so does all that this finger did later
    return;
  }
  switch (event.kind) {
    case Event::Move:
      touch->phase = TouchPhase::Moved;
      // Several moves add up: from 10 to 14 to 20 gives a delta of 10.
      touch->delta += event.position - touch->position;
      touch->position = event.position;
      return;
    case Event::Lift:
      touch->phase = TouchPhase::Ended;
      return;
    case Event::Press:  // nobody saw it go
      // The old touch is cancelled now, and the new press begins once that touch has been removed.
      events_.push_back(event);
      [[fallthrough]];
    default:
      touch->phase = TouchPhase::Canceled;
  }
}

void Input::ApplyToKey(Key key, bool isDown) {
  // This also drops the release of a key that CancelAll has already let go.
  if (isDown == IsHeld(key)) return;  // held keys repeat
  (isDown ? pressed_ : released_).push_back(key);
  if (isDown) {
    held_.push_back(key);
  } else {
    std::erase(held_, key);
  }
}

}  // namespace velkor
