/*
 * Builds the tween that drops a symbol into its cell and bounces it, for cascades and for reels
 * that let their result fall in.
 */
#include "games/slots/reels/reel_tumbler.h"

#include "games/slots/reels/reels_view.h"

namespace velkor::slots {

namespace {
constexpr float kTumbleSpeed = 2000;  // units a second
constexpr Vector3 kBounce{0, 20, 0};
constexpr double kBounceSeconds = 0.075;  // each way
}  // namespace

Tween FallAndBounce(GameObject& container, Vector3 target, double fallSeconds) {
  Tween fall(container, fallSeconds, Ease::QuadIn);
  fall.MoveTo(target);
  fall.Then(kBounceSeconds, Ease::CircOut).MoveTo(target + kBounce);
  return fall.Then(kBounceSeconds, Ease::CircOut).MoveTo(target);
}

Tween ReelTumbler::TumbleSymbol(const SymbolTumbleUpdate& update) {
  const ReelView& reel = reels_.GetReel(update.to.reelIndex);
  SlotSymbolView& view = reel.GetVisibleSymbol(update.to.symbolIndex);
  GameObject& container = view.Object();
  if (const int reelsAway = update.from.reelIndex - update.to.reelIndex; reelsAway != 0 && reels_.ReelCount() > 1) {
    // Moves the symbol back over the reel it came from: from reel 3 to reel 1 adds twice the
    // spacing. The gap between reels 0 and 1 stands for all, so this relies on even spacing.
    const Vector3 spacing = reels_.GetReelStopLocation(1, 0) - reels_.GetReelStopLocation(0, 0);
    container.SetLocalPosition(container.LocalPosition() + spacing * static_cast<float>(reelsAway));
  }
  const Vector3 target = reel.GetLocalVisibleSymbolPosition(update.to.symbolIndex);
  // Measured after the shift, so sideways distance counts: 600 units take 0.3 seconds.
  return view.Move(FallAndBounce(container, target, Length(target - container.LocalPosition()) / kTumbleSpeed));
}

}  // namespace velkor::slots
