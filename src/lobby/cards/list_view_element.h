#pragma once

#include "lobby/cards/list_item_data.h"
#include "lobby/forward.h"
#include "sequencer/playback/event_executor.h"

#include <functional>
#include <vector>

namespace velkor::lobby {

/// Hosts the card of one cell, in an element context of its own. A card that fails to build leaves the cell blank.
class ListViewElement final : public Component {
 public:
  void Inject(ui::ElementFactory& elements, ui::ViewLockerManager& locker, FeatureRegistry& features);

  /// Replaces an earlier card. The card's object is named after its game.
  void Setup(int index, ListItems cells);
  /// Whether the build has ended, with or without success.
  bool IsBuilt() const;
  const ListItemData& Data() const { return cells_->at(index_); }

  /// A hidden cell is inactive. Its animators are paused instead of reset, since they may hold the card's state.
  void SetShown(bool isShown);

  /// Before the card is ready, the intro is played as soon as it is.
  TaskHandle Intro();
  bool IntroPlayed() const { return introPlayed_; }
  /// The UI lock disables the card as well.
  void SetCardEnabled(bool isEnabled);
  /// Whether a game's card opens the game as soon as it has been downloaded.
  void SetAutoGoAfterDownload(bool autoGo);
  /// `fill` adds to the event's parameters.
  void DoEvent(sequencer::EventName event, const std::function<void(sequencer::EventParams&)>& fill);

 private:
  bool IsReady() const { return card_ && card_->IsReady(); }
  void ApplyEnabled();

  ui::ElementFactory* elements_ = nullptr;
  ui::ViewLockerManager* locker_ = nullptr;
  FeatureRegistry* features_ = nullptr;
  ListItems cells_;
  int index_ = 0;
  Ref<ui::Element> card_;
  std::vector<Ref<Animator>> pausedAnimators_;
  bool introPlayed_ = false, isEnabled_ = true;
  Subscription initialized_;
};

}  // namespace velkor::lobby
