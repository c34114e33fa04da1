/*
 * Changes values over time in chains of parts. `Tween` is a handle on a shared `TweenRun`, and its
 * building calls add to the last part of the chain. Once started, a run is held by its scene's
 * `Tweens`, which steps it each frame through `Run` and `Advance`; by hand, `Advance` is called
 * directly. Each way to finish, stop or fail leads through `End`, which settles the outcome once.
 */
#include "engine/animation/tween.h"

#include "base/log/log.h"
#include "engine/animation/mover.h"
#include "engine/animation/spline.h"
#include "engine/scene/scene.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <limits>
#include <stdexcept>
#include <vector>

namespace velkor {
namespace detail {

/// A chain of parts, each with what changes in it.
class TweenRun final : public std::enable_shared_from_this<TweenRun> {
 public:
  explicit TweenRun(GameObject* target) : target_(target), object_(target) {}

  GameObject& Target() const {
    if (!object_) throw std::logic_error("This tween has no scene object to change");
    return *object_;
  }

  struct Part {
    double seconds;
    EaseCurve ease;
    double delay = 0;
    // Read when the part begins, so it holds for all changes of the part, whether added before or
    // after `SwapEnds`.
    bool swapEnds = false;
    std::vector<std::unique_ptr<TweenChange>> changes;
    double Length() const { return delay + seconds; }
  };

  bool Advance(double seconds);
  void Start();
  /// The frame's step of a started tween.
  void Run();
  void End(TaskOutcome outcome);
  void SetUnscaled();

  std::vector<Part> parts;
  std::function<void()> whenDone;
  std::vector<WakeUp> waiters;
  bool isMoved = false;  // by the frames or by hand
  TaskOutcome outcome = TaskOutcome::Running;
  double elapsed = 0;

 private:
  double Now() const;

  Ref<GameObject> target_;
  GameObject* object_;
  // Also the mark that `Start` has run; `Now` must not be called while it is null.
  const FrameClock* clock_ = nullptr;  // once started
  bool isUnscaled_ = false;
  double lastTime_ = 0;
  size_t part_ = 0;
  // The sum of the lengths of all parts that are over, on the same scale as `elapsed`.
  double partBegin_ = 0;
  bool hasPartBegun_ = false;
};

namespace {

/// Sums of frame times miss the last frame by less than this.
constexpr double kTolerance = 1e-6;

/// The started tweens of a scene.
class Tweens {
 public:
  explicit Tweens(Scene& scene) {
    scene.System<Movers>();  // comes first, so that tweens override clips
    frames_ = scene.Frames().At(FrameStep::Animation).AddListener([this] { Run(); });
  }
  ~Tweens() {
    // The list is moved out first, so nothing that a woken waiter does can change the one being
    // walked.
    for (const std::shared_ptr<TweenRun>& run : std::exchange(runs_, {})) run->End(TaskOutcome::Stopped);
  }

  void Add(std::shared_ptr<TweenRun> run) { runs_.push_back(std::move(run)); }

 private:
  void Run() {
    // The end is fixed beforehand: tweens added during this loop take their first step in the next
    // frame. An index is used because adding may move the vector's storage. Ended runs are removed
    // only after the loop, so that the indices stay valid.
    for (size_t i = 0, end = runs_.size(); i < end; ++i) {
      const std::shared_ptr<TweenRun> run = runs_[i];  // running it may add others
      run->Run();
    }
    std::erase_if(runs_, [](const std::shared_ptr<TweenRun>& run) { return run->outcome != TaskOutcome::Running; });
  }

  std::vector<std::shared_ptr<TweenRun>> runs_;
  Subscription frames_;
};

/// An object's place in its parent, or its scale. With swapped ends it returns to where others have put the object
/// meanwhile, such as when the screen has turned.
class TransformChange final : public TweenChange {
 public:
  using Getter = Vector3 (GameObject::*)() const;
  using Setter = void (GameObject::*)(Vector3);

