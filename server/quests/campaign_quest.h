#pragma once

#include "base/containers/ordered_map.h"
#include "base/random.h"
#include "base/time/date_time.h"
#include "server/awards.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::server {

struct PlayedRound;
struct World;

/// The player's campaign quest: one round at a time, of the rules in rules/Quests.json.
class CampaignQuest {
 public:
  struct Milestone {
    std::string milestoneId;
    int points = 0;
    std::vector<AwardItem> award;
  };
  struct Rules {
    std::string questId, campaignId, itemId;
    int minimumLevel = 1;
    TimeSpan duration{0};
    std::vector<std::string> games;
    std::string symbolType;
    std::vector<float> symbolChances;  // of 1, 2, 3… symbols in a spin
    std::vector<Milestone> milestones;
    OrderedMap<std::string, double> friendsRounds;  // that simulated players complete in a week, by `Person::id`
  };
  struct Record {
    int round = 1;                    // one that runs out of time is offered again,
    int numExpired = 0;               // with an id of its own for each time that points were lost
    std::optional<DateTime> endTime;  // set while the player takes part
    Decimal bet;                      // the usual one when the prizes were last told, which is what they pay
    int points = 0, milestonesPaid = 0;
    Json completed;  // the state of the round that was completed last
  };

  CampaignQuest(const World& world, Player& player);

  const Rules& GetRules() const { return rules_; }
  bool IsActive() const { return record_.endTime.has_value(); }
  int CompletedRounds() const { return record_.round - 1; }
  /// Ends a round whose time is up. True if it did.
  bool Expire();
  /// Refuses another quest, and a player below the level.
  void Join(std::string_view questId);
  /// The spin's event; a missing value when the quest hasn't moved.
  Json Score(const PlayedRound& played, Random& random);
  /// Lets the prizes grow with the player's level. The same reply has to tell them.
  void RaisePrizes();

  /// Before `Expire`, so that clients can tell players of the progress that has been lost.
  void AddStates(Json& actives, Json& completed) const;
  /// "PreviewQuests"
  Json Previews() const;

  // Cheats. Milestones are paid by the next spin that scores, so the points stay below the total.
  void SetPoints(int64_t points);
  int Points() const { return record_.points; }
  void Delete();

 private:
  std::string QuestId() const;
  bool IsOffered() const;
  bool IsTimeUp() const;
  int DrawSymbolCount(Random& random) const;
  Json PayMilestones();
  void EndRound(bool isCompleted);
  Json State() const;
  Decimal UsualBet() const;
  void Save();

  const World& world_;
  Player& player_;
  const Rules& rules_;
  Record record_;
};
void Describe(Fields& f, CampaignQuest::Rules& r);

}  // namespace velkor::server
