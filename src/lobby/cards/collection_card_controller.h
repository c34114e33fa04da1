#pragma once

#include "lobby/cards/card_services.h"
#include "lobby/cards/list_item_data.h"

namespace velkor::ui {
class BaseButton;
}

namespace velkor::lobby {

/// The parameters that all events about a collection's award have.
void AddAwardParams(const LobbyCollection::ConsumableAward& award, sequencer::EventParams& params);

/// A card whose button opens the collection book at its collection.
class ElementCollectionLobbyController {
 public:
  INJECT(ElementCollectionLobbyController(CardServices& card, const CollectionSource& collections,
                                          CoroutineRunner& runner))
      : card_(card), collections_(collections), tasks_(runner) {}

  /// Raises "CreateCollectionDecoration" with the collection's art and progress, and "UpdateCollectionDecoration"
  /// whenever the player has found something more.
  void CreateCollectionButton(ui::BaseButton& button);
  void SetEnabled(bool isEnabled);

 private:
  static void AddCollectionParams(const LobbyCollection& collection, sequencer::EventParams& params);
  void Update();
  void ApplyEnabled();
  Task<> CoOpenBook();

  CardServices& card_;
  const CollectionSource& collections_;
  Ref<ui::BaseButton> button_;
  bool isEnabled_ = true, isBookOpen_ = false;
  Subscriptions presses_;
  int numOwned_ = 0;
  Subscription changes_;
  TaskScope tasks_;
};

}  // namespace velkor::lobby
