/*
 * Fills the dialog for a completed challenge, checks the one for a failed challenge, and shows
 * boosters won along the way. Building the complete dialog settles the challenge and the award
 * first and keeps them in members, because the setup events raised afterwards, the buttons and the
 * claim on dismissal read them from there. Every event goes out through the same parameter filler,
 * which dereferences the award, so nothing may be raised before the award is stored. The booster
 * award works apart from this: it takes its data out of the quest model, filters it, reports it
 * and hands it to the dialog displayer.
 */
#include "meta/saga/challenge/saga_result_decorators.h"

#include "analytics/events/award_details.h"
#include "analytics/events/bi_event_details.h"
#include "base/containers/collections.h"
#include "base/log/log.h"
#include "engine/scene/game_object.h"
#include "framework/source.h"
#include "meta/boosters/store/felgan_store_group_bi_tracker.h"
#include "meta/consumables/quessa_signals.h"
#include "meta/quests/quest_state.h"
#include "meta/saga/challenge/node_leaderboard.h"
#include "meta/saga/challenge/saga_quest_dialogs_flow.h"
#include "meta/saga/model/saga_bi_logger.h"
#include "meta/saga/model/saga_event_action_factory.h"
#include "meta/saga/model/saga_map.h"
#include "meta/saga/model/saga_map_meta_model.h"
#include "meta/saga/model/saga_quest_model.h"
#include "network/award_info_utils.h"
#include "player/unlockables_manager.h"
#include "sequencer/params/action_params.h"
#include "sequencer/playback/raise_event.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "sequencer/views/view_lookup.h"
#include "ui/dialogs/i_felgan_dialog_displayer.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::meta {

using sequencer::EventAction;
using sequencer::EventParams;

namespace {

// Ties a currency's type string to the two fields that hold its amounts. The member pointers let
// `AddAward` treat the currencies alike, so another currency needs a row in the table below and no
// new branch.
struct PremiumCurrency {
  std::string_view awardType;
  Decimal SagaChallengeCompleteAwardBetUpBonusGemAward::* bonus;
  Decimal EventParams::* total;
};
using Gems = SagaChallengeCompleteAwardBetUpBonusGemAward;
constexpr PremiumCurrency kPremiumCurrencies[] = {
    {"Premium", &Gems::premium, &EventParams::cumulativePremiumAwarded},
    {"PremiumSilver", &Gems::premiumSilver, &EventParams::cumulativePremiumSilverAwarded},
    {"PremiumGold", &Gems::premiumGold, &EventParams::cumulativePremiumGoldAwarded}};

bool IsComplete(const SagaChallenge& challenge) {
  return challenge.location.IsValid() && !challenge.difficultyId.empty();
}

bool IsUnlocked(SagaResultDecoratorsServices services, std::string_view feature) {
  return services.Get<player::UnlockablesManager>().IsGameOrMetaFeatureUnlock(feature);
}

const SagaChallengeDifficultyConfig* FindConfig(SagaResultDecoratorsServices services, const SagaChallenge& challenge) {
  return services.Get<SagaMapMetaModel>().GetChallengeDifficultyConfig(challenge.location, challenge.difficultyId);
}

}  // namespace

// A parameter that isn't text, such as a number, counts as missing too. Callers therefore have to
// test the result with `IsComplete` before they rely on it.
SagaChallenge ChallengeOf(const EventAction& action) {
  const auto text = [&action](SagaParamKeys key) {
    const Json value = action.Param(EnumName(key));
    return value.IsText() ? std::string(value.AsText()) : std::string();
  };
  return {{text(SagaParamKeys::ZoneId), text(SagaParamKeys::NodeId)}, text(SagaParamKeys::DifficultyId)};
}

// Falls back to "Chips" when the challenge has no config, when its type isn't in the table, or
// when "SagaGems" is locked. A config with "PremiumGold" gives "PremiumGold" once the feature is
// unlocked and "Chips" until then.
std::string GetAwardItemType(SagaResultDecoratorsServices services, const SagaChallenge& challenge) {
  const SagaChallengeDifficultyConfig* config = FindConfig(services, challenge);
  const bool isPremium = config && FindBy(kPremiumCurrencies, config->awardType, &PremiumCurrency::awardType);
  return isPremium && IsUnlocked(services, "SagaGems") ? config->awardType : "Chips";
}

