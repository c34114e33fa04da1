/*
 * Ties a card's button to the collection book and keeps the card's decoration in step with the
 * player's progress. Creating the button takes a first count of the owned collectibles, raises the
 * create event and subscribes to model changes and presses; a later change raises the update event
 * if that count differs. Both events are filled by the same function, which reads the stored
 * count, so the count has to be set before an event is raised. A press starts a coroutine that
 * keeps the button disabled until the dialogs have finished and then logs the view.
 */
#include "lobby/cards/collection_card_controller.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "meta/collections/collection_data_model.h"
#include "meta/consumables/model/quessa_consumables_model.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::lobby {

using sequencer::EventParams;

// The delta is the size of the award, while the count is the one held in `award`; they aren't
// added up here. An amount of 5 with a count of 20 is sent as 5 and 20.
void AddAwardParams(const meta::Consumable& award, int amount, EventParams& params) {
  params.consumableId = award.id;
  params.consumableCountDelta = amount;
  params.consumableCount = award.count;
  params.consumableTags = std::make_shared<sequencer::ListParam>(award.tags);
}

void ElementCollectionLobbyController::CreateCollectionButton(ui::BaseButton& button) {
  // This is also the baseline for `Update`: a change signal that leaves the number as it is raises
  // nothing.
  numOwned_ = model_.GetCollectionState(collections_.GetCurrent()).collectibles.size();
  card_.Raise("CreateCollectionDecoration", [this](EventParams& params) { AddCollectionParams(params); });
  changes_ = model_.StatesChanged().AddListener([this] { Update(); });
  button_ = button;
  presses_ += button.ButtonPressedEvent().AddListener([this] { tasks_.Start(CoOpenBook()); });
  // `SetEnabled` may have been called before there was a button; its stored flag takes effect now.
  ApplyEnabled();
}

void ElementCollectionLobbyController::Update() {
  const size_t numOwned = model_.GetCollectionState(collections_.GetCurrent()).collectibles.size();
  // Stores the new count and compares the old one with it in one step. Going from 3 to 4 raises
  // the update, and the event then already carries 4; a change that leaves the count at 4 ends
  // here.
  if (std::exchange(numOwned_, numOwned) == numOwned) return;
  card_.Raise("UpdateCollectionDecoration", [this](EventParams& params) { AddCollectionParams(params); });
}

void ElementCollectionLobbyController::AddCollectionParams(EventParams& params) const {
  const meta::CollectionConfig& collection = model_.GetCollectionConfig(collections_.GetCurrent());
  const meta::CollectionMappingConfig::Collection& mapping = model_.GetMapping(collection.collectionId);
  // Both prefabs are optional in the config. Without one, the bundle and asset of a default
  // `AssetData` are sent.
  const config::AssetData prefab = collection.prefab.value_or(config::AssetData());
  const config::AssetData lobbyPrefab = collection.lobbyPrefab.value_or(config::AssetData());
  params.collectionId = params.collectionKey = collection.collectionId;
  params.collectionName = collection.name;
  params.collectionCharacterName = collection.characterName;
  params.characterPrefabBundle = prefab.bundle;
  params.characterPrefabAsset = prefab.asset;
  params.collectionLayoutId = collection.layoutId;
  params.collectionStory = collection.story;
  params.collectionPrompt = collection.prompt;
  params.collectionPrefabBundle = lobbyPrefab.bundle;
  params.collectionPrefabAsset = lobbyPrefab.asset;
  params.collectionCompletionCount = model_.GetCollectionState(collection.collectionId).numCompletions;
  params.collectiblesNumOwned = static_cast<int>(numOwned_);
  params.collectiblesNumTotal = static_cast<int>(mapping.collectibles.size());
  params.collectionFinished = numOwned_ == mapping.collectibles.size();
  // Without a consumable there is no award to describe, and the award's parameters keep the values
  // they came with.
  if (mapping.consumableId.empty()) return;
  const meta::Consumable award = services_.Get<meta::QuessaConsumablesModel>().GetConsumable(mapping.consumableId);
  AddAwardParams(award, mapping.awardAmount, params);
  params.consumablePrefabAsset = award.flavor.iconPrefab.asset;
  params.consumablePrefabBundle = award.flavor.iconPrefab.bundle;
}

void ElementCollectionLobbyController::SetEnabled(bool isEnabled) {
  isEnabled_ = isEnabled;
  ApplyEnabled();
}

// The two reasons for a disabled button are kept in separate flags, so that the end of one doesn't
// undo the other. If the card is disabled while the book is open, closing the book leaves the
// button disabled.
void ElementCollectionLobbyController::ApplyEnabled() {
  if (button_) button_->SetButtonEnabled(isEnabled_ && !isBookOpen_);
}

Task<> ElementCollectionLobbyController::CoOpenBook() {
  auto& dialogs = services_.Get<ui::IDialogQueueManager>();
  // With a dialog already in the queue the press is dropped, before the button changes or anything
  // is logged.
  if (!dialogs.QueueIsEmpty()) co_return;
  isBookOpen_ = true;
  ApplyEnabled();
  // Tied to the coroutine's scope, so the button is released after a normal end and also when an
  // awaited step throws.
  const Subscription closing([this] {
    isBookOpen_ = false;
    ApplyEnabled();
  });

  const std::string& id = collections_.GetCurrent();
  const std::vector<std::string> ids = collections_.GetAll();
  // The position counts cells with a collection, not all cells: for the cells A, none, B the ids
  // are A and B, and the card of B opens the book at 1.
  const auto index = static_cast<int>(std::ranges::find(ids, id) - ids.begin());
  co_await services_.Get<sequencer::IActionRouter>().StartAction(
      model_.GetScrollableCollectionBookDialogAction(index, ids));
  co_await dialogs.WaitForAllDialogsFinished();
  analytics::AWSBIEventDetails details;
  details.collectionId = id;
  services_.Get<analytics::IEventTracker>().LogEvent(analytics::BIEventsList::ViewCollection, details);
}

}  // namespace velkor::lobby
