/*
 * Turns a touch on the reels into a swipe that asks for a spin. Init gives each reel a collider
 * and starts CoReadInput, which looks once a frame: without a grab for a new touch, and with one
 * for whether to drag, swipe or put back. Swipe and PutBack both end the grab through Release. The
 * swipe state outlives the grab, until the slot waits for input again or the attempt to spin
 * fails.
 */
#include "games/slots/machine/reels_interaction_controller.h"

#include "engine/draw/camera.h"
#include "engine/input/box_collider.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/slots_locking_model.h"
#include "games/slots/reels/reels_view.h"
#include "games/slots/wins/winning_combinations_controller.h"
#include "ui/client_config_loader.h"
#include "ui/view_locker_manager.h"
#include "ui/viewport/camera_manager.h"
#include "ui/widgets/raycast_manager.h"

namespace velkor::slots {

namespace {

BoxCollider& AddCollider(const ReelView& reel) {
  const ReelModel& model = reel.Model();
  // A centre without a size, or the reverse, is ignored: both defaults apply then.
  const bool isConfigured = model.colliderCenter && model.colliderSize;
  // The middle of the rows when the first is at 0 and the others lie below. Three rows 200 apart
  // give 200 * (1 - 3) / 2 = -200, halfway between 0 and -400.
  const float middle = Length(model.symbolOffset) * static_cast<float>(1 - model.rows) / 2;
  auto& collider = reel.GetGameObject().AddComponent<BoxCollider>();
  collider.SetCenter(isConfigured ? *model.colliderCenter : Vector3(0, middle, 0));
  collider.SetSize(isConfigured ? *model.colliderSize : Vector3(250, 1000, 2));
  collider.SetEnabled(false);
  return collider;
}

}  // namespace

void ReelsInteractionController::Init() {
  if (!services_.Get<ui::ClientConfigLoader>().ClientMetaConfig().swipeToSpin) return;
  for (int i = 0; i < reels_.ReelCount(); ++i) colliders_.emplace_back(AddCollider(reels_.GetReel(i)));
  subscriptions_ += signals_.spinStateChangedSignal.AddListener([this](SpinState, SpinState state) {
    if (state == SpinState::WaitingForInput) {
      swipeState_ = SwipeState::NonSwipe;
    } else if (grab_) {
      // For a spin that starts another way while a finger holds a reel. A swipe has released its
      // grab before it dispatches its signal, so its own spin doesn't end up here.
      PutBack();
    }
  });
  subscriptions_ += signals_.trySpinFailSignal.AddListener([this] {
    // Swipe leaves the reels where the drag took them, so a spin that fails has to scroll them
    // back. Failures without a swipe don't touch the reels.
    if (swipeState_ != SwipeState::NonSwipe) PutBack();
    swipeState_ = SwipeState::NonSwipe;
  });
  tasks_.Start(CoReadInput());
}

bool ReelsInteractionController::TakesInput() const {
  return services_.Get<BasicSlotsModel>().CurrentSpinState() == SpinState::WaitingForInput &&
         !services_.Get<ui::ViewLockerManager>().IsLocked() && !services_.Get<SlotsLockingModel>().IsLocked();
}

Task<> ReelsInteractionController::CoReadInput() {
  const Input& input = services_.Get<Scene>().System<Input>();
  for (;;) {
    co_await NextFrame();
    if (!grab_) {
      if (const Touch* touch = input.FindSingleNewTouch(); touch && TakesInput()) TryGrab(*touch);
      continue;
    }
    // Asked again in each frame, so a lock that comes during a drag gives null and puts the reels
    // back. A touch that is found but no longer down has just been lifted.
    const Touch* touch = TakesInput() ? input.FindContinuingTouch(grab_->finger) : nullptr;
    if (touch && touch->IsDown()) {
      Drag(*touch);
    } else if (touch && grab_->isHolding) {
      Swipe();
    } else {
      PutBack();
    }
  }
}

void ReelsInteractionController::TryGrab(const Touch& touch) {
  for (int i = 0; i < std::ssize(colliders_) && !grab_; ++i) {
    if (!colliders_[i]) continue;
    // Enabled only for this test, so that it never takes a touch from a button that overlaps the reel.
    colliders_[i]->SetEnabled(true);
    if (services_.Get<ui::RaycastManager>().Raycast(*colliders_[i], touch.position)) {
      grab_ = Grab{.finger = touch.finger, .reelIndex = i, .startPoint = WorldPoint(touch), .dragged = {}};
      // Release shows them again, and each end of a grab goes through it.
      services_.Get<WinningCombinationsController>().HideCyclingWinningCombinations();
    }
    colliders_[i]->SetEnabled(false);
  }
}

void ReelsInteractionController::Drag(const Touch& touch) {
  const Vector3 offset = reels_.GetReel(grab_->reelIndex).Model().symbolOffset;
  // Only movement along the reel counts. With an offset of (0, -200) and a finger moved by (30,
  // -120), the distance is 120, so the reels scroll by (0, -120).
  const float distance = Dot(WorldPoint(touch) - grab_->startPoint, Normalized(offset));
  grab_->dragged = Normalized(offset) * distance;
  // While this is set the reels stop following. Moving back to less than a symbol clears it and
  // the drag goes on.
  grab_->isHolding = distance <= -Length(offset);
  if (distance >= Length(offset)) {
    Swipe();
  } else if (!grab_->isHolding) {
    reels_.ManualScroll(grab_->dragged);
  }
}

void ReelsInteractionController::Swipe() {
  // Reads the grab before Release clears it. The signal comes last, so its listeners find the new
  // swipe state and no grab.
  swipeState_ = grab_->dragged.y > 0 ? SwipeState::SwipeUp : SwipeState::SwipeDown;
  Release();
  signals_.inputSwipeSignal.Dispatch();
}

void ReelsInteractionController::Release() {
  grab_.reset();
  services_.Get<WinningCombinationsController>().UnhideCyclingWinningCombinations();
}

// Works without a grab too, as after a failed swipe.
void ReelsInteractionController::PutBack() {
  reels_.ManualScroll({});
  Release();
}

Vector3 ReelsInteractionController::WorldPoint(const Touch& touch) const {
  return services_.Get<ui::CameraManager>().MainCamera().ScreenToWorld({touch.position.x, touch.position.y, 0});
}

}  // namespace velkor::slots
