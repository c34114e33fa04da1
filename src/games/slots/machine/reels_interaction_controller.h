#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/math.h"
#include "engine/scene/ref.h"
#include "games/forward.h"

#include <optional>
#include <vector>

namespace velkor::slots {

enum class SwipeState { NonSwipe, SwipeUp, SwipeDown };

/// Swipe to spin, if "ClientMeta" switches it on. The reels follow a drag; one symbol in their direction starts a spin
/// at once, one symbol against it when the finger lifts, and a shorter drag puts them back.
class ReelsInteractionController {
 public:
  using Dependencies = Uses<BasicSlotsModel, ui::CameraManager, ui::ClientConfigLoader, ui::RaycastManager, Scene,
                            SlotsLockingModel, ui::ViewLockerManager, WinningCombinationsController>;

  INJECT(ReelsInteractionController(Dependencies services, ReelsView& reels, BasicSlotsSignals& signals,
                                    CoroutineRunner& runner))
      : services_(services), reels_(reels), signals_(signals), tasks_(runner) {}

  /// After the reels are built.
  void Init();
  /// How the running spin was started.
  SwipeState GetSwipeState() const { return swipeState_; }

 private:
  struct Grab {
    int finger = 0, reelIndex = 0;
    Vector3 startPoint;
    Vector3 dragged;         // along the reel
    bool isHolding = false;  // pulled a whole symbol against the reel's direction
  };

  Task<> CoReadInput();
  bool TakesInput() const;
  void TryGrab(const Touch& touch);
  void Drag(const Touch& touch);
  void Swipe();
  void Release();
  void PutBack();
  Vector3 WorldPoint(const Touch& touch) const;

  Dependencies services_;
  ReelsView& reels_;
  BasicSlotsSignals& signals_;
  std::vector<Ref<BoxCollider>> colliders_;  // by reel
  std::optional<Grab> grab_;
  SwipeState swipeState_ = SwipeState::NonSwipe;
  Subscriptions subscriptions_;
  TaskScope tasks_;
};

}  // namespace velkor::slots
