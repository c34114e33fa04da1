/*
 * Turns a picker game into a timed casual game by replacing the picker's engine bindings, and adds
 * the sequence actions that set up the board. The casual model, view and controller take over the
 * engine interfaces, while they go on using the picker's own classes underneath. The actions run
 * from the game's sequences and pass their target objects to the views. InitGrid matters most,
 * since the controller's CoInit expects a grid once the init sequence has run.
 */
#include "games/casual/timed/casual_game_binding_module.h"

#include "games/bonus/picker/interactive_picker_choices.h"
#include "games/casual/timed/casual_game_controller.h"
#include "games/casual/timed/casual_game_prizes.h"
#include "games/casual/timed/casual_game_view.h"
#include "sequencer/playback/action_map.h"

namespace velkor::casual {

using sequencer::TargetsParams;

namespace {

/// Fast-forward waits for it, because the items after it need the grid.
class InitGridSequenceAction final : public sequencer::SequenceAction {
 public:
  INJECT(InitGridSequenceAction(TargetsParams params, IGameSpecificCasualGameView& view))
      : params_(std::move(params)), view_(view) {}

  Task<> CoExecute() override {
    // Only the first target becomes the grid's parent. Without targets nothing is built, and
    // CoInit then throws if the game is in its first stage.
    if (!params_.targets.empty()) co_await view_.CoInitGridView(params_.targets.front().Get());
  }

 private:
  TargetsParams params_;
  IGameSpecificCasualGameView& view_;
};

}  // namespace

void CasualGameBindingModule::OnBind() {
  Rebind<games::IGameEngineModel>().Bind<CasualGameModel>().To<CasualGameModel>();
  Rebind<games::IGameEngineView>().Bind<CasualGameView>().To<CasualGameView>();
  // The interface is freed here because the next statement binds it again, together with the entry
  // and exit interface, to the casual controller.
  Unbind<games::IGameEngineController>();
  Rebind<games::IGameEntryExitController>().Bind<games::IGameEngineController>().To<CasualGameController>();
  // The option that the score selects decides the prize.
  Rebind<bonus::BonusGameChoices>().To<bonus::InteractivePickerChoices>();
  // The default model adds no values, so a game that has its own must replace this binding.
  Bind<IGameSpecificCasualGameModel>().ToSelf();
  Bind<CasualGamePrizes>().ToSelf();
}

void CasualGameBindingModule::OnPostBind() { AddCasualGameActions(GetInstance<sequencer::EventSequencerActionMap>()); }

void AddCasualGameActions(sequencer::EventSequencerActionMap& actions) {
  actions.Add<InitGridSequenceAction>("InitGrid");
  actions.AddInstant("InitInstructionsPlaque", [](CasualGameView& view, const TargetsParams& p) {
    if (!p.targets.empty()) view.InitInstructionsPlaque(p.targets.front().Get());
  });
  actions.AddInstant("InitEasterEggs", [](CasualGameView& view, const TargetsParams& p) {
    for (const sequencer::TargetGameObject& target : p.targets) view.InitEasterEgg(target.Get());
  });
}

}  // namespace velkor::casual
