#pragma once

#include "games/forward.h"
#include "games/slots/reels/reel_view.h"

#include <memory>
#include <string>
#include <vector>

namespace velkor::slots {

/// Base of the reels that don't scroll a strip: at the stop, fresh positions with the result replace the old ones.
class InPlaceReelView : public ReelView {
 public:
  void Init(const std::vector<std::string>& reelStripSymbols) override;
  Task<> CoBounceToStop() override;
  void FrozenSpinStop() override;
  /// Only logs: these reels land on their result, and have no strip to move.
  TaskHandle NudgeReel(int durationMs) override;
  void RecycleRemovedSymbols() override;

 protected:
  InPlaceReelView(std::unique_ptr<SlotSymbolViews> symbols, const LatestSpinSource& latestSpin);

  /// Of all positions from the top, padding included.
  std::vector<int> Rows() const;
  void CleanDirtySymbols();
  /// Puts a spare with the landing symbol on that row, and sets the old position aside.
  SlotSymbolView& ReplaceRow(int row);
  void ReturnReplacedToPool();

 private:
  void ShowLandingPlayfield();

  const LatestSpinSource& latestSpin_;
  std::vector<Ref<SlotSymbolView>> replaced_;
};

}  // namespace velkor::slots
