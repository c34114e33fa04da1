#pragma once

#include "base/async/task_loop.h"
#include "base/color.h"
#include "engine/animation/ease.h"
#include "engine/forward.h"
#include "engine/math.h"
#include "engine/scene/ref.h"

#include <coroutine>
#include <cstdint>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

namespace velkor {

class Spline;

enum class Space : uint8_t { Local, World };

namespace detail {

class TweenRun;

/// One value that is being animated.
class TweenChange {
 public:
  virtual ~TweenChange() = default;
  /// Looks where the value is now. With `swapEnds` it comes here from where it should go.
  virtual void Begin(bool swapEnds) = 0;
  virtual void Apply(float progress) = 0;
};

template <class T>
class TweenChangeOf final : public TweenChange {
 public:
  TweenChangeOf(std::function<T()> get, std::function<void(T)> set, T goal, bool isRelative = false)
      : get_(std::move(get)), set_(std::move(set)), to_(goal), isRelative_(isRelative) {}

  void Begin(bool swapEnds) override {
    from_ = get_();
    if (isRelative_) to_ = from_ + to_;
    if (swapEnds) std::swap(from_, to_);
  }
  void Apply(float progress) override { set_(progress == 1 ? to_ : from_ + (to_ - from_) * progress); }

 private:
  std::function<T()> get_;
  std::function<void(T)> set_;
  T from_{}, to_;
  bool isRelative_;
};

}  // namespace detail

/// Moves values over time: a scene object's place, a colour, any number. This is a handle; copies mean the same tween.
///
///   Tween(card, 0.3, Ease::BackOut).MoveTo({0, 320}).ScaleTo(1.2f).Start();
///   co_await Tween(card, 0.1).MoveBy({0, 20}).Then(0.2, Ease::BounceOut).MoveBy({0, -20});
///
/// A started tween runs once a frame, after the tasks, and ends when its target is destroyed. Waiting for one starts it
/// and then stops it together with the task that waits. Without either, only `Advance` moves it.
class Tween {
 public:
  /// Stands for a tween that has ended.
  Tween() = default;
  Tween(GameObject& target, double seconds, EaseCurve ease = Ease::QuadOut);
  /// Without a scene object it can only be moved by `Advance`.
  explicit Tween(double seconds, EaseCurve ease = Ease::QuadOut);

  // What changes, all at the same time.
  Tween& MoveTo(Vector3 position, Space space = Space::Local);
  Tween& MoveBy(Vector3 distance, Space space = Space::Local);
  /// The path leads through places, or through distances from where the object is.
  Tween& MoveAlong(Spline path, Space space = Space::Local, bool isRelative = false);
  Tween& ScaleTo(Vector3 scale);
  Tween& ScaleTo(float scale) { return ScaleTo({scale, scale, scale}); }
  Tween& ScaleBy(Vector3 added);
  /// In degrees, each angle the shorter way round.
  Tween& RotateTo(Vector3 degrees, Space space = Space::Local);
  /// In degrees; may be several turns.
  Tween& RotateBy(Vector3 degrees, Space space = Space::Local);
  /// Of a component with `GetColor` and `SetColor`.
  template <class T>
  Tween& ColorTo(T& component, Color color) {
    auto set = [ref = Ref<T>(component)](Color now) {
      if (ref) ref->SetColor(now);
    };
    return Add<Color>([ref = Ref<T>(component)] { return ref ? ref->GetColor() : Color(); }, std::move(set), color);
  }
  /// Any type with +, - and * by a float. `set` may use what lives as long as the target.
  template <class T>
  Tween& Value(T from, std::type_identity_t<T> to, std::type_identity_t<std::function<void(T)>> set) {
    return Add<T>([from] { return from; }, std::move(set), to);
  }

  /// What is asked for from here on begins when everything before has ended. So chains are made.
  Tween& Then(double seconds, EaseCurve ease = Ease::QuadOut);
  /// Lets the present part of the chain begin later.
  Tween& Delay(double seconds);
  /// The present part starts at the given values and ends at those that there are when it begins.
  Tween& SwapEnds();
  /// Moves on while game time is paused, too.
  Tween& Unscaled();
  /// Called when it has come to its end, but not when it was stopped or its target destroyed.
  Tween& WhenDone(std::function<void()> call);

  Tween& Start();
  /// Leaves everything where it is.
  void Stop();
  /// Jumps to the end.
  void Complete();
  /// Moves it by hand; answers whether it has ended.
  bool Advance(double seconds);

  /// Running means: not ended yet.
  TaskOutcome Outcome() const;
  bool IsRunning() const { return Outcome() == TaskOutcome::Running; }
  /// In seconds, delays included.
  double Elapsed() const;
  double Duration() const;

  class End;
  End operator co_await() const;

 private:
  template <class T>
  Tween& Add(std::function<T()> get, std::function<void(T)> set, T goal, bool isRelative = false) {
    return Add(std::make_unique<detail::TweenChangeOf<T>>(std::move(get), std::move(set), goal, isRelative));
  }
  Tween& Add(std::unique_ptr<detail::TweenChange> change);
  Tween& Move(Vector3 goal, Space space, bool isRelative);
  Tween& Scale(Vector3 goal, bool isRelative);

  std::shared_ptr<detail::TweenRun> run_;
};

/// Waits for the end of a tween, and answers how it came.
class [[nodiscard]] Tween::End {
 public:
  explicit End(const Tween& tween);
  End(const End&) = delete;
  End& operator=(const End&) = delete;
  ~End() {
    if (isOwner_) tween_.Stop();
  }

  bool await_ready() const noexcept { return false; }
  template <class Promise>
  bool await_suspend(std::coroutine_handle<Promise> frame) {
    detail::StartedTask& task = frame.promise().Started();
    if (!tween_.IsRunning()) return task.IsStopping();
    WakeAtEnd(task.Wait());
    return true;
  }
  TaskOutcome await_resume() const { return tween_.Outcome(); }

 private:
  void WakeAtEnd(detail::WakeUp waiter);
  Tween tween_;
  bool isOwner_;  // it runs because of this wait
};

inline Tween::End Tween::operator co_await() const { return End(*this); }

}  // namespace velkor
