/*
 * Connects campaigns to the sequencer: it binds their services, registers the names and the
 * document type they use, and gives content two ways to start them. An event action of the
 * Tessivar system arrives in StartAction and counts an occurrence, while the instant sequence
 * action "Tessivar" raises a named event. Both end in the same ITessivarController.
 */
#include "sequencer/campaigns/campaigns_feature.h"

#include "base/log/log.h"
#include "config/document_types.h"
#include "config/known_names.h"
#include "framework/feature_registry.h"
#include "framework/source.h"
#include "sequencer/campaigns/tessivar_context_validator.h"
#include "sequencer/campaigns/tessivar_controller.h"
#include "sequencer/campaigns/tessivar_history.h"
#include "sequencer/campaigns/tessivar_view_state_model.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/common_actions.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/i_action_responder.h"

namespace velkor::sequencer {

namespace {

enum class TessivarAction : int32_t { CountOccurrence };
ENUM_NAMES(TessivarAction, CountOccurrence)

class TessivarEngineSystem final : public IActionResponder {
 public:
  INJECT(TessivarEngineSystem(ITessivarController& campaigns, Named<Logger, "TESSIVAR"> log))
      : campaigns_(campaigns), log_(log) {}

  TaskHandle StartAction(const EventAction& action) override {
    const auto type = ParseEnum<TessivarAction>(action.systemType);
    // A name that does not parse is a mistake in the content and throws, so it never reaches the
    // branches below.
    if (!type) throw std::invalid_argument(fmt::format("'{}' is not a TessivarAction.", action.systemType));
    if (*type == TessivarAction::CountOccurrence) {
      return campaigns_.CountOccurrence(action.actionId, action.isUnasked);
    }
    // A value added to TessivarAction needs its own branch above, or it ends here with a log entry
    // and an empty handle.
    log_.Error("No TessivarAction exists for {}. Returning null.", action.systemType);
    return {};
  }

 private:
  ITessivarController& campaigns_;
  Logger& log_;
};

struct TessivarEventParams {
  std::string eventName;
};
void Describe(Fields& f, TessivarEventParams& p) { f("EventName", p.eventName); }

void TriggerCampaigns(const TessivarEventParams& p, ITessivarController& campaigns,
                      const ISource<EventAction>& current) {
  // The action that is current decides whether screens opened by the campaigns count as unasked.
  // The returned handle is dropped, so the sequence does not wait for the campaigns.
  campaigns.TriggerEvent(p.eventName, TessivarViewStateModel::TriggersUnasked(current.Get()));
}

class CampaignsBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<TessivarHistory>().ToSelf().CrossContext();
    Bind<TessivarViewStateModel>().ToSelf().CrossContext();
    Bind<TessivarContextValidator>().ToSelf().CrossContext();
    Bind<ITessivarController>().To<TessivarController>().CrossContext();
    Bind<IActionResponder>().To<TessivarEngineSystem>().ToName(EventActionSystem::Tessivar).CrossContext();
  }
  // Asking for the controller here makes sure that it exists from the start, because its
  // constructor preloads the document and begins to listen for started actions.
  void OnInit() override { GetInstance<ITessivarController>(); }
};

}  // namespace

void AddCampaigns(FeatureRegistry& features) {
  features.AddRootModule<CampaignsBindings>();
  // UpdateActionRouterRelatedStuff raises these two by the same spelling.
  features.Table<EventNames>().Add({"SystemViewChanged", "GameFinished"});
  features.Table<config::KnownNames>().Add<TessivarAction>("Tessivar action");
  features.Table<config::KnownNames>().Add<EventActionSystem>("view system");
  features.Table<CommonActions>().Add(
      [](EventSequencerActionMap& actions) { actions.AddInstant("Tessivar", &TriggerCampaigns); });
  features.Table<config::DocumentTypes>().Add<TessivarConfig>("TessivarEvents");
}

}  // namespace velkor::sequencer
