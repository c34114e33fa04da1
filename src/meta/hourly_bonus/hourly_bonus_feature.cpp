/*
 * Connects the hourly bonus to the elements that show it. A root module sets up the model, and a
 * sequencer action lets an element's sequence turn one target into the collect button and the
 * others into countdowns. From then on the model's signals come back to the element as events, and
 * presses of the button go to the model.
 */
#include "meta/hourly_bonus/hourly_bonus_feature.h"

#include "framework/context.h"
#include "framework/feature_registry.h"
#include "meta/hourly_bonus/hourly_bonus_model.h"
#include "meta/timers/countdown_label.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/common_actions.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/playback/raise_event.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::meta {

namespace {

class HourlyBonusBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<HourlyBonusApiController>().ToSelf();
    // The reminders' interface and the model resolve to one instance, so reminders read the same
    // next time that the buttons show.
    Rebind<platform::IHourlyBonusReminders>().Bind<HourlyBonusModel>().To<HourlyBonusModel>().CrossContext();
  }
  // The model subscribes to the startup reply in its constructor, so it is created here, before
  // some element first asks for it.
  void OnInit() override { GetInstance<HourlyBonusModel>(); }
};

/// Connects a button of an element, and tells the element with "HourlyBonusReady", "HourlyBonusWaiting",
/// "HourlyBonusNotReadyPressed" and "HourlyBonusCollected".
class HourlyBonusTicker final : public Component {
 public:
  void Start(Context& element, HourlyBonusModel& model) {
    // Serves both the signal and the first display below, so the element gets its state from one
    // place.
    const auto show = [&] {
      sequencer::RaiseEvent(element, model.IsReady() ? "HourlyBonusReady" : "HourlyBonusWaiting");
    };
    Keep(model.TimeUpdatedSignal().AddListener(show));
    Keep(model.CollectedSignal().AddListener([&element](const network::HourlyBonus& bonus) {
      sequencer::RaiseEvent(element, "HourlyBonusCollected", [&bonus](sequencer::EventParams& params) {
        params.chipWin = bonus.creditsCollected;
        params.premiumWin = bonus.premiumCollected;
      });
    }));
    // A press that comes too early raises the element's event and still goes to Collect, which
    // tells the campaigns about it instead of sending a request.
    Keep(Object().GetOrAddComponent<ui::BaseButton>().ButtonPressedEvent().AddListener([&] {
      if (!model.IsReady()) sequencer::RaiseEvent(element, "HourlyBonusNotReadyPressed");
      model.Collect();
    }));
    // The signal reports later changes, so the present state has to be raised once by hand.
    show();
  }
};

/// The targets are the button, and the texts that count down.
void CreateHourlyBonusTimer(const sequencer::TargetsParams& p, Context& element, HourlyBonusModel& model) {
  if (p.targets.empty()) throw sequencer::InvalidMethodParamsException("CreateHourlyBonusTimer needs a button.");
  // Starts at 1 because target 0 is the button; with targets A, B and C, the texts are B and C.
  for (size_t i = 1; i < p.targets.size(); ++i) {
    // While no time is known, the label gets a zero span.
    CountdownLabel::Attach(p.targets[i].Get(), [&model] { return model.TimeUntilHourlyBonus().value_or(TimeSpan()); });
  }
  GameObject& button = p.targets.front().Get();
  // The component marks a button as connected. Running the action again on the same button would
  // otherwise add listeners, and one press would raise its events twice.
  if (!button.GetComponent<HourlyBonusTicker>()) button.AddComponent<HourlyBonusTicker>().Start(element, model);
}

}  // namespace

void AddHourlyBonus(FeatureRegistry& features) {
  features.AddRootModule<HourlyBonusBindings>();
  // Besides the ticker's events, this registers "TappingWhenHourlyBonusNotReady", which the model
  // triggers for campaigns.
  features.Table<sequencer::EventNames>().Add({"HourlyBonusReady", "HourlyBonusWaiting", "HourlyBonusCollected",
                                               "HourlyBonusNotReadyPressed", "TappingWhenHourlyBonusNotReady"});
  features.Table<sequencer::CommonActions>().Add([](sequencer::EventSequencerActionMap& actions) {
    actions.AddInstant("CreateHourlyBonusTimer", &CreateHourlyBonusTimer);
  });
}

}  // namespace velkor::meta