  TransformChange(GameObject& object, Getter get, Setter set, Vector3 goal, bool isRelative)
      : object_(object), get_(get), set_(set), to_(goal), isRelative_(isRelative) {}

  // A relative goal is added to the start here, so this must happen only once for each change.
  // Moving by 20 from 100 goes from 100 to 120; with swapped ends from 120 to 100.
  void Begin(bool swapEnds) override {
    from_ = last_ = (object_.*get_)();
    if (isRelative_) to_ += from_;
    isReturning_ = swapEnds;
    if (swapEnds) std::swap(from_, to_);
  }
  void Apply(float progress) override {
    const Vector3 now = (object_.*get_)();
    // A place other than the one last written was set by someone else and becomes the new goal. If
    // a return from 120 to 100 finds the object at 300, progress 0.75 puts it at 120 + 180 * 0.75
    // = 255.
    if (isReturning_ && now != last_) to_ = now;
    // At 1 the goal itself is taken, free of rounding.
    last_ = progress == 1 ? to_ : from_ + (to_ - from_) * progress;
    (object_.*set_)(last_);
  }

 private:
  GameObject& object_;
  Getter get_;
  Setter set_;
  Vector3 from_, to_, last_;
  bool isRelative_, isReturning_ = false;
};

class PathChange final : public TweenChange {
 public:
  PathChange(GameObject& object, Spline path, Space space, bool isRelative)
      : object_(object), path_(std::move(path)), space_(space), isRelative_(isRelative) {}

  void Begin(bool swapEnds) override {
    isBackwards_ = swapEnds;
    // Read when the part begins, so a path later in a chain starts from where the parts before it
    // have led.
    if (isRelative_) start_ = space_ == Space::Local ? object_.LocalPosition() : object_.Position();
  }
  void Apply(float progress) override {
    // An ease may overshoot: progress 1.1 becomes -0.1 when going backwards, and `Spline::At` goes
    // straight on there.
    const Vector3 place = start_ + path_.At(isBackwards_ ? 1 - progress : progress);
    space_ == Space::Local ? object_.SetLocalPosition(place) : object_.SetPosition(place);
  }

 private:
  GameObject& object_;
  Spline path_;
  Space space_;
  bool isRelative_, isBackwards_ = false;
  Vector3 start_;
};

class RotationChange final : public TweenChange {
 public:
  RotationChange(GameObject& object, Vector3 degrees, Space space, bool isRelative)
      : object_(object), degrees_(degrees), space_(space), isRelative_(isRelative) {}

  void Begin(bool swapEnds) override {
    from_ = space_ == Space::Local ? object_.LocalRotation() : object_.Rotation();
    const Vector3 way = degrees_ - from_;
    // From 350 to 10 the way is -340, which `Shorter` makes 20, so the turn ends at 370 instead of
    // spinning back. Relative degrees are taken as they are, so 720 makes two turns.
    to_ = from_ + (isRelative_ ? degrees_ : Vector3(Shorter(way.x), Shorter(way.y), Shorter(way.z)));
    if (swapEnds) std::swap(from_, to_);
  }
  void Apply(float progress) override {
    const Vector3 degrees = Lerp(from_, to_, progress);
    space_ == Space::Local ? object_.SetLocalRotation(degrees) : object_.SetRotation(degrees);
  }

 private:
  // The result lies from -180 to 180.
  static float Shorter(float degrees) { return std::remainder(degrees, 360.0f); }

