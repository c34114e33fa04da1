#pragma once

#include "lobby/cards/card_actions.h"
#include "lobby/cards/list_item_data.h"
#include "lobby/forward.h"

#include <cstddef>

namespace velkor::lobby {

/// The parameters that all events about a collection's award have.
void AddAwardParams(const meta::Consumable& award, int amount, sequencer::EventParams& params);

/// A card whose button opens the collection book at its collection.
class ElementCollectionLobbyController {
 public:
  using Dependencies =
      Uses<sequencer::IActionRouter, ui::IDialogQueueManager, analytics::IEventTracker, meta::QuessaConsumablesModel>;

  INJECT(ElementCollectionLobbyController(Dependencies services, CardActions& card, const CollectionSource& collections,
                                          meta::CollectionDataModel& model, CoroutineRunner& runner))
      : services_(services), card_(card), collections_(collections), model_(model), tasks_(runner) {}

  /// Raises "CreateCollectionDecoration" with the collection's art and progress, and "UpdateCollectionDecoration"
  /// whenever the player has found something more.
  void CreateCollectionButton(ui::BaseButton& button);
  void SetEnabled(bool isEnabled);

 private:
  void AddCollectionParams(sequencer::EventParams& params) const;
  void Update();
  void ApplyEnabled();
  Task<> CoOpenBook();

  Dependencies services_;
  CardActions& card_;
  const CollectionSource& collections_;
  meta::CollectionDataModel& model_;
  Ref<ui::BaseButton> button_;
  bool isEnabled_ = true, isBookOpen_ = false;
  Subscriptions presses_;
  size_t numOwned_ = 0;
  Subscription changes_;
  TaskScope tasks_;
};

}  // namespace velkor::lobby
