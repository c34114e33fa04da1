#pragma once

#include "base/reflect/inject.h"
#include "engine/animation/tween.h"
#include "games/forward.h"

namespace velkor::slots {

struct SymbolTumbleUpdate;

/// Moves one symbol of a cascade to its new cell, after the reel's column has been rearranged. The default body moves
/// nothing, for reels whose event sequences do it.
class IReelTumbler {
 public:
  virtual ~IReelTumbler() = default;

  virtual Tween TumbleSymbol(const SymbolTumbleUpdate&) { return {}; }
};

class ReelTumbler final : public IReelTumbler {
 public:
  INJECT(ReelTumbler(const ReelsView& reels)) : reels_(reels) {}

  Tween TumbleSymbol(const SymbolTumbleUpdate& update) override;

 private:
  const ReelsView& reels_;
};

/// A symbol's accelerating fall to that place, and its bounce. It hasn't been started.
Tween FallAndBounce(GameObject& container, Vector3 target, double fallSeconds);

}  // namespace velkor::slots
