/*
 * Connects the punch cards to the rest of the game. A root module binds the controller and the
 * responder that turns action names into calls on it, while a second module, loaded by name with
 * the dialog, binds the decorator that sequences drive. AddPunchCards registers both, together
 * with the names, document type and event parameter that configs rely on.
 */
#include "meta/punch_cards/punch_cards_feature.h"

#include "config/document_types.h"
#include "config/known_names.h"
#include "framework/feature_registry.h"
#include "meta/punch_cards/element_pellaq_cards_decorator.h"
#include "meta/punch_cards/pellaq_controller.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/playback/local_actions.h"
#include "sequencer/routing/i_action_responder.h"
#include "ui/elements/element_config.h"
#include "ui/elements/params/lunet_event_params_factory.h"
#include "ui/elements/params/root_event_params_factory.h"

namespace velkor::meta {

namespace {

class PellaqSystem final : public sequencer::IActionResponder {
 public:
  INJECT(PellaqSystem(PellaqController& cards)) : cards_(cards) {}

  // The empty handle gives the caller nothing to wait for: the dialog goes on in the controller's
  // own task.
  TaskHandle StartAction(const sequencer::EventAction& action) override {
    // Forced, so it opens even when there is nothing to claim. The Try variant below needs an
    // available or unclaimed award, or a dialog that is already showing.
    if (action.systemType == "OpenPellaqDialog") cards_.TryShowPellaqDialog(true, {}, action.isUnasked);
    if (action.systemType == "TryOpenPellaqDialog") cards_.TryShowPellaqDialog(false, {}, action.isUnasked);
    if (action.systemType == "CallServerPrepare") cards_.Prepare();
    if (action.systemType == "ClosePellaqDialog") cards_.ClosePellaqDialog();
    return {};
  }

 private:
  PellaqController& cards_;
};

// Lives at the root because the controller has to hear the startup reply and keep its flags
// between dialogs.
class PunchCardsBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<PellaqApiController>().ToSelf();
    // Removes the existing binding of the interface, which the chain below then binds to the
    // controller.
    Unbind<platform::IPunchCardReminders>();
    Rebind<IDailyGift>()
        .Bind<platform::IPunchCardReminders>()
        .Bind<PellaqController>()
        .To<PellaqController>()
        .CrossContext();
    Bind<sequencer::IActionResponder>().To<PellaqSystem>().ToName(sequencer::EventActionSystem::Pellaq).CrossContext();
  }
  // Creates the controller at once instead of at first use, since its constructor subscribes to
  // the startup reply.
  void OnInit() override { GetInstance<PellaqController>(); }
};

// Used twice: by the dialog's module, and through the table of local actions.
void AddPellaqActions(sequencer::EventSequencerActionMap& actions) {
  using Decorator = ElementPellaqCardsDecorator;
  // The wrapper is itself a coroutine, so it holds the parameters until they are moved into the
  // decorator's task.
  actions.AddCoroutine("BuildCards", [](sequencer::ArgsParams p, Decorator& cards) -> Task<> {
    co_await cards.CoBuildCards(std::move(p));
  });
  actions.AddCoroutine("PellaqStartDoober", [](Decorator& cards) -> Task<> { co_await cards.CoStartDoober(); });
  actions.AddInstant("PellaqClaimAwardFromServer", [](Decorator& cards) { cards.PellaqClaimAwardFromServer(); });
}

// Lets the dialog's opening parameters come from the same decorator type that raises its events.
class PellaqDialogInitParamsCreator final : public ui::ILunetInitParamsCreator {
 public:
  INJECT(PellaqDialogInitParamsCreator(ElementPellaqCardsDecorator& cards)) : cards_(cards) {}

  std::shared_ptr<sequencer::EventParams> CreateEventParams() override { return cards_.CreateEventParams(); }

 private:
  ElementPellaqCardsDecorator& cards_;
};

class PellaqBindingModule final : public ContextBindingModule {
  void OnBind() override {
    Bind<ElementPellaqCardsDecorator>().ToSelf();
    Bind<ui::ILunetInitParamsCreator>().To<PellaqDialogInitParamsCreator>().ToName(
        ui::InitParamsCreatorInfo::PellaqDialog);
  }
  // Waits for OnBind to finish, so the decorator is bound before actions that take it are added.
  void OnPostBind() override { AddPellaqActions(GetInstance<sequencer::EventSequencerActionMap>()); }
};

}  // namespace

void AddPunchCards(FeatureRegistry& features) {
  features.AddRootModule<PunchCardsBindings>();
  // These have to match the strings compared in StartAction, where an unknown name does nothing.
  features.Table<config::KnownNames>().Add(
      "Pellaq action", {"OpenPellaqDialog", "TryOpenPellaqDialog", "CallServerPrepare", "ClosePellaqDialog"});
  // The spelling has to equal what the decorator raises, "PellaqCliamAwardSucceed" included.
  features.Table<sequencer::EventNames>().Add(
      {"OnCardBuilt", "OnCardsBuilt", "OnCardRevealStart", "OnCardReveal", "OnCardRevealComplete", "OnCardMoveStart",
       "OnCardMove", "OnCardMoveComplete", "OnShowAwardStart", "OnShowAwardInit", "OnShowAward", "OnShowAwardEnd",
       "PellaqCliamAwardSucceed", "OnClaimAwardStart", "OnClaimAward", "OnClaimAwardEnd"});
  // CoOpen adds this same name to the dialog's action.
  features.AddModule<PellaqBindingModule>("pellaq");
  features.Table<sequencer::LocalActions>().Add(&AddPellaqActions);
  features.Table<ui::EventParamProviders>().AddToElementEvents(
      [](Uses<PellaqController> services, sequencer::EventParams& params) {
        // Evaluated whenever the parameters are filled, so a claim shows in the next event. Both
        // the preset and an available card are needed.
        const auto& dailyGift = services.Get<PellaqController>();
        params.isDailyGiftReady = dailyGift.IsOffered() && dailyGift.IsAvailableToday();
      });
  features.Table<config::DocumentTypes>().Add<PellaqClientConfig>("PellaqClientMeta");
}

}  // namespace velkor::meta
