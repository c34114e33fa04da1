/*
 * Connects slot rounds and replies to the campaign quest and the challenge. Each call builds these
 * objects anew from the player's stored records, so nothing is kept here between requests.
 * ScoreQuests passes one round to both and adds their events to the reply, while QuestsBlock
 * reports their current states.
 */
#include "server/quests/quest_engine.h"

#include "server/quests/campaign_quest.h"
#include "server/quests/challenge.h"
#include "server/slots/slot_machine.h"
#include "server/world.h"

namespace velkor::server {

namespace {

bool HasFreeSpinsLeft(const Json& reply) {
  return std::ranges::any_of(reply["FreeSpinStates"].Items(),
                             [](const Json& state) { return state["NumRemainingFreeSpins"].AsInt() > 0; });
}

}  // namespace

void StartChallenge(Player& player, const ChallengeId& id, const ChallengeRules& rules) {
  Challenge(player).Start(id, rules);
}

void FillChallengeTasks(Player& player) { Challenge(player).FillTasks(); }

std::optional<ChallengeId> RunningChallenge(const Player& player) { return Challenge::FindRunning(player); }

Json QuestsBlock(Player& player) {
  CampaignQuest campaign(player.GetWorld(), player);
  Challenge challenge(player);
  // Run first so that a challenge out of time isn't listed as active; its last event isn't used
  // here.
  challenge.Expire();
  Json actives = Json::Array(), completed = Json::Array();
  campaign.AddStates(actives, completed);
  campaign.Expire();
  if (challenge.IsActive()) actives.Append(challenge.State());
  return Json::Object({{"Actives", actives}, {"Completed", completed}});
}

void ScoreQuests(World& world, Player& player, std::string_view gameId, const SlotMachine& machine,
                 const Decimal& paidBet, Json& reply) {
  const Round& round = machine.LastRound();
  const PlayedRound played{gameId,
                           machine.Rules(),
                           round,
                           paidBet,
                           round.betMultiplier * machine.Rules().costToPlay,
                           round.betMultiplier * round.TotalPay(),
                           HasFreeSpinsLeft(reply)};
  Json quests = Json::Array();
  CampaignQuest campaign(world, player);
  if (const Json event = campaign.Score(played, world.random)) quests.Append(event);
  // Comes after Score, so milestones reached by this round pay at the bet stored before it.
  campaign.RaisePrizes();
  if (const Json event = Challenge(player).Score(played, world.random)) quests.Append(event);
  if (quests.Size() == 0) return;
  const std::string_view key = round.isTumble ? "ReelTumbleEvents" : "ReelSpinEvents";
  Json events = reply[key];
  events.Append(Json::Object({{"Type", "Quest"}, {"Value", quests}}));
  reply.Set(key, events);
}

}  // namespace velkor::server
