/*
 * Switches a reel position between ready-made objects by hiding one and showing another, so no
 * object is created when the symbol changes. The hooks OnSymbolHidden and OnSymbolShown let a
 * subclass move the objects to other parents at those moments. The position also holds the one
 * tween that may move its container and the ids of the sub-symbols attached to it.
 */
#include "games/slots/reels/symbols/slot_symbol_view.h"

#include "base/containers/collections.h"
#include "base/log/static_logger.h"
#include "sequencer/views/view_pools.h"

#include <fmt/format.h>

namespace velkor::slots {

namespace {

std::string MissingSymbolMessage(std::string_view symbolId) {
  return fmt::format("{} was not found in the list of symbols in the Yendra config.", symbolId);
}

}  // namespace

void SlotSymbolView::Init(Copies symbols) {
  // Set before the loop, because the OnSymbolHidden of NakedSlotSymbolView moves each copy to this
  // parent.
  reel_ = Object().Parent();
  symbols_ = std::move(symbols);
  for (const auto& [id, symbol] : symbols_) OnSymbolHidden(*symbol);
}

void SlotSymbolView::SetSymbol(const std::string& symbolName, const std::string& originalName, bool copyTransform) {
  GameObject* previous = FindSymbol(currentSymbolId_);
  if (previous) {
    previous->SetActive(false);
    OnSymbolHidden(*previous);
  } else if (!currentSymbolId_.empty()) {
    QvLog::LogError(currentSymbolId_);
  }
  unmappedSymbolId_ = originalName;
  // Both ids are stored even if the lookup below fails, so callers still read the requested symbol
  // although nothing is shown.
  currentSymbolId_ = symbolName;

  GameObject* symbol = FindSymbol(symbolName);
  if (!symbol) return QvLog::LogError("{} : {}", symbolName, MissingSymbolMessage(symbolName));
  symbol->SetActive(true);
  OnSymbolShown(*symbol);
  // Clears a position left over from an earlier animation. Turn and scale keep their old values
  // unless the transform is copied.
  symbol->SetLocalPosition({});
  if (previous && copyTransform) {
    symbol->SetLocalPosition(previous->LocalPosition());
    symbol->SetLocalTurn(previous->LocalTurn());
    symbol->SetLocalScale(previous->LocalScale());
  }
}

GameObject* SlotSymbolView::FindSymbol(std::string_view symbolId) const {
  const Ref<GameObject>* symbol = symbols_.Find(symbolId);
  return symbol ? symbol->Get() : nullptr;
}

GameObject& SlotSymbolView::GetSymbol(std::string_view symbolId) const {
  if (GameObject* symbol = FindSymbol(symbolId)) return *symbol;
  throw std::invalid_argument(MissingSymbolMessage(symbolId));
}

void SlotSymbolView::AddSubSymbolId(std::string key) { AddDistinct(currentSubSymbols_, std::move(key)); }

Tween SlotSymbolView::Move(Tween motion) {
  // The old tween is stopped, so two never move the container at once. Passing an empty one just
  // ends the motion.
  std::exchange(motion_, std::move(motion)).Stop();
  return motion_.IsRunning() ? motion_.Start() : motion_;
}

void SlotSymbolView::CleanUp(sequencer::ViewPools& pools) {
  for (const auto& [id, symbol] : std::exchange(symbols_, {})) {
    if (!symbol) continue;
    // The children are copied first, because returning a view to its pool may take it out of the
    // list being walked.
    for (GameObject* child : std::vector(symbol->Children().begin(), symbol->Children().end())) {
      if (pools.IsPooledView(*child)) pools.ReturnPooledView(*child);
    }
    // Each copy is destroyed separately, because hidden ones can sit under the reel and would
    // outlive the container.
    symbol->Destroy();
  }
  Object().Destroy();
}

}  // namespace velkor::slots
