/*
 * Lays a spin's jackpot symbols over the reel cells and turns what happens to them into sequencer
 * events. CoInit loads the templates and subscribes to the sub-symbol signals, so it must come
 * before the first Place. Within a spin, ResetSpin empties the entries, Place fills them from the
 * reply, the reel calls raise anticipation, landing and die events, and CoPlayWon and CoPlayDie
 * finish it. `entries_` and `isAlive_` carry the state between these calls, and the ids from
 * SubSymbolId tie an entry to its objects on the reels.
 */
#include "games/jackpots/game/progressive_reel_symbols.h"

#include "config/i_asset_bundle_loader.h"
#include "games/core/spins/spin_event_data.h"
#include "games/jackpots/pools/progressive_pool_counter_view.h"
#include "games/jackpots/pools/progressives_meta_model.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/tumbles/tumble_factory.h"
#include "games/slots/reels/stopping/anticipation_resolver.h"
#include "games/slots/reels/sub_symbol_controller.h"
#include "sequencer/params/event_params.h"
#include "sequencer/views/view_lookup.h"

namespace velkor::jackpots {

using enum ProgressivesEvent;
using games::SymbolCoordinate;
using Params = ProgressiveController::Params;

namespace {

// The index is the place in the entry's `symbolPositions`, so the third symbol of pool "gold" is
// "gold_2". Place, OnSubSymbol and CoRun all rely on this form to find a symbol again.
std::string SubSymbolId(const std::string& poolId, size_t index) { return fmt::format("{}_{}", poolId, index); }

// With 3 rows the indices 0 to 2 are in view, while -1 and 3 are not. `at` throws for a reel that
// the config doesn't have.
bool IsInView(Uses<Source<slots::BasicSlotsConfig>> slot, SymbolCoordinate cell) {
  return cell.symbolIndex >= 0 &&
         cell.symbolIndex < slot.Get<Source<slots::BasicSlotsConfig>>().Get().reels.at(cell.reelIndex).rows;
}

// Both bounds are inclusive. A range of 0 to -1, which CoAnticipate asks for ahead of reel 0,
// counts nothing.
int CountInView(Uses<Source<slots::BasicSlotsConfig>> slot, const ProgressiveReelSymbols::Entry& entry, int firstReel,
                int lastReel) {
  return static_cast<int>(std::ranges::count_if(entry.symbolPositions, [&](const games::SymbolEvent& symbol) {
    return symbol.pos.reelIndex >= firstReel && symbol.pos.reelIndex <= lastReel && IsInView(slot, symbol.pos);
  }));
}

/// Lets anticipation rules count jackpot symbols. Each pool is a group of its own.
class ProgressiveAnticipationModel final : public slots::ISlotsAnticipationModel {
 public:
  using Dependencies = Uses<Source<slots::BasicSlotsConfig>>;

  // The entries are viewed, not copied, so the model must not outlive them. IsAnticipating builds
  // one for a single call.
  ProgressiveAnticipationModel(Dependencies slot, std::span<const ProgressiveReelSymbols::Entry> entries)
      : slot_(slot), entries_(entries) {}

  // The pool id serves as group and as symbol name, which is why it matches what
  // GetSpinSymbolsForReel returns.
  std::vector<std::string> GetConfigSymbolsForGroup(std::string_view groupId) const override {
    return {std::string(groupId)};
  }

  // Repeats a pool id once per symbol in view: two symbols of "gold" and one of "mini" on the reel
  // give gold, gold, mini.
  std::vector<std::string> GetSpinSymbolsForReel(int reelIndex) const override {
    std::vector<std::string> poolIds;
    for (const auto& entry : entries_) {
      if (entry.isSubSymbol)
        poolIds.insert(poolIds.end(), CountInView(slot_, entry, reelIndex, reelIndex), entry.poolId);
    }
    return poolIds;
  }

