#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/animation/ease.h"
#include "lobby/forward.h"

#include <functional>

namespace velkor::lobby {

/// Slides the cards in when the lobby opens and out when it closes. The UI is locked meanwhile.
class LobbyAnimationsController {
 public:
  INJECT(LobbyAnimationsController(GridListViewController& list, LobbyIndexModel& index, ui::ViewLockerManager& locker,
                                   ConfigManager& config, CoroutineRunner& runner))
      : list_(list), index_(index), locker_(locker), config_(config), tasks_(runner) {}

  /// Moves the list out of sight and disables its cards.
  void Hide();
  /// Afterwards the cards that were out of view play their own intros, one by one.
  TaskHandle Intro() { return tasks_.Start(CoIntro()); }
  /// Only a list that begins with a collection slides out; any other is hidden at once.
  TaskHandle Outro();

 private:
  void SetHidden(bool isHidden);
  Task<> CoIntro();
  Task<> CoLazyIntro();
  Task<> CoOutro();
  Task<> CoSlideCards(float from, float to, Ease ease);
  Task<> CoPause(float seconds);

  GridListViewController& list_;
  LobbyIndexModel& index_;
  ui::ViewLockerManager& locker_;
  ConfigManager& config_;
  bool isHidden_ = false;
  TaskScope tasks_;
};

}  // namespace velkor::lobby
