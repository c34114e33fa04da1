#pragma once

#include "base/containers/ordered_map.h"
#include "engine/animation/tween.h"
#include "engine/scene/component.h"
#include "games/forward.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::slots {

/// One position of a reel: a container that the reel moves, with a hidden copy of every symbol that the reel can show.
/// Changing the symbol only switches the active copy.
///
/// Find the position of any object within a symbol with `GetComponentInParent<SlotSymbolView>()`. Dirty positions are
/// replaced, so hold a `Ref` across a wait.
class SlotSymbolView : public Component {
 public:
  using Copies = OrderedMap<std::string, Ref<GameObject>>;  // by symbol id

  /// Takes over the hidden copies, which are children of the container. The container must be in its reel.
  void Init(Copies symbols);

  /// Shows `symbolName`, which the symbol map chose for `originalName`. For a symbol without a copy it logs an error
  /// and shows nothing.
  void SetSymbol(const std::string& symbolName, const std::string& originalName, bool copyTransform);
  // Both are empty until a symbol is set.
  const std::string& CurrentSymbolId() const { return currentSymbolId_; }
  const std::string& UnmappedSymbolId() const { return unmappedSymbolId_; }

  /// The copy of that symbol, or null.
  GameObject* FindSymbol(std::string_view symbolId) const;
  /// Throws `std::invalid_argument` when there is none.
  GameObject& GetSymbol(std::string_view symbolId) const;
  GameObject& GetCurrentSymbol() const { return GetSymbol(currentSymbolId_); }

  const std::vector<std::string>& CurrentSubSymbols() const { return currentSubSymbols_; }
  void AddSubSymbolId(std::string key);
  void ClearSubSymbols() { currentSubSymbols_.clear(); }

  /// Starts a tween of the container in place of the one before.
  Tween Move(Tween motion);

  /// Returns the pooled effects that are attached to its symbols, and destroys the position.
  void CleanUp(sequencer::ViewPools& pools);

  bool isDirty = false;          // a sequence has altered its objects: it is replaced before it is used again
  bool isLandingSymbol = false;  // it shows a symbol of the result, not of the strip
  int landedVisibleSymbolIndex = 0;
  Vector3 startPosition;  // where the running move of its column began

 protected:
  GameObject* Reel() const { return reel_.Get(); }
  virtual void OnSymbolHidden(GameObject& /*symbol*/) {}
  virtual void OnSymbolShown(GameObject& /*symbol*/) {}

 private:
  Ref<GameObject> reel_;
  Copies symbols_;
  std::string currentSymbolId_, unmappedSymbolId_;
  std::vector<std::string> currentSubSymbols_;
  Tween motion_;
};

/// Keeps hidden copies directly under the reel, so that animating the container affects only the symbol that is shown.
class NakedSlotSymbolView final : public SlotSymbolView {
  void OnSymbolHidden(GameObject& symbol) override { symbol.SetParent(Reel(), false); }
  void OnSymbolShown(GameObject& symbol) override { symbol.SetParent(&Object(), false); }
};

}  // namespace velkor::slots