 private:
  Dependencies slot_;
  std::span<const ProgressiveReelSymbols::Entry> entries_;
};

/// Those of the latest reply's last tumble step.
std::vector<slots::SymbolTumbleUpdate> GetTumbleMoves(Uses<slots::LatestSpinSource, slots::TumbleFactory> slot) {
  std::vector<slots::SymbolTumbleUpdate> moves;
  for (const auto* event : slot.Get<slots::LatestSpinSource>().Events().GetAll<games::TumblingReelSpinEventData>()) {
    // A step without refills is passed over, so it can't replace the moves of an earlier step with
    // an empty list.
    if (event->tumbleEvent.symbolRefills.empty()) continue;
    moves = slot.Get<slots::TumbleFactory>().CreateTumbleUpdate(event->tumbleEvent).symbolTumbleUpdates;
  }
  return moves;
}

}  // namespace

// CoRun tells a won run from a die run by comparing `start`, so the two must keep different start
// events.
const ProgressiveReelSymbols::Run ProgressiveReelSymbols::kWon{JackpotWonStart, JackpotSymbolWon, JackpotWonEnd};
const ProgressiveReelSymbols::Run ProgressiveReelSymbols::kDie{JackpotDieStart, JackpotSymbolDie, JackpotDieEnd};

Task<> ProgressiveReelSymbols::CoInit() {
  subscriptions_ += SubSymbols().SubSymbolCreatedSignal().AddListener(
      [this](const std::string& id, SymbolCoordinate cell) { return OnSubSymbol(JackpotSymbolCreated, id, cell); });
  subscriptions_ +=
      SubSymbols().SubSymbolLandedSignal().AddListener([this](const std::string& id, SymbolCoordinate cell) {
        return OnSubSymbol(IsInView(services_, cell) ? JackpotSymbolLanded : JackpotSymbolNearMiss, id, cell);
      });
  for (const PoolGameConfig& pool : controller_.Config()->progressivePools) {
    if (!pool.subSymbolPrefab) continue;
    Shared<Template> prefab =
        co_await services_.Get<config::IAssetBundleLoader>().GetAssetFromBundle<Template>(*pool.subSymbolPrefab);
    // A failed load leaves no key in the map, and Place then skips the pool.
    if (prefab) prefabs_[pool.progressivePoolId] = std::move(prefab);
  }
}

void ProgressiveReelSymbols::ResetSpin() {
  entries_.clear();
  // Sequences left from the previous spin are brought to their end here, before new symbols raise
  // the same events.
  for (const ProgressivesEvent event : {JackpotSymbolCreated, JackpotSymbolLanded, JackpotSymbolNearMiss, kDie.start,
                                        kDie.symbol, kDie.end, kWon.start, kWon.symbol, kWon.end}) {
    events_.FastForwardEvent(event);
  }
}

void ProgressiveReelSymbols::Place(const games::ProgressiveWinSpinEventData& event) {
  // Stored before any symbol is added, because OnSubSymbol looks up the created symbol's id in
  // `entries_`.
  entries_ = event.progressiveWins;
  const std::vector<slots::SymbolTumbleUpdate> moves = GetTumbleMoves(services_);
  for (const Entry& entry : entries_) {
    const auto prefab = prefabs_.find(entry.poolId);
    if (prefab == prefabs_.end()) continue;
    for (size_t index = 0; index < entry.symbolPositions.size(); ++index) {
      SymbolCoordinate cell = entry.symbolPositions[index].pos;
      // The reply names the cell where a symbol ends up, but after a tumble it has to be attached
      // where the move begins. A single move from row -1 to row 2 turns row 2 into row -1.
      for (const slots::SymbolTumbleUpdate& move : moves) {
        if (move.to == cell) cell = move.from;
      }
      SubSymbols().AddSubSymbol(SubSymbolId(entry.poolId, index), prefab->second,
                                {.location = cell, .strategy = slots::SubSymbolAttachmentStrategy::SymbolLand});
    }
  }
}

bool ProgressiveReelSymbols::IsAnticipating(int reelIndex) const {
  return slots::IsAnticipating(controller_.Config()->anticipation, ProgressiveAnticipationModel(services_, entries_),
                               reelIndex);
}

// Without entries `isAlive_` stays as it was. Otherwise a false answer clears it, and OnReelLanded
// then treats this reel and later ones as landing after the chance.
bool ProgressiveReelSymbols::ShouldAnticipate(int reelIndex) {
  if (entries_.empty()) return false;
  if (IsAnticipating(reelIndex)) return true;
  isAlive_ = false;
  return false;
}

// The name is resolved before the coroutine starts, so the coroutine keeps a string and no
// reference to the reel.
TaskHandle ProgressiveReelSymbols::Anticipate(int reelIndex, const GameObject& reel) {
  return tasks_.Start(CoAnticipate(reelIndex, services_.Get<sequencer::ViewLookup>().GetFullNameOfObject(reel)));
}

Task<> ProgressiveReelSymbols::CoAnticipate(int reelIndex, std::string target) {
  // Walks a copy, since ResetSpin or Place can replace `entries_` while an event is awaited. CoRun
  // does the same.
  for (const Entry& entry : Entries(entries_)) {
    const int count = CountInView(services_, entry, reelIndex, reelIndex);
    for (const ProgressivesEvent event : {JackpotAnticipate, JackpotPostAnticipate}) {
      const Params params = controller_.CreatePlainEventParams();
      params->reelIndex = reelIndex;
      params->target = target;
      // For reel 2 the previous count covers reels 0 and 1, and the current count reel 2 alone.
      params->previousReelGroupCount = {{entry.poolId, CountInView(services_, entry, 0, reelIndex - 1)}};
      params->currentReelGroupCount = {{entry.poolId, count}};
      co_await events_.DoEvent(event, params);
    }
    // An anticipated reel without a symbol of this pool ends the chance. The die run is started
    // but not awaited, so the anticipation task doesn't wait for it.
    if (count > 0) continue;
    isAlive_ = false;
    tasks_.Start(CoRun(kDie, 0, reelIndex));
  }
}

// Ids are rebuilt and compared, not parsed, so a pool id may contain underscores. An id that
// matches no entry of this spin raises nothing and gives an empty handle.
TaskHandle ProgressiveReelSymbols::OnSubSymbol(ProgressivesEvent event, const std::string& id, SymbolCoordinate cell) {
  const auto entry = std::ranges::find_if(entries_, [&](const Entry& e) {
    for (size_t index = 0; index < e.symbolPositions.size(); ++index) {
      if (e.isSubSymbol && SubSymbolId(e.poolId, index) == id) return true;
    }
    return false;
  });
  if (entry == entries_.end()) return {};
  const Params params = WithSymbol(controller_.WithPool(controller_.CreateEventParams(), entry->poolId), id, cell);
  if (!params) return {};
  if (event == JackpotSymbolCreated) {
    // The symbol is dereferenced without a check because WithSymbol has just found it. The counter
    // gets its pool model before the created event is raised.
    SubSymbols().GetSubSymbol(id)->subSymbol->Object().GetOrAddComponent<ProgressivePoolCounterView>().SetPool(
        services_.Get<ProgressivesMetaModel>().GetProgressivePoolModel(entry->poolId));
  }
  // Taken from the anticipation rules for this reel, not from `isAlive_`.
  params->isProgressiveSpinAlive = IsAnticipating(cell.reelIndex);
  return events_.DoEvent(event, params);
}

// Writes into the params it is given, which must not be null, and hands back the same object.
Params ProgressiveReelSymbols::WithSymbol(Params params, const std::string& id, SymbolCoordinate cell) const {
  const slots::SlotSubSymbolState* state = SubSymbols().GetSubSymbol(id);
  if (!state || !state->subSymbol) return nullptr;
  params->target = services_.Get<sequencer::ViewLookup>().GetFullNameOfObject(state->subSymbol->Object());
  params->reelIndex = cell.reelIndex;
  params->reelStop = cell.symbolIndex;
  return params;
}

// While the chance lasts, a reel lands quietly if it is the last one or the next can still
// anticipate. If reel 3 can't, reel 2 plays the die run for reels 0 to 2. Once ShouldAnticipate(3)
// has cleared `isAlive_`, reel 3 plays it for its own symbols alone.
TaskHandle ProgressiveReelSymbols::OnReelLanded(int reelIndex) {
  if (entries_.empty()) return {};
  if (isAlive_) {
    const bool goesOn = reelIndex == ReelCount() - 1 || IsAnticipating(reelIndex + 1);
    return goesOn ? TaskHandle() : tasks_.Start(CoRun(kDie, 0, reelIndex));
  }
  // With a win among the symbols the die run is left to CoPlayDie, after the celebration.
  if (std::ranges::any_of(entries_, [](const Entry& entry) { return entry.isSubSymbol && IsWon(entry); })) return {};
  return tasks_.Start(CoRun(kDie, reelIndex, reelIndex));
}

// The upper bound is one past the last reel, so with 5 reels the start and end events carry 5 as
// `reelIndex`. CoPlayDie does likewise.
Task<> ProgressiveReelSymbols::CoPlayWon() { co_await CoRun(kWon, 0, ReelCount()); }

Task<> ProgressiveReelSymbols::CoPlayDie() { co_await CoRun(kDie, 0, ReelCount()); }

// Goes through the entries in turn: the start event, the symbol events in one DoEvents call, then
// the end event. Start and end are raised even when no symbol lies in the range. A won run skips
// entries that didn't win, but a die run takes in winners too.
Task<> ProgressiveReelSymbols::CoRun(Run run, int firstReel, int reelIndex) {
  for (const Entry& entry : Entries(entries_)) {
    if (!entry.isSubSymbol || (run.start == kWon.start && !IsWon(entry))) continue;
    // Made anew for each event, because WithSymbol overwrites the target and the cell.
    const auto createParams = [&] {
      Params params = controller_.WithPool(controller_.CreatePlainEventParams(), entry.poolId);
      params->reelIndex = reelIndex;
      return params;
    };
    co_await events_.DoEvent(run.start, createParams());
    std::vector<Params> symbols;
    for (size_t index = 0; index < entry.symbolPositions.size(); ++index) {
      const SymbolCoordinate cell = entry.symbolPositions[index].pos;
      if (cell.reelIndex < firstReel || cell.reelIndex > reelIndex) continue;
      if (Params params = WithSymbol(createParams(), SubSymbolId(entry.poolId, index), cell))
        symbols.push_back(std::move(params));
    }
    co_await events_.DoEvents(run.symbol, std::move(symbols));
    co_await events_.DoEvent(run.end, createParams());
  }
}

int ProgressiveReelSymbols::ReelCount() const {
  return static_cast<int>(services_.Get<Source<slots::BasicSlotsConfig>>().Get().reels.size());
}

slots::SubSymbolController& ProgressiveReelSymbols::SubSymbols() const {
  return services_.Get<slots::SubSymbolController>();
}

}  // namespace velkor::jackpots
