#pragma once

#include "engine/templates/templates.h"
#include "framework/source.h"
#include "games/core/position_availability_list.h"
#include "games/core/spins/spin_event.h"
#include "games/forward.h"
#include "games/slots/model/slot_hooks.h"
#include "meta/quests/quest_meta_model.h"
#include "sequencer/playback/event_executor.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::slots {

/// Puts quest symbols on the reels before they stop. After the win celebration it plays the quests' own sequences and
/// hands their spin events to the quest models, which makes the widgets move.
class QuestSlotsController final : public IQuestSlotsController {
 public:
  using Dependencies =
      Uses<BasicSlotsSignals, sequencer::EventSequenceLibraries, sequencer::IActionRouter, config::IAssetBundleLoader,
           sequencer::ICommonEventParamsFactory, config::IYendraConfigLoader, sequencer::PresetEventActionLoader,
           Random, SharedSlotSignals, Source<BasicSlotsConfig>, SubSymbolController, TumbleFactory,
           sequencer::ViewLookup, config::YendraActiveCache>;

  INJECT(QuestSlotsController(Dependencies slot, CoroutineRunner& runner, meta::QuestMetaModel& quests,
                              const LatestSpinSource& latestSpin, sequencer::IEventExecutor& events,
                              Named<Logger, "QUEST"> log));

  TaskHandle Init() override;
  TaskHandle Celebrate(bool bonusGameFollows) override;
  /// The quests get the events that there was no time to celebrate.
  void CleanUp() override;
  /// For developers: fetches the in-slot documents of the active quests again.
  TaskHandle ReloadConfigs() { return tasks_.Start(CoReloadConfigs()); }

 private:
  using Quest = meta::QuestMetaModel::Quest;
  using FreeCells = games::PositionAvailabilityList<games::SymbolCoordinate>;
  struct SymbolDefinition {
    std::string type, subType;
    Shared<Template> prefab;
  };
  struct PlacedSymbol {
    std::string id;
    meta::QuestSpinEventDelta delta;
  };

  std::vector<Quest> GetActiveQuests() const;
  void Listen();
  Task<> CoInit();
  Task<> CoReloadConfigs();
  void SetSequences(meta::QuestType type, const std::shared_ptr<const meta::QuestConfig>& facet);
  void HoldExpiry();
  void OnResultReady();
  void PlaceSymbols(const games::QuestSpinEventData& event, FreeCells& cells);
  void Place(std::string id, const SymbolDefinition& definition, std::optional<games::SymbolCoordinate> cell,
             meta::QuestSpinEventDelta delta);
  const SymbolDefinition* FindDefinition(const meta::QuestSpinEventDelta& delta) const;
  std::string GetSymbolId(std::string_view questId, std::string_view suffix) const;
  Task<> CoCelebrate(bool bonusGameFollows);
  Task<> CoCelebrateQuest(Quest quest, bool bonusGameFollows);
  TaskHandle ApplyNextEvent(bool bonusGameFollows = false);
  void UpdatePrizes();
  void OfferReplay() const;
  sequencer::IEventExecutor::Params CreateParams(const meta::QuestModel& quest) const;
  sequencer::IEventExecutor::Params CreateParams(const meta::QuestModel& quest, const PlacedSymbol& symbol) const;

  Dependencies slot_;
  meta::QuestMetaModel& quests_;
  const LatestSpinSource& latestSpin_;
  sequencer::IEventExecutor& events_;
  Logger& log_;
  std::map<meta::QuestType, std::shared_ptr<const sequencer::EventSequences>> sequences_;
  std::vector<SymbolDefinition> definitions_;
  std::vector<Quest> defined_;  // the quests whose symbols those are
  int spinNumber_ = 0;
  std::shared_ptr<const LatestSlotsSpin> spin_;
  std::vector<const games::QuestSpinEventData*> pendingEvents_;  // of `spin_`; no quest has got them yet
  std::vector<PlacedSymbol> symbols_;
  TaskScope tasks_;
  Subscriptions expiryHolds_, subscriptions_;
};

}  // namespace velkor::slots
