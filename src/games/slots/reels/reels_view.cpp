/*
 * Builds the reels of a slot and runs what concerns them together: staggered starts, the stop,
 * intro, outro and tumbles. `CoInit` must finish first, since it fills the list that the other
 * methods walk or index. A spin start is kept as a task, and the stop waits for it before it hands
 * the reels to the stopper. Symbols attached to the reels belong to a separate controller, which
 * is told at each stage what the reels do.
 */
#include "games/slots/reels/reels_view.h"

#include "base/log/static_logger.h"
#include "engine/draw/clip_rectangle.h"
#include "games/slots/model/free_spins_model.h"
#include "games/slots/reels/reel_events_controller.h"
#include "games/slots/reels/slots_reel_factory.h"
#include "games/slots/reels/stopping/reel_stopper.h"
#include "games/slots/reels/strips/reel_strips_model.h"
#include "games/slots/reels/sub_symbol_controller.h"
#include "games/slots/reels/symbols/slots_symbol_factory.h"
#include "ui/elements/views/view_container.h"

#include <fmt/format.h>

namespace velkor::slots {

ReelsView::ReelsView(const ReelsModel& reelsModel, Scene& scene, ui::ViewContainer& views,
                     SlotsSymbolFactory& symbolFactory, const SlotsReelFactory& reelFactory,
                     const ReelStripsModel& strips, const FreeSpinsModel& freeSpins, SubSymbolController& subSymbols,
                     ReelEventsController& reelEvents, ReelStopper& stopper, Dependencies services,
                     CoroutineRunner& runner)
    : reelsModel_(reelsModel),
      scene_(scene),
      views_(views),
      symbolFactory_(symbolFactory),
      reelFactory_(reelFactory),
      strips_(strips),
      freeSpins_(freeSpins),
      subSymbols_(subSymbols),
      reelEvents_(reelEvents),
      stopper_(stopper),
      services_(services),
      tasks_(runner) {}

ReelsView::~ReelsView() = default;

Task<> ReelsView::CoInit() {
  // Must come first: `BuildReel` throws while the symbols aren't loaded.
  co_await symbolFactory_.LoadSymbols();
  GameObject& root = scene_.Create("reels", nullptr, &services_.Container());
  views_.AnchorGameObject(root, AnchorLocation::MiddleCenter, {});
  subSymbols_.Init(scene_.Create("subsymbols", &root));
  // Built in index order, so that a reel's place in `reels_` is its index, as `GetReel` expects.
  for (int i = 0; i < reelsModel_.ReelCount(); ++i) {
    ReelView& reel = *reels_.emplace_back(reelFactory_.BuildReel(root, i));
    listeners_ += reel.LandingSymbolCreated().AddListener(
        std::bind_front(&SubSymbolController::UpdateLandingSubSymbols, &subSymbols_));
    listeners_ += reel.LandedSymbolCycled().AddListener(
        std::bind_front(&SubSymbolController::CycleLandedSubSymbols, &subSymbols_));
  }
  // Without reels there is no cell 0, 0 from which the window could start.
  if (!reels_.empty()) ClipToWindow(root);
}

void ReelsView::ClipToWindow(GameObject& root) const {
  // Starts as a point on the first reel rather than at the origin, which need not lie in the
  // window.
  Bounds window{GetReelStopLocation(0, 0), GetReelStopLocation(0, 0)};
  for (const auto& reel : reels_) {
    const ReelModel& model = reel->Model();
    // Half a pitch before the centre of the first cell is its outer edge. With a pitch of (0,
    // -200) and a zero position of (0, 200), the edge lies at y = 300.
    const Vector3 start = model.zeroPosition - model.symbolOffset / 2;
    // Only the ends of a reel need clipping; the sides get a margin for wide symbols.
    const Vector3 margin = 2 * Vector3(model.symbolOffset.y, model.symbolOffset.x);
    // Swapping x and y turns the pitch across the reel: (0, -200) gives a margin of (-400, 0), so
    // these two points lie 400 to either side.
    window.Include(start - margin);
    window.Include(start + margin);
    // Row `rows` is one past the last, so measured from the first cell's edge it gives the far
    // edge of the last cell.
    window.Include(start + reel->GetLocalVisibleSymbolPosition(model.rows));
  }
  auto& clip = root.AddComponent<ClipRectangle>();
  clip.SetArea(window.XY());
  clip.SetLastLayer(SortingLayer::SymbolBlocker);
}

Task<> ReelsView::CoStartSpin(bool skipWindUp) {
  starting_ = tasks_.Start(CoStartReels(skipWindUp));
  co_await starting_;
}

// The delays add up, since each is waited for in turn: 0, 200 and 200 ms start the reels at 0, 200
// and 400 ms. The reels' own starts aren't awaited, so this ends while they may still be winding
// up. Skipping the wind-up skips the delays too.
Task<> ReelsView::CoStartReels(bool skipWindUp) {
  for (const auto& reel : reels_) {
    if (const float delay = reel->Model().spinStartDelay; !skipWindUp && delay > 0) co_await Seconds(delay / 1000);
    tasks_.Start(CoStartReel(*reel, skipWindUp));
  }
}

Task<> ReelsView::CoStartReel(ReelView& reel, bool skipWindUp) {
  // A frozen reel keeps its symbols and doesn't move, but its sub-symbols are still cleared for
  // the new spin.
  if (freeSpins_.IsReelFrozen(reel.Index())) {
    for (const std::string& id : subSymbols_.GetSubSymbolsOnReel(reel.Index())) subSymbols_.ClearSubSymbol(id);
    co_return;
  }
  // A failure here is only logged, because otherwise the reel would stand still while the others
  // spin.
  try {
    subSymbols_.ReelSpinStarted(reel);
  } catch (const std::exception& error) {
    QvLog::LogError("Could not release the sub-symbols of reel {}: {}", reel.Index(), MessageOf(error));
  }
  co_await reel.CoStartSpin(skipWindUp);
}

TaskHandle ReelsView::StopSpin() { return tasks_.Start(CoStopSpin()); }

Task<> ReelsView::CoStopSpin() {
  co_await starting_;  // a fast reply can arrive within the start delays
  co_await stopper_.CoStopReels(reels_);
}

void ReelsView::HideReels() {
  for (const auto& reel : reels_) reel->GetGameObject().SetActive(false);
  subSymbols_.HideSubSymbols();
}

// Hides every reel before the first wait, so that none is seen at rest before its turn to drop.
// Delays are in milliseconds and add up from reel to reel, while the drops themselves overlap;
// this ends when the last of them has.
Task<> ReelsView::CoIntroReelsDropIn() {
  for (const auto& reel : reels_) reel->GetGameObject().SetActive(false);
  std::vector<TaskHandle> drops;
  for (const auto& reel : reels_) {
    co_await Seconds(reel->Model().introDropInDelay / 1000);
    drops.push_back(tasks_.Start(CoDropIn(*reel)));
  }
  co_await CoAll(std::move(drops));
}

Task<> ReelsView::CoDropIn(ReelView& reel) {
  reel.GetGameObject().SetActive(true);
  subSymbols_.ShowSubSymbolsForReel(reel.Index());
  reelEvents_.OnReelIntro(reel);
  co_await reel.CoIntroDropIn();
}

// Like the intro, with overlapping moves and added delays. The reels stay active afterwards;
// `HideReels` is what deactivates them.
Task<> ReelsView::CoOutroReelsRiseOut() {
  std::vector<TaskHandle> rises;
  for (const auto& reel : reels_) {
    if (const float delay = reel->Model().outroRiseOutDelay; delay > 0) co_await Seconds(delay / 1000);
    rises.push_back(tasks_.Start(reel->CoOutroRiseOut()));
  }
  co_await CoAll(std::move(rises));
}

void ReelsView::ManualScroll(Vector3 offset) {
  for (const auto& reel : reels_) reel->ManualScroll(offset);
}

void ReelsView::SetReels(const SlotsPlayfield& playfield) {
  for (const auto& reel : reels_) {
    reel->SwitchReel(playfield.GetPaddedReel(reel->Index()), playfield.GetPaddingLength(reel->Index()));
  }
}

// Uses the configured strips rather than the built reels. A zero position of y = 200 and a pitch
// of -200 put stop 2 at y = -200.
Vector3 ReelsView::GetReelStopLocation(int reelIndex, int stopIndex) const {
  const ReelConfig& reel = strips_.GetReel(reelIndex);
  return reel.zeroPosition + reel.symbolOffset * static_cast<float>(stopIndex);
}

Vector3 ReelsView::GetGlobalVisibleSymbolPosition(int reelIndex, int symbolIndex) const {
  const ReelView& reel = GetReel(reelIndex);
  return reel.GetGameObject().ToWorld().Point(reel.GetLocalVisibleSymbolPosition(symbolIndex));
}

// Asks the reels in turn and takes the first that knows the object; -1 means that it isn't in that
// reel's window.
SymbolCoordinate ReelsView::GetSymbolCoordinate(const GameObject& symbol) const {
  for (const auto& reel : reels_) {
    if (const int row = reel->GetVisibleIndex(symbol); row != -1) return {reel->Index(), row};
  }
  throw std::invalid_argument(fmt::format("Could not find symbol '{}' in reels.", symbol.Name()));
}

SymbolsByRow ReelsView::GetWillSwapSymbols(int reelIndex) {
  return GetReel(reelIndex).GetMappedSymbols(strips_.GetReelStrip(reelIndex).symbols);
}

SymbolsByRow ReelsView::UpdateReelStrip(int reelIndex) {
  return GetReel(reelIndex).UpdateReel(strips_.GetReelStrip(reelIndex).symbols);
}

void ReelsView::RecycleSubSymbolsPreTumble() {
  for (const auto& reel : reels_) reel->NotifySubSymbolsCycled();
}

// The tumble concerns all reels, so the sub-symbols of each must exist before positions are
// updated. The reels are notified last, when those positions are set.
void ReelsView::UpdateForTumble(const Tumble& tumble) {
  for (const auto& reel : reels_) {
    subSymbols_.CreatePreReelSubSymbols(*reel);
    subSymbols_.CreateLandingSubSymbols(*reel);
  }
  subSymbols_.UpdateTumblePositions(tumble);
  for (const auto& reel : reels_) reel->NotifySubSymbolsCreated();
}

void ReelsView::RecycleRemovedSymbols() {
  for (const auto& reel : reels_) reel->RecycleRemovedSymbols();
}

}  // namespace velkor::slots
