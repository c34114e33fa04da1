#pragma once

#include "base/async/signal.h"
#include "framework/context_binding_module.h"
#include "lobby/forward.h"
#include "sequencer/params/action_params.h"

#include <string>

namespace velkor::lobby {

/// In a card's context: whether the card takes input. For the buttons of the card's further binding modules.
class CardEnabledSignal final : public Signal<bool> {};

/// Makes an element a lobby card: its game or collection, their controllers, and the actions of `AddCardActions`.
class LobbyItemBindingModule final : public ContextBindingModule {
  void OnBind() override;
  void OnPostBind() override;
};

struct GameNameInjectionParams : sequencer::TargetsParams {
  std::string type;  // the game's name
};
void Describe(Fields& f, GameNameInjectionParams& p);

/// In every element: an overlay can be a navigation widget too, or show the number of letters in the inbox when
/// "SetAppRequestCount" is raised.
class NavigationWidgetBindingModule final : public ContextBindingModule {
  void OnBind() override;
  void OnInit() override;
  void OnRemove() override { countingLetters_.End(); }

  Subscription countingLetters_;
};

/// "NavigationWidgetButtonCreate", for all elements.
void AddNavigationWidgetAction(sequencer::EventSequencerActionMap& actions);
/// "InitGameCard", "InitGameCardJackpot" and "CreateCollectionButton".
void AddCardActions(sequencer::EventSequencerActionMap& actions);
/// "InjectGameNameIntoElement", with which any element tells the cards inside it which game they show.
void AddInjectGameNameAction(sequencer::EventSequencerActionMap& actions);

}  // namespace velkor::lobby
