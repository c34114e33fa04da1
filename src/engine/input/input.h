#pragma once

#include "base/async/signal.h"
#include "engine/forward.h"
#include "engine/input/key.h"
#include "engine/math.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

enum class TouchPhase : uint8_t { Began, Moved, Stationary, Ended, Canceled };

/// A finger on the screen, or the mouse while its button is down.
struct Touch {
  int finger = 0;  // the mouse is finger 0
  TouchPhase phase = TouchPhase::Began;
  Vector2 position;     // pixels from the lower left corner, as cameras take them
  Vector2 delta;        // since the frame before
  bool isDrag = false;  // something scrolls with it, so it presses nothing any more

  /// A touch that has ended or was cancelled is seen for one more frame.
  bool IsDown() const { return phase < TouchPhase::Ended; }
};

/// What the player does with fingers, mouse and keys, as each frame sees it: `scene.System<Input>()`.
class Input {
 public:
  explicit Input(Scene& scene);

  std::span<const Touch> Touches() const { return touches_; }
  /// Null when that finger isn't there.
  const Touch* FindTouch(int finger) const;
  /// For following a touch that began in an earlier frame: null when it was cancelled or is gone.
  const Touch* FindContinuingTouch(int finger) const;
  /// The touch that has begun in this frame, if no other finger is down.
  const Touch* FindSingleNewTouch() const;
  int CountHeldTouches() const;
  /// See `Touch::isDrag`.
  void MarkAsDrag(int finger);

  bool IsHeld(Key key) const;
  bool WasPressed(Key key) const;
  bool WasReleased(Key key) const;
  /// What was written in this frame, in UTF-8; "\b" takes a letter back, "\n" ends the line.
  const std::string& TypedText() const { return typed_; }
  /// Phones show their keyboard only while somebody wants text. Ask again when the player taps the field again.
  void WantText(bool isWanted) { textWanted_.Dispatch(isWanted); }

  // Whoever feeds it, the window or a test, reports what happens here; the next frame sees it. A finger that comes and
  // goes between two frames is there for one frame and lifted in the one after, so that no tap gets lost.
  void PressFinger(int finger, Vector2 position) { Report({Event::Press, finger, position}); }
  void MoveFinger(int finger, Vector2 position) { Report({Event::Move, finger, position}); }
  void LiftFinger(int finger) { Report({Event::Lift, finger, {}}); }
  /// The finger was lost, not lifted: nothing comes of what it began.
  void CancelFinger(int finger) { Report({Event::Cancel, finger, {}}); }
  void PressKey(Key key) { Report({Event::KeyDown, static_cast<int>(key), {}}); }
  void ReleaseKey(Key key) { Report({Event::KeyUp, static_cast<int>(key), {}}); }
  void Type(std::string_view text) { nextTyped_ += text; }
  /// The player has gone elsewhere: all fingers and keys are lost.
  void CancelAll() { Report({Event::CancelAll, 0, {}}); }

  /// Dispatched before each frame takes what was reported.
  ReadOnlySignal<>& Collecting() { return collecting_; }
  ReadOnlySignal<bool>& TextWanted() { return textWanted_; }

 private:
  struct Event {
    enum Kind : uint8_t { Press, Move, Lift, Cancel, KeyDown, KeyUp, CancelAll };
    Kind kind;
    int number;  // of the finger or key
    Vector2 position;
  };

  void Report(Event event) { events_.push_back(event); }
  void Advance();
  void Apply(const Event& event);
  void ApplyToFinger(const Event& event);
  void ApplyToKey(Key key, bool isDown);

  std::vector<Touch> touches_;
  std::vector<Key> held_, pressed_, released_;
  std::string typed_, nextTyped_;
  std::vector<Event> events_;
  Signal<> collecting_;
  Signal<bool> textWanted_;
  Subscription frames_;
};

}  // namespace velkor
