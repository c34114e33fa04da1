/*
 * Feeds the lobby's sequences with events from two sides. The scroller reports its phases through
 * `Raise`, `SnapStarted` and `SnapFinished`, and the index model's signal leads to
 * `OnLobbyIndexChanged`, which first tells the cards how far they are from the new index and then
 * announces the selected card's award.
 */
#include "lobby/grid/lobby_events_controller.h"

#include "lobby/cards/collection_card_controller.h"
#include "lobby/grid/grid_list_view_controller.h"
#include "lobby/grid/lobby_index_model.h"
#include "meta/collections/collection_data_model.h"
#include "meta/consumables/model/quessa_consumables_model.h"
#include "sequencer/params/event_params_factory.h"

namespace velkor::lobby {

namespace {

constexpr double kShortestSnap = 0.1;  // columns

}  // namespace

LobbyEventsController::LobbyEventsController(sequencer::IEventExecutor& events,
                                             sequencer::ICommonEventParamsFactory& params, GridListViewController& list,
                                             LobbyIndexModel& index, const meta::CollectionDataModel& collections,
                                             const meta::QuessaConsumablesModel& consumables)
    : events_(events),
      params_(params),
      list_(list),
      collections_(collections),
      consumables_(consumables),
      indexChanged_(index.LobbyIndexChangedSignal().AddListener([this](int now) { OnLobbyIndexChanged(now); })) {}

void LobbyEventsController::Raise(LobbyEvents event) { events_.DoEvent(event, params_.CreateEventParams()); }

void LobbyEventsController::SnapStarted(float ratio) {
  if (ratio > kShortestSnap) Raise(LobbyEvents::SnapStarted);
}

void LobbyEventsController::SnapFinished(float ratio) {
  if (ratio > kShortestSnap) Raise(LobbyEvents::SnapFinished);
  // Outside the check above, so cards that came into view still get their intro after a snap too
  // short to raise an event.
  for (const Ref<ListViewElement>& card : list_.GetVisibleElements(true)) {
    if (card && !card->IntroPlayed()) card->Intro();
  }
}

void LobbyEventsController::OnLobbyIndexChanged(int index) {
  const int rows = list_.Layout().rows;
  int cell = 0;
  for (const Ref<ListViewElement>& card : list_.GetAllElements()) {
    // Cells run down each column before the next one starts, and empty ones are counted too, or
    // later cards would get a wrong column. With 2 rows, cell 5 is in column 2; at index 1 its
    // `cardIndex` is 1.
    const int column = cell++ / rows;
    if (card)
      card->DoEvent(LobbyEvents::NewIndex, [&](sequencer::EventParams& params) { params.cardIndex = column - index; });
  }

  // The top cell of the selected column: with 2 rows and index 3 it is cell 10. If that lies past
  // the end, or has no collection or no consumable, `SelectedCardChanged` isn't raised.
  const int selected = (index + kSelectedColumn) * rows;
  if (selected >= std::ssize(list_.Cells()) || list_.Cells()[selected].collection.empty()) return;
  const auto& collection = collections_.GetMapping(list_.Cells()[selected].collection);
  if (collection.consumableId.empty()) return;
  const meta::Consumable award = consumables_.GetConsumable(collection.consumableId);
  const auto params = params_.CreateEventParams();
  AddAwardParams(award, collection.awardAmount, *params);
  params->prefabAsset = award.flavor.iconPrefab.asset;
  params->prefabBundle = award.flavor.iconPrefab.bundle;
  params->name = award.flavor.name;
  params->description = award.flavor.description;
  events_.DoEvent(LobbyEvents::SelectedCardChanged, params);
}

}  // namespace velkor::lobby