bool IsLeaderboardEnabled(SagaResultDecoratorsServices services, const SagaNode& location) {
  return IsUnlocked(services, "SagaLeaderboard") && services.Get<SagaMap>().IsLeaderboardEnabled(location);
}

Task<> ElementSagaCompleteDecorator::CoBuildCompleteDialog(sequencer::ArgsParams p) {
  const auto& results = services_.Get<SagaQuestModel>();
  challenge_ = ChallengeOf(services_.Get<ISource<EventAction>>().Get());
  // If one of the three parts is missing, the whole challenge is replaced by the quest model's, so
  // that zone, node and difficulty come from the same source. The result is checked again, since
  // the model may lack them too.
  if (!IsComplete(challenge_))
    challenge_ = {results.CurrentLocation().value_or(SagaNode()), results.CurrentDifficultyId()};
  if (!IsComplete(challenge_))
    co_return log_.Error("ElementSagaCompleteDecorator: Missing ZoneId or NodeId or DifficultyId in EventAction");
  // The buttons need the challenge but not the award, so they are connected before the award check
  // and respond even if that check ends the build early.
  ConnectButtons(p);
  services_.Get<NodeLeaderboard>().Update(challenge_.location);
  log_.Info("CompleteDialog -> {} {}", challenge_.location.ToString(), challenge_.difficultyId);
  if (!results.completedSagaQuest) co_return log_.Error("No award data in quest model");
  // This is a copy, so `Dismiss` can still claim the award after the quest model has moved on.
  award_ = results.completedSagaQuest->award;

  // Each event is awaited before the next is raised, which makes the lines appear in order. The
  // last one alone carries the score.
  co_await Raise("SetupCompleteDialog");
  co_await Raise("SetCompleteDialogTextLine1");
  co_await Raise("SetCompleteDialogTextLine2");
  co_await Raise("SetCompleteDialogTextLine3", true);
}

void ElementSagaCompleteDecorator::Dismiss() {
  // Without an award the build stopped early, and `Raise` would dereference an empty optional.
  if (award_) Raise("ClaimAward");
}

void ElementSagaCompleteDecorator::ConnectButtons(const sequencer::ArgsParams& p) {
  const auto connect = [&](size_t index, auto listener) {
    // An argument that is absent means that the dialog has no such button, and its listener is
    // dropped.
    if (index >= p.args.size()) return;
    GameObject& button = sequencer::TargetGameObject(services_.Get<sequencer::ViewLookup>(), p.args[index]).Get();
    // The listeners capture `this`, so their subscriptions are kept in a member of the same
    // object.
    buttons_ += button.GetOrAddComponent<ui::BaseButton>().ButtonPressedEvent().AddListener(listener);
  };
  connect(0, [this] {
    // The answer's name tells which button was pressed. Replay also passes on the difficulty,
    // while the map answer below has no parameters.
    sequencer::EventActionCallbackParams answer{std::string(EnumName(SagaDialogResults::Replay))};
    answer.params[EnumName(SagaDialogResults::DifficultyId)] = challenge_.difficultyId;
    Close(std::move(answer));
  });
  connect(1, [this] {
    // The starter and the location are fetched before closing, because no member may be touched
    // once `Close` has returned.
    auto& starter = services_.Get<SagaChallengeStarter>();
    const SagaNode location = challenge_.location;
    Close({std::string(EnumName(SagaDialogResults::ViewOnMap))});  // may destroy this
    starter.ShowMap(SagaBiEnum::nodedialog, location);
  });
}

// Closes through the preset action and attaches the answer as its callback parameters, which is
// how the player's choice leaves the dialog.
void ElementSagaCompleteDecorator::Close(sequencer::EventActionCallbackParams answer) {
  const EventAction close = services_.Get<sequencer::PresetEventActionLoader>().GetActionFromPreset(
      sequencer::EventActionPreset::CloseCurrentDialog);
  services_.Get<sequencer::IActionRouter>().StartAction(close.WithCallbackParams(std::move(answer)));
}

