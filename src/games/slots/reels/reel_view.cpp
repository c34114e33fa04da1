/*
 * Holds what the kinds of reel share: placing the column, translating between rows and column
 * positions, showing a result and passing symbol changes on. The column itself belongs to
 * `symbols_`. Rows seen by callers are shifted by `nudgeOffset_`, which the lookups add or
 * subtract, while `isNudged_` decides whether the resting column is drawn with that shift.
 */
#include "games/slots/reels/reel_view.h"

#include "base/log/static_logger.h"
#include "engine/animation/tween.h"

namespace velkor::slots {

ReelView::ReelView(std::unique_ptr<SlotSymbolViews> symbols) : symbols_(std::move(symbols)) {}

ReelView::~ReelView() = default;

void ReelView::Recover(const std::exception& error) {
  QvLog::LogError("Reel {} failed to stop and shows its result at once: {}", Index(), MessageOf(error));
  try {
    // The kind's own override runs here and may fail as well; that second error is logged and goes
    // no further.
    FrozenSpinStop();
  } catch (const std::exception& second) {
    QvLog::LogError("Reel {} cannot show its result: {}", Index(), MessageOf(second));
  }
}

// Lifts the reel by the length of its column: if the row after the last would rest at -600, the
// result is 600 above the zero position.
Vector3 ReelView::RaisedPosition() const { return Model().zeroPosition - symbols_->RestPosition(symbols_->Count()); }

Task<> ReelView::CoIntroDropIn() {
  GetGameObject().SetLocalPosition(RaisedPosition());
  // The model's time is in milliseconds, the tween's in seconds.
  co_await Tween(GetGameObject(), Model().introDropInTime / 1000).MoveTo(Model().zeroPosition);
}

Task<> ReelView::CoOutroRiseOut() {
  co_await Tween(GetGameObject(), Model().outroRiseOutTime / 1000).MoveTo(RaisedPosition());
}

void ReelView::PlaceAtRest(Vector3 offset) {
  // Subtracting the rest position of row `nudgeOffset_` brings that row to where row 0 rests.
  // Until the nudge is played, the column stays unshifted.
  symbols_->PlaceAtRest(offset - symbols_->RestPosition(isNudged_ ? nudgeOffset_ : 0));
}

void ReelView::ManualScroll(Vector3 offset) {
  if (!IsSpinning()) PlaceAtRest(offset);
}

int ReelView::GetVisibleIndex(const GameObject& symbol) const {
  const std::optional<int> columnRow = symbols_->FindRow(symbol);
  // Reverses the shift in `GetVisibleSymbol`: after an offset of 2, column row 3 is visible row 1.
  // An unknown object becomes -1 and fails the range check.
  const int row = columnRow ? *columnRow - nudgeOffset_ : -1;
  return row >= 0 && row < Model().rows ? row : -1;
}

bool ReelView::SetMappedSymbol(int row, const std::string& symbolId, bool copyTransform) {
  return symbols_->SetMappedSymbol(GetVisibleSymbol(row), symbolId, copyTransform);
}

void ReelView::SwitchReel(std::span<const std::string> resultStrip, int padding) {
  // Cleared before placing, or the column would rest shifted by the previous spin's nudge.
  nudgeOffset_ = 0;
  PlaceAtRest();
  // With a padding of 2 and a pre-padding of 1, position 0 takes strip entry 1 and position 1, the
  // top visible row, takes entry 2.
  for (int i = 0; i < symbols_->Count(); ++i) {
    // Positions beyond the playfield's padding keep their symbols.
    const int index = padding + i - Model().symbolPrePadding;
    if (index >= 0 && index < std::ssize(resultStrip)) symbols_->SetMappedSymbol(i, resultStrip[index]);
  }
}

SymbolsByRow ReelView::AfterNudge(const SymbolsByRow& symbols) const {
  SymbolsByRow shifted;
  // The column reports its own rows; with an offset of 2, its row 3 becomes row 1 for the caller.
  for (const auto& [row, id] : symbols) shifted[row - nudgeOffset_] = id;
  return shifted;
}

SymbolsByRow ReelView::GetMappedSymbols(const std::vector<std::string>& newReelStrip) {
  SetLoopingSymbols(newReelStrip);
  return AfterNudge(symbols_->GetMappedSymbols());
}

SymbolsByRow ReelView::UpdateReel(const std::vector<std::string>& newReelStrip) {
  SetLoopingSymbols(newReelStrip);
  return AfterNudge(symbols_->UpdateSymbols());
}

void ReelView::Tumble(std::span<const SymbolCoordinate> symbolRemovals,
                      std::span<const SymbolTumbleUpdate> symbolTumbleUpdates,
                      std::span<const SymbolTumbleUpdate> symbolPaddingUpdates) {
  symbols_->Tumble(symbolRemovals, symbolTumbleUpdates, symbolPaddingUpdates);
}

void ReelView::DispatchForAll(SymbolSignal& signal) {
  for (int i = 0; i < symbols_->Count(); ++i) {
    SlotSymbolView& view = symbols_->Get(i);
    // Sends the row stored in the view, not the loop's position, which also counts the
    // pre-padding.
    signal.Dispatch(Index(), view, view.landedVisibleSymbolIndex);
  }
}

}  // namespace velkor::slots