  GameObject& object_;
  Vector3 degrees_, from_, to_;
  Space space_;
  bool isRelative_;
};

}  // namespace

// One step may pass through several parts, each brought to its end before the next begins. With
// parts of 0.1 and 0.2 seconds, a first step of 0.15 completes the first and leaves 0.05 for the
// second, a quarter of its time. Answers true once the tween has ended, for whatever reason.
bool TweenRun::Advance(double seconds) {
  isMoved = true;
  elapsed += seconds;
  // A setter or `whenDone` may drop the last handle; this keeps the run alive until the loop is
  // done.
  const auto keep = shared_from_this();
  while (outcome == TaskOutcome::Running) {
    // Asked before each part is touched, since changes hold plain references to the object.
    if (target_.IsGone()) {
      End(TaskOutcome::Stopped);
      break;
    }
    if (part_ == parts.size()) {
      End(TaskOutcome::Finished);
      break;
    }
    Part& part = parts[part_];
    const double time = elapsed - partBegin_ - part.delay;
    // Still in the delay. Nothing has been read yet, so the object may be moved until the part
    // begins.
    if (time < -kTolerance) return false;
    // Start values are read only now, after the preceding part has put its final ones in place.
    if (!std::exchange(hasPartBegun_, true)) {
      for (const auto& change : part.changes) change->Begin(part.swapEnds);
    }
    // A part of 0 seconds is over at once, which also keeps the division below from dividing by
    // zero.
    const bool isOver = time + kTolerance >= part.seconds;
    const float progress = part.ease(isOver ? 1 : static_cast<float>(std::max(time, 0.0) / part.seconds));
    for (const auto& change : part.changes) change->Apply(progress);
    // A setter may have stopped the tween meanwhile, so the outcome is looked at again.
    if (!isOver) return outcome != TaskOutcome::Running;
    partBegin_ += part.Length();
    hasPartBegun_ = false;
    ++part_;
  }
  return true;
}

double TweenRun::Now() const { return isUnscaled_ ? clock_->UnscaledTime() : clock_->Time(); }

void TweenRun::SetUnscaled() {
  isUnscaled_ = true;
  // Takes the new clock's time as the base; otherwise the next step would be the difference
  // between two clocks.
  if (clock_) lastTime_ = Now();
}

void TweenRun::Start() {
  // A second start does nothing, and an ended tween cannot be started again.
  if (clock_ || outcome != TaskOutcome::Running) return;
  if (target_.IsGone()) return End(TaskOutcome::Stopped);
  // Throws when the tween was made without a scene object, before anything has been changed.
  Scene& scene = Target().GetScene();
  clock_ = &scene.Clock();
  lastTime_ = Now();
  isMoved = true;
  scene.System<Tweens>().Add(shared_from_this());
}

// Steps by the time since the last call. An exception from a setter or callback ends only this
// tween, so that the others of the scene still get their step.
void TweenRun::Run() {
  if (outcome != TaskOutcome::Running) return;
  const double seconds = Now() - std::exchange(lastTime_, Now());
  try {
    Advance(seconds);
  } catch (const std::exception& error) {
    Logger::Get("ENGINE").Error(error, "A tween failed:");
    End(TaskOutcome::Failed);
  }
}

// The outcome is set before anyone is told, so calls of `End` from a waiter or callback return at
// once. Waiters wake first, then `whenDone` is called if the tween has finished. Both are emptied
// in any case, which also releases a handle on this very tween that the callback may hold.
void TweenRun::End(TaskOutcome how) {
  if (outcome != TaskOutcome::Running) return;
  outcome = how;
  for (WakeUp& waiter : std::exchange(waiters, {})) waiter.Now();
  const std::function<void()> call = std::exchange(whenDone, {});
  if (how == TaskOutcome::Finished && call) call();
}

}  // namespace detail

using detail::TweenRun;

Tween::Tween(GameObject& target, double seconds, EaseCurve ease) : run_(std::make_shared<TweenRun>(&target)) {
  // Makes the first part, so that `parts.back()` exists for all the building calls.
  Then(seconds, std::move(ease));
}
Tween::Tween(double seconds, EaseCurve ease) : run_(std::make_shared<TweenRun>(nullptr)) {
  Then(seconds, std::move(ease));
}

Tween& Tween::Add(std::unique_ptr<detail::TweenChange> change) {
  run_->parts.back().changes.push_back(std::move(change));
  return *this;
}

// Only the local variant uses `TransformChange` and so follows an object that others move during a
// swapped tween; the world variant keeps the ends read at its beginning.
Tween& Tween::Move(Vector3 goal, Space space, bool isRelative) {
  GameObject& object = run_->Target();
  if (space == Space::World) {
    return Add<Vector3>([&object] { return object.Position(); }, [&object](Vector3 now) { object.SetPosition(now); },
                        goal, isRelative);
  }
  return Add(std::make_unique<detail::TransformChange>(object, &GameObject::LocalPosition,
                                                       &GameObject::SetLocalPosition, goal, isRelative));
}
Tween& Tween::MoveTo(Vector3 position, Space space) { return Move(position, space, false); }
Tween& Tween::MoveBy(Vector3 distance, Space space) { return Move(distance, space, true); }
Tween& Tween::MoveAlong(Spline path, Space space, bool isRelative) {
  return Add(std::make_unique<detail::PathChange>(run_->Target(), std::move(path), space, isRelative));
}

Tween& Tween::Scale(Vector3 goal, bool isRelative) {
  return Add(std::make_unique<detail::TransformChange>(run_->Target(), &GameObject::LocalScale,
                                                       &GameObject::SetLocalScale, goal, isRelative));
}
Tween& Tween::ScaleTo(Vector3 scale) { return Scale(scale, false); }
Tween& Tween::ScaleBy(Vector3 added) { return Scale(added, true); }

Tween& Tween::RotateTo(Vector3 degrees, Space space) {
  return Add(std::make_unique<detail::RotationChange>(run_->Target(), degrees, space, false));
}
Tween& Tween::RotateBy(Vector3 degrees, Space space) {
  return Add(std::make_unique<detail::RotationChange>(run_->Target(), degrees, space, true));
}

Tween& Tween::Then(double seconds, EaseCurve ease) {
  run_->parts.emplace_back(seconds, std::move(ease));
  return *this;
}
Tween& Tween::Delay(double seconds) {
  // Delays add up: two of 0.1 make the current part wait 0.2 seconds.
  run_->parts.back().delay += seconds;
  return *this;
}
Tween& Tween::SwapEnds() {
  run_->parts.back().swapEnds = true;
  return *this;
}
Tween& Tween::Unscaled() {
  run_->SetUnscaled();
  return *this;
}
Tween& Tween::WhenDone(std::function<void()> call) {
  // There is one callback; a later one replaces it.
  run_->whenDone = std::move(call);
  return *this;
}

Tween& Tween::Start() {
  run_->Start();
  return *this;
}
void Tween::Stop() {
  if (run_) run_->End(TaskOutcome::Stopped);
}
// An infinite step makes each remaining part count as over, so all of them begin and apply their
// final values in order, and `whenDone` is called.
void Tween::Complete() { Advance(std::numeric_limits<double>::infinity()); }
bool Tween::Advance(double seconds) { return !run_ || run_->Advance(seconds); }

TaskOutcome Tween::Outcome() const { return run_ ? run_->outcome : TaskOutcome::Finished; }
// Capped, since the last step usually overshoots and `Complete` leaves infinity here.
double Tween::Elapsed() const { return run_ ? std::min(run_->elapsed, Duration()) : 0; }
double Tween::Duration() const {
  double sum = 0;
  if (run_) {
    for (const TweenRun::Part& part : run_->parts) sum += part.Length();
  }
  return sum;
}

// Ownership is decided before `Start` marks the run as moved. A tween already started or moved by
// hand is only waited for, and goes on when the waiting task is stopped.
Tween::End::End(const Tween& tween) : tween_(tween), isOwner_(tween_.run_ && !tween_.run_->isMoved) {
  if (isOwner_) tween_.Start();
}
// `await_suspend` comes here only for a running tween, so `run_` is not null.
void Tween::End::WakeAtEnd(detail::WakeUp waiter) { tween_.run_->waiters.push_back(std::move(waiter)); }

}  // namespace velkor
