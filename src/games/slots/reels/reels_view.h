#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "games/forward.h"
#include "games/slots/reels/reel_view.h"

#include <memory>
#include <vector>

namespace velkor::slots {

class ReelStopper;
class SlotsReelFactory;

/// All reels of a slot: builds them under the view "reels", and starts and stops them one after another.
///
///   co_await reels.CoStartSpin(false);
///   … the reply becomes the latest spin …
///   co_await reels.StopSpin();
///
/// Layers up to `SymbolBlocker` are clipped to the reel window. An unknown reel index throws `std::out_of_range`.
class ReelsView {
 public:
  using Dependencies = Uses<>;

  INJECT(ReelsView(const ReelsModel& reelsModel, Scene& scene, ui::ViewContainer& views,
                   SlotsSymbolFactory& symbolFactory, const SlotsReelFactory& reelFactory,
                   const ReelStripsModel& strips, const FreeSpinsModel& freeSpins, SubSymbolController& subSymbols,
                   ReelEventsController& reelEvents, ReelStopper& stopper, Dependencies services,
                   CoroutineRunner& runner));
  virtual ~ReelsView();

  /// Loads the symbols and builds the reels; until then there are none.
  Task<> CoInit();

  /// Ends when the last reel has been started; frozen reels stay still.
  virtual Task<> CoStartSpin(bool skipWindUp);
  /// Ends when every reel shows the latest result, whatever fails on the way.
  virtual TaskHandle StopSpin();

  void HideReels();
  Task<> CoIntroReelsDropIn();
  Task<> CoOutroReelsRiseOut();
  TaskHandle NudgeReel(int reelIndex, int durationMs) { return GetReel(reelIndex).NudgeReel(durationMs); }
  void ManualScroll(Vector3 offset);
  /// Shows a playfield at once.
  void SetReels(const SlotsPlayfield& playfield);

  int ReelCount() const { return static_cast<int>(reels_.size()); }
  ReelView& GetReel(int reelIndex) const { return *reels_.at(reelIndex); }
  /// Where a cell rests, relative to the centre of the screen.
  Vector3 GetReelStopLocation(int reelIndex, int stopIndex) const;
  Vector3 GetGlobalVisibleSymbolPosition(int reelIndex, int symbolIndex) const;
  /// Of a position's container. Throws `std::invalid_argument` when it is not in the window.
  SymbolCoordinate GetSymbolCoordinate(const GameObject& symbol) const;

  // Both give the reel its current strip; see `ReelView::GetMappedSymbols` and `UpdateReel`.
  SymbolsByRow GetWillSwapSymbols(int reelIndex);
  SymbolsByRow UpdateReelStrip(int reelIndex);

  // One step of a cascade, in this order; the reels' own `Tumble` comes second.
  void RecycleSubSymbolsPreTumble();
  void UpdateForTumble(const Tumble& tumble);
  void RecycleRemovedSymbols();

 private:
  void ClipToWindow(GameObject& root) const;
  Task<> CoStartReels(bool skipWindUp);
  Task<> CoStartReel(ReelView& reel, bool skipWindUp);
  Task<> CoStopSpin();
  Task<> CoDropIn(ReelView& reel);

  const ReelsModel& reelsModel_;
  Scene& scene_;
  ui::ViewContainer& views_;
  SlotsSymbolFactory& symbolFactory_;
  const SlotsReelFactory& reelFactory_;
  const ReelStripsModel& strips_;
  const FreeSpinsModel& freeSpins_;
  SubSymbolController& subSymbols_;
  ReelEventsController& reelEvents_;
  ReelStopper& stopper_;
  Dependencies services_;

  std::vector<std::unique_ptr<ReelView>> reels_;
  TaskHandle starting_;
  Subscriptions listeners_;
  TaskScope tasks_;
};

}  // namespace velkor::slots
