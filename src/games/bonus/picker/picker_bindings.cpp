/*
 * Wires the pickers into the dependency containers and gives the sequencer three named actions for
 * showing awards. The actions know only IPickerSequenceActions, so the binding in the context
 * decides whether they show something or do nothing. The basic module binds the whole set, and the
 * interactive module replaces three of those bindings. AddPickers registers both as game kinds and
 * as modules with names of their own.
 */
#include "games/bonus/picker/picker_bindings.h"

#include "games/bonus/engine/bonus_game_bindings.h"
#include "games/bonus/picker/basic_picker_award_builder.h"
#include "games/bonus/picker/basic_picker_config.h"
#include "games/bonus/picker/basic_picker_controller.h"
#include "games/bonus/picker/basic_picker_model.h"
#include "games/bonus/picker/basic_picker_view.h"
#include "games/bonus/picker/interactive_picker_choices.h"
#include "games/bonus/picker/picker_option_builders.h"
#include "sequencer/params/action_records.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/playback/local_actions.h"

namespace velkor::bonus {

namespace {

/// What the picker's sequence actions do. The default bodies are the interactive picker, whose awards are always shown.
class IPickerSequenceActions {
 public:
  virtual ~IPickerSequenceActions() = default;

  virtual Task<> CoCreateAward(sequencer::ParentParams, bool /*isSelected*/) { co_return; }
  virtual Task<> CoRevealAllRemaining() { co_return; }
};

// Connects the sequence actions to the view's queue of revealed choices and to the controller.
class BasicPickerSequenceActions final : public IPickerSequenceActions {
 public:
  INJECT(BasicPickerSequenceActions(BasicPickerAwardBuilder& awards, BasicPickerView& view,
                                    BasicPickerController& controller))
      : awards_(awards), view_(view), controller_(controller) {}

  Task<> CoCreateAward(sequencer::ParentParams params, bool isSelected) override {
    // Taken before the first suspension, so that awards whose building overlaps still get their
    // choices in the order in which the actions began. Selected and unselected awards share this
    // one queue, so isSelected doesn't affect which choice comes out.
    BonusGameChoice choice = view_.TakeRevealedChoice();
    co_await awards_.CoCreateAward(params.parent.Get(), std::move(choice), isSelected);
  }
  Task<> CoRevealAllRemaining() override { co_await controller_.CoRevealAllRemaining(); }

 private:
  BasicPickerAwardBuilder& awards_;
  BasicPickerView& view_;
  BasicPickerController& controller_;
};

// The flag is a template argument because each action name needs a plain function of its own, and
// the two differ in nothing else.
template <bool kIsSelected>
Task<> CoCreateAward(IPickerSequenceActions& picker, sequencer::ParentParams params) {
  co_await picker.CoCreateAward(std::move(params), kIsSelected);
}

Task<> CoRevealAllRemaining(IPickerSequenceActions& picker) { co_await picker.CoRevealAllRemaining(); }

void AddPickerActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddCoroutine("CreateSelectedAward", &CoCreateAward<true>);
  actions.AddCoroutine("CreateUnselectedAward", &CoCreateAward<false>);
  actions.AddCoroutine("RevealAllRemaining", &CoRevealAllRemaining);
}

class InteractivePickerBindingModule final : public ContextBindingModule {
  void OnBind() override {
    // The interface itself is bound, with its empty bodies, as the options already carry their
    // awards from the start.
    Rebind<IPickerSequenceActions>().ToSelf();
    Rebind<BonusGameChoices>().To<InteractivePickerChoices>();
    Rebind<IPickerOptionBuilder>().To<InteractivePickerOptionBuilder>();
  }
};

}  // namespace

void BasicPickerBindingModule::OnBind() {
  Bind<games::IGameEngineModel>().Bind<BasicPickerModel>().To<BasicPickerModel>();
  Rebind<games::IGameEngineView>().Bind<BasicPickerView>().To<BasicPickerView>();
  // The controller answers for the flow interfaces and also under its own type, by which
  // BasicPickerSequenceActions asks for it.
  Rebind<games::IGameEntryExitController>()
      .Bind<games::IGameEngineController>()
      .Bind<IBonusGameController>()
      .Bind<BasicPickerController>()
      .To<BasicPickerController>();
  Bind<BasicPickerAwardBuilder>().ToSelf();
  Bind<IPickerOptionBuilder>().To<BasicPickerOptionBuilder>();
  Bind<IPickerSequenceActions>().To<BasicPickerSequenceActions>();
}

void BasicPickerBindingModule::OnPostBind() { AddPickerActions(GetInstance<sequencer::EventSequencerActionMap>()); }

void AddPickers(FeatureRegistry& features) {
  features.Table<sequencer::EventNames>().Add<BasicPickerEvent>();
  using games::GameLoaderType;
  AddBonusGameKind<BasicPickerConfig, BasicPickerBindingModule>(features, GameLoaderType::BasicPicker);
  // The interactive module comes second, since it rebinds what the basic one has bound.
  AddBonusGameKind<BasicPickerConfig, BasicPickerBindingModule, InteractivePickerBindingModule>(
      features, GameLoaderType::InteractivePicker);
  features.AddModule<BasicPickerBindingModule>("basicpicker");
  features.AddModule<InteractivePickerBindingModule>("interactivepicker");
  features.Table<sequencer::LocalActions>().Add(&AddPickerActions);
}

}  // namespace velkor::bonus
