/*
 * Manages the column of positions on one reel and the pool of spare ones behind it. The positions
 * are stored from top to bottom by index, while callers mostly use rows, where row 0 is the first
 * one below the upper padding. Spinning moves the containers and takes the last one back to the
 * top with Wrap; tumbling exchanges positions with the pool and leaves the removed ones in
 * symbolsToBeRemoved_ until RecycleRemovedSymbols runs. A position that a sequence has altered is
 * replaced by a fresh one before it is used again.
 */
#include "games/slots/reels/symbols/slot_symbol_views.h"

#include "base/containers/collections.h"
#include "base/log/static_logger.h"
#include "games/slots/reels/symbols/slots_symbol_factory.h"
#include "games/slots/reels/symbols/symbol_mapper.h"

#include <fmt/format.h>

namespace velkor::slots {

namespace {

void CheckIndex(int index, int count, fmt::format_string<int&> message) {
  if (index < 0 || index >= count) throw std::invalid_argument(fmt::format(message, index));
}

}  // namespace

SlotSymbolViews::SlotSymbolViews(int reelIndex, Ref<GameObject> reel, const ReelsModel& reels,
                                 const SlotsSymbolFactory& symbolFactory, SymbolMapper& mapper, CoroutineRunner& runner)
    : reelIndex_(reelIndex),
      reel_(reel),
      model_(reels.GetReel(reelIndex)),
      symbolFactory_(symbolFactory),
      mapper_(mapper),
      runner_(runner) {
  const int count = model_.symbolPrePadding + model_.rows + model_.symbolPostPadding;
  std::vector<Ref<SlotSymbolView>> all;
  // With 1 row of padding on each side, 3 visible rows and a pool size of 2, seven positions are
  // created and five of them form the column.
  for (int i = 0; i < count + model_.symbolPoolSize; ++i) all.emplace_back(CreateView());
  pool_.Populate(all);
  // The callback holds this object's address, so the object must not move while the pool can
  // expand.
  pool_.SetAutoExpanding([this] {
    QvLog::LogWarning("Reel {} has run out of spare symbols; raise its SymbolPoolSize.", reelIndex_);
    return Ref(CreateView());
  });
  for (int i = 0; i < count; ++i) views_.push_back(pool_.GetPooled());
  mapper_.InitMode();
}

SlotSymbolView& SlotSymbolViews::CreateView() {
  const int index = createdCount_++;
  SlotSymbolView& view = symbolFactory_.GetSymbol(reelIndex_, ReelObject(), fmt::format("symbol{}", index));
  // The first positions start at their rows from the top padding down. Spares get rows past the
  // end until GetPositionedPooledSymbol places them.
  view.Object().SetLocalPosition(RestPosition(index - model_.symbolPrePadding));
  return view;
}

GameObject& SlotSymbolViews::ReelObject() const {
  if (!reel_) throw std::logic_error(fmt::format("The object of reel {} has been destroyed.", reelIndex_));
  return *reel_;
}

SlotSymbolView& SlotSymbolViews::Get(int symbolIndex) const {
  // An entry can be null when its object was destroyed, so a valid index alone is not enough.
  if (symbolIndex >= 0 && symbolIndex < Count() && views_[symbolIndex]) return *views_[symbolIndex];
  throw std::invalid_argument(fmt::format("No SlotSymbolView exists for index '{}'.", symbolIndex));
}

std::vector<SlotSymbolView*> SlotSymbolViews::GetAll() const {
  std::vector<SlotSymbolView*> all;
  for (int i = 0; i < Count(); ++i) all.push_back(&Get(i));
  return all;
}

bool SlotSymbolViews::HasRow(int row) const {
  // The range follows the current count and so changes with Insert and GetAndRemove. With 5
  // positions and 1 of upper padding, rows -1 to 3 exist.
  return row >= -model_.symbolPrePadding && row < Count() - model_.symbolPrePadding;
}

SlotSymbolView& SlotSymbolViews::GetVisible(int row) const {
  if (!HasRow(row)) throw std::invalid_argument(fmt::format("Cannot get visible with symbol index '{}'.", row));
  return Get(row + model_.symbolPrePadding);
}

std::optional<int> SlotSymbolViews::FindRow(const GameObject& container) const {
  for (int i = 0; i < Count(); ++i) {
    if (views_[i] && &views_[i]->Object() == &container) return i - model_.symbolPrePadding;
  }
  return std::nullopt;
}

std::vector<std::string> SlotSymbolViews::GetUnmappedSymbolIds() const {
  std::vector<std::string> ids;
  for (int i = 0; i < Count(); ++i) ids.push_back(Get(i).UnmappedSymbolId());
  return ids;
}

void SlotSymbolViews::SetNewSlotSymbolView(int symbolIndex, SlotSymbolView& view) {
  CheckIndex(symbolIndex, Count(), "Cannot set SlotSymbolView for index '{}'.");
  // The position that was here is not returned to the pool; the caller has to keep track of it.
  views_[symbolIndex] = view;
}

void SlotSymbolViews::Insert(int symbolIndex, SlotSymbolView& view) {
  // One more than the count is allowed, so a position can also be added at the bottom.
  CheckIndex(symbolIndex, Count() + 1, "Cannot insert SlotSymbolView at index '{}'.");
  views_.insert(views_.begin() + symbolIndex, view);
}

SlotSymbolView& SlotSymbolViews::GetAndRemove(int symbolIndex) {
  CheckIndex(symbolIndex, Count(), "Cannot get and remove at index '{}'.");
  // Get throws for a destroyed entry before the column is changed. The removed position still
  // counts as in use, so the caller must insert it again or return it to the pool.
  SlotSymbolView& view = Get(symbolIndex);
  views_.erase(views_.begin() + symbolIndex);
  return view;
}

bool SlotSymbolViews::SetMappedSymbol(int symbolIndex, const std::string& symbolId, bool copyTransform) {
  return SetMappedSymbol(Get(symbolIndex), symbolId, copyTransform);
}

bool SlotSymbolViews::SetMappedSymbol(SlotSymbolView& view, const std::string& symbolId, bool copyTransform) {
  return mapper_.SetMappedSymbol(view, symbolId, copyTransform);
}

SymbolsByRow SlotSymbolViews::GetMappedSymbols() {
  // The modes are brought up to date first, because the check below depends on them.
  mapper_.UpdateModes();
  SymbolsByRow symbols;
  for (int i = 0; i < Count(); ++i) {
    const std::string& id = Get(i).CurrentSymbolId();
    if (mapper_.IsMappedSymbol(Get(i), id)) symbols[i - model_.symbolPrePadding] = id;
  }
  return symbols;
}

SymbolsByRow SlotSymbolViews::UpdateSymbols() {
  // Taken before anything is remapped, so the caller learns what was shown until now. The map
  // holds its own copies of the ids, which stay intact when the positions change.
  SymbolsByRow previous = GetMappedSymbols();
  for (const auto& [row, id] : previous) SetMappedSymbol(GetVisible(row), id);
  return previous;
}

SlotSymbolView& SlotSymbolViews::Replace(SlotSymbolView& old) {
  // A copy, because the old position is given up below and its own string may go with it.
  const std::string symbolId = old.CurrentSymbolId();
  pool_.RemoveFromPool(old);
  SlotSymbolView& clone = symbolFactory_.ReplaceSymbol(old, reelIndex_, ReelObject());
  // The clone is entered as in use, so that it can be returned to the pool later like any other.
  // It is not put into the column here: CleanDirtySymbol does that, while RecycleRemovedSymbols
  // sends it straight to the pool.
  pool_.AddInUseObjectToPool(clone);
  SetMappedSymbol(clone, symbolId);
  return clone;
}

void SlotSymbolViews::CleanDirtySymbol(int symbolIndex) {
  if (SlotSymbolView& view = Get(symbolIndex); view.isDirty) views_[symbolIndex] = Replace(view);
}

void SlotSymbolViews::PlaceAtRest(Vector3 offset) {
  for (int i = 0; i < Count(); ++i) {
    Get(i).Object().SetLocalPosition(RestPosition(i - model_.symbolPrePadding) + offset);
  }
}

void SlotSymbolViews::MoveBy(Vector3 delta) {
  for (int i = 0; i < Count(); ++i) {
    GameObject& container = Get(i).Object();
    container.SetLocalPosition(container.LocalPosition() + delta);
  }
}

Task<> SlotSymbolViews::CoAnimateToDelta(Vector3 delta, float seconds) {
  // Each frame is computed from these starting points rather than from the frame before, so
  // rounding errors do not add up.
  for (SlotSymbolView* view : GetAll()) view->startPosition = view->Object().LocalPosition();
  auto place = [&](float progress) {
    for (int i = 0; i < Count(); ++i) Get(i).Object().SetLocalPosition(Get(i).startPosition + delta * progress);
  };
  for (float elapsed = 0; elapsed < seconds; elapsed += runner_.DeltaTime()) {
    const float t = elapsed / seconds;
    // Eases in and out: a quarter of the time gives about 0.16 of the way, and half the time gives
    // 0.5.
    place(t * t * (3 - 2 * t));
    co_await NextFrame();
  }
  // The last step of the loop usually stops short of the end, so the exact target is set here. A
  // duration of zero or less skips the loop and jumps straight to it.
  place(1);
}

bool SlotSymbolViews::NeedsWrap() const {
  const Vector3 limit = RestPosition(model_.rows + model_.symbolPostPadding);
  // The limit is one row past the last position's place at rest. Projecting on the symbol offset
  // makes the test work whichever way the reel runs, and a position exactly on the limit does not
  // wrap yet.
  return Dot(Get(Count() - 1).Object().LocalPosition() - limit, model_.symbolOffset) > 0;
}

SlotSymbolView& SlotSymbolViews::Wrap() {
  // Done while it is still last, so the fresh position is the one that moves to the top.
  CleanDirtySymbol(Count() - 1);
  std::rotate(views_.begin(), views_.end() - 1, views_.end());
  GameObject& container = Get(0).Object();
  // Shifting by the column's length, instead of setting a rest position, keeps the distance by
  // which a moving reel has overshot.
  container.SetLocalPosition(container.LocalPosition() - RestPosition(Count()));
  return Get(0);
}

void SlotSymbolViews::Tumble(std::span<const SymbolCoordinate> symbolRemovals,
                             std::span<const SymbolTumbleUpdate> symbolTumbleUpdates,
                             std::span<const SymbolTumbleUpdate> symbolPaddingUpdates) {
  struct TumbledSymbol {
    const SymbolTumbleUpdate& update;
    SlotSymbolView* target;  // null for a spare
  };
  std::vector<TumbledSymbol> moves;
  auto plan = [&](const SymbolTumbleUpdate& update, bool needsSpare) {
    // A spare has no symbol of its own to keep, so the update must name one.
    if (needsSpare && !update.symbolId) {
      throw std::invalid_argument(fmt::format("Missing symbol refill for '{}'.", update.to.ToString()));
    }
    CheckIndex(update.to.symbolIndex + model_.symbolPrePadding, Count(), "Cannot set SlotSymbolView for index '{}'.");
    // Sources are looked up before any position is overwritten. With moves from row 0 to 1 and
    // from row 1 to 2, a later lookup of row 1 would find the symbol that has just arrived there.
    // An invalid move also throws before the column has changed.
    moves.push_back({update, needsSpare ? nullptr : &GetVisible(update.from.symbolIndex)});
  };
  for (const SymbolTumbleUpdate& update : symbolTumbleUpdates)
    plan(update, !HasRow(update.from.symbolIndex) || (update.symbolId && update.from.reelIndex != update.to.reelIndex));
  for (const SymbolTumbleUpdate& update : symbolPaddingUpdates) plan(update, true);

  std::vector<Ref<SlotSymbolView>> leaving;
  for (const SymbolCoordinate& cell : symbolRemovals) leaving.emplace_back(GetVisible(cell.symbolIndex));
  const std::vector<Ref<SlotSymbolView>> before = views_;

  for (const auto& [update, target] : moves) {
    // A spare starts at its source row, so it can be animated from there; this method moves no
    // existing container.
    SlotSymbolView& view = target ? *target : GetPositionedPooledSymbol(update.from.symbolIndex);
    if (update.symbolId) SetMappedSymbol(view, *update.symbolId);
    SetNewSlotSymbolView(update.to.symbolIndex + model_.symbolPrePadding, view);
    view.landedVisibleSymbolIndex = update.to.symbolIndex;
  }

  // A position that was overwritten without being named as a removal would never return to the pool.
  for (const Ref<SlotSymbolView>& view : before) {
    if (view && !Contains(views_, view)) leaving.push_back(view);
  }
  // A removed cell that was also refilled appears twice in the list. It is stored once, or the
  // same position would be returned to the pool twice.
  AddRangeDistinct(symbolsToBeRemoved_, leaving);
}

void SlotSymbolViews::RecycleRemovedSymbols() {
  for (const Ref<SlotSymbolView>& view : std::exchange(symbolsToBeRemoved_, {})) {
    // A dirty position is replaced first, so the pool does not hand out altered objects.
    if (view) ReturnToPool(view->isDirty ? Replace(*view) : *view);
  }
}

SlotSymbolView& SlotSymbolViews::GetPositionedPooledSymbol(int row) {
  Ref<SlotSymbolView> view;
  while (!view) view = pool_.GetPooled();  // skips spares that a sequence has destroyed
  view->Object().SetLocalPosition(RestPosition(row));
  view->Object().SetActive(true);
  return *view;
}

void SlotSymbolViews::ReturnToPool(SlotSymbolView& view) {
  // Stops a tween that is still running, which would otherwise go on moving the container after
  // its next use has begun.
  view.Move({});
  view.Object().SetActive(false);
  pool_.ReturnToPool(view);
}

}  // namespace velkor::slots
