#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "games/core/pool.h"
#include "games/forward.h"
#include "games/slots/model/config/reels_model.h"
#include "games/slots/model/tumbles/tumble.h"
#include "games/slots/reels/symbols/slot_symbol_view.h"

#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace velkor::slots {

/// Symbol ids by row.
using SymbolsByRow = std::map<int, std::string>;

/// The column of one reel, which all kinds of reel share: its positions from top to bottom, their layout and motion,
/// and a pool of spare ones.
///
/// A position index counts from the top of the padding. A row, or visible index, counts from the top of the window and
/// is negative above it. Both throw `std::invalid_argument` when they are outside the column.
class SlotSymbolViews {
 public:
  /// Builds the positions and the spares under the reel's object.
  INJECT(SlotSymbolViews(int reelIndex, Ref<GameObject> reel, const ReelsModel& reels,
                         const SlotsSymbolFactory& symbolFactory, SymbolMapper& mapper, CoroutineRunner& runner));
  SlotSymbolViews(const SlotSymbolViews&) = delete;
  SlotSymbolViews& operator=(const SlotSymbolViews&) = delete;

  int ReelIndex() const { return reelIndex_; }
  const ReelModel& Model() const { return model_; }
  GameObject& ReelObject() const;

  int Count() const { return static_cast<int>(views_.size()); }
  SlotSymbolView& Get(int symbolIndex) const;
  std::vector<SlotSymbolView*> GetAll() const;
  SlotSymbolView& GetVisible(int row) const;
  /// The row at which the position with this container lies in the column, padding included.
  std::optional<int> FindRow(const GameObject& container) const;
  std::vector<std::string> GetUnmappedSymbolIds() const;

  // Editing the column leaves the pool and the layout alone.
  void SetNewSlotSymbolView(int symbolIndex, SlotSymbolView& view);
  void Insert(int symbolIndex, SlotSymbolView& view);
  SlotSymbolView& GetAndRemove(int symbolIndex);

  // Symbols. All of them pass through the symbol map; true means that the position shows another symbol now.
  bool SetMappedSymbol(int symbolIndex, const std::string& symbolId, bool copyTransform = false);
  bool SetMappedSymbol(SlotSymbolView& view, const std::string& symbolId, bool copyTransform = false);
  /// The symbols that the current spin mode would map to others.
  SymbolsByRow GetMappedSymbols();
  /// Maps them, and returns what they were before.
  SymbolsByRow UpdateSymbols();
  /// Replaces the position with a fresh one if it is dirty.
  void CleanDirtySymbol(int symbolIndex);

  // Layout and motion, within the reel's object.
  Vector3 RestPosition(int row) const { return model_.symbolOffset * static_cast<float>(row); }
  void PlaceAtRest(Vector3 offset = {});
  void MoveBy(Vector3 delta);
  /// With a smooth step; at once without a duration.
  Task<> CoAnimateToDelta(Vector3 delta, float seconds);
  /// Whether the last position has scrolled out of the bottom padding.
  bool NeedsWrap() const;
  /// Moves the last position to the top, a fresh one if it was dirty, and returns it.
  SlotSymbolView& Wrap();

  /// Rearranges the column for one step of a cascade without moving anything: removed positions are set aside, the
  /// others take their new rows, and spares appear where refills and padding start. A step that doesn't fit the column
  /// throws and changes nothing.
  void Tumble(std::span<const SymbolCoordinate> symbolRemovals, std::span<const SymbolTumbleUpdate> symbolTumbleUpdates,
              std::span<const SymbolTumbleUpdate> symbolPaddingUpdates);
  const std::vector<Ref<SlotSymbolView>>& SymbolsToBeRemoved() const { return symbolsToBeRemoved_; }
  /// Returns the positions that were set aside to the pool.
  void RecycleRemovedSymbols();

  /// An active spare at that row, which is not in the column yet. The pool grows when it is empty.
  SlotSymbolView& GetPositionedPooledSymbol(int row);
  void ReturnToPool(SlotSymbolView& view);

 private:
  bool HasRow(int row) const;
  SlotSymbolView& CreateView();
  SlotSymbolView& Replace(SlotSymbolView& old);

  const int reelIndex_;
  const Ref<GameObject> reel_;
  const ReelModel model_;
  const SlotsSymbolFactory& symbolFactory_;
  SymbolMapper& mapper_;
  CoroutineRunner& runner_;
  games::Pool<Ref<SlotSymbolView>> pool_;  // all positions; the spares are free
  std::vector<Ref<SlotSymbolView>> views_, symbolsToBeRemoved_;
  int createdCount_ = 0;
};

}  // namespace velkor::slots
