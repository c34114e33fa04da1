#include "engine/animation/mover.h"

#include "base/log.h"
#include "engine/scene.h"

namespace velkor {

class Movers {
 public:
  explicit Movers(Scene& scene)
      : clock_(scene.Clock()), frames_(scene.Frames().At(FrameStep::Animation).AddListener([this] { MoveAll(); })) {}

  void Add(Mover& mover) {
    mover.startFrame_ = clock_.Frame();
    all_.Add(mover, mover.place_);
  }
  void Remove(Mover& mover) { all_.Remove(mover.place_); }

 private:
  void MoveAll() {
    all_.ForEach([this](Mover& mover) {
      float seconds = mover.isUnscaled_ ? clock_.UnscaledDeltaTime() : clock_.DeltaTime();
      if (mover.startFrame_ == clock_.Frame()) seconds = 0;
      try {
        mover.Move(seconds);
      } catch (const std::exception& error) {
        Logger::Get("ENGINE").Error(error, "An animation failed:");
      }
    });
  }

  const FrameClock& clock_;
  ActiveList<Mover> all_;
  Subscription frames_;
};

void Mover::StartMoving(Scene& scene) {
  movers_ = &scene.System<Movers>();
  movers_->Add(*this);
}

void Mover::StopMoving() {
  if (movers_) movers_->Remove(*this);
}

}  // namespace velkor
