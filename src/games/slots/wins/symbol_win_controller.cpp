/*
 * Makes winning symbols stand out by moving their renderers between sorting layers and by placing
 * box or effect views on them. Highlighting raises the symbol's event at once, then loads the
 * view's template in a task of its own, and the finished view is kept in a list.
 * ClearSymbolHighlights stops those tasks and destroys the listed views, whereas the sorting
 * layers are reset separately through ResetSymbolSortingLayers.
 */
#include "games/slots/wins/symbol_win_controller.h"

#include "engine/draw/renderer.h"
#include "engine/templates/templates.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/playfield/symbol_factory.h"
#include "games/slots/reels/slot_symbol_lookup.h"
#include "games/slots/reels/sub_symbol_controller.h"
#include "games/slots/wins/paylines_events_controller.h"
#include "games/slots/wins/win_display.h"
#include "games/slots/wins/win_views.h"

namespace velkor::slots {

namespace {

// Holds views only, so the names must outlive the move. Here they point into the configuration or
// to enum names.
struct LayerMove {
  std::string_view from, to;
};

/// Each renderer makes the first move that applies to it.
void MoveRenderers(const GameObject* object, std::initializer_list<LayerMove> moves) {
  // A cell without a sub-symbol arrives here as null.
  if (!object) return;
  for (Renderer* renderer : object->GetComponentsInChildren<Renderer>(true)) {
    // A renderer moves at most one step: with moves A to B and B to C, one on A ends on B. One
    // whose layer is not listed stays where it is.
    const auto move = std::ranges::find(moves, renderer->SortingLayerName(), &LayerMove::from);
    if (move != moves.end()) renderer->SetSortingLayerName(move->to);
  }
}

// An empty name in the configuration selects the enum's own name. The result may point into
// `configured`, so that string must stay alive while the result is used.
std::string_view NameOr(const std::string& configured, SortingLayer otherwise) {
  return configured.empty() ? EnumName(otherwise) : configured;
}

}  // namespace

SymbolWinController::SymbolWinController(CoroutineRunner& runner, const Source<BasicSlotsConfig>& config,
                                         const IWinDisplay& display, const LatestSpinSource& latestSpin,
                                         const SymbolFactory& symbolFactory, const SlotSymbolLookup& symbols,
                                         const SubSymbolController& subSymbols, PaylinesEventsController& events,
                                         WinViews& views)
    : config_(config),
      display_(display),
      latestSpin_(latestSpin),
      symbolFactory_(symbolFactory),
      symbols_(symbols),
      subSymbols_(subSymbols),
      events_(events),
      views_(views),
      boxLoads_(runner) {}

// The event goes out even without a box. The handle covers only the loading and placing of the
// box, and is empty when there is none.
TaskHandle SymbolWinController::ShowSymbolHighlight(const Symbol& symbol, const std::optional<HighlightBoxInfo>& box,
                                                    WinningCombinationCycle cycle, WinningType type) {
  events_.OnSymbolWin(kSymbolHighlight, symbol, cycle, type);
  return box ? boxLoads_.Start(CoShowBox(symbol.positions.front(), *box)) : TaskHandle();
}

void SymbolWinController::HighlightWinningSymbol(const Symbol& symbol, WinningCombinationCycle cycle) {
  const SymbolConfig& config = config_.Get().GetSymbolConfig(symbol.symbolId);
  SetSymbolSortingLayer(symbol.positions.front(), true);
  std::optional<HighlightBoxInfo> box;
  // The box flag takes precedence: a symbol with both flags gets the box only, unlike a scatter,
  // which gets both.
  if (config.showHighlightBox) {
    box = display_.Get().highlightBox;
  } else if (config.showHighlightEffect) {
    box = display_.GetHighlightEffect(config);
  }
  ShowSymbolHighlight(symbol, box, cycle, WinningType::Default);
}

// Takes its arguments by value, because the caller's symbol and box may be gone by the time the
// template has loaded.
Task<> SymbolWinController::CoShowBox(SymbolCoordinate cell, HighlightBoxInfo box) {
  const Shared<Template> prefab = co_await views_.CoLoad<Template>(box.prefab);
  if (!prefab) co_return;
  // Nothing suspends from here on, so a stopped load cannot leave behind a view that is missing
  // from `boxes_`. The position is read after the load, from the symbol that is active by then.
  GameObject& view = views_.CreateView(*prefab);
  view.SetPosition(symbols_.GetActiveSymbol(cell).Position() + box.offset);
  boxes_.emplace_back(view);
}

void SymbolWinController::ClearSymbolHighlights() {
  // Loads are stopped first, or one could finish later and add a box after the list has been
  // emptied.
  boxLoads_.StopAll();
  for (const Ref<GameObject>& box : std::exchange(boxes_, {})) {
    if (box) box->Destroy();
  }
}

// Chooses the layer names by the symbol that the latest spin's final playfield has in this cell,
// then applies them to the active symbol object and its sub-symbol. Does nothing without a valid
// playfield or when the symbol's settings leave sorting layers alone.
void SymbolWinController::SetSymbolSortingLayer(SymbolCoordinate cell, bool win) {
  const SlotsPlayfield& playfield = latestSpin_.Get().finalPlayfield;
  if (!playfield.IsValid()) return;
  const auto& layers = display_.Get().GetLayers(symbolFactory_.GetSymbol(playfield, cell).symbolId);
  if (!layers.setSymbolSortingLayers) return;

  // Each layer falls back to its enum name. Both sub-symbol layers fall back to the same one, so
  // with neither configured a sub-symbol stays on its layer during a win.
  const std::string_view front = NameOr(layers.sortingLayerFG, SortingLayer::SymbolFG),
                         back = NameOr(layers.sortingLayerBG, SortingLayer::SymbolBG),
                         middle = NameOr(layers.sortingLayerSymbol, SortingLayer::Symbol),
                         winFront = NameOr(layers.sortingLayerWinFG, SortingLayer::SymbolWinFG),
                         winBack = NameOr(layers.sortingLayerWinBG, SortingLayer::SymbolWinBG),
                         sub = NameOr(layers.sortingLayerSubSymbol, SortingLayer::SubSymbol),
                         winSub = NameOr(layers.sortingLayerSubSymbolWin, SortingLayer::SubSymbol);
  const GameObject* symbol = &symbols_.GetActiveSymbol(cell);
  const SlotSubSymbolState* overlay = subSymbols_.GetSubSymbol(cell);
  const GameObject* subSymbol = overlay && overlay->subSymbol ? &overlay->subSymbol->Object() : nullptr;
  if (win) {
    MoveRenderers(symbol, {{front, winFront}, {middle, winBack}, {back, winBack}});
    MoveRenderers(subSymbol, {{sub, winSub}});
  } else {
    MoveRenderers(symbol, {{winFront, front}, {winBack, back}});
    MoveRenderers(subSymbol, {{winSub, sub}});
  }
}

// No record is kept of which cells were lifted, so each configured cell is visited: five reels of
// three rows make 15 calls. Reels may differ in their number of rows.
void SymbolWinController::ResetSymbolSortingLayers() {
  const std::vector<ReelConfig>& reels = config_.Get().reels;
  for (int reel = 0; reel < std::ssize(reels); ++reel) {
    for (int row = 0; row < reels[reel].rows; ++row) SetSymbolSortingLayer({reel, row}, false);
  }
}

}  // namespace velkor::slots
