#include "lobby/cards/collection_card_controller.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::lobby {

void AddAwardParams(const LobbyCollection::ConsumableAward& award, sequencer::EventParams& params) {
  params.consumableId = award.consumableId;
  params.consumableCountDelta = award.awardAmount;
  params.consumableCount = award.count;
  params.consumableTags = std::make_shared<sequencer::ListParam>(award.tags);
}

void ElementCollectionLobbyController::CreateCollectionButton(ui::BaseButton& button) {
  const Collection collection = collections_.GetCurrent();
  card_.Raise("CreateCollectionDecoration",
              [&](sequencer::EventParams& params) { AddCollectionParams(*collection, params); });
  numOwned_ = collection->numOwned;
  changes_ = card_.Get<ILobbyCollections>().WatchStates([this] { Update(); });
  button_ = button;
  presses_ += button.ButtonPressedEvent().AddListener([this] { tasks_.Start(CoOpenBook()); });
  ApplyEnabled();
}

void ElementCollectionLobbyController::Update() {
  const Collection collection = card_.Get<ILobbyCollections>().FindCollection(collections_.GetCurrent()->collectionId);
  if (!collection || std::exchange(numOwned_, collection->numOwned) == collection->numOwned) return;
  card_.Raise("UpdateCollectionDecoration",
              [&](sequencer::EventParams& params) { AddCollectionParams(*collection, params); });
}

void ElementCollectionLobbyController::AddCollectionParams(const LobbyCollection& collection,
                                                           sequencer::EventParams& params) {
  params.collectionId = params.collectionKey = collection.collectionId;
  params.collectionName = collection.name;
  params.collectionCharacterName = collection.characterName;
  params.characterPrefabBundle = collection.prefab.bundle;
  params.characterPrefabAsset = collection.prefab.asset;
  params.collectionLayoutId = collection.layoutId;
  params.collectionStory = collection.story;
  params.collectionPrompt = collection.prompt;
  params.collectionPrefabBundle = collection.lobbyPrefab.bundle;
  params.collectionPrefabAsset = collection.lobbyPrefab.asset;
  params.collectionCompletionCount = collection.numCompletions;
  params.collectiblesNumOwned = collection.numOwned;
  params.collectiblesNumTotal = collection.numTotal;
  params.collectionFinished = collection.numOwned == collection.numTotal;
  if (!collection.consumableAward) return;
  AddAwardParams(*collection.consumableAward, params);
  params.consumablePrefabAsset = collection.consumableAward->iconPrefab.asset;
  params.consumablePrefabBundle = collection.consumableAward->iconPrefab.bundle;
}

void ElementCollectionLobbyController::SetEnabled(bool isEnabled) {
  isEnabled_ = isEnabled;
  ApplyEnabled();
}

void ElementCollectionLobbyController::ApplyEnabled() {
  if (button_) button_->SetButtonEnabled(isEnabled_ && !isBookOpen_);
}

Task<> ElementCollectionLobbyController::CoOpenBook() {
  auto& dialogs = card_.Get<ui::IDialogQueueManager>();
  if (!dialogs.QueueIsEmpty()) co_return;
  isBookOpen_ = true;
  ApplyEnabled();
  const Subscription closing([this] {
    isBookOpen_ = false;
    ApplyEnabled();
  });

  const std::string id = collections_.GetCurrent()->collectionId;
  const std::vector<std::string> ids = GetCollectionIds(collections_.GetAll());
  const auto index = static_cast<int>(std::ranges::find(ids, id) - ids.begin());
  co_await card_.Get<sequencer::IActionRouter>().StartAction(
      card_.Get<ILobbyCollections>().GetScrollableCollectionBookDialogAction(index, ids));
  co_await dialogs.WaitForAllDialogsFinished();
  analytics::AWSBIEventDetails details;
  details.collectionId = id;
  card_.Get<analytics::IEventTracker>().LogEvent(analytics::BIEventsList::ViewCollection, details);
}

}  // namespace velkor::lobby
