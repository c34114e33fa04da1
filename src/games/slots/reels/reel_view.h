#pragma once

#include "base/async/signal.h"
#include "games/slots/reels/symbols/slot_symbol_views.h"

#include <exception>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace velkor::slots {

/// One reel. This base has what all kinds do alike with their column; a kind adds its motion. The reels view calls, for
/// each spin: `CoStartSpin`, `ReadyToStop` until it is true, `CoStopSpin`, `CoBounceToStop`.
///
/// A kind is chosen with `RebindFactory<ReelView(std::unique_ptr<SlotSymbolViews>)>()`.
class ReelView {
 public:
  using SymbolSignal = Signal<int /*reelIndex*/, SlotSymbolView&, int /*row*/>;

  ReelView(const ReelView&) = delete;
  ReelView& operator=(const ReelView&) = delete;
  virtual ~ReelView();

  int Index() const { return symbols_->ReelIndex(); }
  GameObject& GetGameObject() const { return symbols_->ReelObject(); }
  const ReelModel& Model() const { return symbols_->Model(); }

  /// Shows the latest result, or the strip in a slot that was never played.
  virtual void Init(const std::vector<std::string>& reelStripSymbols) = 0;

  // A spin.
  /// Ends at full speed.
  virtual Task<> CoStartSpin(bool skipWindUp) = 0;
  /// False once it has been told to stop.
  virtual bool IsSpinning() const = 0;
  virtual bool ReadyToStop() const = 0;
  /// Runs onto the latest result.
  virtual Task<> CoStopSpin() = 0;
  virtual Task<> CoBounceToStop() = 0;
  /// Ends any motion and shows the latest result at once.
  virtual void FrozenSpinStop() = 0;
  /// `FrozenSpinStop` after an error, which it logs. Doesn't throw.
  void Recover(const std::exception& error);
  /// Moves the reel by all nudge steps of the latest result, once however often it is called.
  virtual TaskHandle NudgeReel(int durationMs) = 0;
  /// In units a second. Every acceleration resets it to the configured speed.
  float TargetSpinSpeed() const { return targetSpinSpeed_; }
  void SetTargetSpinSpeed(float speed) { targetSpinSpeed_ = speed; }

  // For kinds whose reels view moves all reels from one frame task; the others move themselves.
  virtual void SpinFull(float /*deltaTime*/) {}
  /// Aligns the positions with their rows, then moves them by one frame.
  virtual void SyncReelBySymbol(float /*deltaTime*/) {}
  virtual Task<> CoReceivedResult() { co_return; }

  virtual Task<> CoIntroDropIn();
  virtual Task<> CoOutroRiseOut();
  /// Shifts the resting symbols to follow a swipe; zero puts them back.
  virtual void ManualScroll(Vector3 offset);

  // Symbols. Rows are those after the nudge.
  SlotSymbolView& GetVisibleSymbol(int row) const { return symbols_->GetVisible(row + nudgeOffset_); }
  /// The row of the position with this container; -1 when it is not in the window.
  int GetVisibleIndex(const GameObject& symbol) const;
  Vector3 GetLocalVisibleSymbolPosition(int row) const { return symbols_->RestPosition(row); }
  /// False when the row shows that symbol already.
  bool SetMappedSymbol(int row, const std::string& symbolId, bool copyTransform);
  /// Shows a padded reel of a playfield at rest; `padding` is the index of its top visible row.
  void SwitchReel(std::span<const std::string> resultStrip, int padding);
  /// Takes the strip, and returns the symbols that the symbol map would change.
  SymbolsByRow GetMappedSymbols(const std::vector<std::string>& newReelStrip);
  /// Takes the strip, changes those symbols, and returns what they were before.
  SymbolsByRow UpdateReel(const std::vector<std::string>& newReelStrip);

  // Cascades; see `SlotSymbolViews`.
  void Tumble(std::span<const SymbolCoordinate> symbolRemovals, std::span<const SymbolTumbleUpdate> symbolTumbleUpdates,
              std::span<const SymbolTumbleUpdate> symbolPaddingUpdates);
  virtual void RecycleRemovedSymbols() { symbols_->RecycleRemovedSymbols(); }

  // Sub-symbols follow the symbols of a result by these signals.
  ReadOnlySignal<int, SlotSymbolView&, int>& LandingSymbolCreated() { return landingSymbolCreated_; }
  ReadOnlySignal<int, SlotSymbolView&, int>& LandedSymbolCycled() { return landedSymbolCycled_; }
  // Dispatch them for every position, around a cascade.
  void NotifySubSymbolsCreated() { DispatchForAll(landingSymbolCreated_); }
  void NotifySubSymbolsCycled() { DispatchForAll(landedSymbolCycled_); }

 protected:
  explicit ReelView(std::unique_ptr<SlotSymbolViews> symbols);

  /// For kinds that loop through a strip.
  virtual void SetLoopingSymbols(const std::vector<std::string>& /*reelStrip*/) {}
  /// Puts every position on its row, moved by the nudge that has been played.
  void PlaceAtRest(Vector3 offset = {});

  const std::unique_ptr<SlotSymbolViews> symbols_;
  SymbolSignal landingSymbolCreated_, landedSymbolCycled_;
  // A reel lands so many rows past its result and is nudged back; the column is not rotated afterwards.
  int nudgeOffset_ = 0;
  bool isNudged_ = false;

 private:
  Vector3 RaisedPosition() const;
  void DispatchForAll(SymbolSignal& signal);
  SymbolsByRow AfterNudge(const SymbolsByRow& symbols) const;

  float targetSpinSpeed_ = 0;
};

}  // namespace velkor::slots
