/*
 * Connects the controllers of cards and of the navigation widget with the sequences that use them.
 * Modules bind controllers and data sources in a context, and the registered actions give
 * sequences names by which to call them. An action picks its targets by position, turns them into
 * buttons or other objects and hands them to the controller. In a card's context a replacement
 * factory also puts the card's game into the event parameters.
 */
#include "lobby/cards/lobby_item_bindings.h"

#include "framework/event_manager.h"
#include "lobby/cards/card_parallaxers.h"
#include "lobby/cards/collection_card_controller.h"
#include "lobby/cards/game_card_controller.h"
#include "lobby/cards/navigation_controller.h"
#include "sequencer/init_data.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_executor.h"
#include "ui/elements/params/root_event_params_factory.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::lobby {

namespace {

using sequencer::EventParams;
using sequencer::TargetGameObject;
using sequencer::TargetsParams;

/// Adds the card's game to its events.
class LobbyItemCommonEventParamsFactory final : public sequencer::ICommonEventParamsFactory {
 public:
  INJECT(LobbyItemCommonEventParamsFactory(ui::RootEventParamsFactory& root, const GameDataSource& games))
      : root_(root), games_(games) {}

  std::shared_ptr<EventParams> CreateEventParams() override { return WithData(root_.CreateEventParams()); }
  std::shared_ptr<EventParams> CreateEventParams(std::string_view eventName) override {
    return WithData(root_.CreateEventParams(eventName));
  }
  void AddData(EventParams& params) override {
    // A game that has been set can still be null, hence both checks. In either case the parameters
    // stay as the root factory made them.
    if (games_.IsSet() && games_.GetCurrent()) params.gameName = games_.GetCurrent()->id;
  }

 private:
  std::shared_ptr<EventParams> WithData(std::shared_ptr<EventParams> params) {
    AddData(*params);
    return params;
  }

  ui::RootEventParamsFactory& root_;
  const GameDataSource& games_;
};

// `index` counts from zero and the message from one: index 1 with a single target reports
// "Expected at least 2 targets."
GameObject& Target(const TargetsParams& p, size_t index) {
  if (index < p.targets.size()) return p.targets[index].Get();
  throw sequencer::InvalidMethodParamsException(fmt::format("Expected at least {} targets.", index + 1));
}

// A target without a button gets one, so a sequence can name a plain object.
ui::BaseButton& Button(const TargetsParams& p, size_t index) {
  return Target(p, index).GetOrAddComponent<ui::BaseButton>();
}

// `p` is taken by value, so that the coroutine has its own copy while it waits.
Task<> CoInitGameCardJackpot(TargetsParams p, ElementGameCardController& card) {
  co_await card.CoInitProgressives(Target(p, 0));
}

// Has to run before "InitGameCard" on the same card, which does nothing while no game is set. The
// targets are handled in order, so one that isn't an element throws after those before it have got
// their game.
void InjectGameName(const GameNameInjectionParams& p, const sequencer::GameManifestModel& games) {
  for (const TargetGameObject& target : p.targets) {
    const auto* card = target.Get().GetComponent<ui::Element>();
    if (!card) throw sequencer::InvalidMethodParamsException(fmt::format("'{}' is not an element.", target.Path()));
    card->GetContext().Get<GameDataSource>().Set({games.GetFromGameName(p.type)}, 0);
  }
}

}  // namespace

void Describe(Fields& f, GameNameInjectionParams& p) {
  // The cast selects the base's overload; without it, this function would call itself without end.
  Describe(f, static_cast<TargetsParams&>(p));
  f("Type", p.type);
}

void LobbyItemBindingModule::OnBind() {
  // Replaces the factory for the card's context, while the new one still builds its parameters
  // with the root factory.
  Rebind<sequencer::ICommonEventParamsFactory>().To<LobbyItemCommonEventParamsFactory>();
  Bind<GameDataSource>().ToSelf();
  Bind<CollectionSource>().ToSelf();
  Bind<CardEnabledSignal>().ToSelf();
  Bind<ElementGameCardController>().ToSelf();
  Bind<ElementCollectionLobbyController>().ToSelf();
  // Bound under both types, because `Initialize` is a method of the class and not of the
  // interface.
  Bind<IParallaxer>().Bind<QuorrinParallaxer>().To<QuorrinParallaxer>();
}

void LobbyItemBindingModule::OnPostBind() { AddCardActions(GetInstance<sequencer::EventSequencerActionMap>()); }

void AddCardActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("InitGameCard", [](const TargetsParams& p, ElementGameCardController& card) {
    // The second target is optional. Without it the text is null, and the progress goes out as
    // events.
    card.InitGameCard(Button(p, 0), p.targets.size() > 1 ? p.targets[1].TryGet() : nullptr);
  });
  actions.AddCoroutine("InitGameCardJackpot", &CoInitGameCardJackpot);
  actions.AddInstant("CreateCollectionButton", [](const TargetsParams& p, ElementCollectionLobbyController& card) {
    // Without targets this does nothing, unlike "InitGameCard", where a missing first target
    // throws.
    for (size_t i = 0; i < p.targets.size(); ++i) card.CreateCollectionButton(Button(p, i));
  });
}

void NavigationWidgetBindingModule::OnBind() {
  Bind<CardActions>().ToSelf();
  Bind<ElementLobbyNavigationController>().ToSelf();
}

void NavigationWidgetBindingModule::OnInit() {
  countingLetters_ = GetInstance<EventManager>().inboxMessageCountUpdated.AddListener([this](int count) {
    // A widget whose sequences don't handle the event is skipped before anything is raised.
    if (!GetInstance<sequencer::IEventExecutor>().HasEvent("SetAppRequestCount")) return;
    GetInstance<CardActions>().Raise("SetAppRequestCount", [count](EventParams& params) { params.count = count; });
  });
}

void AddNavigationWidgetAction(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant(
      "NavigationWidgetButtonCreate", [](const TargetsParams& p, ElementLobbyNavigationController& widget) {
        // The first button is required and throws when missing, while the others become null. Two
        // targets give `saga` and `gacha`, with no `inbox` or `collections`.
        const auto optional = [&p](size_t index) { return index < p.targets.size() ? &Button(p, index) : nullptr; };
        widget.NavigationWidgetButtonCreate(
            {.saga = Button(p, 0), .gacha = optional(1), .inbox = optional(2), .collections = optional(3)});
      });
}

// The game goes into the context of the target element, not into the one whose sequence runs the
// action.
void AddInjectGameNameAction(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("InjectGameNameIntoElement", &InjectGameName);
}

}  // namespace velkor::lobby