// Requires `award_` to be set. The parameters are filled anew for each event from the stored
// challenge and award.
TaskHandle ElementSagaCompleteDecorator::Raise(std::string_view event, bool withScore) {
  return sequencer::RaiseEvent(services_, event, [&](EventParams& params) {
    const auto& [location, difficultyId] = challenge_;
    params.zoneId = location.zoneId;
    params.nodeId = location.nodeId;
    params.difficultyId = difficultyId;
    params.stringValue = services_.Get<SagaMap>().GetNodeDisplayString(location);
    // The number of tasks, so three configured tasks give 3. Without a config the field keeps its
    // default.
    if (const auto* config = FindConfig(services_, challenge_)) params.count = static_cast<int>(config->tasks.size());
    params.leaderboardEnabled = IsLeaderboardEnabled(services_, location);
    AddAward(params);
    if (withScore) params.score2 = award_->score;
  });
}

void ElementSagaCompleteDecorator::AddAward(EventParams& params) const {
  const CompletedSagaQuestAwardData& award = *award_;
  params.spinsLeft = award.spinsLeft;
  params.averageBetActual = award.averageBetActual;
  params.completionAward = award.completionAward;
  params.speedBonusCoinAward = award.speedBonusCoinAward;
  params.betUpBonusCoinAward = award.betUpBonusCoinAward;
  // Completion award plus speed bonus, without the bet-up bonus: 1000 and 250 give 1250. The total
  // on the next line is summed from the award event's items instead, so the two can differ.
  params.cumulativeCreditsAwardBreakdown = award.completionAward + award.speedBonusCoinAward;
  params.cumulativeCreditsAwarded = network::TotalAmount(award.awardEvent.items, "Chips");

  const std::string type = GetAwardItemType(services_, challenge_);
  params.awardItemType = type;
  // "Chips" isn't in the table, so a chip award leaves the premium fields at their defaults.
  if (const PremiumCurrency* premium = FindBy(kPremiumCurrencies, type, &PremiumCurrency::awardType)) {
    // A missing bonus counts as a default one. For "PremiumGold" this reads `premiumGold`, and the
    // next line writes `cumulativePremiumGoldAwarded`.
    params.betUpBonusGemAward = award.betUpBonusGemAward.value_or(Gems()).*premium->bonus;
    params.*premium->total = network::TotalAmount(award.awardEvent.items, type);
  }
}

// Unlike the complete dialog, this one has no fallback to the quest model: incomplete parameters
// are logged as an error and end the task.
Task<> CoBuildFailedDialog(Uses<ISource<sequencer::EventAction>> dialog) {
  Logger& log = Logger::Get("DEFAULT");
  const SagaChallenge challenge = ChallengeOf(dialog.Get<ISource<EventAction>>().Get());
  if (!IsComplete(challenge))
    co_return log.Error("ElementSagaFailedDecorator: Missing ZoneId or NodeId or DifficultyId in EventAction");
  log.Info("FailedDialog -> {} {}", challenge.location.ToString(), challenge.difficultyId);
  co_await NextFrame();
}

TaskHandle ShowSagaBoosterAward(SagaResultDecoratorsServices services) {
  auto& results = services.Get<SagaQuestModel>();
  // Empties the model before anything else, so a second call finds nothing, even if this one ends
  // up with no item to show.
  const std::optional<network::ConsumableStates> consumables = std::exchange(results.consumableAwards, {});
  if (!consumables) return {};
  std::vector<network::AwardItemInfo> items;
  for (const auto& [id, state] : consumables->inventory) {
    // Only gains are awards. A delta of 2 becomes an item with the amount 2, while 0 or -1 is
    // skipped.
    if (state.delta <= 0) continue;
    auto item = services.Get<network::AwardInfoUtils>().CreateAwardItemInfoConsumableFromConsumableId(id, state.delta);
    if (item) items.push_back(*std::move(item));
  }
  if (items.empty()) return {};

  network::AwardInfo award = network::AwardInfoUtils::CreateAwardInfo(std::move(items));
  // Reporting has to come before `ShowAward`, which is given the award by move. Without a
  // completed quest the boosters are still shown, but not reported.
  if (const std::optional<QuestState> quest = results.CompletedQuestState()) {
    const auto [location, difficultyId] = ChallengeOf(*quest);
    services.Get<FelganStoreGroupBITracker>().ReportBoosterInSagaEvent(location.zoneId, location.nodeId, difficultyId,
                                                                       analytics::GetBoosterBIData(award));
  }
  return services.Get<ui::IFelganDialogDisplayer>().ShowAward(
      ui::AwardDialogType::FelganInSagaAward, std::move(award),
      [&signals = services.Get<QuessaSignals>()] { signals.consumablesUpdateCounter.Dispatch(); });
}

}  // namespace velkor::meta
