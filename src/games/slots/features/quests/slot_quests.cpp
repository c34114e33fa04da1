/*
 * Puts the quest controller in place of the slot's existing binding, for basic slots only, and
 * registers the event names that quests add. A developer's reload signal, where a cheat system
 * exists, is led to the same controller until the module is removed.
 */
#include "games/slots/features/quests/slot_quests.h"

#include "framework/context.h"
#include "framework/feature_registry.h"
#include "games/core/context/game_kinds.h"
#include "games/slots/features/quests/quest_slots_controller.h"
#include "sequencer/playback/event_names.h"
#include "ui/elements/cheat_system.h"

namespace velkor::slots {

namespace {

class SlotQuestsModule final : public ContextBindingModule {
  // Bound under both types, as the reload listener below asks for the class and not for the
  // interface.
  void OnBind() override { Rebind<IQuestSlotsController>().Bind<QuestSlotsController>().To<QuestSlotsController>(); }
  void OnInit() override {
    if (auto* cheats = ui::CheatSystem::Find(GetContext()))
      reload_ = cheats->ReloadSignal().AddListener([this] { GetInstance<QuestSlotsController>().ReloadConfigs(); });
  }
  void OnRemove() override { reload_.End(); }

  Subscription reload_;
};

}  // namespace

void AddSlotQuests(FeatureRegistry& features) {
  features.Table<sequencer::EventNames>().Add({"QuestSymbolWon", "QuestCelebrationEnd"});
  features.Table<games::GameKinds>().Extend<SlotQuestsModule>(games::GameLoaderType::BasicSlots);
}

}  // namespace velkor::slots
