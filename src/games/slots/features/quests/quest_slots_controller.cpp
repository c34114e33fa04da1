/*
 * Puts the sub-symbols of the active campaign and saga quests on the reels and celebrates their
 * progress after the spin. `CoInit` registers event sequences and loads prefabs; each result then
 * fills the queue `pendingEvents_` and places symbols in free cells; `Celebrate` works the queue
 * off, applying one event at a time to the quest model. The queue holds plain pointers into the
 * reply that `spin_` keeps alive, so the two must change together. `CleanUp` applies what is still
 * queued, so that leaving early doesn't drop progress.
 */
#include "games/slots/features/quests/quest_slots_controller.h"

#include "base/containers/collections.h"
#include "base/containers/stable_sort.h"
#include "base/log/log.h"
#include "base/random.h"
#include "config/config_loader.h"
#include "config/documents/yendra_active_cache.h"
#include "config/i_asset_bundle_loader.h"
#include "games/core/spins/spin_event_data.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/tumbles/tumble_factory.h"
#include "games/slots/reels/sub_symbol_controller.h"
#include "meta/quests/quest_views.h"
#include "sequencer/params/event_params.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_sequence_executor.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "sequencer/views/view_lookup.h"

#include <algorithm>

namespace velkor::slots {

using games::QuestSpinEventData;
using games::SymbolCoordinate;
using meta::QuestType;
using sequencer::EventSequenceSource;

namespace {

// Used both to look up the wild's definition and as the suffix of its id, by which
// `CoCelebrateQuest` finds it again.
constexpr std::string_view kChallengeWildSubSymbolName = "ChallengeWildSubSymbol";
constexpr std::string_view kQuestSymbolWon = "QuestSymbolWon", kQuestCelebrationEnd = "QuestCelebrationEnd";

EventSequenceSource SourceOf(QuestType type) {
  return type == QuestType::Saga ? EventSequenceSource::Saga : EventSequenceSource::Campaign;
}

/// Where new symbols arrive: the refills of a tumble, or else every cell.
std::vector<SymbolCoordinate> GetLandingCells(Uses<Source<BasicSlotsConfig>, TumbleFactory> slot,
                                              const games::ReelSpinEvents& events) {
  std::vector<SymbolCoordinate> cells;
  const auto tumbles = events.GetAll<games::TumblingReelSpinEventData>();
  for (const auto* tumble : tumbles) {
    if (tumble->tumbleEvent.symbolRefills.empty()) continue;
    // Several tumble events may refill the same cell, which must be offered only once.
    AddRangeDistinct(cells, slot.Get<TumbleFactory>().CreateTumbleUpdate(tumble->tumbleEvent).symbolTumbleRefills);
  }
  // Tests the tumbles and not the cells: a tumble without refills gives an empty list instead of
  // falling through to the whole grid.
  if (!tumbles.empty()) return cells;
  const auto& reels = slot.Get<Source<BasicSlotsConfig>>().Get().reels;
  // Reels of 3 and 4 rows give 7 cells, from {0, 0} to {1, 3}.
  for (int reel = 0; reel < std::ssize(reels); ++reel) {
    for (int row = 0; row < reels[reel].rows; ++row) cells.push_back({reel, row});
  }
  return cells;
}

// Takes the first positive delta and doesn't add them up: 0, 2 and 3 give 2. Zero means that the
// spin brought no wild.
int GetChallengeWildDelta(const QuestSpinEventData& event) {
  for (const meta::QuestSpinUpdatedTask& task : event.updatedTasks) {
    for (const meta::QuestUpdatedTaskCounter& counter : task.counters) {
      if (counter.challengeWildDelta > 0) return counter.challengeWildDelta;
    }
  }
  return 0;
}

}  // namespace

QuestSlotsController::QuestSlotsController(Dependencies slot, CoroutineRunner& runner, meta::QuestMetaModel& quests,
                                           const LatestSpinSource& latestSpin, sequencer::IEventExecutor& events,
                                           Named<Logger, "QUEST"> log)
    : slot_(slot), quests_(quests), latestSpin_(latestSpin), events_(events), log_(log), tasks_(runner) {}

// The fixed order, campaign before saga, lets `CoInit` compare two results directly.
std::vector<QuestSlotsController::Quest> QuestSlotsController::GetActiveQuests() const {
  std::vector<Quest> active{quests_.GetActiveQuest(QuestType::Campaign), quests_.GetActiveQuest(QuestType::Saga)};
  std::erase(active, nullptr);
  return active;
}

// Listens before loading, so a quest that starts during the load isn't missed.
TaskHandle QuestSlotsController::Init() {
  Listen();
  return tasks_.Start(CoInit());
}

void QuestSlotsController::Listen() {
  // Makes a repeated `Init` replace the listeners instead of doubling them.
  subscriptions_.Clear();
  subscriptions_ += quests_.CampaignQuestStarted().AddListener([this] { return tasks_.Start(CoInit()); });
  subscriptions_ += quests_.SagaQuestStarted().AddListener([this] { return tasks_.Start(CoInit()); });
  subscriptions_ += slot_.Get<BasicSlotsSignals>().latestResultReadySignal.AddListener([this] { OnResultReady(); });
  subscriptions_ += slot_.Get<SharedSlotSignals>().spinStartedSignal.AddListener([this] {
    // Symbol celebrations left over from the last spin are hurried along, and the quests are held
    // from here until `CoCelebrate` or `CleanUp` lets them go.
    events_.FastForwardEvent(kQuestSymbolWon);
    HoldExpiry();
  });
}

void QuestSlotsController::CleanUp() {
  subscriptions_.Clear();
  // Stopped before the queue is drained, so no celebration resumes on a queue that has been
  // emptied under it.
  tasks_.StopAll();
  while (!pendingEvents_.empty()) ApplyNextEvent();
  // Released last, so the quests are still held while the remaining events are applied.
  expiryHolds_.Clear();
}

Task<> QuestSlotsController::CoInit() {
  const std::vector<Quest> active = GetActiveQuests();
  if (active.empty()) co_return;
  for (const Quest& quest : active) SetSequences(quest->Type(), quest->Facets().slotGame);
  // Collected aside because results can arrive during the loads. `definitions_` and `defined_` are
  // then replaced together, with no wait between them.
  std::vector<SymbolDefinition> definitions;
  for (const Quest& quest : active) {
    for (const meta::QuestSubsymbolConfig& symbol : quest->SlotGameConfig().subSymbols) {
      auto prefab = co_await slot_.Get<config::IAssetBundleLoader>().GetAssetFromBundle<Template>(symbol.prefab);
      // A failed load still gets an entry with a null prefab, which is why `PlaceSymbols` tests
      // for it.
      if (!prefab) log_.Error("Subsymbol prefab loaded is null");
      definitions.push_back({symbol.type, symbol.subType, std::move(prefab)});
    }
  }
  // The quests may have changed during the loads, and this result then belongs to the old set. A
  // quest that started meanwhile has launched its own run through `Listen`.
  if (active != GetActiveQuests()) co_return;
  definitions_ = std::move(definitions);
  defined_ = active;
}

Task<> QuestSlotsController::CoReloadConfigs() {
  for (const Quest& quest : GetActiveQuests()) {
    const std::string& id = quest->Definition().slotGameConfig;
    // Without clearing the cache the loader could hand back the old document. If the load gives
    // nothing, the sequences registered before stay in use. Prefabs are not reloaded here.
    slot_.Get<config::YendraActiveCache>().Clear(id);
    const auto facet = co_await slot_.Get<config::IYendraConfigLoader>().GetYendraConfig<meta::QuestConfig>(id);
    if (facet) SetSequences(quest->Type(), facet);
  }
}

// Keeps one library for each quest type, so the old one is removed before its pointer is
// overwritten. `facet` must not be null.
void QuestSlotsController::SetSequences(QuestType type, const std::shared_ptr<const meta::QuestConfig>& facet) {
  auto& libraries = slot_.Get<sequencer::EventSequenceLibraries>();
  auto& sequences = sequences_[type];
  if (sequences) libraries.RemoveEventSequenceLibrary(sequences);
  // Points at the sequences inside the config but shares ownership of the whole config, which
  // therefore lives as long as the library is registered.
  sequences = {facet, &facet->slotGame.eventSequences};
  libraries.AddEventSequenceLibrary(sequences, SourceOf(type));
}

void QuestSlotsController::HoldExpiry() {
  expiryHolds_.Clear();
  for (const Quest& quest : GetActiveQuests()) expiryHolds_ += quest->HoldExpiry();
}

void QuestSlotsController::OnResultReady() {
  // The new number keeps the ids of this result's symbols apart from earlier ones. Clearing
  // `symbols_` only forgets the old symbols; it doesn't take them off the reels.
  ++spinNumber_;
  symbols_.clear();
  spin_ = latestSpin_.Share();
  const games::ReelSpinEvents& events = spin_->reelSpinEvents;
  const auto questEvents = events.GetAll<QuestSpinEventData>();
  pendingEvents_.assign(questEvents.begin(), questEvents.end());
  if (pendingEvents_.empty()) return;

  FreeCells cells(slot_.Get<Random>());
  for (const SymbolCoordinate cell : GetLandingCells(slot_, events)) cells.AddAvailablePosition(cell);
  // Cells that show a jackpot's symbols are taken out, so no quest symbol is put on them at
  // random.
  for (const auto* jackpots : events.GetAll<games::ProgressiveWinSpinEventData>()) {
    for (const auto& win : jackpots->progressiveWins) {
      for (const games::SymbolEvent& symbol : win.symbolPositions) cells.MoveToUsedPosition(symbol.pos);
    }
  }
  // The fixed cells of all quests are reserved before anything is placed. Otherwise a random pick
  // for the first quest could take a cell that the reply gives to the second.
  for (const QuestSpinEventData* event : pendingEvents_) {
    for (const auto& position : event->deltaPositions) {
      if (position) cells.MoveToUsedPosition(*position);
    }
  }
  for (const QuestSpinEventData* event : pendingEvents_) {
    // The symbols of a quest that has just begun may not be there yet.
    const auto isTheirs = [event](const Quest& quest) { return quest->QuestId() == event->questId; };
    if (std::ranges::any_of(defined_, isTheirs)) PlaceSymbols(*event, cells);
  }
}

void QuestSlotsController::PlaceSymbols(const QuestSpinEventData& event, FreeCells& cells) {
  // `deltaPositions` runs parallel to `deltas`. Symbols without a fixed cell are placed first, and
  // `index` counts placements, not deltas: with A fixed and B and C free, B gets 0, C gets 1 and A
  // gets 2. `symbols_`, and so the celebration, follows the same order.
  int index = 0;
  for (const bool hasPosition : {false, true}) {
    for (size_t i = 0; i < event.deltas.size(); ++i) {
      const SymbolDefinition* definition = FindDefinition(event.deltas[i]);
      if (!definition || event.deltaPositions[i].has_value() != hasPosition) continue;
      if (!definition->prefab) {
        log_.Error("null prefab on subsymbol def");
        continue;
      }
      Place(GetSymbolId(event.questId, std::to_string(index++)), *definition,
            cells.UsePosition(event.deltaPositions[i], true), event.deltas[i]);
    }
  }

  // The wild is told by the task counters and not by `deltas`, so it is wrapped as a delta to
  // share the lookup and `Place`. It comes after the quest's other symbols and takes a cell that
  // is still free.
  const meta::QuestSpinEventDelta wild{GetChallengeWildDelta(event), std::string(kChallengeWildSubSymbolName)};
  if (wild.value == 0) return;
  const SymbolDefinition* definition = FindDefinition(wild);
  if (!definition || !definition->prefab)
    return log_.Error("Couldn't find subsymbol or the prefab is null on subsymbol def");
  Place(GetSymbolId(event.questId, kChallengeWildSubSymbolName), *definition, cells.UsePosition({}, true), wild);
}

void QuestSlotsController::Place(std::string id, const SymbolDefinition& definition,
                                 std::optional<SymbolCoordinate> cell, meta::QuestSpinEventDelta delta) {
  // With no cell left the symbol is neither shown nor celebrated, but its quest event stays queued
  // and the progress still counts.
  if (!cell) return;
  // Must come before the next statement, which moves `id` away.
  slot_.Get<SubSymbolController>().AddSubSymbol(
      id, definition.prefab, {.location = *cell, .strategy = SubSymbolAttachmentStrategy::SymbolLand});
  symbols_.push_back({std::move(id), std::move(delta)});
}

const QuestSlotsController::SymbolDefinition* QuestSlotsController::FindDefinition(
    const meta::QuestSpinEventDelta& delta) const {
  // An exact subtype wins over a definition without one, whatever their order in `definitions_`.
  // The second pass lets a general definition serve symbols that have none of their own.
  for (const std::string& subType : {delta.symbol, std::string()}) {
    for (const SymbolDefinition& definition : definitions_) {
      if (definition.type == delta.type && definition.subType == subType) return &definition;
    }
  }
  return nullptr;
}

// Quest "q7" in the 12th result with suffix "0" gives "q7_12_0".
std::string QuestSlotsController::GetSymbolId(std::string_view questId, std::string_view suffix) const {
  return fmt::format("{}_{}_{}", questId, spinNumber_, suffix);
}

// Before the first result there is nothing to celebrate, and the empty handle tells the caller not
// to wait.
TaskHandle QuestSlotsController::Celebrate(bool bonusGameFollows) {
  return spin_ ? tasks_.Start(CoCelebrate(bonusGameFollows)) : TaskHandle();
}

Task<> QuestSlotsController::CoCelebrate(bool bonusGameFollows) {
  // Events of equal priority keep the reply's order. An event whose quest is gone counts as 0 and
  // is discarded in the loop.
  StableSortBy(pendingEvents_, [this](const QuestSpinEventData* event) {
    const Quest quest = quests_.FindActiveQuest(event->questId);
    return quest ? quest->Definition().celebrationPriority : 0;
  });
  bool hasCampaignEvent = false;
  while (!pendingEvents_.empty()) {
    // Looked up anew in each pass, since a quest can end while another is celebrated. Both
    // branches take one event off the queue through `ApplyNextEvent`, without which the loop
    // wouldn't end.
    Quest quest = quests_.FindActiveQuest(pendingEvents_.front()->questId);
    if (!quest) {
      ApplyNextEvent();
      continue;
    }
    hasCampaignEvent |= quest->Type() == QuestType::Campaign;
    co_await CoCelebrateQuest(std::move(quest), bonusGameFollows);
  }
  // During a tumble more results are still to come, so the quests stay held until a celebration
  // that finds it finished.
  if (!spin_->tumbleState.isTumbling) expiryHolds_.Clear();
  UpdatePrizes();
  if (hasCampaignEvent) OfferReplay();
}

/// The prizes of a campaign grow with the player's level. Its progress is told by the spin's events.
void QuestSlotsController::UpdatePrizes() {
  const Quest campaign = quests_.GetActiveQuest(QuestType::Campaign);
  if (!campaign || !spin_->questData) return;
  for (meta::QuestState& told : Read<meta::QuestStateModel>(spin_->questData).actives) {
    if (told.milestones.empty() || !told.IsSameInstance(campaign->State())) continue;
    // Starts from the current state and replaces only the milestones, so the progress just applied
    // from the spin's events isn't overwritten by the reply's copy.
    meta::QuestState state = campaign->State();
    state.milestones = std::move(told.milestones);
    campaign->Update(std::move(state), campaign->Mode());
  }
}

Task<> QuestSlotsController::CoCelebrateQuest(Quest quest, bool bonusGameFollows) {
  const EventSequenceSource source = SourceOf(quest->Type());
  // Walks a copy because a new result may clear `symbols_` while an event is awaited.
  for (const PlacedSymbol& symbol : std::vector(symbols_)) {
    if (const auto params = CreateParams(*quest, symbol)) co_await events_.DoEvent(kQuestSymbolWon, params, source);
  }
  // The wild has already had its turn in the loop. This further event isn't awaited, so it runs
  // alongside the progress update.
  if (const auto* wild =
          FindBy(symbols_, GetSymbolId(quest->QuestId(), kChallengeWildSubSymbolName), &PlacedSymbol::id)) {
    if (const auto params = CreateParams(*quest, *wild))
      events_.DoEvent(meta::QuestWidgetSequenceEnum::QuestSendDoober, params, source);
  }
  // Made before `ApplyNextEvent` updates the quest; moving it below could change what the end
  // event reports.
  const auto params = CreateParams(*quest);
  co_await ApplyNextEvent(bonusGameFollows);
  co_await events_.DoEvent(kQuestCelebrationEnd, params, source);
}

TaskHandle QuestSlotsController::ApplyNextEvent(bool bonusGameFollows) {
  // Refers to the event in the reply and not to the queue's entry, so it stays valid after the
  // erase. The queue must not be empty.
  const QuestSpinEventData& event = *pendingEvents_.front();
  pendingEvents_.erase(pendingEvents_.begin());
  if (!quests_.FindActiveQuest(event.questId)) {
    log_.Warn("Missing active quest for spinevent {}", event.questId);
    return {};
  }
  // A reply may come without balances, and the quest update then gets an empty set.
  const bool hasBalances = spin_->common && spin_->common->balances;
  return quests_.UpdateFromSpinEvent(event, hasBalances ? *spin_->common->balances : network::NewBalances(),
                                     bonusGameFollows);
}

void QuestSlotsController::OfferReplay() const {
  const Quest quest = quests_.GetQuestToDisplay(QuestType::Campaign);
  // Only a finished campaign that can be replayed is offered, and not one that replays by itself
  // or has no button action to start.
  if (!quest || quest->Mode() != meta::QuestMode::Replayable) return;
  const meta::QuestsMetaConfig::Definition& definition = quest->Definition();
  if (definition.autoReplay || !definition.widgetButtonAction) return;
  sequencer::EventAction offer =
      slot_.Get<sequencer::PresetEventActionLoader>().CreateEventAction(*definition.widgetButtonAction);
  offer.isUnasked = true;
  slot_.Get<sequencer::IActionRouter>().StartAction(offer);
}

sequencer::IEventExecutor::Params QuestSlotsController::CreateParams(const meta::QuestModel& quest) const {
  auto params = slot_.Get<sequencer::ICommonEventParamsFactory>().CreateEventParams();
  meta::AddQuestParams(*params, quest);
  return params;
}

/// Null when the symbol is gone.
sequencer::IEventExecutor::Params QuestSlotsController::CreateParams(const meta::QuestModel& quest,
                                                                     const PlacedSymbol& symbol) const {
  // `PlacedSymbol` keeps just the id and the delta, so the cell and the view come from the
  // controller's state at the time of the celebration.
  const SlotSubSymbolState* state = slot_.Get<SubSymbolController>().GetSubSymbol(symbol.id);
  if (!state || !state->subSymbol) return nullptr;
  auto params = CreateParams(quest);
  params->type = symbol.delta.type;
  params->symbol = symbol.delta.symbol;
  params->reelIndex = state->location.reelIndex;
  params->reelStop = state->location.symbolIndex;
  params->target = slot_.Get<sequencer::ViewLookup>().GetFullNameOfObject(state->subSymbol->Object());
  return params;
}

}  // namespace velkor::slots
