/*
 * Keeps the running movers of a scene in one list and moves them all in the animation step of each
 * frame.
 */
#include "engine/animation/mover.h"

#include "base/log/log.h"
#include "engine/scene/scene.h"

namespace velkor {

void Mover::StartMoving(Scene& scene) {
  movers_ = &scene.System<Movers>();
  startFrame_ = scene.Clock().Frame();
  movers_->all_.Add(*this, place_);
}

void Mover::StopMoving() {
  // Null until the first start, so stopping before that does nothing.
  if (movers_) movers_->all_.Remove(place_);
}

Movers::Movers(Scene& scene)
    : clock_(scene.Clock()), frames_(scene.Frames().At(FrameStep::Animation).AddListener([this] { MoveAll(); })) {}

void Movers::MoveAll() {
  all_.ForEach([this](Mover& mover) {
    float seconds = mover.isUnscaled_ ? clock_.UnscaledDeltaTime() : clock_.DeltaTime();
    // One that began earlier in this very frame shows its first state before time counts.
    if (mover.startFrame_ == clock_.Frame()) seconds = 0;
    // Caught for each mover, so that one failure doesn't hold up the others.
    try {
      mover.Move(seconds);
    } catch (const std::exception& error) {
      Logger::Get("ENGINE").Error(error, "An animation failed:");
    }
  });
}

}  // namespace velkor
