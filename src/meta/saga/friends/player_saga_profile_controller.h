#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "framework/context_binding_module.h"
#include "meta/forward.h"
#include "sequencer/playback/raise_event.h"

#include <map>
#include <string>

namespace velkor::meta {

/// Opens and closes the profile cards of one element. The element's events draw them: "ShowPlayerSagaProfile",
/// "PlayerSagaProfileLoaded" and "HidePlayerSagaProfile". A card closes when another one opens anywhere, and when its
/// profile can't be loaded.
class PlayerSagaProfileController {
 public:
  using Dependencies = Uses<sequencer::EventServices>;

  INJECT(PlayerSagaProfileController(Dependencies element, CoroutineRunner& runner, SagaLeaderboards& profiles,
                                     EventManager& events));

  /// Does nothing while that player's card is open, opening or closing.
  TaskHandle ShowPlayerSagaProfile(const std::string& externalPlayerId, std::string gameObjectPath);
  void TogglePlayerSagaProfile(const std::string& externalPlayerId, std::string gameObjectPath);

 private:
  struct Card {
    std::string gameObjectPath;
    bool isOpen = false;       // neither opening nor closing
    bool isDismissed = false;  // closes as soon as it has opened
  };

  Task<> CoShow(std::string playerId, std::string path);
  Task<> CoHide(std::string playerId);
  void HideAllBut(const std::string& playerId);

  Dependencies element_;
  SagaLeaderboards& profiles_;
  EventManager& events_;
  std::map<std::string, Card> cards_;  // by player id
  TaskScope tasks_;
  Subscription shown_;
};

/// Gives an element the controller, and the sequence action "CreateShowPlayerSagaProfileButton".
class PlayerSagaProfileBindingModule final : public ContextBindingModule {
  void OnBind() override;
  void OnPostBind() override;
};

}  // namespace velkor::meta
