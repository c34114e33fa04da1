#pragma once

#include "engine/scene/component.h"
#include "games/slots/wins/paylines/i_payline_view.h"

#include <vector>

namespace velkor::slots {

/// On the root of a segment's template, beside its sprite. The first child is an effect that flips with it.
class PaylineSegment final : public Component {
 public:
  void Init();
  void FlipX(bool flip);

 private:
  GameObject* Effect() const;
};

/// A payline assembled from ready-made pieces, one between each two neighbouring reels. The piece for a step of n rows
/// is entry n of "SegmentAssets". The pieces appear when they have loaded.
class PaylineSegmentView final : public IPaylineView {
 public:
  PaylineSegmentView(CoroutineRunner& runner, WinViews& views, GameObject& object, const PaylineConfig& line,
                     std::vector<Vector3> cells, const PaylinesConfig& paylines);

 private:
  Task<> CoBuildLine(std::vector<int> rows, std::vector<Vector3> cells, PaylineSegmentConfig segments);

  TaskScope tasks_;
};

}  // namespace velkor::slots
