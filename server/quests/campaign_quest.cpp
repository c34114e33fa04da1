/*
 * Runs a player's timed quest, in which spins drop symbols that are worth points and points pay
 * out milestones. Join fixes the bet that prizes are reckoned from and sets an end time, whose
 * presence is what makes the quest active. Score then draws symbols, adds points and pays what
 * they reach; at the last milestone's points EndRound starts a fresh record for the next round.
 * Time is checked only when a method asks, so a round that has run out stays active until Expire
 * is called.
 */
#include "server/quests/campaign_quest.h"

#include "base/containers/collections.h"
#include "base/reflect/field_rules.h"
#include "server/quests/played_round.h"
#include "server/world.h"

#include <algorithm>

namespace velkor::server {

namespace {

constexpr std::string_view kArea = "CampaignQuest", kReason = "Quest";
constexpr std::chrono::days kOfferedFor(7);

Json DescribeMilestone(const CampaignQuest::Milestone& milestone, int index, const Decimal& usualBet) {
  Json awards = Json::Array();
  for (const AwardItem& item : milestone.award) {
    awards.Append(Json::Object({{"Type", item.type == "Currency" ? item.id : item.type},
                                {"AwardType", item.type},
                                {"AwardId", item.id},
                                {"Value", item.AmountAt(usualBet)}}));
  }
  return Json::Object({{"Index", index},
                       {"MilestoneId", milestone.milestoneId},
                       {"AwardBundleId", milestone.milestoneId + "Award"},
                       {"TotalQuestPoints", milestone.points},
                       {"Awards", awards}});
}

}  // namespace

void Describe(Fields& f, CampaignQuest::Milestone& m) {
  f("MilestoneId", m.milestoneId)("Points", m.points, Positive)("Award", m.award, Awards);
}

void Describe(Fields& f, CampaignQuest::Rules& r) {
  f("QuestId", r.questId)("CampaignId", r.campaignId)("ItemId", r.itemId)("MinimumLevel", r.minimumLevel, Positive);
  f("Duration", r.duration, Positive)("Games", r.games, Names<"slot machine">)("SymbolType", r.symbolType,
                                                                               Names<"quest symbol">);
  f("SymbolChances", r.symbolChances, Filled & Share);
  // Rising points are a rule the code builds on: PayMilestones stops at the first milestone out of
  // reach, and the last one's points are the total of the round.
  f("Milestones", r.milestones, RisingBy<"Points"> & DefinesForAll<"milestone", "MilestoneId">)("FriendsRounds",
                                                                                                r.friendsRounds);
}

void Describe(Fields& f, CampaignQuest::Record& r) {
  f("Round", r.round)("NumExpired", r.numExpired)("EndTime", r.endTime)("Bet", r.bet)("Points", r.points);
  f("MilestonesPaid", r.milestonesPaid)("Completed", r.completed);
}

// IsOffered reads rules_, so rules_ has to be declared before record_ in the class. Without
// milestones the stored record isn't loaded and the quest is inactive, which keeps State from
// asking an empty list for its last milestone.
CampaignQuest::CampaignQuest(const World& world, Player& player)
    : world_(world),
      player_(player),
      rules_(world.questRules),
      record_(IsOffered() ? player.Load<Record>(kArea) : Record()) {}

bool CampaignQuest::IsOffered() const { return !rules_.milestones.empty(); }

// An active round keeps the bet it has stored. Between rounds that is cleared, so previews follow
// the player's current usual bet.
Decimal CampaignQuest::UsualBet() const { return record_.bet > 0 ? record_.bet : player_.UsualBet(); }

void CampaignQuest::Save() { player_.Store(kArea, record_); }

std::string CampaignQuest::QuestId() const {
  return record_.numExpired > 0 ? fmt::format("{}-{}", rules_.questId, record_.numExpired) : rules_.questId;
}

bool CampaignQuest::IsTimeUp() const { return IsActive() && world_.clock.UtcNow() >= *record_.endTime; }

bool CampaignQuest::Expire() {
  if (!IsTimeUp()) return false;
  EndRound(false);
  return true;
}

void CampaignQuest::EndRound(bool isCompleted) {
  // The right side is built before the assignment, so State() still sees the finished round with
  // its points and bet. Fields that aren't named, such as points and milestonesPaid, go back to
  // their defaults. A round that expires at 0 points leaves numExpired alone and so keeps its
  // quest id.
  record_ = {.round = record_.round + (isCompleted ? 1 : 0),
             .numExpired = record_.numExpired + (!isCompleted && record_.points > 0 ? 1 : 0),
             .endTime = {},
             .bet = {},
             .completed = isCompleted ? State().Set("CompletedTime", world_.clock.UtcNow().ToIso()) : Json()};
  Save();
}

void CampaignQuest::Join(std::string_view questId) {
  // Only the start has to match, because QuestId adds a suffix such as "-2" after expired rounds.
  if (!IsOffered() || !questId.starts_with(rules_.questId))
    throw Refusal(404, fmt::format("There is no quest {}.", questId));
  if (player_.Level() < rules_.minimumLevel) throw Refusal(403, "The player's level is too low for this quest.");
  // A round that has run out would still count as active below, and the player couldn't join the
  // next one.
  Expire();
  if (IsActive()) return;
  record_.bet = player_.UsualBet();
  record_.endTime = world_.clock.UtcNow() + rules_.duration;
  record_.completed = {};
  Save();
}

// Walks the chances as adjoining slices of 0 to 1. With chances 0.2 and 0.1, a draw of 0.25 leaves
// 0.05 after the first and falls below 0 at the second, so 2 symbols land; a draw of 0.5 outlasts
// both and gives 0.
int CampaignQuest::DrawSymbolCount(Random& random) const {
  float draw = random.Between(0.f, 1.f);
  for (int count = 1; const float chance : rules_.symbolChances) {
    draw -= chance;
    if (draw < 0) return count;
    ++count;
  }
  return 0;
}

Json CampaignQuest::Score(const PlayedRound& played, Random& random) {
  if (!IsActive()) return {};
  // Taken before Expire, which clears the points and may change the quest id; the event has to
  // name the round that ended.
  Json event = Json::Object({{"QuestId", QuestId()}, {"TotalPoints", record_.points}});
  if (Expire()) return event.Set("Ended", true);
  if (played.round.isTumble || !Contains(rules_.games, played.gameId)) return {};

  const int total = rules_.milestones.back().points;
  // Points stop at the total: at 98 of 100, a draw of 3 counts as 2. The lower bound of 1 lets a
  // record that is already at the total, say after the rules were cut, still finish with its next
  // symbol.
  const int count = std::min(DrawSymbolCount(random), std::max(total - record_.points, 1));
  if (count == 0) return {};
  // Each lands on a reel of its own.
  std::vector<Cell> cells;
  for (int reel = 0; reel < played.rules.ReelCount(); ++reel) {
    for (int row = 0; row < played.rules.rows; ++row) cells.push_back({reel, row});
  }
  Json deltas = Json::Array();
  for (int placed = 0; placed < count; ++placed) {
    Json delta = Json::Object({{"Value", 1}, {"Type", rules_.symbolType}});
    // With more symbols than reels, the rest get no position but still count as points.
    if (!cells.empty()) {
      const Cell cell = random.Pick(cells);
      std::erase_if(cells, [cell](Cell other) { return other.reel == cell.reel; });
      delta.Set("Position", ToJson(cell));
    }
    deltas.Append(delta);
  }
  record_.points += count;
  event.Set("TotalPoints", record_.points).Set("Deltas", deltas).Set("MilestonesCompleted", PayMilestones());
  // Read before EndRound resets the points. Milestones are paid before it too, since it also
  // clears the bet that sets their amounts.
  event.Set("Completed", record_.points >= total);
  record_.points >= total ? EndRound(true) : Save();
  return event;
}

void CampaignQuest::RaisePrizes() {
  if (!IsActive() || record_.bet >= player_.UsualBet()) return;
  record_.bet = player_.UsualBet();
  Save();
}

Json CampaignQuest::PayMilestones() {
  Json paid = Json::Array();
  // The index refers to the record itself, so each payment moves it on and the caller's save keeps
  // a milestone from being paid twice. With milestones at 10, 25 and 50, one paid and 30 points,
  // only the second is paid now.
  for (int& index = record_.milestonesPaid; index < std::ssize(rules_.milestones); ++index) {
    const Milestone& milestone = rules_.milestones[index];
    if (milestone.points > record_.points) break;
    for (const AwardItem& item : milestone.award) {
      if (item.type == "Currency") {
        player_.Add(ReadCurrency(item.id), item.AmountAt(UsualBet()), kReason, milestone.milestoneId);
      } else {
        GrantAward(player_, {item}, kReason);
      }
    }
    paid.Append(Json::Object({{"MilestoneIndex", index}, {"AwardBundleId", milestone.milestoneId + "Award"}}));
  }
  return paid;
}

Json CampaignQuest::State() const {
  Json milestones = Json::Array();
  for (int index = 0; const Milestone& milestone : rules_.milestones)
    milestones.Append(DescribeMilestone(milestone, index++, UsualBet()));
  const DateTime today = world_.clock.UtcNow().Date();
  Json state = Json::Object({{"QuestId", QuestId()},
                             {"QuestCampaignId", rules_.campaignId},
                             {"QuestCampaignItemId", rules_.itemId},
                             {"QuestCampaignRoundCount", record_.round},
                             {"QuestCampaignItemRoundCount", record_.round},
                             {"TotalPoints", rules_.milestones.back().points},
                             {"AvailableTime", (today - kOfferedFor).ToIso()},
                             {"AvailableEndTime", (today + kOfferedFor).ToIso()},
                             {"Milestones", milestones}});
  if (!IsActive()) return state;
  state.Set("ActiveEndTime", record_.endTime->ToIso());
  return state.Set("Progress",
                   Json::Object({{"Points", record_.points}, {"NextMilestoneIndex", record_.milestonesPaid}}));
}

void CampaignQuest::AddStates(Json& actives, Json& completed) const {
  if (IsActive() && (record_.points > 0 || !IsTimeUp())) actives.Append(State());
  if (record_.completed.IsObject()) completed.Append(record_.completed);
}

Json CampaignQuest::Previews() const { return IsOffered() && !IsActive() ? Json::Array({State()}) : Json(); }

void CampaignQuest::SetPoints(int64_t points) {
  if (!IsActive()) throw Refusal(409, "The player takes part in no campaign quest.");
  record_.points = static_cast<int>(std::clamp<int64_t>(points, 0, rules_.milestones.back().points - 1));
  const auto reached = std::ranges::count_if(rules_.milestones, [this](auto& m) { return m.points <= record_.points; });
  // Lowered but not raised. With milestones at 10, 25 and 50 and two paid, setting 12 points
  // leaves one paid, so the second can be earned again; setting more points leaves the new ones
  // for PayMilestones.
  record_.milestonesPaid = std::min(record_.milestonesPaid, static_cast<int>(reached));
  Save();
}

void CampaignQuest::Delete() {
  record_ = {};
  Save();
}

}  // namespace velkor::server
