#pragma once

#include "base/containers/ordered_map.h"
#include "server/awards.h"
#include "server/quests/quest_engine.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::server {

/// rules/Saga.json. `AddDocumentsFromRules` tells clients what they need of it.
struct SagaRules {
  struct Challenge {
    ChallengeRules goals;
    Decimal bets;  // chips for completing it, in usual bets
    int gems = 0;
  };
  struct Node {
    std::string id;
    std::string parent;                             // of a branch node
    OrderedMap<std::string, Challenge> challenges;  // by difficulty, the easiest first
    std::vector<AwardItem> boosters;                // for completing it the first time
  };
  struct Zone {
    const Node* FindNode(std::string_view nodeId) const;

    std::string id;
    std::vector<Node> nodes;
    std::vector<AwardItem> award;  // for completing its main nodes, once for each difficulty
  };

  const Zone* FindZone(std::string_view zoneId) const;
  const Challenge* FindChallenge(const ChallengeId& id) const;

  std::vector<Zone> zones;
  OrderedMap<std::string, int> friendsNodes;  // that simulated players complete in a week, by `Person::id`
  Decimal speedBonus;   // the share of a challenge's chips that all its spins are worth if left over
  Decimal betBonus;     // what comes on top, in average bets of the challenge
  Decimal replayShare;  // of all that, for a difficulty that was completed before
};
void Describe(Fields& f, SagaRules& r);

}  // namespace velkor::server
