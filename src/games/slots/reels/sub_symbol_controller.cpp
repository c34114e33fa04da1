/*
 * Moves each sub-symbol from a queue of registrations, pending_, into existing_, the table of
 * created ones, and drives it through the spin of its reel. The start of a spin clears it, frees
 * it or lets it leave with its symbol; before the stop its queued successor is created; the symbol
 * entering its cell then picks it up, and the landing is announced to listeners. Changes to the
 * remaining spins wait in pendingUpdates_ until a landing has finished. Init must supply the
 * parent object before the first creation.
 */
#include "games/slots/reels/sub_symbol_controller.h"

#include "base/log/static_logger.h"
#include "games/slots/model/tumbles/tumble.h"
#include "games/slots/reels/reel_view.h"
#include "games/slots/reels/reels_view.h"

namespace velkor::slots {

using enum SubSymbolAttachmentStrategy;

void SlotSubSymbolView::Track(GameObject& target) {
  target_ = target;
  // Places the object at once instead of leaving it at its old position until the next late
  // update.
  OnLateUpdate();
}

void SlotSubSymbolView::OnLateUpdate() {
  // Without a target the object stays where it was last put, which is how a sub-symbol stays in
  // place during a spin.
  if (target_) Object().SetPosition(target_->Position());
}

SubSymbolController::SubSymbolController(Lazy<ReelsView> reelsView, CoroutineRunner& runner)
    : reelsView_(reelsView), createdSignal_(runner), landedSignal_(runner) {}

void SubSymbolController::AddSubSymbol(const std::string& id, Shared<Template> prefab, const SubSymbolInfo& info) {
  // Only the queue is checked. An id that is in existing_ already is accepted, and its old object
  // lives on until Create replaces it.
  if (pending_.Contains(id)) return QvLog::LogError("SubSymbols had the key already. Duplicated Key: {}", id);
  if (!prefab) return QvLog::LogError("Sub-symbol '{}' is left out: it has no template.", id);
  pending_[id] = {std::move(prefab), info};
}

SlotSubSymbolView& SubSymbolController::Create(const std::string& id, const Template& prefab,
                                               const SubSymbolInfo& info) {
  // The parent comes from Init.
  if (!parent_) throw std::logic_error("Cannot create a sub-symbol before the reels are built.");
  GameObject& object = parent_->GetScene().Instantiate(prefab, parent_.Get());
  object.SetName(id);
  SlotSubSymbolState& state = existing_[id];
  // The old object is destroyed before its reference is overwritten; otherwise it would stay in
  // the scene with no entry pointing to it.
  if (state.subSymbol) state.subSymbol->Object().Destroy();
  state = {info, object.AddComponent<SlotSubSymbolView>()};
  return *state.subSymbol;
}

void SubSymbolController::RecoverSubSymbol(const std::string& id, const Template& prefab, const SubSymbolInfo& info,
                                           SlotSymbolView& symbolView) {
  // A sub-symbol of this kind follows the whole reel, while this method has only a single symbol
  // to attach to.
  if (info.strategy == PreReel) throw std::logic_error("o_O");
  SlotSubSymbolView& view = Create(id, prefab, info);
  // The id on the symbol is what lets CycleLandedSubSymbols find and clear the sub-symbol when
  // this symbol leaves the reel.
  symbolView.AddSubSymbolId(id);
  if (info.strategy == SymbolLand) return view.Track(symbolView.Object());
  view.Object().SetActive(false);
  // The position is set once, without tracking, so the object is in the right place when its owner
  // activates it.
  view.Object().SetPosition(symbolView.Object().Position());
}

void SubSymbolController::UpdateSubSymbol(SymbolCoordinate location, SlotSymbolView& symbol, const Template& prefab) {
  for (const std::string& id : GetSubSymbolsOnReel(location.reelIndex)) {
    // This is a copy because Create destroys the old object and writes to the same entry of
    // existing_. The object reference is left out, since Create supplies a new one.
    const SubSymbolInfo info = static_cast<const SubSymbolInfo&>(existing_.At(id));
    if (info.location != location) continue;
    SlotSubSymbolView& view = Create(id, prefab, info);
    view.Object().SetPosition(reelsView_->GetGlobalVisibleSymbolPosition(location.reelIndex, location.symbolIndex));
    // With spins remaining, the new object keeps the fixed cell position, so it will not move off
    // with the symbol.
    if (info.remainingSpins <= 0) view.Track(symbol.Object());
  }
}

void SubSymbolController::ClearSubSymbol(const std::string& id) {
  if (const Ref<SlotSubSymbolView> view = existing_.At(id).subSymbol) view->Object().Destroy();
  // An update that was queued for this id survives if a successor is registered, because it is
  // then meant for that successor.
  if (!pending_.Contains(id)) pendingUpdates_.erase(id);
  existing_.Remove(id);
}

const SlotSubSymbolState* SubSymbolController::GetSubSymbol(SymbolCoordinate location,
                                                            std::optional<SubSymbolAttachmentStrategy> strategy) const {
  // If several sub-symbols share the cell, the first one in the order of existing_ wins.
  for (const auto& [id, state] : existing_) {
    if (state.location == location && (!strategy || state.strategy == strategy)) return &state;
  }
  return nullptr;
}

// Returns copies of the ids, so callers can create or clear sub-symbols while they walk the list.
std::vector<std::string> SubSymbolController::GetSubSymbolsOnReel(int reelIndex) const {
  std::vector<std::string> ids;
  for (const auto& [id, state] : existing_) {
    if (state.location.reelIndex == reelIndex) ids.push_back(id);
  }
  return ids;
}

SymbolCoordinate SubSymbolController::GetSubSymbolCoordinate(const GameObject& subSymbol) const {
  for (const auto& [id, state] : existing_) {
    if (state.subSymbol && &state.subSymbol->Object() == &subSymbol) return state.location;
  }
  throw std::invalid_argument("'" + subSymbol.Name() + "' is not a sub-symbol.");
}

void SubSymbolController::ReelSpinStarted(const ReelView& reel) {
  for (const std::string& id : GetSubSymbolsOnReel(reel.Index())) {
    const SlotSubSymbolState& state = existing_.At(id);
    // With no spins left, one that follows the whole reel ends here. An entry whose object is gone
    // is removed as well, whatever its remaining spins.
    if (!state.subSymbol || (state.remainingSpins < 1 && state.strategy == PreReel)) {
      ClearSubSymbol(id);
    } else if (state.remainingSpins >= 1) {
      state.subSymbol->StopTracking();
    } else {
      // The spins are used up, so it rides out on the symbol at its cell. CycleLandedSubSymbols
      // clears it once that symbol has left the reel.
      state.subSymbol->Track(reel.GetVisibleSymbol(state.location.symbolIndex).Object());
    }
  }
}

void SubSymbolController::CycleLandedSubSymbols(int reelIndex, SlotSymbolView& symbol, int row) {
  for (const std::string& id : symbol.CurrentSubSymbols()) {
    const SlotSubSymbolState* state = existing_.Find(id);
    // The id alone is not enough: the entry may by now be at another cell or have spins left, and
    // then it must survive.
    if (state && state->location == SymbolCoordinate{reelIndex, row} && state->remainingSpins < 1 &&
        state->strategy != PreReel) {
      ClearSubSymbol(id);
    }
  }
  // All ids are dropped, also those of survivors, because this position is about to carry another
  // symbol. UpdateLandingSubSymbols adds them to the position that lands there next.
  symbol.ClearSubSymbols();
}

void SubSymbolController::CreatePreReelSubSymbols(const ReelView& reel) { CreatePending(reel, true); }

void SubSymbolController::CreateLandingSubSymbols(const ReelView& reel) { CreatePending(reel, false); }

void SubSymbolController::CreatePending(const ReelView& reel, bool isPreReel) {
  // A copy, because listeners may register more.
  for (const auto& [id, pending] : OrderedMap(pending_)) {
    if (pending.info.location.reelIndex != reel.Index() || (pending.info.strategy == PreReel) != isPreReel) continue;
    // Removed before the signal goes out, so that a listener can register the same id again
    // without being rejected as a duplicate.
    pending_.Remove(id);
    SlotSubSymbolView& view = Create(id, *pending.prefab, pending.info);
    // Those created for a landing stay hidden, because the symbol they belong to has not entered
    // the reel yet. UpdateLandingSubSymbols attaches them.
    isPreReel ? view.Track(reel.GetGameObject()) : view.Object().SetActive(false);
    createdSignal_.Dispatch(id, pending.info.location);
  }
}

void SubSymbolController::UpdateLandingSubSymbols(int reelIndex, SlotSymbolView& symbol, int row) {
  for (const auto& [id, state] : existing_) {
    // This covers new sub-symbols as well as those kept from earlier spins, which ReelSpinStarted
    // had detached from their old symbol.
    if (state.location != SymbolCoordinate{reelIndex, row} || state.strategy == PreReel || !state.subSymbol) continue;
    symbol.AddSubSymbolId(id);
    GameObject& object = state.subSymbol->Object();
    if (state.strategy == SymbolLand) {
      object.SetActive(true);
      state.subSymbol->Track(symbol.Object());
    } else if (!object.IsActive()) {
      object.SetPosition(symbol.Object().Position());
    }
  }
}

Task<> SubSymbolController::CoReelLanded(int reelIndex) {
  const std::vector<std::string> ids = GetSubSymbolsOnReel(reelIndex);
  if (ids.empty()) co_return;
  std::vector<TaskHandle> landings;
  for (const std::string& id : ids) {
    // Looked up anew for each id, because a listener of an earlier dispatch may have cleared it or
    // created others.
    const SlotSubSymbolState* state = existing_.Find(id);
    if (!state || !state->subSymbol) continue;
    if (state->strategy != SymbolLand) state->subSymbol->StopTracking();
    // Copied for the same reason: the entry may be gone once the listeners run.
    const SymbolCoordinate location = state->location;
    landings.push_back(landedSignal_.Dispatch(id, location));
  }
  co_await CoAll(std::move(landings));

  // Runs after the listeners' tasks have finished, so they still see the old counts. It covers
  // updates for all reels, and one whose id has no created sub-symbol yet stays queued for a later
  // landing.
  std::erase_if(pendingUpdates_, [this](const auto& update) {
    // A registered successor gets the update, not the sub-symbol that it is about to replace.
    SlotSubSymbolState* state = pending_.Contains(update.first) ? nullptr : existing_.Find(update.first);
    if (state) state->remainingSpins = update.second;
    return state != nullptr;
  });
}

void SubSymbolController::UpdateTumblePositions(const Tumble& tumble) {
  const std::vector<SymbolTumbleUpdate>& moves = tumble.tumbleUpdate.symbolTumbleUpdates;
  for (auto& [id, state] : existing_) {
    // Each sub-symbol is matched once, against its old cell. With moves from row 0 to 1 and from
    // row 1 to 2, the one on row 0 ends on row 1 and is not carried on to row 2.
    const auto move = std::ranges::find(moves, state.location, &SymbolTumbleUpdate::from);
    if (move != moves.end()) state.location = move->to;
  }
}

void SubSymbolController::HideSubSymbols() {
  for (const auto& [id, state] : existing_) {
    // Only the active flag changes. Position and tracking are kept, so showing the reel again
    // needs no new setup.
    if (state.strategy != Sticky && state.subSymbol) state.subSymbol->Object().SetActive(false);
  }
}

void SubSymbolController::ShowSubSymbolsForReel(int reelIndex) {
  for (const auto& [id, state] : existing_) {
    if (state.location.reelIndex != reelIndex) continue;
    if (state.strategy != Sticky && state.subSymbol) state.subSymbol->Object().SetActive(true);
  }
}

}  // namespace velkor::slots
