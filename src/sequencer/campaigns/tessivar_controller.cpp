/*
 * Runs the campaigns that a trigger starts. TriggerEvent and CountOccurrence both lead to CoRun,
 * which picks the enabled campaigns listing the trigger, runs them one after another and then
 * counts the trigger. CoRunCampaign tests the conditions and sends the actions to the router.
 * Started actions come back through the signal, update the view state and may raise further
 * triggers, so runs can nest.
 */
#include "sequencer/campaigns/tessivar_controller.h"

#include "base/containers/collections.h"
#include "base/containers/stable_sort.h"
#include "base/exceptions.h"
#include "base/log/log.h"
#include "config/configs_map.h"
#include "sequencer/campaigns/tessivar_context_validator.h"
#include "sequencer/campaigns/tessivar_history.h"
#include "sequencer/campaigns/tessivar_view_state_model.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"

namespace velkor::sequencer {

namespace {

/// A trigger is counted only after its run, so campaigns that raise their own trigger would never end.
constexpr int kMostRunsOfOneTrigger = 4;

}  // namespace

TessivarController::TessivarController(CoroutineRunner& runner, Dependencies services, config::ConfigsMap& configs,
                                       TessivarViewStateModel& views, ActionStartedSignal& started,
                                       Named<Logger, "TESSIVAR"> log)
    : services_(services),
      configs_(configs),
      views_(views),
      log_(log),
      tasks_(runner),
      started_(started.AddListener([this](const EventAction& action) { UpdateActionRouterRelatedStuff(action); })) {
  configs.PreloadConfigWithKey(config::ConfigKeys::TessivarEvents);
}

TaskHandle TessivarController::TriggerEvent(std::string_view eventId, bool isUnasked) {
  // The id is copied into a string because the coroutine may outlive the text behind the view.
  return tasks_.Start(CoRun(std::string(eventId), false, isUnasked));
}

TaskHandle TessivarController::CountOccurrence(std::string_view occurrenceId, bool isUnasked) {
  return tasks_.Start(CoRun(std::string(occurrenceId), true, isUnasked));
}

Task<> TessivarController::CoRun(std::string trigger, bool isOccurrence, bool isUnasked) {
  const auto rules = co_await configs_.GetYendraConfig<TessivarConfig>(config::ConfigKeys::TessivarEvents);
  // The reference is used across the waits below, while nested runs may add other triggers, so
  // runsInProgress_ has to keep references valid on insertion.
  int& runs = ++runsInProgress_[trigger];
  const Subscription running([&runs] { --runs; });
  // The pointers lead into rules, which has to stay alive until the last campaign is done.
  std::vector<std::pair<std::string, const TessivarCampaignConfig*>> campaigns;
  if (rules) {
    for (const auto& [id, campaign] : rules->campaigns) {
      if (campaign.enabled && Contains(campaign.triggers, trigger)) campaigns.emplace_back(id, &campaign);
    }
  } else {
    log_.Error("Couldn't get tessivar config");
  }
  // The number includes this run, so with a limit of 4 the fifth run in progress at once starts
  // nothing. It is still counted at the end.
  if (runs > kMostRunsOfOneTrigger && !campaigns.empty()) {
    log_.Error("The campaigns of '{}' trigger one another, and are not run again.", trigger);
    campaigns.clear();
  }
  // Equal priorities keep the order of the document: 5, 1, 5 runs the second, then the first, then
  // the third.
  StableSortBy(campaigns, [](const auto& campaign) { return campaign.second->priority; });
  for (const auto& [id, campaign] : campaigns) {
    // Caught for each campaign, so that one failure does not keep the later ones from running.
    try {
      co_await CoRunCampaign(*rules, *campaign, isUnasked);
    } catch (const std::exception& error) {
      log_.Error(error, "The campaign '{}' failed:", id);
    }
  }
  // Counting last means that conditions see the number before this trigger: at the first run they
  // read 0. It also happens when the document is missing or a campaign failed.
  auto& history = services_.Get<TessivarHistory>();
  isOccurrence ? history.IncrementOccurrenceCount(trigger) : history.IncreaseEventCount(trigger);
}

Task<> TessivarController::CoRunCampaign(const TessivarConfig& rules, const TessivarCampaignConfig& campaign,
                                         bool isUnasked) {
  for (const std::string& id : campaign.conditions) {
    const TessivarConditionSet* set = rules.conditions.Find(id);
    if (!set) throw ConfigException(fmt::format("Cannot find {} in Conditions!", id));
    // One failing set ends the campaign quietly, before later ids are even looked up. A campaign
    // without conditions goes straight to its actions.
    if (!services_.Get<TessivarContextValidator>().IsContextValid(*set)) co_return;
  }
  for (const std::string& id : campaign.actions) {
    const EventActionConfig* config = rules.actions.Find(id);
    if (!config) throw ConfigException(fmt::format("Cannot find {} in Actions!", id));
    EventAction action = services_.Get<PresetEventActionLoader>().CreateEventAction(*config);
    action.isUnasked = isUnasked;
    // Waits for each action before the next one. An unknown id further down the list therefore
    // throws after the earlier actions have run.
    co_await services_.Get<IActionRouter>().StartAction(action);
  }
}

void TessivarController::UpdateActionRouterRelatedStuff(const EventAction& action) {
  constexpr auto kGame = EventActionSystem::Game;
  if (!TessivarViewStateModel::SystemIsView(action.system)) return;
  // Compares systems and not action ids, so going from one game straight to another raises
  // nothing. Both flags have to be computed before the exchange below replaces the actions they
  // read.
  const bool hasViewChanged = action.system != views_.currentAction.system;
  // Documents rely on this: it is raised at the second screen after a game, not at the first.
  const bool hasGameFinished = action.system != kGame && views_.previousAction.system == kGame;
  // The id of a game outlives the first screen after it and is cleared along with the raising of
  // "GameFinished".
  if (hasGameFinished) views_.currentGameId.clear();
  if (action.system == kGame) views_.currentGameId = action.actionId;
  // With game, lobby, shop, the lobby moves the game into previousAction, and the shop then finds
  // it there. The triggers follow this update so that their conditions see the new screen as the
  // current one.
  views_.previousAction = std::exchange(views_.currentAction, action);
  if (hasViewChanged) TriggerEvent("SystemViewChanged", true);
  if (hasGameFinished) TriggerEvent("GameFinished", true);
}

void TessivarController::ResetStates() { views_.Reset(); }

}  // namespace velkor::sequencer
