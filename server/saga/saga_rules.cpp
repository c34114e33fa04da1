/*
 * Ties the saga's records to their JSON fields and the checks on them, and finds zones, nodes and
 * challenges by id. The lookups return pointers into the rules, or null for an unknown id.
 */
#include "server/saga/saga_rules.h"

#include "base/containers/collections.h"
#include "base/reflect/field_rules.h"

namespace velkor::server {

void Describe(Fields& f, SagaRules::Challenge& c) {
  // Puts the goals' fields beside Bets and Gems rather than in an object of their own.
  Describe(f, c.goals);
  f("Bets", c.bets, NotNegative)("Gems", c.gems, NotNegative);
}

void Describe(Fields& f, SagaRules::Node& n) {
  f("Id", n.id)("Parent", n.parent, Names<"saga node">)("Challenges", n.challenges)("Boosters", n.boosters, Awards);
}

// Node ids must differ across zones as well, since `SagaProgress` keeps its records by node id
// alone.
void Describe(Fields& f, SagaRules::Zone& z) {
  f("Id", z.id)("Nodes", z.nodes, DefinesForAll<"saga node">)("Award", z.award, Awards);
}

void Describe(Fields& f, SagaRules& r) {
  f("Zones", r.zones, DefinesForAll<"saga zone">)("FriendsNodes", r.friendsNodes);
  f("SpeedBonus", r.speedBonus, NotNegative)("BetBonus", r.betBonus, NotNegative)("ReplayShare", r.replayShare, Share);
}

const SagaRules::Node* SagaRules::Zone::FindNode(std::string_view nodeId) const {
  return FindBy(nodes, nodeId, &Node::id);
}

const SagaRules::Zone* SagaRules::FindZone(std::string_view zoneId) const { return FindBy(zones, zoneId, &Zone::id); }

const SagaRules::Challenge* SagaRules::FindChallenge(const ChallengeId& id) const {
  const Zone* zone = FindZone(id.zoneId);
  const Node* node = zone ? zone->FindNode(id.nodeId) : nullptr;
  return node ? node->challenges.Find(id.difficultyId) : nullptr;
}

}  // namespace velkor::server
